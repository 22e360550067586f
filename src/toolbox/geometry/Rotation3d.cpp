#include "toolbox/geometry/Rotation3d.h"

#include <fmt/format.h>

#include "platform/object/SceneObject.h"
#include "toolbox/geometry/VectorMaths.h"
#include "toolbox/geometry/VectorParts.h"

namespace TovixEngine {

Rotation3d::Rotation3d(const SceneObject& transform) : Rotation3d(transform.Rotation()) {}

void Rotation3d::_pQuaternion(Quat rotation) {
    _quat = rotation;
    UpdateAxes();
}

void Rotation3d::UpdateAxes() { MathHelper::GetAxesFromQuaternion(_quat, _right, _up, _forward); }

void Rotation3d::_pRight(Vec3 value) {
    const Vec3 forward = glm::cross(value, _up);
    _pQuaternion(LookRotation(forward, glm::cross(forward, value)));
}

void Rotation3d::_pUp(Vec3 value) { _pQuaternion(LookRotation(glm::cross(_right, value), value)); }

void Rotation3d::_pForward(Vec3 value) { _pQuaternion(LookRotation(value, _up)); }

Vec3 Rotation3d::operator[](int axis) const {
    const Vec3 axes[] = {_right, _up, _forward};
    return axis >= 0 && axis < 3 ? axes[axis] : Vec3(0);
}

float Rotation3d::At(int axis, int component) const { return VectorParts::At((*this)[axis], component); }

std::string Rotation3d::ToString() const {
    using VectorParts::ToString;
    return fmt::format("[{0},{1},{2}]", ToString(_right), ToString(_up), ToString(_forward));
}

}  // namespace TovixEngine
