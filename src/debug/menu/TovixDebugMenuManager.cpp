/*
 * Keeps the registered root pages and a stack of open pages, and works out where the parts of the
 * menu lie on the screen. OnShow refills the main page from the root list and puts it on the
 * stack; NavigateTo and NavigateToPrevious then push and pop, and the menu counts as showing while
 * the stack holds a page. Root pages are static and can be registered without an instance, whereas
 * the stack and the layout belong to the instance. Every layout starts again from screen shares
 * and unscaled font sizes, so repeated resizing piles up no rounding.
 */
#include "debug/menu/TovixDebugMenuManager.h"

#include <algorithm>
#include <cmath>

#include "debug/menu/pages/TovixDebugMenu_AssetReport.h"
#include "debug/menu/pages/TovixDebugMenu_BuildInfo.h"
#include "debug/menu/pages/TovixDebugMenu_MainMenu.h"
#include "debug/menu/pages/TovixDebugMenu_SceneHierarchy.h"
#include "debug/menu/pages/TovixDebugMenu_SystemInfo.h"
#include "debug/menu/profiler/MainProfiler.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"

REGISTER(TovixDebugMenuManager)

namespace {
constexpr std::size_t FINGERS_TO_OPEN_MENU = 3;

// The names are read once, when the page is made. They are sorted by full name although the label
// shows only the last part, so "a/z" comes before "b/a". Each button keeps its own copy of the
// full name, because the list is gone once this returns.
std::shared_ptr<TovixDebugMenu> MakeSceneLoaderPage() {
    auto page = std::make_shared<TovixDebugMenu>("SCENE LOADER");
    std::vector<std::string> scenes = Resources::Names(Resources::Kind::SCENE);
    std::ranges::sort(scenes);
    for (const std::string& scene : scenes)
        page->AddButton(std::filesystem::path(scene).filename().string(), [scene] { Scenes::Load(scene); });
    return page;
}

void AddProfilerSwitch(TovixDebugMenu& page) {
    using TovixEngine::MainProfiler;
    // The label is a function, so the mark can follow the switch after a press; a fixed text would
    // keep the state from when the button was made.
    page.AddButton([] { return MainProfiler::_pInstance()->_pIsEnabled() ? "PROFILER [X]" : "PROFILER [ ]"; },
                   [] { MainProfiler::_pInstance()->_pIsEnabled(!MainProfiler::_pInstance()->_pIsEnabled()); });
}
}  // namespace

void TovixDebugMenuManager::OnInitialise() {
    TovixMonoSingleton::OnInitialise();
    // Text padded with spaces into columns, as in the asset report, lines up only when all
    // characters are equally wide.
    _infoTextStyle.isMonospaced = true;
    _mainMenu = std::make_shared<TovixDebugMenu_MainMenu>("MAIN DEBUG MENU");
    RegisterRootDebugMenu(std::make_shared<TovixDebugMenu_SystemInfo>("SYSTEM INFO"));
    RegisterRootDebugMenu(std::make_shared<TovixDebugMenu_BuildInfo>("BUILD INFO"));
    RegisterRootDebugMenu(std::make_shared<TovixDebugMenu_SceneHierarchy>("SCENE HIERARCHY"));
    RegisterRootDebugMenu(MakeSceneLoaderPage());
    RegisterRootDebugMenu(std::make_shared<TovixDebugMenu_AssetReport>("ASSET REPORT"));
    // These must be taken before the first layout, which overwrites the font sizes with scaled
    // ones.
    _titleTextFontHeight = _titleTextStyle.fontSize;
    _infoTextFontHeight = _infoTextStyle.fontSize;
    _buttonTextFont = _buttonTextStyle.fontSize;
    RecalculateMenuSizes();
}

// ---- root pages

void TovixDebugMenuManager::RegisterRootDebugMenu(const MenuPtr& newRootMenu) {
    // Pages are compared by pointer, so two with the same title can both be registered. Null must
    // stay out, because the searches by title look into each entry.
    if (std::ranges::count(*_rootMenus, newRootMenu) == 0) _rootMenus->push_back(newRootMenu);
}

void TovixDebugMenuManager::UnregisterRootDebugMenu(std::string_view menuName) {
    const auto found = std::ranges::find(*_rootMenus, menuName, &TovixDebugMenu::_debugMenuName);
    if (found != _rootMenus->end()) _rootMenus->erase(found);
}

void TovixDebugMenuManager::UnregisterRootDebugMenu(const MenuPtr& rootMenu) {
    const auto found = std::ranges::find(*_rootMenus, rootMenu);
    if (found != _rootMenus->end()) _rootMenus->erase(found);
}

bool TovixDebugMenuManager::HasRootDebugMenu(std::string_view menuName) {
    return std::ranges::count(*_rootMenus, menuName, &TovixDebugMenu::_debugMenuName) > 0;
}

// ---- open pages

void TovixDebugMenuManager::OnShow() {
    // The main page is kept between openings, so without this its buttons would double each time.
    _mainMenu->RemoveAllButtons();
    AddProfilerSwitch(*_mainMenu);
    for (const MenuPtr& page : *_rootMenus) _mainMenu->AddButton(page);
    NavigateTo(_mainMenu);
}

void TovixDebugMenuManager::NavigateTo(const MenuPtr& newDebugMenu) {
    // The push comes first because ShowMenu looks up the page's place on the stack.
    _navigationStack.push_back(newDebugMenu);
    ShowMenu(newDebugMenu);
}

