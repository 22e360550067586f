/*
 * Copies the place of a figure's joint to its own object, once when it is enabled and again in
 * each late update.
 */
#include "platform/world/JointFollower.h"

#include "platform/base/Log.h"
#include "platform/object/Registration.h"

REGISTER(JointFollower)

void JointFollower::OnEnable() {
    Component::OnEnable();
    if (!_figure) _figure = Object().GetAbove<FigureRenderer>();
    if (!_figure) Log::Error("There is no figure to hold it", Description());
    Follow();
}

void JointFollower::OnLateUpdate() { Follow(); }

void JointFollower::Follow() {
    if (!_figure) return;
    const Mat4 joint = _figure->JointPlace(_joint);
    // Normalised because a scaled figure leaves its scale in the columns, and quat_cast needs a
    // pure rotation.
    const Mat3 axes(glm::normalize(Vec3(joint[0])), glm::normalize(Vec3(joint[1])), glm::normalize(Vec3(joint[2])));
    Object().SetPosition(Vec3(joint * Vec4(_at, 1)));
    Object().SetRotation((_isUpright ? _figure->Object().Rotation() : glm::quat_cast(axes)) * FromEuler(_turn));
}
