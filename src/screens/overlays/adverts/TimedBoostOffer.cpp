#include "screens/overlays/adverts/TimedBoostOffer.h"

#include "economy/buffs/BuffModifier.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/overlays/OverlayParts.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

REGISTER(TimedBoostOffer)

void TimedBoostOffer::OnCreate() {
    ScreenOverlayAdPlacementBase::OnCreate();
    CurrencyController::_OnGoldValueChanged->Add<&TimedBoostOffer::OnGoldValueChanged>(*this);
}

void TimedBoostOffer::ShowCafe() {
    if (GameController::_pCurrentCafeData()) OverlayParts::ShowCafe(_txtCafeName, _imgFlag, _imgCafe);
}

void TimedBoostOffer::ShowModifier(const BuffModifier& modifier) {
    Elements::SetText(_txtTime, DurationText(modifier));
    Elements::SetText(_txtMultiplier, "x" + OverlayParts::ShortestNumber(modifier._pMultiplier()));
}

void TimedBoostOffer::LayOut() {
    RebuildLayout(_rectCafeNameFlag);
    RebuildLayout(_rectTimeRemaining);
    RefreshGoldButtonsAndIcons();
}

std::string TimedBoostOffer::DurationText(const BuffModifier& modifier) {
    return GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(modifier._pDuration()));
}

void TimedBoostOffer::StartTimer(const BuffModifier& modifier) {
    TimedEventController::AddEventTimer(
        BuffModifierController::GetEventId(GameController::_pCurrentCafe(), modifier._pType()),
        static_cast<float>(modifier._pDuration()));
    OnApplicationPauseManager::RequestSave();
}