void TovixDebugMenuManager::NavigateToPrevious() {
    // This copy keeps the page alive through Hide, even if the stack held the last reference to
    // it.
    const MenuPtr top = TopMenu();
    if (!top) return;
    // Off the stack first, so that whoever hears of its hiding may open or close pages.
    _navigationStack.pop_back();
    top->Hide();
    // Checked only after Hide, which may have changed the stack. On an empty stack TopMenu gives
    // null, which ShowMenu would dereference.
    if (_pIsShowing()) ShowMenu(TopMenu());
}

void TovixDebugMenuManager::NavigateBack() {
    if (_pExists()) _pInstance()->NavigateToPrevious();
}

// Pages close one by one from the top. With three open, each of the lower two is shown once more
// before it is hidden in turn.
void TovixDebugMenuManager::ExitAllMenus() {
    while (_pIsShowing()) NavigateToPrevious();
}

// Show receives the page's place counted from the bottom, 0 for the first one opened. The
// parameter is a copy, so the page stays alive even if the stack changes meanwhile.
void TovixDebugMenuManager::ShowMenu(MenuPtr menu) {
    menu->Show(static_cast<int>(std::ranges::find(_navigationStack, menu) - _navigationStack.begin()));
}

bool TovixDebugMenuManager::IsMenuLaunchInputHeld_Keyboard() { return Input::IsKeyHeld("F12"); }
bool TovixDebugMenuManager::IsMenuLaunchInputHeld_TouchScreen() {
    return Input::Touches().size() == FINGERS_TO_OPEN_MENU;
}

// ---- layout

void TovixDebugMenuManager::FollowScreenSize() {
    if (Screen::Size() != Vec2(_lastScreenWidth, _lastScreenHeight)) RecalculateMenuSizes();
}

void TovixDebugMenuManager::RecalculateMenuSizes() {
    _menuTitleArea = DecimaltoScreenRect(_titleArea);
    _menuInfoDisplayArea = DecimaltoScreenRect(_infoDisplayArea);
    _menuButtonArea = DecimaltoScreenRect(_buttonArea);
    const Rect& info = _menuInfoDisplayArea;
    // Padding comes off both sides. With the default shares on a 1024 by 768 screen, the info area
    // is 1024 by 384 and the text area 1014 by 374.
    _infoTextDisplayArea = {info.x + TEXT_AREA_PADDING, info.y + TEXT_AREA_PADDING, info.width - 2 * TEXT_AREA_PADDING,
                            info.height - 2 * TEXT_AREA_PADDING};
    ScaleStyles(Screen::Size().y / REFERENCE_SCREEN_HEIGHT);
    // This follows the areas and styles, so that a page reading them here gets the new values.
    for (const MenuPtr& page : _navigationStack) page->RecalculateSizes();
    _lastScreenWidth = Screen::Size().x;
    _lastScreenHeight = Screen::Size().y;
}

void TovixDebugMenuManager::ScaleStyles(float scale) {
    constexpr float SLIDER_IS_THINNER_BY = 2;
    // Rounded down to whole sizes: at a height of 1080 the scale is 1.40625, and a size of 24
    // becomes 33.
    _titleTextStyle.fontSize = std::floor(scale * _titleTextFontHeight);
    _infoTextStyle.fontSize = std::floor(scale * _infoTextFontHeight);
    _buttonTextStyle.fontSize = std::floor(scale * _buttonTextFont);
    _debugMenuSkin.scrollBarThickness = std::floor(scale * _scrollBarWidth);
    _debugMenuSkin.sliderThickness = std::floor(scale * (_scrollBarWidth - SLIDER_IS_THINNER_BY));
}

Rect TovixDebugMenuManager::DecimaltoScreenRect(Rect shares) {
    const Vec2 screen = Screen::Size();
    return {shares.x * screen.x, shares.y * screen.y, shares.width * screen.x, shares.height * screen.y};
}

Rect TovixDebugMenuManager::GetButtonPosition(int position, const TovixDebugMenu* menu) const {
    // Positions fill a row from left to right, then the next: with 6 columns, position 8 is column
    // 2 of row 1, both from 0. At least one column is assumed, which keeps the divisions from
    // hitting zero.
    const int columns = std::max(menu ? menu->_pColumnCount() : _buttonColoumns, 1);
    const float width = GetButtonWidth(columns), height = GetButtonHeight();
    return {_buttonSpacing + (width + _buttonSpacing) * static_cast<float>(position % columns),
            _buttonSpacing + (height + _buttonSpacing) * static_cast<float>(position / columns), width, height};
}

float TovixDebugMenuManager::GetButtonWidth(int columns) const {
    // There is one gap more than there are columns, as both edges get one: 1024 pixels with 6
    // columns and gaps of 5 leave 989, about 164.8 each.
    return (_menuButtonArea.width - _buttonSpacing * static_cast<float>(columns + 1)) / static_cast<float>(columns);
}

float TovixDebugMenuManager::GetButtonHeight() const {
    // The height follows the manager's own row count, even for a page with its own number of
    // columns.
    const auto rows = static_cast<float>(std::max(_buttonRows, 1));
    return (_menuButtonArea.height - _buttonSpacing * (rows + 1)) / rows;
}
