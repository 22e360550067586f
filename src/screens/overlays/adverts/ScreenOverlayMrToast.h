#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/ScreenBaseProject.h"

class RichText;

/// The mascot's own offer: a fixed sum of money for a video. Nothing opens it: he brings the tabs' offers instead.
class ScreenOverlayMrToast final : public WithInstance<ScreenOverlayMrToast, ScreenBaseProject> {
public:
    void OnBtnAd();
    void GiveReward();
    void CloseScreen();

    void OnCreate() override;

private:
    static constexpr float CLOSE_SECONDS = 0.5f;

    void OnShowScreen() override;
    void OnAdOver(bool isRewarded);
    void OnExitCafe(GameDefines::ECafe) { EndIfShowing(); }
    void EndIfShowing();

    Ref<RichText> _moneyText;
    /// Holds the sum, and follows its width.
    Ref<UiRect> _cashRect;
    Ref<UiRect> _mainPanel;
    double _rewardAmount = 0;

    bool _isAdShowing = false, _isComplete = false;

    FIELDS(ScreenBaseProject, _moneyText, _cashRect, _mainPanel, _rewardAmount)
    HANDLERS(OnBtnAd, CloseScreen)
};
