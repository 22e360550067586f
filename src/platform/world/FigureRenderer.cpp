/*
 * Turns a pose into one matrix for each joint and sends these to the renderer instead of the
 * object's matrix alone. SetPose only stores the pose and marks the joints as stale; Joints works
 * them out on the next request, and Place and JointPlace put the object's matrix in front.
 * MarkMoved has Place called again even when the object stands still.
 */
#include "platform/world/FigureRenderer.h"

#include "platform/object/Registration.h"
#include "platform/render/ModelLibrary.h"
#include "platform/world/WorldView.h"

REGISTER(FigureRenderer)

namespace {
/// From the shoulder down to the middle of the hand.
constexpr Vec3 HAND{0, -0.35f, 0};
}  // namespace

const Figure& FigureRenderer::People() { return WorldView::Models().People(); }

void FigureRenderer::SetPose(const FigurePose& pose) {
    _pose = pose;
    _areJointsFresh = false;
    MarkMoved();
}

const std::array<Mat4, Figure::MAX_JOINTS>& FigureRenderer::Joints() const {
    if (!_areJointsFresh) _pose.Place(People(), Mat4(1), _joints);
    _areJointsFresh = true;
    return _joints;
}

std::span<Mat4> FigureRenderer::MoveJoints() {
    // Brings stale joints up to date first. With the flag set, later reads keep what the caller
    // writes here, until the next SetPose.
    Joints();
    MarkMoved();
    return {_joints.data(), People().joints.size()};
}

Mat4 FigureRenderer::JointPlace(std::string_view joint) const {
    const int index = People().Find(joint);
    return index < 0 ? Object().WorldMatrix() : Object().WorldMatrix() * Joints()[static_cast<std::size_t>(index)];
}

Mat4 FigureRenderer::HandPlace(Hand hand) const {
    return glm::translate(JointPlace(hand == Hand::LEFT ? "armL" : "armR"), HAND);
}

void FigureRenderer::Place(WorldRenderer& renderer, WorldRenderer::Id drawn, const Mat4& at) {
    std::array<Mat4, Figure::MAX_JOINTS> world;
    const std::size_t count = People().joints.size();
    for (std::size_t i = 0; i < count; ++i) world[i] = at * Joints()[i];
    renderer.MoveJoints(drawn, {world.data(), count});
}
