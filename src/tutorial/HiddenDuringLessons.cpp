/*
 * Moves a group's alpha towards shown or hidden each frame, depending on whether a lesson is
 * active.
 */
#include "tutorial/HiddenDuringLessons.h"

#include <algorithm>

#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/CanvasGroup.h"
#include "tutorial/FtueController.h"

REGISTER(HiddenDuringLessons)

void HiddenDuringLessons::OnCreate() {
    Component::OnCreate();
    _group = Get<CanvasGroup>();
}

void HiddenDuringLessons::OnUpdate() {
    Component::OnUpdate();
    const bool isShown = !FtueController::_pIsFtueModuleActive();
    // Unscaled time keeps the fade going when the game is slowed or paused; a 0.05 s frame moves
    // alpha by 0.2.
    const float step = Clock::UnscaledDelta() / FADE_SECONDS;
    _group->SetAlpha(std::clamp(_group->Alpha() + (isShown ? step : -step), 0.0f, 1.0f));
    _group->SetTakesPresses(isShown);
}
