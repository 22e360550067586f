#pragma once

#include "platform/object/SceneObject.h"
#include "toolbox/geometry/IRotation3D.h"
#include "toolbox/geometry/Rotation3d.h"

namespace TovixEngine {

/// An object's rotation in the world, whose axes are set by the rules of Rotation3d.
class EngineTransformRotationWrapper final : public IRotation3D {
public:
    explicit EngineTransformRotationWrapper(SceneObject& t) : _transform(t) {}

    Quat _pQuaternion() const override { return _transform->Rotation(); }
    void _pQuaternion(Quat value) override { _transform->SetRotation(value); }
    Vec3 _pRight() const override { return _transform->Right(); }
    void _pRight(Vec3 value) override { SetAxis(&Rotation3d::_pRight, value); }
    Vec3 _pUp() const override { return _transform->Up(); }
    void _pUp(Vec3 value) override { SetAxis(&Rotation3d::_pUp, value); }
    Vec3 _pForward() const override { return _transform->Forward(); }
    void _pForward(Vec3 value) override { SetAxis(&Rotation3d::_pForward, value); }

private:
    void SetAxis(void (Rotation3d::*set)(Vec3), Vec3 value) {
        Rotation3d rotation(*_transform);
        (rotation.*set)(value);
        _pQuaternion(rotation._pQuaternion());
    }

    Ref<SceneObject> _transform;
};

}  // namespace TovixEngine
