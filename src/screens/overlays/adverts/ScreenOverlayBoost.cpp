/*
 * Runs the cash boost popup, where a video or a free press adds time to the current café's boost.
 * OnShowScreen looks up the modifier and the event id, and OnUpdate then reads the time left
 * through that id and redraws the bars and the offer. Both buttons end in GiveReward, which
 * extends the event up to the modifier's maximum, asks for a save and raises _OnRewardGiven. It
 * does not close the popup, and the next update shows the new time.
 */
#include "screens/overlays/adverts/ScreenOverlayBoost.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/helpers/ReplaceAll.h"
#include "economy/buffs/BuffModifier.h"
#include "economy/buffs/BuffModifierController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/Slider.h"
#include "screens/Elements.h"
#include "screens/overlays/OverlayParts.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "ui/PlainText.h"
#include "ui/widgets/AdButton.h"

REGISTER(ScreenOverlayBoost)

void ScreenOverlayBoost::OnCreate() {
    WithInstance::OnCreate();
    if (_adButton) _adButton->_OnPressed.Add<&ScreenOverlayBoost::OnAdButton>(*this);
    // Starts with the advert button on show, as OnExitScreen also leaves it.
    ToggleFreeButton(false);
}

// ---- showing

void ScreenOverlayBoost::OnShowScreen() {
    PopupScreen::OnShowScreen();
    const Ref<CafeData> cafe = GameController::_pCurrentCafeData();
    if (!cafe) return;

    constexpr auto TYPE = GameDefines::EBuffModifierType::MOD_2X_CASH_BOOST;
    // Clears the mark for a new showing, as OnAdButton ignores presses while it is set.
    _isAdShowing = false;
    _modifier = BuffModifierController::GetModifier(TYPE);
    // The id depends on the café, so it is worked out again at each showing.
    _eventId = BuffModifierController::GetEventId(cafe->_pCafe(), TYPE);
    if (_modifier) ShowModifier();
    Elements::SetSprite(_imgRestaurantFlag, cafe->_pFlag());
}

void ScreenOverlayBoost::OnExitScreen() {
    PopupScreen::OnExitScreen();
    ToggleFreeButton(false);
}

void ScreenOverlayBoost::ShowModifier() {
    // Both texts are blanked here, and ShowTimeLeft fills them at an update.
    _contentText->SetText("");
    _timeRemainingText->SetText("");
    for (const Ref<Slider>& bar : {_boostBar, _boostBarPotential}) {
        // The bars count in seconds, so the range must be set to the modifier's maximum before
        // ShowTimeLeft passes in seconds.
        bar->SetRange(0, static_cast<float>(_modifier->_pMax()));
        bar->SetValue(0);
    }
    _headerText->SetText(fmt::format("x{} {}", OverlayParts::ShortestNumber(_modifier->_pMultiplier()),
                                     Localise(LOCALISED_NODE_CASH_BOOST)));
}

void ScreenOverlayBoost::OnUpdate() {
    // ShowTimeLeft dereferences both of these without a test of its own.
    if (_modifier && GameController::_pCurrentCafeData()) ShowTimeLeft();
    OverlayParts::UpdateVideoShine(_buttonShine);
    PopupScreen::OnUpdate();
}

void ScreenOverlayBoost::ShowTimeLeft() {
    float secondsLeft = 0;
    const bool isRunning = BuffModifierController::TryGetEventModifierRemainingTime(_eventId, secondsLeft);
    if (isRunning) {
        _timeRemainingText->SetText(GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(secondsLeft)));
    } else {
        // Whatever the failed lookup left in the variable is dropped, so that the first bar is
        // empty and the second shows one whole boost.
        secondsLeft = 0;
    }
    _timeRemainingText->Object().SetActive(isRunning);
    Elements::SetActive(_gameObjectRemainingTime, isRunning);
    // The bars end at the cap.
    _boostBar->SetValue(secondsLeft);
    // The sum may pass the cap: with 3300 seconds left, a boost of 600 and a maximum of 3600 it is
    // 3900, while the bar's range stops at 3600.
    _boostBarPotential->SetValue(secondsLeft + static_cast<float>(_modifier->_pDuration()));

    // The name goes in last: the player may have put braces into it.
    const std::string offer = isRunning ? OfferToAdd(secondsLeft) : OfferToStart();
    _contentText->SetText("x" + ReplaceAll(offer, "{X}", AsPlainText(GameController::_pCurrentCafeData()->_pName())));
}

