#pragma once

#include "platform/base/Maths.h"

namespace TovixEngine {

/// A rotation that is read and written as a whole, or through one of its axes.
class IRotation3D {
public:
    virtual ~IRotation3D() = default;
    virtual Quat _pQuaternion() const = 0;
    virtual void _pQuaternion(Quat value) = 0;
    virtual Vec3 _pRight() const = 0;
    virtual void _pRight(Vec3 value) = 0;
    virtual Vec3 _pUp() const = 0;
    virtual void _pUp(Vec3 value) = 0;
    virtual Vec3 _pForward() const = 0;
    virtual void _pForward(Vec3 value) = 0;
};

}  // namespace TovixEngine
