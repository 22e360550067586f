#pragma once

#include "platform/animation/StateBehaviour.h"
#include "platform/base/Enum.h"
#include "platform/object/Component.h"
#include "ui/screens/IScreenTweener.h"

class Animator;
class ScreenBase;

/// Lets the state machine beside it bring its screen in and out. The machine is told by its parameter "SHOW", and says
/// itself when it has done: by an event in its clip, or by a ScreenAnimatorStateBehaviour.
class ScreenAnimator final : public Component, public IScreenTweener {
public:
    bool _pIsAutoTweenIn() const override { return _isAutoTweenIn; }
    bool _pIsAutoTweenOut() const override { return _isAutoTweenOut; }
    float _pAutoTweenInDuration() const override { return -1; }
    float _pAutoTweenOutDuration() const override { return -1; }
    bool _pIsAutoTweenOutBlocking() const override { return _isAutoTweenOutBlocking; }
    bool _pIsTweeningIn() const override { return false; }
    bool _pIsTweeningOut() const override { return false; }
    void BeginAutoTweenIn() override;
    void BeginAutoTweenOut() override;
    void ForceEndTween() override {}

    void ANIM_EVENT_EndTweenIn();
    void ANIM_EVENT_EndTweenOut();

    void OnCreate() override;

private:
    bool _isAutoTweenIn = true;
    bool _isAutoTweenOut = true;
    bool _isAutoTweenOutBlocking = true;
    Ref<ScreenBase> _screen;
    Ref<Animator> _animator;

    FIELDS(Component, _isAutoTweenIn, _isAutoTweenOut, _isAutoTweenOutBlocking)
    HANDLERS(ANIM_EVENT_EndTweenIn, ANIM_EVENT_EndTweenOut)
};

/// On a state of such a machine: leaving it ends the screen's movement.
class ScreenAnimatorStateBehaviour final : public StateBehaviour {
public:
    MEMBER_ENUM(EAnimationType, NULL_ = 0, TWEEN_IN = 1, TWEEN_OUT = 2)

    void OnStateExit(Animator& animator) override;

private:
    EAnimationType _animationType = EAnimationType::NULL_;

    FIELDS(StateBehaviour, _animationType)
};
