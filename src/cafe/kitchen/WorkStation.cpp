/*
 * Taking a station only sets its mark and leaves the working effect to a separate call, while
 * giving it up does both.
 */
#include "cafe/kitchen/WorkStation.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(WorkStation)

Vec3 WorkStation::_pWorkPosition() const { return _workPoint->Position(); }

void WorkStation::SetIsInUse(bool isInUse) {
    _isInUse = isInUse;
    if (!isInUse) ToggleWorkingPfx(false);
}

void WorkStation::ToggleWorkingPfx(bool isOn) {
    if (_workingPfx) _workingPfx->SetActive(isOn);
}
