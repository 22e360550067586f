#pragma once

#include "platform/base/Enum.h"
#include "platform/object/Component.h"

namespace TovixEngine {
ENUM(EUpdateType, UPDATE = 0, FIXED_UPDATE = 1, LATE_UPDATE = 2, MANUAL = 3)
}  // namespace TovixEngine

/// Makes its object follow another one, each coordinate and angle by a rule of its own.
class SmoothedTransform final : public Component {
public:
    MEMBER_ENUM(ESmoothingType, IGNORE = 0, NO_SMOOTH = 1, EXP = 2, LAMBDA = 3)

    struct SmoothingSpec {
        ESmoothingType _type = ESmoothingType::IGNORE;
        /// EXP: the part of the gap that closes with each update. LAMBDA: the seconds in which half of it closes.
        float _param = 0;

        RECORD(_type, _param)
    };

    void SetTarget(Ref<SceneObject> newTarget) { _targetTransform = newTarget; }

    void OnFixedUpdate() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    void DoSmoothing(float dt);
    static float SmoothLinear(float current, float target, const SmoothingSpec& spec, float dt);
    static float SmoothAngular(float current, float target, const SmoothingSpec& spec, float dt);

    Ref<SceneObject> _targetTransform;
    TovixEngine::EUpdateType _updateType = TovixEngine::EUpdateType::UPDATE;
    SmoothingSpec _smoothingSpecPosX, _smoothingSpecPosY, _smoothingSpecPosZ;
    SmoothingSpec _smoothingSpecRotX, _smoothingSpecRotY, _smoothingSpecRotZ;

    FIELDS(Component, _targetTransform, _updateType, _smoothingSpecPosX, _smoothingSpecPosY, _smoothingSpecPosZ,
           _smoothingSpecRotX, _smoothingSpecRotY, _smoothingSpecRotZ)
};
