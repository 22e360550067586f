#pragma once

#include <memory>
#include <string_view>

#include "core/singletons/WithInstance.h"
#include "screens/ScreenBaseProject.h"

class AdButton;
class ClipPlayer;
class Image;
class RichText;
class ScreenInOutAnimation;

/// Pays what the café has earned while the player was away: as it is, or multiplied after an advert. Without the
/// advert's reward, the player can still collect it as it is.
class ScreenOverlayOfflineEarnings final : public WithInstance<ScreenOverlayOfflineEarnings, ScreenBaseProject> {
public:
    static constexpr char AD_PLACEMENT[] = "OfflineEarnings";

    void OnBtnClaim();
    void OnAdButton();
    void OnBtnCollectBoosted();
    /// Collects, and opens the offer that raises the cap.
    void OnBtnHire();

    /// Answers what was paid.
    double GiveReward(Ref<UiRect> start, int multiplier);
    /// What has not been paid by now is not offered again.
    void CloseScreen();
    /// The earnings of the longest absence that pays. Turns the developers' switch off.
    static double DebugOverrideOfflineEarnings();

    void OnCreate() override;
    void OnUpdate() override;

private:
    static constexpr std::string_view DEBUG_LOG_PREFIX = "[ScreenOverlayOfflineEarnings] ";
    static constexpr char LOCALISED_NODE_COLLECT[] = "SHARED_BTN_COLLECT";
    static constexpr char LOCALISED_NODE_WATCH_AD_DESC[] = "OFFLINE_EARN_AD_WATCH_DESC";
    static constexpr char LOCALISED_NODE_OFFLINE_DURATION[] = "OFFLINE_EARN_DURATION";
    static constexpr char LOCALISED_NODE_LESS_THAN[] = "OFFLINE_EARN_LESS_THAN";
    static constexpr char LOCALISED_NODE_HR[] = "SHARED_HOUR";

    void OnShowScreen() override;
    void ShowAmounts();
    void ShowTimeAway();
    void ShowPanel(bool isAdWatched);
    bool IsBusy() const { return _isAdShowing || _isComplete; }
    void OnRewarded(double& collectedPlain);
    double Pay(Ref<UiRect> start, double amount);

    Ref<ClipPlayer> _anim;
    /// Where the notes start to fly, from each of the two panels.
    Ref<UiRect> _cashRect, _cash2Rect;
    Ref<UiRect> _mainPanel, _adWatchedPanel;
    Ref<UiRect> _scaleTransform;
    Ref<RichText> _txtRestaurant, _txtRestaurant2;
    Ref<Image> _imgRestaurantFlag, _imgRestaurant, _imgRestaurant2Flag, _imgRestaurant2;
    Ref<RichText> _txtAmount, _txtAmount2Small, _txtAmount2Big, _txtOffer, _txtAdButtonAmount;
    Ref<RichText> _txtTime, _txtAdWatched, _txtHoursCap;
    /// Filled as far as the absence has used up the cap.
    Ref<Image> _imgShareOfCap;
    Ref<AdButton> _adButton;
    Ref<SceneObject> _buttonShine;

    bool _isAdShowing = false;
    bool _isComplete = false;
    Ref<ScreenInOutAnimation> _screenAnimation;
    double _earningsRegular = 0;
    double _earningsAd = 0;
    /// What was collected of these earnings without an advert's reward. The network may still report one, which then
    /// pays the rest.
    std::shared_ptr<double> _collectedPlain;

    FIELDS(ScreenBaseProject, _anim, _cashRect, _cash2Rect, _mainPanel, _adWatchedPanel, _scaleTransform,
           _txtRestaurant, _txtRestaurant2, _imgRestaurantFlag, _imgRestaurant, _imgRestaurant2Flag, _imgRestaurant2,
           _txtAmount, _txtAmount2Small, _txtAmount2Big, _txtOffer, _txtAdButtonAmount, _txtTime, _txtAdWatched,
           _txtHoursCap, _imgShareOfCap, _adButton, _buttonShine)
    HANDLERS(OnBtnClaim, OnBtnCollectBoosted, OnBtnHire)
};
