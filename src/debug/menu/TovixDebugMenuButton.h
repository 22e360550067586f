#pragma once

#include <functional>
#include <memory>
#include <string>

#include "debug/menu/TovixDebugMenu.h"
#include "platform/base/Maths.h"

/// A button of a debug page. It runs an action or opens another page. TovixDebugMenu::AddButton makes them.
class TovixDebugMenuButton : public TovixDebugMenu::IDpadUIButton {
public:
    /// One of several things to press inside a button.
    class DpadUINestedButton final : public TovixDebugMenu::IDpadUIButton {
    public:
        DpadUINestedButton(TovixDebugMenuButton& parentButton, const std::string& nestedId)
            : _parentButton(parentButton), _buttonId(parentButton._pButtonId() + "_" + nestedId) {}

        TovixDebugMenu& _pMenu() const override { return _parentButton._pMenu(); }
        const std::string& _pButtonId() const override { return _buttonId; }
        void SetRect(Rect rect) override { _rect = rect; }
        Rect _pRect() const override { return _rect; }

    private:
        TovixDebugMenuButton& _parentButton;
        std::string _buttonId;
        Rect _rect;
    };

    TovixDebugMenuButton(TovixDebugMenu& parentMenu, std::string buttonText, TovixDebugMenu::Action onPress);
    /// The label is asked for whenever the page is shown, and after each press.
    TovixDebugMenuButton(TovixDebugMenu& parentMenu, TovixDebugMenu::TextFunction getButtonText,
                         TovixDebugMenu::Action onPress);
    TovixDebugMenuButton(TovixDebugMenu& parentMenu, std::shared_ptr<TovixDebugMenu> navigateToOnPress);

    virtual std::string ToString() const;
    virtual void OnShow() { RefreshButtonText(); }
    virtual void OnGUI(int buttonIndex);
    void RefreshButtonText();
    /// What a click does.
    void Press();

    TovixDebugMenu& _pMenu() const override { return _parentMenu; }
    const std::string& _pButtonId() const override { return _buttonId; }
    void SetRect(Rect rect) override { _buttonRect = rect; }
    Rect _pRect() const override { return _buttonRect; }

    std::string _buttonText;
    TovixDebugMenu::TextFunction _getButtonText;
    /// With both, only the action runs.
    TovixDebugMenu::Action _onPress;
    std::shared_ptr<TovixDebugMenu> _navigateToOnPress;

private:
    explicit TovixDebugMenuButton(TovixDebugMenu& parentMenu);

    TovixDebugMenu& _parentMenu;
    std::string _buttonId;
    Rect _buttonRect;
};
