/*
 * Offers one of two timed modifiers, a plain speed boost or a rush hour, for a video or for gold.
 * The speed gauge feature decides both which modifier is looked up and which texts and picture go
 * with it. OnShowScreen keeps the modifier in _modifier, where the text methods and GiveReward
 * read it afterwards.
 */
#include "screens/overlays/adverts/ScreenOverlayAdPlacementSpeedBoost.h"

#include <fmt/format.h>

#include "core/helpers/ReplaceAll.h"
#include "economy/buffs/BuffModifier.h"
#include "economy/buffs/BuffModifierController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/BoostData.h"
#include "gamedata/FeatureController.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "screens/overlays/OverlayParts.h"

REGISTER(ScreenOverlayAdPlacementSpeedBoost)

GameDefines::EBuffModifierType ScreenOverlayAdPlacementSpeedBoost::ModifierType() {
    using enum GameDefines::EBuffModifierType;
    // OnShowScreen tests the same feature for its texts and pictures; the two tests must agree, or
    // the screen would describe another modifier than the one it starts.
    return FeatureController::IsFeatureSpeedBoostMeter() ? MOD_RUSH_HOUR : MOD_MOVEMENT_SPEED_BOOST;
}

void ScreenOverlayAdPlacementSpeedBoost::OnShowScreen() {
    TimedBoostOffer::OnShowScreen();
    // This must come before the text methods, which dereference _modifier without a test.
    _modifier = BuffModifierController::GetModifier(ModifierType());
    if (!_modifier) return;

    ShowCafe();
    if (const Ref<BoostData> data = GameController::_pBoostData())
        ShowGoldCost(data->_pSpeedBoostSkipGoldCost(), _txtGoldAmount);
    ShowModifier(*_modifier);
    const bool hasGauge = FeatureController::IsFeatureSpeedBoostMeter();
    if (hasGauge) {
        ShowRushHourTexts();
    } else {
        ShowSpeedBoostTexts();
    }
    // The pictures are switched as a pair, so exactly one of them is active; if either is missing,
    // both stay as they are.
    if (_clock && _gauge) {
        _clock->SetActive(!hasGauge);
        _gauge->SetActive(hasGauge);
    }
    LayOut();
}

void ScreenOverlayAdPlacementSpeedBoost::ShowSpeedBoostTexts() {
    // The same number goes into the title and the description: a multiplier written as "2" gives a
    // title that begins with "x2" and replaces {X} by 2.
    const std::string multiplier = OverlayParts::ShortestNumber(_modifier->_pMultiplier());
    Elements::SetText(_headerText, fmt::format("x{} {}", multiplier, Localise(LOCALISED_NODE_SPEED_BOOST)));
    Elements::SetText(_descText, ReplaceAll(Localise(LOCALISED_NODE_SPEED_BOOST_DESC), "{X}", multiplier));
}

void ScreenOverlayAdPlacementSpeedBoost::ShowRushHourTexts() {
    Elements::SetText(_headerText, Localise(LOCALISED_NODE_RUSH_HOUR));
    Elements::SetText(_descText, Localise(LOCALISED_NODE_SPEED_INC) + " " + DurationText(*_modifier));
}

void ScreenOverlayAdPlacementSpeedBoost::RefreshGoldButtonsAndIcons() {
    TimedBoostOffer::RefreshGoldButtonsAndIcons();
    // Runs after the base's refresh, so the setting made here is the one that stands.
    if (_btnGold) _btnGold->SetInteractable(CanAffordGoldCost());
}

void ScreenOverlayAdPlacementSpeedBoost::BtnOnGetGold() {
    CameraController::OnUIButtonPressed();
    BuyWithGold(GameDefines::EDeductCurrencyReason::SPEED_BOOST);
}

void ScreenOverlayAdPlacementSpeedBoost::GiveReward(bool isFromWatchingAd) {
    // Starts the modifier that was found when the screen was shown, without a new lookup.
    if (_modifier) StartTimer(*_modifier);
    Report(isFromWatchingAd, ProjectAnalyticsFacade::EAdPlacement::SPEED_BOOST,
           ProjectAnalyticsFacade::EAdBoostType::DOUBLE, 0);
}
