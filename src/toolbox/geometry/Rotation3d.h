#pragma once

#include <string>

#include "platform/base/Maths.h"

class SceneObject;

namespace TovixEngine {

/// A rotation that keeps its three axes at hand, so that turning a vector costs three scaled additions.
class Rotation3d {
public:
    /// All zero, and no rotation yet: set one, or call SetIdentity.
    Rotation3d() = default;
    explicit Rotation3d(Quat rotation) { _pQuaternion(rotation); }
    /// Its rotation in the world.
    explicit Rotation3d(const SceneObject& transform);
    void SetIdentity() { _pQuaternion(NO_TURN); }

    Quat _pQuaternion() const { return _quat; }
    void _pQuaternion(Quat rotation);

    // Setting an axis turns the other two along: up stays as near to what it was as it can, or right when up is set.
    Vec3 _pRight() const { return _right; }
    void _pRight(Vec3 value);
    Vec3 _pUp() const { return _up; }
    void _pUp(Vec3 value);
    Vec3 _pForward() const { return _forward; }
    void _pForward(Vec3 value);
    /// Right, up and forward for 0, 1 and 2, else zero.
    Vec3 operator[](int axis) const;
    /// One number of an axis. Throws std::out_of_range for a component that vectors do not have.
    float At(int axis, int component) const;

    Vec3 RotateVector(Vec3 v) const { return v.x * _right + v.y * _up + v.z * _forward; }
    Vec3 InverseRotateVector(Vec3 v) const {
        return v.x * _pTransposedRight() + v.y * _pTransposedUp() + v.z * _pTransposedForward();
    }

    std::string ToString() const;

private:
    void UpdateAxes();
    Vec3 _pTransposedRight() const { return {_right.x, _up.x, _forward.x}; }
    Vec3 _pTransposedUp() const { return {_right.y, _up.y, _forward.y}; }
    Vec3 _pTransposedForward() const { return {_right.z, _up.z, _forward.z}; }

    Vec3 _right{0}, _up{0}, _forward{0};
    Quat _quat{0, 0, 0, 0};
};

}  // namespace TovixEngine
