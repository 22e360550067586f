#include "platform/walking/PathfindingAgent.h"

#include <limits>
#include <stdexcept>

#include "platform/frame/Clock.h"
#include "platform/navigation/Steering.h"
#include "platform/object/Registration.h"
#include "platform/walking/WalkingGround.h"

REGISTER(PathfindingAgent)

namespace {
constexpr float SHORTEST_STEP = 1e-5f;  // seconds
constexpr float OFF_GROUND = 1e-3f;
}  // namespace

Vec3 PathfindingAgent::_pPosition() const { return _updatePosition ? Moved().Position() : _simulatedPosition; }
Quat PathfindingAgent::_pRotation() const { return _updateRotation ? Moved().Rotation() : _simulatedRotation; }

Vec3 PathfindingAgent::_pDesiredVelocity() const {
    return _lastDeltaTime > SHORTEST_STEP ? _movementPlane.ToWorld(_lastDeltaPosition / _lastDeltaTime) : Vec3(0);
}

float PathfindingAgent::_pRemainingDistance() const {
    if (!_pHasPath()) return std::numeric_limits<float>::infinity();
    return _interpolator.RemainingDistance() +
           glm::length(_movementPlane.ToPlane(_interpolator.Point() - _pPosition()));
}

void PathfindingAgent::OnEnable() {
    Component::OnEnable();
    if (!_pathRequester) _pathRequester = Get<PathRequester>();
    if (_pathRequester) _pathRequester->_onPathComplete.Add<&PathfindingAgent::OnPathComplete>(*this);
}

void PathfindingAgent::OnDisable() {
    Halt();
    if (_pathRequester) _pathRequester->_onPathComplete.Remove<&PathfindingAgent::OnPathComplete>(*this);
    Component::OnDisable();
}

void PathfindingAgent::Halt() {
    ClearPath();
    _velocity2D = Vec2(0);
    _lastDeltaTime = 0;
}

void PathfindingAgent::ClearPath() {
    if (_pathRequester) _pathRequester->Cancel();
    _waitingForPathCalculation = false;
    _interpolator.Clear();
    _reachedEndOfPath = false;
}

void PathfindingAgent::SetDestination(Vec3 destination) {
    _destination = destination;
    if (IsSamePoint(destination, _pPosition())) {
        // Where it was going before does not count any more.
        Halt();
        OnReachedDestination();
    } else {
        SearchPath();
    }
}

void PathfindingAgent::SetAgentActive(bool isActive) {
    _updatePosition = _updateRotation = isActive;
    _isStopped = !isActive;
}

void PathfindingAgent::Teleport(Vec3 position) {
    _simulatedPosition = position;
    if (_updatePosition) Moved().SetPosition(position);
}

void PathfindingAgent::SearchPath() {
    if (_destination.x == std::numeric_limits<float>::infinity()) return;
    _OnSearchPath.Raise();
    _waitingForPathCalculation = true;
    if (_pathRequester) _pathRequester->Request(_pPosition(), _destination);
}

void PathfindingAgent::OnPathComplete(const std::shared_ptr<const NavigationPath>& path) {
    if (path->kind != NavigationPath::Kind::POINT_TO_POINT)
        throw std::invalid_argument("an agent walks from point to point only");
    _waitingForPathCalculation = false;
    if (path->hasError) return SearchPath();

    std::vector<Vec3> corners = path->corners;
    if (corners.size() == 1) corners.push_back(corners[0]);
    _interpolator.Set(std::move(corners));
    _movementPlane = path->plane;
    _reachedEndOfPath = false;
    // It has walked on since it asked.
    const Vec3 position = _pPosition();
    _interpolator.MoveToLocallyClosest((position + path->askedFrom) / 2.0f);
    _interpolator.MoveToLocallyClosest(position);
    _interpolator.MoveToCircle(position, _pickNextWaypointDist, _movementPlane);
    if (_pRemainingDistance() <= _endReachedDistance) {
        _reachedEndOfPath = true;
        OnReachedDestination();
    }
}

void PathfindingAgent::OnUpdate() {
    if (!_canMove || !_pHasPath()) return;
    // Switched off and come to rest, as all who sit: a step would change nothing.
    if (_isStopped && !_updatePosition && _velocity2D == Vec2(0) && _lastDeltaPosition == Vec2(0)) return;
    MovementUpdate(Clock::Delta() * (_isFastMovement ? _speedBoost : 1), _nextPosition, _nextRotation);
    if (_enableRotation) ApplyRotation();
    ApplyPosition();
}

