#pragma once

#include <optional>
#include <string>

#include "gamedata/GameDefines.h"
#include "screens/PopupScreen.h"

class AdButton;

/// A popup that offers something for a video, and hands it over with a collect button afterwards.
///
/// What was earned is saved until it is collected. If the game ends before that, the popup comes back with its café.
class AdvertPopup : public PopupScreen {
public:
    void OnAdButton();
    void CloseScreen() override;

    void OnCreate() override;
    void OnUpdate() override;

protected:
    /// The error line is logged when a video is refused.
    AdvertPopup(std::string placement, std::string refusalError);

    void OnShowScreen() override;
    /// The offer, or the collect button in its place.
    virtual void ShowPanel(bool isAdWatched) = 0;
    /// Pays for one video. Also called when the popup has closed and the network reports the reward late.
    virtual void PayForVideo() = 0;

    /// Pays what was earned, once, and closes.
    void Collect();
    bool IsRewardWaiting() const { return _isRewardWaiting; }
    /// What was promised for a video that has been watched, but not collected.
    std::optional<double> UncollectedAmount() const;

    /// Money or gold; nothing for a boost.
    double _rewardAmount = 0;
    /// The café that was open when the popup was shown.
    GameDefines::ECafe _cafe = GameDefines::ECafe::NULL_;

private:
    void OnAdOver(bool isRewarded);
    void OnEnterCafe(GameDefines::ECafe cafe);

    std::string _placement, _refusalError;
    Ref<AdButton> _adButton;
    Ref<SceneObject> _buttonShine;

    bool _isAdShowing = false;
    bool _isRewardWaiting = false;

    FIELDS(PopupScreen, _rewardAmount, _adButton, _buttonShine)
};
