#pragma once

#include <memory>
#include <vector>

#include "platform/base/Enum.h"
#include "platform/navigation/PathInterpolator.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"
#include "platform/walking/PathRequester.h"

/// Walks to a destination, along a path that it asks for once; it asks again only when there was no ground to walk on.
/// It heads for a point that runs ahead of it on the path, slows down towards the end, and turns where it is going.
class PathfindingAgent final : public Component {
public:
    /// STOP brakes as soon as the end is within reach, CONTINUE walks up to the very point.
    MEMBER_ENUM(CloseToDestination, STOP = 0, CONTINUE = 1)

    static constexpr float DEFAULT_MAX_SPEED = 1;
    static constexpr float DEFAULT_MAX_ACCELERATION = 100;
    static constexpr float DEFAULT_ROTATION_SPEED = 360;
    static constexpr float DEFAULT_SLOW_DOWN_DIST = 0.6f;
    static constexpr float DEFAULT_NEXT_WAYPOINT_DIST = 1;
    static constexpr float DEFAULT_END_REACH_DIST = 1;
    static constexpr float DEFAULT_REPATH_RATE = 0.5f;

    Event<> _OnSearchPath;
    /// When the end of the path comes within reach; inside SetDestination for whoever stands there already. An earlier
    /// path is still walked while a new one is on its way, so ask _pPathPending, too.
    Event<> _OnReachedDestination;

    void SetDestination(Vec3 destination);
    /// Whether it moves the object. Switched off, it keeps its path, and goes on from wherever the object is later.
    void SetAgentActive(bool isActive);
    /// The path and the velocity stay.
    void Teleport(Vec3 position);
    void ClearPath();
    /// One step, worked out but not taken.
    void MovementUpdate(float seconds, Vec3& nextPosition, Quat& nextRotation);
    /// The position and the corners ahead; the position alone, and stale, without a path.
    void GetRemainingPath(std::vector<Vec3>& buffer, bool& isStale) const;

    float _pMaxSpeed() const { return _maxSpeed; }
    void _pMaxSpeed(float speed) { _maxSpeed = speed; }
    /// While it is set, time runs for this agent as many times faster as its speed boost says.
    bool _pIsFastMovement() const { return _isFastMovement; }
    void _pIsFastMovement(bool isFast) { _isFastMovement = isFast; }
    float _pSpeedBoost() const { return _speedBoost; }
    void _pSpeedBoost(float boost) { _speedBoost = boost; }
    bool _pUpdatePosition() const { return _updatePosition; }
    void _pUpdatePosition(bool updates) { _updatePosition = updates; }
    bool _pUpdateRotation() const { return _updateRotation; }
    void _pUpdateRotation(bool updates) { _updateRotation = updates; }
    bool _pIsStopped() const { return _isStopped; }
    void _pIsStopped(bool isStopped) { _isStopped = isStopped; }

    Vec3 _pDestination() const { return _destination; }
    bool _pPathPending() const { return _waitingForPathCalculation; }
    bool _pReachedEndOfPath() const { return _reachedEndOfPath; }
    bool _pHasPath() const { return _interpolator.IsValid(); }
    Vec3 _pPosition() const;
    Quat _pRotation() const;
    /// The point that it heads for.
    Vec3 _pSteeringTarget() const { return _pHasPath() ? _interpolator.Point() : _pPosition(); }
    /// How it moved in the last step.
    Vec3 _pDesiredVelocity() const;
    /// Infinite without a path.
    float _pRemainingDistance() const;

    Vec3 GetFeetPosition() const { return _pPosition(); }
    void CalculatePathRequestEndpoints(Vec3& start, Vec3& end) const { start = _pPosition(), end = _destination; }
    void OnReachedDestination() { _OnReachedDestination.Raise(); }

    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    void Halt();
    void SearchPath();
    void OnPathComplete(const std::shared_ptr<const NavigationPath>& path);
    void Move(float seconds);
    void ApplyRotation();
    void ApplyPosition();
    SceneObject& Moved() const { return _transform ? *_transform : Object(); }

    /// The one on the same object, unless another one is given. So is the object that it moves.
    Ref<PathRequester> _pathRequester;
    Ref<SceneObject> _transform;
    bool _canMove = true;
    bool _enableRotation = true;
    /// Pulls every step back onto the ground.
    bool _constrainInsideGraph = false;
    bool _slowWhenNotFacingTarget = true;
    float _maxSpeed = DEFAULT_MAX_SPEED;
    /// Below 0: times the top speed.
    float _maxAcceleration = DEFAULT_MAX_ACCELERATION;
    float _rotationSpeed = DEFAULT_ROTATION_SPEED;
    float _slowdownDistance = DEFAULT_SLOW_DOWN_DIST;
    /// How far ahead the point is that it heads for.
    float _pickNextWaypointDist = DEFAULT_NEXT_WAYPOINT_DIST;
    float _endReachedDistance = DEFAULT_END_REACH_DIST;
    CloseToDestination _whenCloseToDestination = CloseToDestination::STOP;

    MovementPlane _movementPlane;
    bool _isFastMovement = false;
    bool _updatePosition = false;
    bool _updateRotation = false;
    bool _waitingForPathCalculation = false;
    bool _isStopped = false;
    bool _reachedEndOfPath = false;
    float _speedBoost = 0;
    float _lastDeltaTime = 0;
    Vec3 _destination{0};
    Vec3 _simulatedPosition{0};
    Quat _simulatedRotation = NO_TURN;
    Vec2 _lastDeltaPosition{0};
    Vec2 _velocity2D{0};
    Vec3 _nextPosition{0};
    Quat _nextRotation = NO_TURN;
    PathInterpolator _interpolator;

    FIELDS(Component, _pathRequester, _transform, _canMove, _enableRotation, _constrainInsideGraph,
           _slowWhenNotFacingTarget, _maxSpeed, _maxAcceleration, _rotationSpeed, _slowdownDistance,
           _pickNextWaypointDist, _endReachedDistance, _whenCloseToDestination)
};
