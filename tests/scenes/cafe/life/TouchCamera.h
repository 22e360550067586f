#pragma once

#include "platform/object/Component.h"
#include "platform/world/Camera.h"

/// Moves the camera of the scene by touch: one finger pulls the floor along, two fingers or the wheel zoom. It goes on
/// a little after a flick, and never leaves its bounds.
class TouchCamera final : public Component {
public:
    /// The floor's point in the middle of the picture.
    Vec3 Focus() const { return _focus; }

protected:
    void OnStart() override;
    void OnLateUpdate() override;

private:
    void ReadTouches();
    /// How far a move on the screen goes on the floor.
    Vec3 OnTheFloor(Vec2 from, Vec2 to) const;

    /// Where the focus may be, along x and z, and the field of view in degrees.
    Vec2 _across{-4, 4};
    Vec2 _along{6, 19};
    Vec2 _fieldOfView{20, 60};

    Ref<Camera> _camera;
    Vec3 _fromFocus{0};
    Vec3 _focus{0}, _wantedFocus{0};
    float _wantedView = 0;
    Vec3 _flick{0};  // metres a second

    FIELDS(Component, _across, _along, _fieldOfView)
};
