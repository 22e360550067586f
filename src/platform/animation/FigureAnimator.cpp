#include "platform/animation/FigureAnimator.h"

#include "platform/animation/PoseLibrary.h"
#include "platform/object/Registration.h"

REGISTER(FigureAnimator)

namespace {
const int HOLDING = Condition::Id("holding");
/// In degrees, to either side.
constexpr float MAX_HEAD_TURN = 70;
constexpr float MAX_NOD = 35;
}  // namespace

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

    _isHolding = _isLooking = false;
    _OnPlaceHands.Raise();
    SetBool(HOLDING, _isHolding);
    if (_isHolding || _isLooking) PoseFigures();
}

void FigureAnimator::PoseFigures() {
    for (const Ref<FigureRenderer>& figure : _figures) {
        if (figure && figure->IsActiveAndEnabled()) figure->SetPose(_pose);
    }
}

/// In the space of the joint's parent; zero when there is no such joint, or no figure shows.
Vec3 FigureAnimator::DirectionFrom(int joint, Vec3 point) const {
    const auto figure =
        std::ranges::find_if(_figures, [](const auto& one) { return one && one->IsActiveAndEnabled(); });
    if (joint < 0 || figure == _figures.end()) return Vec3(0);
    const std::vector<Figure::Joint>& joints = FigureRenderer::People().joints;
    const Figure::Joint& own = joints[static_cast<std::size_t>(joint)];
    const Mat4 parent = (*figure)->JointPlace(joints[static_cast<std::size_t>(own.parent)].name);
    return Normalised(Vec3(glm::inverse(parent) * Vec4(point, 1)) - own.offset);
}

void FigureAnimator::HoldAt(Hand hand, Vec3 point, float weight) {
    if (weight <= 0) return;
    const int arm = FigureRenderer::People().Find(hand == Hand::LEFT ? "armL" : "armR");
    const Vec3 towards = DirectionFrom(arm, point);
    if (towards == Vec3(0)) return;
    _isHolding = true;
    // At rest an arm hangs down from its joint.
    Quat& turn = _pose.turns[static_cast<std::size_t>(arm)];
    turn = Blend(turn, glm::rotation(-UP, towards), weight);
}

void FigureAnimator::LookAt(Vec3 point, float weight) {
    if (weight <= 0) return;
    const int head = FigureRenderer::People().Find("head");
    const Vec3 towards = DirectionFrom(head, point);
    if (towards == Vec3(0)) return;
    _isLooking = true;
    const float nod = glm::degrees(std::atan2(-towards.y, std::hypot(towards.x, towards.z)));
    const float side = glm::degrees(std::atan2(towards.x, towards.z));
    const Vec3 degrees(glm::clamp(nod, -MAX_NOD, MAX_NOD), glm::clamp(side, -MAX_HEAD_TURN, MAX_HEAD_TURN), 0);
    Quat& turn = _pose.turns[static_cast<std::size_t>(head)];
    turn = Blend(turn, FromEuler(degrees), weight);
}
