#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "core/singletons/TovixMonoSingleton.h"
#include "debug/menu/TovixDebugMenu.h"
#include "platform/base/Colour.h"
#include "platform/ui/Gui.h"

/// The debug menu: its root pages, the pages that are open, and where everything lies on the screen. The first page
/// that anybody makes brings it into being, from the template of its name.
///
/// It neither opens nor draws itself, so no player can reach it. A tool calls OnShow, and then the top page's OnGUI.
class TovixDebugMenuManager final : public TovixMonoSingleton<TovixDebugMenuManager> {
public:
    using MenuPtr = std::shared_ptr<TovixDebugMenu>;

    /// In pixels.
    static constexpr float TEXT_AREA_PADDING = 5;

    /// Its font size is meant for a screen 768 pixels high, and follows the real one.
    struct Style : GuiStyle {
        RECORD(fontSize, textColour, alignment, isRich)
    };
    struct Skin {
        Colour scrollBarColour{1, 1, 1, 0.4f};
        /// In pixels, of upright and of lying ones; they follow the screen.
        float scrollBarThickness = 0, sliderThickness = 0;
        RECORD(scrollBarColour)
    };

    // ---- root pages; they outlive the manager

    /// Nothing happens when this very page is registered already.
    static void RegisterRootDebugMenu(const MenuPtr& newRootMenu);
    /// The first one with exactly this title.
    static void UnregisterRootDebugMenu(std::string_view menuName);
    static void UnregisterRootDebugMenu(const MenuPtr& rootMenu);
    static bool HasRootDebugMenu(std::string_view menuName);
    static const std::vector<MenuPtr>& RootMenus() { return _rootMenus; }

    // ---- open pages

    /// Opens the main page, with a button for each root page.
    void OnShow();
    void NavigateTo(const MenuPtr& newDebugMenu);
    void NavigateToPrevious();
    static void NavigateBack();
    void ExitAllMenus();
    bool _pIsShowing() const { return !_navigationStack.empty(); }
    /// None while the menu is closed.
    MenuPtr TopMenu() const { return _pIsShowing() ? _navigationStack.back() : nullptr; }

    /// What a tool may open the menu with.
    static bool IsMenuLaunchInputHeld_Keyboard();
    static bool IsMenuLaunchInputHeld_TouchScreen();
    /// A remote control held face down: the platform reads no gyroscope.
    static bool IsMenuLaunchInputHeld_AppleTV() { return false; }

    // ---- layout, in pixels from the upper left corner

    /// Nothing happens while the screen has the size that it had at the last layout.
    void FollowScreenSize();
    Rect _pMenuTitleArea() const { return _menuTitleArea; }
    Rect _pMenuInfoDisplayArea() const { return _menuInfoDisplayArea; }
    Rect _pMenuButtonArea() const { return _menuButtonArea; }
    /// Inside the button area. Rows beyond the grid go on downwards.
    Rect GetButtonPosition(int position, const TovixDebugMenu* menu) const;
    int _pButtonColumnCountDefault() const { return _buttonColoumns; }
    int _pButtonRowCountDefault() const { return _buttonRows; }
    /// What is left of a width beside a scroll bar.
    float BesideScrollBar(float width) const { return width - (_scrollBarWidth + TEXT_AREA_PADDING); }
    Colour Backdrop() const { return _blackPixel; }

    float _buttonSpacing = 5;
    float _scrollBarWidth = 20;
    Style _titleTextStyle{{.fontSize = 24, .alignment = Alignment::MIDDLE, .isRich = false}};
    Style _infoTextStyle{{.fontSize = 12}};
    Style _buttonTextStyle{{.fontSize = 14, .alignment = Alignment::MIDDLE, .isRich = false}};
    Skin _debugMenuSkin;
    Rect _infoTextDisplayArea;

    // ---- no direction pad reaches the menu

    bool IsDpadUIButtonPressed(const TovixDebugMenu::IDpadUIButton&) const { return false; }
    void OnRenderDpadUIButton(TovixDebugMenu::IDpadUIButton&, Rect) {}
    void OnDpadUIButtonsChanged(TovixDebugMenu&) {}

protected:
    void OnInitialise() override;

private:
    static constexpr float REFERENCE_SCREEN_HEIGHT = 768;

    void ShowMenu(MenuPtr menu);
    void RecalculateMenuSizes();
    void ScaleStyles(float scale);
    static Rect DecimaltoScreenRect(Rect shares);
    float GetButtonWidth(int columns) const;
    float GetButtonHeight() const;

    static inline PerRun<std::vector<MenuPtr>> _rootMenus;

    /// Shares of the screen.
    Rect _titleArea{0, 0, 1, 0.1f};
    Rect _infoDisplayArea{0, 0.1f, 1, 0.5f};
    Rect _buttonArea{0, 0.6f, 1, 0.4f};
    int _buttonColoumns = 6;
    int _buttonRows = 4;
    /// In seconds, for a tool that wants it.
    float _holdTimeToShowMenu = 0;

    Rect _menuTitleArea, _menuInfoDisplayArea, _menuButtonArea;
    MenuPtr _mainMenu;
    /// The top page is the last.
    std::vector<MenuPtr> _navigationStack;
    Colour _blackPixel{0, 0, 0, 1};
    /// The font sizes as the file gave them.
    float _titleTextFontHeight = -1, _infoTextFontHeight = -1, _buttonTextFont = -1;
    float _lastScreenWidth = -1, _lastScreenHeight = -1;

    FIELDS(TovixMonoSingleton<TovixDebugMenuManager>, _titleArea, _infoDisplayArea, _buttonArea, _buttonColoumns,
           _buttonRows, _holdTimeToShowMenu, _buttonSpacing, _scrollBarWidth, _titleTextStyle, _infoTextStyle,
           _buttonTextStyle, _debugMenuSkin)
};
