#include "debug/menu/TovixDebugMenu.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "core/helpers/RectExtensions.h"
#include "debug/menu/TovixDebugMenuButton.h"
#include "debug/menu/TovixDebugMenuManager.h"
#include "platform/ui/Gui.h"

namespace {
constexpr float FREE_CELL_ALPHA = 0.5f;

Ref<TovixDebugMenuManager> MenuManager() { return TovixDebugMenuManager::_pInstance(); }
}  // namespace

TovixDebugMenu::TovixDebugMenu(std::string debugMenuName) : _debugMenuName(std::move(debugMenuName)) {
    AddBackButton();
}

// ---- buttons

void TovixDebugMenu::AddBackButton() { AddButton("...", TovixDebugMenuManager::NavigateBack); }

void TovixDebugMenu::AddButton(const ButtonPtr& button) {
    if (std::ranges::count(_debugMenuButtons, button) > 0) return;
    _debugMenuButtons.push_back(button);
    RecalculateButtonRect();
    if (_isShowing) button->OnShow();
}

TovixDebugMenu::ButtonPtr TovixDebugMenu::AddButton(std::string buttonText, Action onPress) {
    AddButton(std::make_shared<TovixDebugMenuButton>(*this, std::move(buttonText), std::move(onPress)));
    return _debugMenuButtons.back();
}

TovixDebugMenu::ButtonPtr TovixDebugMenu::AddButton(TextFunction getButtonText, Action onPress) {
    AddButton(std::make_shared<TovixDebugMenuButton>(*this, std::move(getButtonText), std::move(onPress)));
    return _debugMenuButtons.back();
}

TovixDebugMenu::ButtonPtr TovixDebugMenu::AddButton(std::shared_ptr<TovixDebugMenu> navigateToOnPress) {
    AddButton(std::make_shared<TovixDebugMenuButton>(*this, std::move(navigateToOnPress)));
    return _debugMenuButtons.back();
}

void TovixDebugMenu::RemoveButton(const ButtonPtr& button) {
    const auto found = std::ranges::find(_debugMenuButtons, button);
    if (found == _debugMenuButtons.end()) return;
    _debugMenuButtons.erase(found);
    RecalculateButtonRect();
}

void TovixDebugMenu::RemoveAllButtons() {
    _debugMenuButtons.clear();
    AddBackButton();
}

TovixDebugMenu::ButtonPtr TovixDebugMenu::FindButtonByNavigateTo(const TovixDebugMenu* menu) const {
    const auto opensMenu = [menu](const ButtonPtr& button) { return button->_navigateToOnPress.get() == menu; };
    const auto found = std::ranges::find_if(_debugMenuButtons, opensMenu);
    return found != _debugMenuButtons.end() ? *found : nullptr;
}

std::string TovixDebugMenu::GenerateButtonId() {
    return fmt::format("{}_Button_{}", _debugMenuName, _buttonIdGenerator._pNew());
}

int TovixDebugMenu::_pColumnCount() const { return _isSingleColumn ? 1 : MenuManager()->_pButtonColumnCountDefault(); }
int TovixDebugMenu::_pRowCount() const { return MenuManager()->_pButtonRowCountDefault(); }

void TovixDebugMenu::RecalculateButtonRect() {
    const auto manager = MenuManager();
    if (!manager) return;
    _buttonRect = manager->GetButtonPosition(0, this);
    for (int i = 1; i < std::ssize(_debugMenuButtons); ++i)
        _buttonRect = Extensions::Combine(_buttonRect, manager->GetButtonPosition(i, this));
    _buttonRect.width = manager->BesideScrollBar(_buttonRect.width);
}

// ---- the text

void TovixDebugMenu::AddInfoTextFunction(TextFunction textAreaFunction, bool addTextRefreshButton) {
    _refreshTextAreaFunction = std::move(textAreaFunction);
    if (addTextRefreshButton) AddButton("Refresh Info", [this] { RefreshText(); });
}

