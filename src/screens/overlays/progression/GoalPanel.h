#pragma once

#include "platform/base/PerRun.h"
#include "platform/frame/Tween.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class ClipPlayer;
class Goal;
class GoalView;
class UiRect;

/// One line of the goals list. A press takes the player to where its goal can be done.
class GoalPanel final : public Component {
public:
    static constexpr float SLIDE_SECONDS = 0.5f;

    static inline PerRun<Event<>> _OnPressed;

    void Setup(Ref<Goal> goal);
    void AnimateOut();
    void AnimateIn();
    /// Back in its place at once.
    void StopSliding();
    void OnPressed();

private:
    void SlideTo(float x, bool isPinnedAfterwards);

    /// Any line is sliding.
    static inline PerRun<bool> _isAnimating;

    Ref<GoalView> _view;
    Ref<UiRect> _contentRect;
    /// Holds the slip to the board, and snaps on when a new one has arrived.
    Ref<ClipPlayer> _pin;
    /// Only on goals that a press leads to.
    Ref<SceneObject> _arrow;

    Ref<Goal> _goal;
    Tween _slide;

    FIELDS(Component, _view, _contentRect, _pin, _arrow)
    HANDLERS(OnPressed)
};
