#pragma once

#include <string_view>

#include "platform/frame/Routine.h"
#include "screens/ScreenBaseProject.h"

class ClipPlayer;

/// The base of the popups that sell something for real money.
class OfferPopup : public ScreenBaseProject {
public:
    /// Closes it with a sound; nothing while it is closing.
    void BtnOnDismiss();
    /// Plays the way out, once, and then ends the flow. A popup without clips cannot close.
    void CloseScreen();

    void OnCreate() override;

protected:
    static constexpr std::string_view ANIM_IN = "GenericPopup_In";
    static constexpr std::string_view ANIM_OUT = "GenericPopup_Out";

    void OnShowScreen() override;
    /// When it opens, and when the store connects while it is open.
    virtual void ShowOffer() {}

    /// Taps must not buy any more.
    bool _isClosingScreen = false;

private:
    Routine EndFlowAfterAnimation();
    void OnStoreConnected();

    Ref<ClipPlayer> _anim;

    FIELDS(ScreenBaseProject, _anim)
    HANDLERS(BtnOnDismiss, CloseScreen)
};