void PathfindingAgent::MovementUpdate(float seconds, Vec3& nextPosition, Quat& nextRotation) {
    _lastDeltaTime = seconds;
    Move(seconds);
    nextPosition = _nextPosition;
    nextRotation = _nextRotation;
}

void PathfindingAgent::Move(float seconds) {
    const float acceleration = _maxAcceleration < 0 ? -_maxAcceleration * _maxSpeed : _maxAcceleration;
    if (_updatePosition) _simulatedPosition = Moved().Position();
    if (_updateRotation) _simulatedRotation = Moved().Rotation();

    _interpolator.MoveToCircle(_simulatedPosition, _pickNextWaypointDist, _movementPlane);
    const Vec2 way = _movementPlane.ToPlane(_pSteeringTarget() - _simulatedPosition);
    const float distanceToEnd = glm::length(way) + std::max(0.0f, _interpolator.RemainingDistance());
    const bool isReached = _pHasPath() && distanceToEnd <= _endReachedDistance;
    if (isReached && !_reachedEndOfPath) OnReachedDestination();
    _reachedEndOfPath = isReached;

    const Vec2 forward = _movementPlane.ToPlane(_simulatedRotation * FORWARD);
    const auto brake = [&] { _velocity2D -= Shortened(_velocity2D, acceleration * seconds); };
    float slowdown = 1;
    if (_pHasPath() && !_isStopped) {
        if (distanceToEnd < _slowdownDistance) slowdown = std::sqrt(distanceToEnd / _slowdownDistance);
        if (_reachedEndOfPath && _whenCloseToDestination == CloseToDestination::STOP) {
            brake();
        } else {
            const float length = glm::length(way);
            const Vec2 wanted = length > 0 ? way / length * _maxSpeed : Vec2(0);
            const Steering::Limits limits{acceleration, _rotationSpeed, _maxSpeed};
            _velocity2D += Steering::Acceleration(way, wanted, _velocity2D, limits, seconds) * seconds;
        }
    } else {
        brake();
    }
    const bool leansForward = _slowWhenNotFacingTarget && _enableRotation;
    _velocity2D = Steering::Clamp(_velocity2D, _maxSpeed, slowdown, leansForward ? &forward : nullptr);
    _lastDeltaPosition = Shortened(_velocity2D * seconds, distanceToEnd);
    _nextPosition = _simulatedPosition + _movementPlane.ToWorld(_lastDeltaPosition);

    _nextRotation = _pRotation();
    if (seconds <= SHORTEST_STEP || !_enableRotation) return;
    _nextRotation = _simulatedRotation;
    if (_velocity2D == Vec2(0)) return;
    const Quat wanted = LookRotation(_movementPlane.ToWorld(_velocity2D), _movementPlane.Normal());
    _nextRotation =
        TurnTowards(_simulatedRotation, wanted, _rotationSpeed * Steering::TurningShare(slowdown) * seconds);
}

void PathfindingAgent::ApplyRotation() {
    _simulatedRotation = _nextRotation;
    if (_updateRotation) Moved().SetRotation(_nextRotation);
}

void PathfindingAgent::ApplyPosition() {
    Vec3 position = _nextPosition;
    const Ref<WalkingGround> ground = _constrainInsideGraph ? WalkingGround::Active() : Ref<WalkingGround>();
    if (ground) {
        const unsigned tags = _pathRequester ? _pathRequester->Tags() : NavigationShape::ALL_TAGS;
        const Vec2 back =
            _movementPlane.ToPlane(ground->Mesh().NearestPoint(position, tags).value_or(position) - position);
        const float squared = glm::dot(back, back);
        if (squared > OFF_GROUND * OFF_GROUND) {
            _velocity2D -= back * (glm::dot(back, _velocity2D) / squared);
            position += _movementPlane.ToWorld(back);
        }
    }
    if (_updatePosition) Moved().SetPosition(position);
    _simulatedPosition = position;
}

void PathfindingAgent::GetRemainingPath(std::vector<Vec3>& buffer, bool& isStale) const {
    buffer = {_pPosition()};
    isStale = !_pHasPath();
    _interpolator.AppendRemaining(buffer);
}
