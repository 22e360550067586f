#pragma once

#include <string>

#include "toolbox/geometry/Rotation3d.h"

/// A place and a rotation, without scale and without an object.
class SimpleTransform {
public:
    /// Its rotation is none yet: set one, or call SetIdentity.
    SimpleTransform() = default;
    SimpleTransform(Vec3 position, Quat rotation) : _position(position), _rotation(rotation) {}
    /// Where the object is in the world now.
    SimpleTransform(const SceneObject& transform);
    void SetIdentity() { *this = {Vec3(0), NO_TURN}; }

    Vec3 position() const { return _position; }
    void position(Vec3 value) { _position = value; }
    Quat rotation() const { return _rotation._pQuaternion(); }
    void rotation(Quat value) { _rotation._pQuaternion(value); }
    Vec3 right() const { return _rotation._pRight(); }
    Vec3 up() const { return _rotation._pUp(); }
    Vec3 forward() const { return _rotation._pForward(); }
    Vec3 operator[](int axis) const { return _rotation[axis]; }
    float At(int axis, int component) const { return _rotation.At(axis, component); }

    Vec3 TransformPoint(Vec3 p) const { return _position + _rotation.RotateVector(p); }
    Vec3 TransformDirection(Vec3 d) const { return _rotation.RotateVector(d); }
    Vec3 InverseTransformPoint(Vec3 p) const { return _rotation.InverseRotateVector(p - _position); }
    Vec3 InverseTransformDirection(Vec3 d) const { return _rotation.InverseRotateVector(d); }

    std::string ToString() const;

private:
    Vec3 _position{0};
    TovixEngine::Rotation3d _rotation;
};