void TovixDebugMenu::_pInfoText(const std::string& text) {
    TextFunction previous = std::exchange(_refreshTextAreaFunction, [text] { return text; });
    RefreshText();
    _refreshTextAreaFunction = std::move(previous);
}

void TovixDebugMenu::RefreshText() {
    if (_refreshTextAreaFunction) {
        _debugText = _refreshTextAreaFunction();
        _hasTextDefined = true;
    }
    const auto manager = MenuManager();
    if (!manager) return;
    const Rect& area = manager->_infoTextDisplayArea;
    _textContentRect = {0, 0, manager->BesideScrollBar(area.width), area.height};
    if (!_hasTextDefined) return;
    // One pixel more, or the longest line might be broken.
    const Vec2 size = Gui::Measure(_debugText, manager->_infoTextStyle);
    _textContentRect = {0, 0, size.x + 1, size.y};
}

// ---- showing

void TovixDebugMenu::Show(int menuDepth) {
    OnPreShow();
    _isShowing = true;
    RecalculateSizes();
    for (const ButtonPtr& button : _debugMenuButtons) button->OnShow();
    _menuDepth = menuDepth;
    OnShown();
    _onShown.Raise(*this);
}

void TovixDebugMenu::Hide() {
    _menuDepth = HIDDEN_DEPTH;
    _isShowing = false;
    OnHidden();
    _onHidden.Raise(*this);
}

void TovixDebugMenu::RecalculateSizes() {
    _infoScrollPosition = _buttonScrollPosition = Vec2(0);
    RefreshText();
    RecalculateButtonRect();
}

bool TovixDebugMenu::GetBlockingElementDepth(int& depth) const {
    depth = HIDDEN_DEPTH;
    return false;
}

void TovixDebugMenu::OnGUI() {
    Gui::Label(MenuManager()->_pMenuTitleArea(), _debugMenuName, MenuManager()->_titleTextStyle);
    DrawButtons();
    DrawInfoText();
}

void TovixDebugMenu::DrawButtons() {
    DrawScrollView(MenuManager()->_pMenuButtonArea(), _buttonScrollPosition, _buttonRect, [this] {
        Gui::SetEnabled(true);
        // A copy: a press may give the page other buttons.
        const std::vector<ButtonPtr> buttons = _debugMenuButtons;
        int index = 0;
        for (const ButtonPtr& button : buttons) button->OnGUI(index++);
        DrawFreeCells();
    });
}

void TovixDebugMenu::DrawFreeCells() const {
    const Colour colour = Gui::GetColour();
    Gui::SetEnabled(false);
    Gui::SetColour(colour.WithAlpha(FREE_CELL_ALPHA));
    for (int cell = static_cast<int>(_debugMenuButtons.size()); cell < _pColumnCount() * _pRowCount(); ++cell)
        Gui::Button(MenuManager()->GetButtonPosition(cell, this), {});
    Gui::SetColour(colour);
    Gui::SetEnabled(true);
}

void TovixDebugMenu::DrawInfoText() {
    DrawScrollView(MenuManager()->_infoTextDisplayArea, _infoScrollPosition, _textContentRect, [this] {
        if (_hasTextDefined) {
            Gui::Label(_textContentRect, _debugText, MenuManager()->_infoTextStyle);
        } else if (_drawInfoAreaGUI) {
            _drawInfoAreaGUI(_textContentRect, MenuManager()->_infoTextStyle);
        }
    });
}

void TovixDebugMenu::DrawScrollView(Rect area, Vec2& scrollPosition, Rect content, const Action& draw) {
    const Vec2 size(content.x + content.width, content.y + content.height);
    scrollPosition = Gui::BeginList(area, scrollPosition, size);
    draw();
    Gui::End();
    if (size.y <= area.height) return;

    const TovixDebugMenuManager::Skin& skin = MenuManager()->_debugMenuSkin;
    const float shown = area.height / size.y;
    const Rect thumb{area.x + area.width - skin.scrollBarThickness, area.y + scrollPosition.y * shown,
                     skin.scrollBarThickness, area.height * shown};
    Gui::Label(thumb, {}, {.background = skin.scrollBarColour});
}
