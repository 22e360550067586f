#pragma once

#include <string_view>

#include "screens/ScreenBaseProject.h"

class ClipPlayer;

/// A popup that plays its own way in and out, and locks the café's camera meanwhile. Its flow ends when the way out has
/// been played.
class PopupScreen : public ScreenBaseProject {
public:
    const Ref<Button>& _pCloseButton() const { return _closeButton; }

    /// Closes it with a sound; nothing while it is closing.
    void OnClickCloseBtn();
    virtual void CloseScreen();

    void OnUpdate() override;

protected:
    static constexpr std::string_view SCREEN_ANIMATION_IN = "GenericPopup_In";
    static constexpr std::string_view SCREEN_ANIMATION_OUT = "GenericPopup_Out";

    void OnShowScreen() override;

    /// Without one the popup comes and goes at once.
    Ref<ClipPlayer> _screenAnim;
    Ref<Button> _closeButton;
    /// It is closing: buttons that pay or cost something must not act any more.
    bool _isComplete = false;

    FIELDS(ScreenBaseProject, _screenAnim, _closeButton)
    HANDLERS(OnClickCloseBtn, CloseScreen)
};
