/*
 * Keeps the season tab's countdown and visibility in step with the game, and on a press leaves the
 * current café for the seasonal one. A frame either hides the tab outright while the lesson is
 * incomplete, or refreshes the time and fades towards shown or hidden. Both paths end in SetLook,
 * which keeps opacity, usability and particles together.
 */
#include "screens/hud/ScreenLayerLaplandTab.h"

#include <cmath>

#include "cafe/CafeController.h"
#include "flow/TimedEventController.h"
#include "flow/map/MapController.h"
#include "gamedata/GlobalDefines.h"
#include "platform/io/DateTime.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/RichText.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "tutorial/FtueController.h"

REGISTER(ScreenLayerLaplandTab)

namespace {
constexpr auto SEASON_LESSON = FtueModuleBase::EModuleType::LAPLAND;
}

void ScreenLayerLaplandTab::OnPressed() {
    if (!FtueController::IsFtueModuleComplete(SEASON_LESSON)) {
        // The lesson need not wait any longer.
        TimedEventController::RemoveEventTimer("DM" + EnumText(SEASON_LESSON));
        return;
    }
    MapController::_pForceLoadLaplandCafe(true);
    if (const Ref<ScreenCafeRoot> root = ScreenCafeRoot::_pInstance()) root->RemoveLayer(*this);
    CafeController::ExitCafe();
    PlaySound("INTERACT");
}

void ScreenLayerLaplandTab::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    if (!_timerText) return;
    if (!FtueController::IsFtueModuleComplete(SEASON_LESSON)) return SetLook(0, false);
    ShowTimeLeft();
    Fade(IsBaseScreenOnTop() && !FtueController::_pIsFtueModuleActive());
}

void ScreenLayerLaplandTab::ShowTimeLeft() {
    float seconds = 0;
    // With no timer, or no time left on it, the last text stays.
    if (TimedEventController::TryGetEventTime(GlobalDefines::LAPLAND_CAFE_EVENT_ID, seconds) && seconds > 0)
        _timerText->SetText(GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(seconds)));
}

void ScreenLayerLaplandTab::Fade(bool isVisible) {
    /// The share of the remaining way in each frame, and what the eye takes for the end.
    constexpr float FADE_SPEED = 0.25f, NEAR_ENOUGH = 0.004f;
    const float target = isVisible ? 1 : 0;
    // At the target nothing more is set. This relies on the last step landing on it exactly.
    if (_canvasGroup->Alpha() == target) return;
    // From 0 towards 1 the steps give 0.25, 0.4375, 0.578 and so on. The twentieth would leave
    // about 0.003, so it becomes 1.
    const float alpha = Blend(_canvasGroup->Alpha(), target, FADE_SPEED);
    SetLook(std::abs(alpha - target) < NEAR_ENOUGH ? target : alpha, isVisible);
}

void ScreenLayerLaplandTab::SetLook(float alpha, bool isUsable) {
    _canvasGroup->SetAlpha(alpha);
    _canvasGroup->SetInteractable(isUsable);
    _canvasGroup->SetTakesPresses(isUsable);
    if (_particleSystemObj) _particleSystemObj->SetActive(isUsable);
}
