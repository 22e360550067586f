#pragma once

#include <string_view>

#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"
#include "screens/overlays/adverts/AdvertPopup.h"
#include "services/analytics/ProjectAnalyticsFacade.h"

class Image;
class RichText;

/// The base of the four offers that tabs and mascot bring: a boost, money or gold for a video, most also for gold.
class ScreenOverlayAdPlacementBase : public AdvertPopup {
public:
    /// With the amount of money or gold. Not for what was bought with gold.
    static inline PerRun<Event<GameDefines::EBoostType, double>> _OnRewardClaimed;
    static inline PerRun<Event<>> _OnScreenClosed;

    /// Opens the offer of this kind. False when it is missing or open already.
    static bool TryShowOffer(GameDefines::EBoostType type);

    void BtnOnCollect();
    /// Nothing once the video was watched: its reward must be collected.
    void BtnOnClose();
    void PlayHapticAndAudio();

protected:
    ScreenOverlayAdPlacementBase(std::string_view className, std::string_view placement);

    void OnShowScreen() override;
    void OnExitScreen() override;
    virtual void GiveReward(bool isFromWatchingAd) = 0;

    void ShowGoldCost(double cost, const Ref<RichText>& label);
    bool CanAffordGoldCost() const;
    /// Gives button and coin the look of what can be afforded, or cannot. Whether it responds is left as it is.
    void ShowGoldButton(const Ref<Button>& button, const Ref<Image>& coin) const;
    /// Nothing without enough gold.
    void BuyWithGold(GameDefines::EDeductCurrencyReason reason);
    static void Report(bool isFromWatchingAd, ProjectAnalyticsFacade::EAdPlacement placement,
                       ProjectAnalyticsFacade::EAdBoostType boostType, double amount);
    static void RebuildLayout(const Ref<UiRect>& rect);

    Ref<UiRect> _rectTimeRemaining;
    Ref<Button> _btnCollect;

private:
    void ShowPanel(bool isAdWatched) final;
    void PayForVideo() final;

    GameDefines::EBoostType _type = GameDefines::EBoostType::SPEED_BOOST;
    Ref<UiRect> _rectContentTextIcon;
    Ref<SceneObject> _mainPanel, _adWatchedPanel;
    double _costGold = 0;

    FIELDS(AdvertPopup, _type, _rectContentTextIcon, _rectTimeRemaining, _btnCollect, _mainPanel, _adWatchedPanel,
           _costGold)
    HANDLERS(BtnOnCollect, BtnOnClose, PlayHapticAndAudio)
};
