/*
 * Moves the object towards its target from whichever update callback _updateType selects; with
 * MANUAL none of the three acts. DoSmoothing reads both transforms before it writes, then passes
 * each coordinate and angle through its own spec. SmoothAngular reduces an angle to a linear
 * problem around 0 and leaves the rule itself to SmoothLinear.
 */
#include "core/maths/SmoothedTransform.h"

#include <cmath>

#include "core/maths/MathHelper.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

using TovixEngine::EUpdateType;

REGISTER(SmoothedTransform)

void SmoothedTransform::OnFixedUpdate() {
    Component::OnFixedUpdate();
    if (_updateType == EUpdateType::FIXED_UPDATE) DoSmoothing(Clock::FIXED_STEP);
}

void SmoothedTransform::OnUpdate() {
    Component::OnUpdate();
    if (_updateType == EUpdateType::UPDATE) DoSmoothing(Clock::Delta());
}

void SmoothedTransform::OnLateUpdate() {
    Component::OnLateUpdate();
    if (_updateType == EUpdateType::LATE_UPDATE) DoSmoothing(Clock::Delta());
}

void SmoothedTransform::DoSmoothing(float dt) {
    const Vec3 targetPosition = _targetTransform->Position();
    const Vec3 targetAngles = _targetTransform->Euler();
    const Vec3 position = Object().Position();
    const Vec3 angles = Object().Euler();
    Object().SetPosition({SmoothLinear(position.x, targetPosition.x, _smoothingSpecPosX, dt),
                          SmoothLinear(position.y, targetPosition.y, _smoothingSpecPosY, dt),
                          SmoothLinear(position.z, targetPosition.z, _smoothingSpecPosZ, dt)});
    Object().SetEuler({SmoothAngular(angles.x, targetAngles.x, _smoothingSpecRotX, dt),
                       SmoothAngular(angles.y, targetAngles.y, _smoothingSpecRotY, dt),
                       SmoothAngular(angles.z, targetAngles.z, _smoothingSpecRotZ, dt)});
}

float SmoothedTransform::SmoothLinear(float current, float target, const SmoothingSpec& spec, float dt) {
    switch (spec._type) {
        case ESmoothingType::NO_SMOOTH:
            return target;
        case ESmoothingType::EXP:
            // Ignores dt, so the speed depends on the update rate: from 10 to 20 with 0.25 gives
            // 12.5 whatever the step.
            return current - (current - target) * spec._param;
        case ESmoothingType::LAMBDA:
            return MathHelper::LambdaApproach(current, target, spec._param, dt);
        case ESmoothingType::IGNORE:
            break;
    }
    return current;
}

/// Takes the short way round.
float SmoothedTransform::SmoothAngular(float current, float target, const SmoothingSpec& spec, float dt) {
    // The remainder lies in [-180, 180], so 350 towards 10 becomes -20 towards 0; closing half
    // gives -10, and adding the target gives 0. The result may differ from the usual range by
    // whole turns.
    return SmoothLinear(std::remainder(current - target, 360.0f), 0, spec, dt) + target;
}
