#include "debug/menu/TovixDebugMenuButton.h"

#include <fmt/format.h>

#include "debug/menu/TovixDebugMenuManager.h"
#include "platform/object/TypeName.h"
#include "platform/ui/Gui.h"

TovixDebugMenuButton::TovixDebugMenuButton(TovixDebugMenu& parentMenu)
    : _parentMenu(parentMenu), _buttonId(parentMenu.GenerateButtonId()) {}

TovixDebugMenuButton::TovixDebugMenuButton(TovixDebugMenu& parentMenu, std::string buttonText,
                                           TovixDebugMenu::Action onPress)
    : TovixDebugMenuButton(parentMenu) {
    _buttonText = std::move(buttonText);
    _onPress = std::move(onPress);
}

TovixDebugMenuButton::TovixDebugMenuButton(TovixDebugMenu& parentMenu, TovixDebugMenu::TextFunction getButtonText,
                                           TovixDebugMenu::Action onPress)
    : TovixDebugMenuButton(parentMenu) {
    _getButtonText = std::move(getButtonText);
    _onPress = std::move(onPress);
}

TovixDebugMenuButton::TovixDebugMenuButton(TovixDebugMenu& parentMenu,
                                           std::shared_ptr<TovixDebugMenu> navigateToOnPress)
    : TovixDebugMenuButton(parentMenu) {
    _buttonText = navigateToOnPress->_debugMenuName;
    _navigateToOnPress = std::move(navigateToOnPress);
}

std::string TovixDebugMenuButton::ToString() const {
    return fmt::format("{0} [{1}]", _buttonId, ShortTypeName(typeid(*this)));
}

void TovixDebugMenuButton::RefreshButtonText() {
    if (_getButtonText) _buttonText = _getButtonText();
}

void TovixDebugMenuButton::Press() {
    if (_onPress) {
        _onPress();
    } else if (_navigateToOnPress) {
        TovixDebugMenuManager::_pInstance()->NavigateTo(_navigateToOnPress);
    }
    RefreshButtonText();
}

void TovixDebugMenuButton::OnGUI(int buttonIndex) {
    const Ref<TovixDebugMenuManager> manager = TovixDebugMenuManager::_pInstance();
    const Rect cell = manager->GetButtonPosition(buttonIndex, &_parentMenu);
    if (Gui::Button(cell, {})) Press();
    Gui::Label(cell, _buttonText, manager->_buttonTextStyle);
}
