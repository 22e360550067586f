#pragma once

#include <vector>

#include "platform/animation/Animator.h"
#include "platform/object/Event.h"
#include "platform/render/PoseClip.h"
#include "platform/world/FigureRenderer.h"

/// An animator that moves people: its states name movements of "look/clips.json". All figures on its object and below
/// it hold themselves as it says.
class FigureAnimator final : public Animator {
public:
    using Hand = FigureRenderer::Hand;

    /// Raised in every frame, once the movement is settled and before the hands are: the moment for HoldAt and
    /// LookAt.
    Event<> _OnPlaceHands;
    /// Stretches an arm towards a point of the world, in this frame. A weight of 0 leaves the movement as it is, 1
    /// points right there. While a hand holds something, the parameter "holding" is set.
    void HoldAt(Hand hand, Vec3 point, float weight);
    /// Turns the head towards a point of the world in the same way, no farther than a neck goes.
    void LookAt(Vec3 point, float weight);

    /// The joints' turns as they were last shown.
    const FigurePose& Pose() const { return _pose; }

    void OnEnable() override;

protected:
    float Length(const State& state) const override;
    bool IsLooping(const State& state) const override;
    void OnStateEntered(const State& state) override;
    void Show(const State& state, double time, float share) override;

private:
    void PoseFigures();
    Vec3 DirectionFrom(int joint, Vec3 point) const;

    const PoseClip* _movement = nullptr;
    /// As the movement has it, without the hands.
    FigurePose _moved;
    FigurePose _pose;
    bool _isHolding = false;
    bool _isLooking = false;
    std::vector<Ref<FigureRenderer>> _figures;

    FIELDS(Animator)
};
