#include "platform/animation/FigureAnimator.h"

#include "platform/animation/PoseLibrary.h"
#include "platform/object/Registration.h"

REGISTER(FigureAnimator)

namespace {
const int HOLDING = Condition::Id("holding");
}

void FigureAnimator::OnEnable() {
    Animator::OnEnable();
    _figures = Object().GetAllBelow<FigureRenderer>(SceneObject::Which::ALL);
}

float FigureAnimator::Length(const State& state) const {
    return _movement ? _movement->Length() : Animator::Length(state);
}

bool FigureAnimator::IsLooping(const State& state) const {
    return _movement ? _movement->IsLooping() : Animator::IsLooping(state);
}

void FigureAnimator::OnStateEntered(const State& state) {
    Animator::OnStateEntered(state);
    _movement = state.pose.empty() ? nullptr : PoseLibrary::Find(state.pose);
}

void FigureAnimator::Show(const State& state, double time, float share) {
    Animator::Show(state, time, share);
    if (!_movement) return;
    FigurePose wanted;
    _movement->Apply(static_cast<float>(time), wanted);
    if (share < 1) {
        for (std::size_t i = 0; i < FigureRenderer::People().joints.size(); ++i) {
            wanted.turns[i] = Blend(_moved.turns[i], wanted.turns[i], share);
        }
        wanted.shift = Blend(_moved.shift, wanted.shift, share);
    }
    _moved = _pose = wanted;
    PoseFigures();

    _isHolding = false;
    _OnPlaceHands.Raise();
    SetBool(HOLDING, _isHolding);
    if (_isHolding) PoseFigures();
}

void FigureAnimator::PoseFigures() {
    for (const Ref<FigureRenderer>& figure : _figures) {
        if (figure && figure->IsActiveAndEnabled()) figure->SetPose(_pose);
    }
}

void FigureAnimator::HoldAt(Hand hand, Vec3 point, float weight) {
    const Figure& people = FigureRenderer::People();
    const int arm = people.Find(hand == Hand::LEFT ? "armL" : "armR");
    const auto figure =
        std::ranges::find_if(_figures, [](const auto& one) { return one && one->IsActiveAndEnabled(); });
    if (weight <= 0 || arm < 0 || figure == _figures.end()) return;
    _isHolding = true;
    const Figure::Joint& joint = people.joints[static_cast<std::size_t>(arm)];
    const Mat4 body = (*figure)->JointPlace(people.joints[static_cast<std::size_t>(joint.parent)].name);
    const Vec3 towards = Normalised(Vec3(glm::inverse(body) * Vec4(point, 1)) - joint.offset);
    if (towards == Vec3(0)) return;
    // At rest an arm hangs down from its joint.
    Quat& turn = _pose.turns[static_cast<std::size_t>(arm)];
    turn = Blend(turn, glm::rotation(-UP, towards), weight);
}
