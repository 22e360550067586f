#pragma once

#include "gamedata/GameDefines.h"
#include "platform/object/Component.h"

class MrToast;
class UiRect;

/// Sends the mascot across its own rectangle now and then, and opens an offer when he is tapped.
class ToastManager final : public Component {
public:
    /// The wait for the first flight begins.
    void Initialise();
    void ShowMrToast();
    /// The wait between two flights begins.
    void ResetToast();

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    void OnExitCafe(GameDefines::ECafe) { ResetToast(); }
    void OnToastPressed();
    void OnRewardClaimed(GameDefines::EBoostType type, double amount);
    void StopWaitingForClaim();

    Ref<MrToast> _toast;

    Ref<UiRect> _rectTransform;
    /// Seconds to the next flight.
    float _intervalTime = 0;
    bool _isToastOnScreen = false;

    FIELDS(Component, _toast)
};
