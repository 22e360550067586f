#pragma once

#include "core/singletons/WithInstance.h"
#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Tween.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class CafeAreaBase;
class Camera;
class CameraShake;
class ClipPlayer;

/// The camera of a café: dragged and zoomed by the player, and turned to the area whose panel is open.
///
/// Dragging and gliding move the rig; a focus moves the camera below it, and so can always find its way back.
class CameraController final : public WithInstance<CameraController> {
public:
    /// Where the rig may go.
    struct CameraBounds {
        float _cameraMinX = 0, _cameraMaxX = 0, _cameraMinZ = 0, _cameraMaxZ = 0;
        RECORD(_cameraMinX, _cameraMaxX, _cameraMinZ, _cameraMaxZ)
    };

    static inline PerRun<Event<>> _OnTapAnywhere, _OnFocusCamera, _OnUnFocusCamera;

    // What the player may do.

    /// The flag is up, and nobody holds a lock. The flag is for focuses and lessons; screens, which overlap, use locks.
    static bool _pCanPanAndZoom();
    static void _pCanPanAndZoom(bool value) { _gates->_canPanAndZoom = value; }
    /// Takes or gives back the holder's one lock.
    static void RequestPanAndZoomLock(const Component& holder, bool wantLock);
    static bool _pCanTapTiles() { return _gates->_canTapTiles; }
    static void _pCanTapTiles(bool value) { _gates->_canTapTiles = value; }

    // What the player is doing. A finger that is lifted after a drag or a pinch is no tap.

    static bool _pIsFocused() { return _isFocused; }
    /// On its way back from an area. A tapped goal may be waiting for that, so no lesson starts until then.
    static bool IsReturning();
    bool _pIsDragging() const { return _isDragging; }
    bool _pIsZooming() const { return _isZooming; }
    bool _pIsWorldSpaceUiBlocked() const { return _uiPressedCooldown > 0; }
    /// Blocks taps on the world for a moment.
    static void OnUIButtonPressed();
    /// For a button that means a place in the world: the moment is over.
    static void UnblockWorldTaps();
    static void BoostCafeSpeed();

    // Its parts.

    Ref<Camera> _pCamera() const { return _camera; }
    Ref<SceneObject> _pCameraRig() const { return _cameraRig; }
    Vec3 _pCameraRigPosition() const;
    Vec3 _pCameraResetPosition() const { return _cameraResetPosition; }
    Ref<ClipPlayer> _pCameraPanAnimation() const { return _cameraPanAnimation; }

    // Moves.

    /// Glides the rig to the position's x and z. Calls back at once when it is there already.
    void AutoMoveCamera(Vec3 position, Callback<> onComplete = {});
    void ResetCameraPosition(Callback<> onComplete = {});
    void ResetZoom();
    void FocusCameraOnArea(Ref<CafeAreaBase> area);
    void UnFocusCamera(Callback<> onComplete = {});
    /// Widens the view by so many steps; below 0 it narrows it.
    void SetCameraFieldOfView(float value);
    void DoCameraShake();

    void OnCreate() override;
    void OnUpdate() override;
    void OnLateUpdate() override;

    /// Before all that is glued to a point of the world.
    static constexpr int LATE_ORDER = -100;

private:
    struct Gates {
        bool _canPanAndZoom = true, _canTapTiles = true;
    };

    void TakeStartPose();
    bool IsPanAnimationPlaying() const;
    void UpdateTapAnywhere();
    void UpdateTapGate();
    void UpdatePinch();
    void UpdateWheel();
    void ZoomBy(float amount);
    void UpdateDrag();
    void FollowHeldPointer();
    void SlideRig();
    void ClampRig();
    bool IsZoomed() const;
    void TakeRigBackToStart();
    Vec3 GroundPointUnderPointer() const;

    static inline PerRun<Gates> _gates;
    static inline PerRun<bool> _isFocused;

    Ref<SceneObject> _cameraRig;
    CameraBounds _phoneCameraBounds, _tabletCameraBounds;
    Ref<ClipPlayer> _cameraPanAnimation;
    Ref<CameraShake> _cameraShake;

    Ref<Camera> _camera;
    Tween _return;
    CameraBounds _currentCameraBounds;
    bool _isOrthographicCamera = false;
    Vec3 _cameraResetPosition{0}, _cameraLocalPosition{0};
    float _cameraResetSize = 0, _zoomResetValue = 0, _fov = 0;

    bool _isZooming = false, _isDragging = false;
    float _registerDragTimer = 0, _zoomedTimer = 0, _uiPressedCooldown = 0;
    /// The smoothed way over the ground in one frame; after the finger is lifted it dies down.
    Vec3 _dragMoveDiff{0};
    Vec3 _lastMouseGroundPlanePosition{0}, _mouseDownPosition{0};

    FIELDS(Component, _cameraRig, _phoneCameraBounds, _tabletCameraBounds, _cameraPanAnimation, _cameraShake)
};
