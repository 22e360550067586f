/*
 * Passes the start of a movement to the Animator as a bool, and its end back to the screen. No
 * time is kept here: with no other tweener, the screen stays in its tween state until EndTweenIn
 * or EndTweenOut reaches it.
 */
#include "ui/screens/ScreenAnimator.h"

#include "platform/animation/Animator.h"
#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "ui/screens/ScreenBase.h"

REGISTER(ScreenAnimator)
REGISTER(ScreenAnimatorStateBehaviour)

namespace {
constexpr const char* SHOW = "SHOW";
}

void ScreenAnimator::OnCreate() {
    Component::OnCreate();
    _screen = Object().GetAbove<ScreenBase>();
    _animator = Get<Animator>();
}

void ScreenAnimator::BeginAutoTweenIn() { _animator->SetBool(SHOW, true); }
void ScreenAnimator::BeginAutoTweenOut() { _animator->SetBool(SHOW, false); }
void ScreenAnimator::ANIM_EVENT_EndTweenIn() { _screen->EndTweenIn(); }
void ScreenAnimator::ANIM_EVENT_EndTweenOut() { _screen->EndTweenOut(); }

// A movement should report its end once, by clip event or by this: a second report finds the
// screen idle again, which ScreenBase logs as an error.
void ScreenAnimatorStateBehaviour::OnStateExit(Animator& animator) {
    const Ref<ScreenAnimator> screen = animator.Get<ScreenAnimator>();
    if (!screen) {
        Log::Error("[ScreenAnimatorStateBehaviour] Expected ScreenAnimator component", animator.Description());
        return;
    }
    if (_animationType == EAnimationType::TWEEN_IN) screen->ANIM_EVENT_EndTweenIn();
    if (_animationType == EAnimationType::TWEEN_OUT) screen->ANIM_EVENT_EndTweenOut();
}
