#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/overlays/adverts/TimedBoostOffer.h"

/// Offers faster staff for a while; in a game with the speed gauge, a rush hour.
class ScreenOverlayAdPlacementSpeedBoost final
    : public WithInstance<ScreenOverlayAdPlacementSpeedBoost, TimedBoostOffer> {
public:
    ScreenOverlayAdPlacementSpeedBoost() : WithInstance("ScreenOverlayAdPlacementSpeedBoost", "SpeedBoost") {}

    /// The modifier that it offers, which depends on whether the game has the speed gauge.
    static GameDefines::EBuffModifierType ModifierType();

    void BtnOnGetGold();

private:
    static constexpr char LOCALISED_NODE_SPEED_BOOST_DESC[] = "AD_SPEED_BOOST_DESC";
    static constexpr char LOCALISED_NODE_SPEED_INC[] = "AD_SPEED_BOOST_INC_SPEED";
    static constexpr char LOCALISED_NODE_SPEED_BOOST[] = "SHARED_SPEED_BOOST";
    static constexpr char LOCALISED_NODE_RUSH_HOUR[] = "AD_RUSH_HOUR";

    void OnShowScreen() override;
    void ShowSpeedBoostTexts();
    void ShowRushHourTexts();
    void RefreshGoldButtonsAndIcons() override;
    void GiveReward(bool isFromWatchingAd) override;

    Ref<RichText> _headerText, _descText;
    /// The pictures of the plain boost and of the rush hour.
    Ref<SceneObject> _clock, _gauge;

    Ref<BuffModifier> _modifier;

    FIELDS(TimedBoostOffer, _headerText, _descText, _clock, _gauge)
    HANDLERS(BtnOnGetGold)
};
