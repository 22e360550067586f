/*
 * Moves a wanted focus and a wanted field of view by touch or wheel, and lets the real ones catch
 * up a little later. In each late update the input is read first, then the wanted values are
 * clamped, then the camera takes its share of the way. The offset from focus to camera is measured
 * once at the start, so the angle of the view stays as the scene has it.
 */
#include "TouchCamera.h"

#include "platform/frame/Clock.h"
#include "platform/input/Input.h"
#include "platform/object/Registration.h"

REGISTER(TouchCamera)

namespace {
/// Shares of the way that are left after a second.
constexpr float FOLLOWING = 1e-9f, FLICKING = 0.01f;
constexpr float DEGREES_PER_NOTCH = 3;

// The share of the way to go in this frame, independent of the frame rate: with 0.01 left after a
// second, half a second leaves 0.1, so this gives 0.9.
float Passed(float leftAfterSecond) { return 1 - std::pow(leftAfterSecond, Clock::UnscaledDelta()); }

Vec3 FloorPoint(const Ray& ray) {
    // A level or rising ray would miss the floor ahead, so its descent is held to at least 0.01.
    return ray.origin + ray.direction * (-ray.origin.y / std::min(ray.direction.y, -0.01f));
}
}  // namespace

void TouchCamera::OnStart() {
    Component::OnStart();
    _camera = Camera::Main();
    if (!_camera) return;
    _focus = _wantedFocus = FloorPoint({_camera->Position(), _camera->Object().Forward()});
    _fromFocus = _camera->Position() - _focus;
    _wantedView = _camera->FieldOfView();
}

Vec3 TouchCamera::OnTheFloor(Vec2 from, Vec2 to) const {
    return FloorPoint(_camera->RayThroughScreen(to)) - FloorPoint(_camera->RayThroughScreen(from));
}

void TouchCamera::ReadTouches() {
    std::vector<Touch> held;
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase != Touch::Phase::ENDED) held.push_back(touch);
    }
    if (held.size() == 1) {
        const Vec3 pulled = OnTheFloor(held[0].position, held[0].position - held[0].delta);
        _wantedFocus += pulled;
        if (Clock::UnscaledDelta() > 0) _flick = Blend(_flick, pulled / Clock::UnscaledDelta(), 0.5f);
    } else if (held.size() > 1) {
        // Fingers that were 100 apart and are now 200 apart halve the field of view.
        const Vec2 apart = held[1].position - held[0].position, before = apart - held[1].delta + held[0].delta;
        if (glm::length(apart) > 1) _wantedView *= glm::length(before) / glm::length(apart);
        const Vec2 middle = (held[0].position + held[1].position) / 2.0f;
        _wantedFocus += OnTheFloor(middle, middle - (held[0].delta + held[1].delta) / 2.0f);
        _flick = Vec3(0);
    } else {
        _wantedFocus += _flick * Clock::UnscaledDelta();
        _flick -= _flick * Passed(FLICKING);
    }
    _wantedView -= Input::Wheel() * DEGREES_PER_NOTCH;
}

void TouchCamera::OnLateUpdate() {
    if (!_camera) return;
    ReadTouches();
    _wantedFocus = {glm::clamp(_wantedFocus.x, _across.x, _across.y), 0,
                    glm::clamp(_wantedFocus.z, _along.x, _along.y)};
    _wantedView = glm::clamp(_wantedView, _fieldOfView.x, _fieldOfView.y);

    const float share = Passed(FOLLOWING);
    _focus = Blend(_focus, _wantedFocus, share);
    _camera->SetPosition(_focus + _fromFocus);
    _camera->SetFieldOfView(Blend(_camera->FieldOfView(), _wantedView, share));
}
