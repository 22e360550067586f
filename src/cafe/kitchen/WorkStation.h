#pragma once

#include "platform/object/Component.h"

/// A place in the kitchen or the bar where one cook works at a time.
class WorkStation final : public Component {
public:
    Vec3 _pWorkPosition() const;
    bool _pIsInUse() const { return _isInUse; }
    /// Giving it up also hides the effect.
    void SetIsInUse(bool isInUse);
    void ToggleWorkingPfx(bool isOn);

private:
    Ref<SceneObject> _workPoint;
    Ref<SceneObject> _workingPfx;
    bool _isInUse = false;

    FIELDS(Component, _workPoint, _workingPfx)
};
