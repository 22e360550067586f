/*
 * Turns the view of the globe and flies the camera to a café and back. While no café is sought, a
 * frame either follows a finger, or eases out wheel turns and adds a slow spin while the pivot
 * returns to level. MoveCameraToCafe starts the other path: the rig spins fast until a box cast
 * meets the café, then tweens carry pivot and camera there and OnReachedCafe reports the arrival.
 * RestoreOrbitCamera leads back. The spin sits on the rig and the drag on the pivot, and
 * _isOrbitCameraStopped keeps the turning of a frame away from both while a flight is on.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "flow/map/CafeOnMap.h"
#include "flow/map/GlobeDragArea.h"
#include "flow/map/MapController.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Sequence.h"
#include "platform/input/HitBox.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/object/SceneObject.h"
#include "platform/world/Camera.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/loading/ScreenLoadingInitial.h"
#include "screens/hud/map/ScreenMap.h"

namespace {
// Degrees a second.
constexpr float GLOBE_DEFAULT_SPIN_SPEED = 2, GLOBE_RETURN_TO_AXIS_SPEED = 20;
// At 80 degrees a second half a circle takes 2.25 seconds; at the default speed of 2 it takes 90.
constexpr float FOCUS_SPIN_SPEED = 80, FOCUS_RETURN_SPEED = 800;
/// The share of the missing speed that the return to level gains in a second.
constexpr float RETURN_ACCELERATION = 0.25f;

/// Yaw and pitch for a drag across the whole screen.
constexpr Vec2 DRAG_DEGREES{180, -90};
constexpr float STEEPEST_PITCH = 80, PAUSED_PITCH = 28;
constexpr float DEGREES_PER_WHEEL_NOTCH = 15, WHEEL_EASING = 8;

constexpr float CAST_LENGTH = 500;
constexpr float PIVOT_FLIGHT_SECONDS = 0.5f, CAMERA_FLIGHT_SECONDS = 0.25f, RETURN_SECONDS = 0.25f;
constexpr Vec3 CAMERA_REST_POSITION{0, 0, -2};
}  // namespace

bool MapController::_pIsCovered() {
    const Ref<ScreenMap> screen = ScreenMap::_pInstance();
    return IsScreenShowing<ScreenLoadingInitial>() || (screen && screen->_pIsShowingSplash());
}

void MapController::OnUpdate() {
    Component::OnUpdate();
    // A covered map stands still: no spin, no drag and no cast for a café.
    if (_pIsCovered()) return;
    if (!_isGlobeRotationPaused) RotateGlobe();
    if (_cafeOnMapFocused && !_cafeInViewOfCamera) CastForFocusedCafe();
}

void MapController::PauseGlobeRotation(bool isPaused) {
    _isGlobeRotationPaused = isPaused;
    // The flag is set with or without a map; the tilt needs one.
    if (isPaused && _pExists()) _pInstance()->_cameraPivot->SetLocalEuler({PAUSED_PITCH, 0, 0});
}

// ---- in the orbit

void MapController::RotateGlobe() {
    // False from the choice of a café until OnReachedOrbit, so neither finger nor wheel can
    // disturb the search or the flights.
    const bool isFree = !_spinCameraToCafePositionOnGlobe && !_isOrbitCameraStopped;
    if (isFree && _pCanDragGlobe() && !Input::Touches().empty()) return DragGlobe(Input::Touches().front());
    // A frame without a drag ends the old one, so the next finger takes fresh starting angles.
    _isDragging = false;
    if (isFree) TurnByWheel();
    if (!_isOrbitCameraStopped) AutoSpin();
}

void MapController::DragGlobe(const Touch& touch) {
    // A finger that slides in from a panel begins its drag where it arrives.
    if (!std::exchange(_isDragging, true) || touch.phase == Touch::Phase::BEGAN) {
        _firstTouchPosition = touch.position;
        _xAngTemp = _xAngle;
        _yAngTemp = _yAngle;
    }
    // Another finger may be the first one in the next frame.
    if (touch.phase == Touch::Phase::ENDED) _isDragging = false;
    if (touch.phase != Touch::Phase::MOVED) return;

    _secondTouchPosition = touch.position;
    // Measured from where the drag began, not from the last frame. Half the screen's width gives
    // 90 degrees of yaw, half its height -45 of pitch.
    const Vec2 turn = (_secondTouchPosition - _firstTouchPosition) * DRAG_DEGREES / Screen::Size();
    _xAngle = _xAngTemp + turn.x;
    _yAngle = _yAngTemp + turn.y;
    ConstrainAngles();
    _cameraPivot->SetLocalEuler({_yAngle, _xAngle, 0});
    // After a drag the return to level gathers speed from rest again.
    _currentReturnToAutoSpinSpeed = 0;
}

/// Beyond a pole the globe would stand on its head, and flip at the next drag.
void MapController::ConstrainAngles() {
    // The remainder has to come first: it turns a pitch of 350 into -10, where a bare clamp would
    // give 80.
    _yAngle = std::clamp(std::remainder(_yAngle, 360.0f), -STEEPEST_PITCH, STEEPEST_PITCH);
}

void MapController::TurnByWheel() {
    if (Input::Wheel() != 0 && GlobeDragArea::IsUnder(Input::PointerPosition()))
        _wheelDegreesLeft += Input::Wheel() * DEGREES_PER_WHEEL_NOTCH;
    // Takes a share of what is left, so the turn slows towards its end: of one notch, 15 degrees,
    // a frame of 1/60 second turns 15 * 8/60 = 2.
    const float step = Blend(0.0f, _wheelDegreesLeft, WHEEL_EASING * Clock::Delta());
    _wheelDegreesLeft -= step;
    TurnRig(step);
}

void MapController::AutoSpin() {
    ChooseSpinSpeeds();
    const float seconds = Clock::Delta();
    // From rest towards 20, a frame of 0.02 seconds gains 0.25 * 0.02 * 20 = 0.1 degrees a second.
    _currentReturnToAutoSpinSpeed =
        Blend(_currentReturnToAutoSpinSpeed, _returnToAxisSpeed, RETURN_ACCELERATION * seconds);
    _cameraPivot->SetLocalRotation(
        TurnTowards(_cameraPivot->LocalRotation(), NO_TURN, _currentReturnToAutoSpinSpeed * seconds));
    TurnRig(_spinSpeed * seconds);

    // Read back so that the next drag starts from where the pivot now stands.
    const Vec3 angles = _cameraPivot->LocalEuler();
    _xAngle = angles.y;
    _yAngle = angles.x;
}

void MapController::ChooseSpinSpeeds() {
    if (!_cafeOnMapFocused) {
        _spinSpeed = GLOBE_DEFAULT_SPIN_SPEED;
        _returnToAxisSpeed = GLOBE_RETURN_TO_AXIS_SPEED;
    } else if (!std::exchange(_hasSetSpinDirection, true)) {
        // Chosen once for each call of MoveCameraToCafe. A new choice in every frame could flip
        // the sign as the café crosses the middle of the view.
        const bool isToTheRight = _camera->Object().ToLocal(_cafeOnMapFocused->Object().Position()).x > 0;
        _spinSpeed = isToTheRight ? -FOCUS_SPIN_SPEED : FOCUS_SPIN_SPEED;
        _returnToAxisSpeed = FOCUS_RETURN_SPEED;
    }
}

void MapController::TurnRig(float degrees) {
    // The turns are multiplied onto each other frame after frame; without normalising, rounding
    // errors would pile up.
    _cameraRig->SetLocalRotation(glm::normalize(_cameraRig->LocalRotation() * FromEuler(_cameraRig->Up() * degrees)));
}

// ---- to a café

void MapController::MoveCameraToCafe(Ref<CafeOnMap> cafe, Callback<> onCameraReachedPosition) {
    const Ref<MapController> map = _pInstance();
    // Without a map the callback is dropped uncalled.
    if (!map) return;
    map->_onCameraReachedPosition = std::move(onCameraReachedPosition);
    map->_cafeOnMapFocused = cafe;
    map->_spinCameraToCafePositionOnGlobe = true;
    map->_cafeInViewOfCamera = false;
    map->_hasSetSpinDirection = false;
    // The wheel rests while a café is in focus, so degrees left over would turn the globe after
    // the return.
    map->_wheelDegreesLeft = 0;
    if (const Ref<ScreenMap> screen = ScreenMap::_pInstance()) screen->HideMapPanel();
}

void MapController::CastForFocusedCafe() {
    const SceneObject& box = _castCollider->Object();
    // Takes the hits along the whole length and not just the nearest, so that something in front
    // does not hide the café.
    const auto hits = HitBox::AllAlong(_castCollider->Centre(), box.LocalScale(), box.Rotation(), CAST_LENGTH);
    const auto isFocusedCafe = [&](const Ref<HitBox>& hit) {
        return hit->Object().Get<CafeOnMap>() == _cafeOnMapFocused;
    };
    if (std::ranges::none_of(hits, isFocusedCafe)) return;
    // Set before the flight starts: later frames then neither spin the rig nor cast again.
    _isOrbitCameraStopped = true;
    _cafeInViewOfCamera = true;
    _spinCameraToCafePositionOnGlobe = false;
    FlyToFocusedCafe();
}

void MapController::FlyToFocusedCafe() {
    ScreenMap::_pDisableBackButton(true);
    const SceneObject& point = *_cafeOnMapFocused->_pCameraPoint();
    SceneObject& camera = _camera->Object();
    // Two legs, 0.5 + 0.25 = 0.75 seconds, with the back button off until OnReachedCafe.
    Sequence()
        .Append(Tween::Move(*_cameraPivot, point.Position(), PIVOT_FLIGHT_SECONDS))
        .Join(Tween::Rotate(*_cameraPivot, point.Rotation(), PIVOT_FLIGHT_SECONDS))
        .Append(Tween::Move(camera, point.Position(), CAMERA_FLIGHT_SECONDS))
        .Join(Tween::Rotate(camera, point.Rotation(), CAMERA_FLIGHT_SECONDS))
        .OnComplete(Callback<>::To<&MapController::OnReachedCafe>(*this));
}

void MapController::OnReachedCafe() {
    ScreenMap::_pDisableBackButton(false);
    if (IsScreenShowing<ScreenMap>()) ScreenMap::_pInstance()->SwitchState(ScreenMap::EScreenState::CAFE);
    if (_cameraSwayAnimation && !_cameraSwayAnimation->IsPlaying()) _cameraSwayAnimation->Play();
    // Emptied before the call, so it runs once, and a new callback set from inside it is kept.
    std::exchange(_onCameraReachedPosition, {})();
}

// ---- and back

void MapController::RestoreOrbitCamera() {
    const Ref<MapController> map = _pInstance();
    if (!map) return;
    ScreenMap::_pDisableBackButton(true);
    if (const Ref<ClipPlayer> sway = map->_cameraSwayAnimation) {
        sway->Stop();
        sway->Rewind();
    }
    // The rig gets its position back but keeps its rotation, so the orbit goes on from the side of
    // the globe where the café was found.
    map->_cameraRig->SetLocalPosition(map->_cameraOriginPosition);
    if (map->_cafeOnMapFocused) map->_cafeOnMapFocused->AnimateOutUi();

    constexpr auto LOCAL = Tween::Space::LOCAL;
    SceneObject &pivot = *map->_cameraPivot, &camera = map->_camera->Object();
    Sequence()
        .Append(Tween::Move(pivot, Vec3(0), RETURN_SECONDS, LOCAL))
        .Join(Tween::Rotate(pivot, NO_TURN, RETURN_SECONDS, LOCAL))
        .Join(Tween::Move(camera, CAMERA_REST_POSITION, RETURN_SECONDS, LOCAL))
        .Join(Tween::Rotate(camera, NO_TURN, RETURN_SECONDS, LOCAL))
        .OnComplete(Callback<>::To<&MapController::OnReachedOrbit>(*map));
}

void MapController::OnReachedOrbit() {
    // Released after the tweens have ended, or AutoSpin would turn the pivot against them.
    _isOrbitCameraStopped = false;
    _cafeOnMapFocused = nullptr;
    _cafeDataFocused = nullptr;
    // Matches the pivot, which the tween has just brought to no turn.
    _xAngle = _yAngle = 0;
    ScreenMap::_pDisableBackButton(false);
    if (const Ref<ScreenMap> screen = ScreenMap::_pInstance()) screen->SwitchState(ScreenMap::EScreenState::MAP);
}
