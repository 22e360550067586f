#pragma once

#include <string>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class CafeData;
class CafeOnMap;
class Camera;
class ClipPlayer;
class HitBox;
class SceneObject;
struct Touch;

/// The world map, and the way between it and the cafés.
///
/// The globe stands still and the camera goes round it: it hangs on a pivot, which the finger turns, and that on a rig,
/// which spins by itself.
class MapController final : public WithInstance<MapController> {
public:
    /// For a café whose own scene cannot be loaded.
    static constexpr char DEFAULT_CAFE_SCENE[] = "VARI_REREDAR";

    /// Raised while the old scene is still there.
    static inline PerRun<Event<>> _OnCafeSceneLoad;
    /// The map is about to go. All of it can still be seen.
    static inline PerRun<Event<>> _OnExitMap;

    // ---- from scene to scene (MapController.cpp)

    /// Makes the café the current one, and loads its scene behind the loading screen.
    static void LoadCafeDataAndScene(GameDefines::ECafe cafe);
    /// Enters the café that the globe is turned to, if there is one.
    static void LoadFocusedCafeDataAndScene();
    static void LoadMap();

    /// The next LoadMap goes straight to the seasonal café.
    static bool _pForceLoadLaplandCafe() { return _forceLoadLaplandCafe; }
    static void _pForceLoadLaplandCafe(bool value) { _forceLoadLaplandCafe = value; }
    /// The café is entered from the map for the first time. Cleared by whoever offers the bonus.
    static bool _pShowCafeWelcomeBonus() { return _showCafeWelcomeBonus; }
    static void _pShowCafeWelcomeBonus(bool value) { _showCafeWelcomeBonus = value; }

    // ---- the focused café (MapController.cpp)

    /// From the tap until the camera is back in its orbit.
    static Ref<CafeOnMap> _pFocusedCafe();
    static bool _pIsCafeFocused() { return static_cast<bool>(_pFocusedCafe()); }
    /// Zero without a map, or out of season.
    static Vec3 _pLaplandCafePosition();
    static void ShowCafeInfo();
    static void ShowCafePurchaseInfo();
    /// False, and nothing changes, when the player cannot pay.
    static bool TryCafePurchase(bool isMoneyPurchase);

    // ---- the camera (MapControllerCamera.cpp)

    /// Spins until the café is in front, flies there, and then calls.
    static void MoveCameraToCafe(Ref<CafeOnMap> cafe, Callback<> onCameraReachedPosition);
    static void RestoreOrbitCamera();
    /// A paused globe is seen from a little above, so that the pole shows.
    static void PauseGlobeRotation(bool isPaused);
    static void _pCanDragGlobe(bool value) { _canDragGlobe = value; }
    /// The camera is at a café, or on its way there or back.
    static bool _pIsOrbitCameraStopped() { return _pExists() && _pInstance()->_isOrbitCameraStopped; }
    /// A loading screen or the splash hides the globe. It waits meanwhile, so that the player misses nothing.
    static bool _pIsCovered();

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    static void LoadScene(const std::string& sceneName);
    static void ShowLoadingScreenAndLoad(const std::string& sceneName);
    static Ref<CafeData> LoadFocusedCafeData();

    static bool _pCanDragGlobe() { return _canDragGlobe; }
    void RotateGlobe();
    void DragGlobe(const Touch& touch);
    void ConstrainAngles();
    void TurnByWheel();
    void AutoSpin();
    void ChooseSpinSpeeds();
    void TurnRig(float degrees);
    void CastForFocusedCafe();
    void FlyToFocusedCafe();
    void OnReachedCafe();
    void OnReachedOrbit();

    static inline PerRun<bool> _forceLoadLaplandCafe;
    static inline PerRun<bool> _showCafeWelcomeBonus;
    static inline PerRun<bool> _isGlobeRotationPaused;
    static inline PerRun<bool> _canDragGlobe;

    Ref<ClipPlayer> _cameraSwayAnimation;
    Ref<SceneObject> _cameraRig, _cameraPivot;
    Ref<Camera> _camera;
    /// Sent ahead to find the focused café; its object's own scale is half the size of what is sent.
    Ref<HitBox> _castCollider;
    /// For designers: the order in which the cafés are meant to be opened.
    std::vector<GameDefines::ECafe> _cafeUnlockOrder;

    std::vector<Ref<CafeOnMap>> _cafesOnMap;
    Ref<CafeOnMap> _cafeOnMapFocused;
    Ref<CafeData> _cafeDataFocused;
    Callback<> _onCameraReachedPosition;
    Vec3 _cameraOriginPosition{0};

    bool _isDragging = false;
    Vec2 _firstTouchPosition{0}, _secondTouchPosition{0};
    /// The pivot's yaw and pitch: now, and when the drag began.
    float _xAngle = 0, _yAngle = 0, _xAngTemp = 0, _yAngTemp = 0;
    /// What the wheel has asked for and the rig has not turned yet.
    float _wheelDegreesLeft = 0;

    // Degrees a second.
    float _spinSpeed = 0, _returnToAxisSpeed = 0, _currentReturnToAutoSpinSpeed = 0;
    bool _spinCameraToCafePositionOnGlobe = false;
    bool _hasSetSpinDirection = false;
    bool _cafeInViewOfCamera = false;
    bool _isOrbitCameraStopped = false;

    FIELDS(Component, _cameraSwayAnimation, _cameraRig, _cameraPivot, _camera, _castCollider, _cafeUnlockOrder)
};