// Offers the whole duration in minutes: 600 seconds put 10 in place of {Y}.
std::string ScreenOverlayBoost::OfferToStart() const {
    const TimeSpan duration = TimeSpan::FromSeconds(_modifier->_pDuration());
    return ReplaceAll(Localise(LOCALISED_NODE_BOOST_INCOME), "{Y}",
                      OverlayParts::ShortestNumber(duration.TotalMinutes()));
}

std::string ScreenOverlayBoost::OfferToAdd(double secondsLeft) const {
    // Takes the smaller of a whole boost and the room under the cap. With a boost of 600 and a
    // maximum of 3600, 1000 seconds left offer 600 more, but 3300 left offer 300.
    const double seconds = std::min(_modifier->_pDuration(), _modifier->_pMax() - secondsLeft);
    return ReplaceAll(Localise(LOCALISED_NODE_BOOST_INCOME_ADD), "{Y}",
                      GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(seconds)));
}

// The two buttons take opposite states, so one replaces the other.
void ScreenOverlayBoost::ToggleFreeButton(bool isFree) {
    Elements::SetActive(_freeButton, isFree);
    Elements::SetActive(_adButton, !isFree);
}

// ---- buttons

void ScreenOverlayBoost::OnAdButton() {
    // A second press while a video is pending would ask for another one, so it is ignored.
    if (_isAdShowing || _isComplete) return;
    PlaySound("INTERACT");
    CameraController::OnUIButtonPressed();
    // Set before the video is asked for, because the callback clears it.
    _isAdShowing = true;
    OverlayParts::WatchVideo("Boost", "[ScreenOverlayBoost] BtnOnWatchAd: Failed to show ad",
                             Callback<bool>(*this, [this](bool isRewarded) {
                                 // Cleared whether or not the video earned a reward, so that the
                                 // player can try again.
                                 _isAdShowing = false;
                                 if (isRewarded) GiveReward(true);
                             }));
}

void ScreenOverlayBoost::GiveReward(bool didWatchAd) {
    if (_modifier) {
        // The maximum is passed along so that the stacked time is held to the cap that the bars
        // show.
        BuffModifierController::AddToEventModifier(_eventId, static_cast<float>(_modifier->_pDuration()),
                                                   static_cast<float>(_modifier->_pMax()));
    }
    // A free boost adds the same time but is neither reported as an advert nor marked through
    // SetHasBoostedCash.
    if (didWatchAd) {
        ProjectAnalyticsFacade::OnRewardAdRewarded(ProjectAnalyticsFacade::EAdPlacement::BOOST,
                                                   ProjectAnalyticsFacade::EAdBoostType::DOUBLE, 0);
        GameController::SetHasBoostedCash();
    }
    // Comes after the time is added, so that the save can include it.
    OnApplicationPauseManager::RequestSave();
    Elements::Play(_animSlider);
    _OnRewardGiven->Raise();
}

void ScreenOverlayBoost::BtnOnFree() {
    if (_isComplete) return;
    // False tells GiveReward that no video was watched.
    GiveReward(false);
    CameraController::OnUIButtonPressed();
}

void ScreenOverlayBoost::BtnOnClose() {
    // The close is skipped once the popup is complete, but the camera is still told of the press.
    if (!_isComplete) CloseScreen();
    CameraController::OnUIButtonPressed();
}

void ScreenOverlayBoost::OnInstantButtonAction() {
    PopupScreen::OnInstantButtonAction();
    PlaySound("INTERACT");
}
