/*
 * Moves one person by routines that end when he has arrived. On longer ways the path agent leads
 * him and OnUpdate sets the pace of his steps and his height. The last step, the turn and the hop
 * are set by hand, frame by frame. The flags for walking and for being off the floor tell the host
 * whom to push aside and whom to ignore.
 */
#include "ShowPerson.h"

#include "ShowHost.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/object/ObjectRegistry.h"

REGISTER(ShowPerson)

namespace {
const int SPEED = Animator::Id("Speed_f"), IS_SITTING = Animator::Id("IsSitting_b");

/// The machines of "people/" play their steps at the right pace for this one when "Speed_f" is 3.5.
constexpr float METRES_PER_SECOND_OF_STEPS = 1.5f, SPEED_OF_STEPS = 3.5f;
/// Metres before the end at which he minds nothing else any more.
constexpr float ARRIVING = 0.9f;
constexpr float TURNING_RATE = 420, LAST_STEP = 0.2f, LAST_STEP_SPEED = 0.6f;
constexpr float HOP_SECONDS = 0.5f, HOP_HEIGHT = 0.22f;
}  // namespace

void ShowPerson::OnCreate() {
    Component::OnCreate();
    _host = ObjectRegistry::Find<ShowHost>();
    _agent = Get<PathAgent>();
    _animator = Get<FigureAnimator>();
    _agent->SetAgentActive(true);
}

double ShowPerson::SecondsOnTheWay() const { return _isWalking ? Clock::Time() - _setOffAt : 0; }

float ShowPerson::WalkingSpeed() const { return _isWalking ? glm::length(_agent->_pDesiredVelocity()) : 0; }

void ShowPerson::OnUpdate() {
    // Walking at 1.5 m/s gives 3.5, at half that pace 1.75, so the feet keep up with the ground.
    _animator->SetFloat(SPEED, WalkingSpeed() / METRES_PER_SECOND_OF_STEPS * SPEED_OF_STEPS);
    // Otherwise this would pull somebody who hops or sits down to the floor.
    if (!_isWalking) return;
    Vec3 position = Position();
    const float floor = _host->FloorHeight(position);
    if (position.y == floor) return;
    position.y = MoveTowards({0, position.y, 0}, {0, floor, 0}, Clock::Delta() * 0.3f).y;
    SetPosition(position);
}

bool ShowPerson::IsUnderWay() const {
    return _isWalking && _agent->_pHasPath() && _agent->_pRemainingDistance() > ARRIVING;
}

void ShowPerson::SetOff(Vec3 place) {
    // A walk that follows WalkPast belongs to the same way, so its clock runs on.
    if (!_isWalking) _setOffAt = Clock::Time();
    _isWalking = true;
    _agent->SetDestination(place);
}

Routine ShowPerson::WalkPast(Vec3 place) {
    SetOff(place);
    // Ends 0.9 m early and leaves him walking, so that the next walk begins without a halt. While
    // a path is pending, the distance may not yet be that of the new goal.
    co_await WaitUntil([this] { return !_agent->_pPathPending() && _agent->_pRemainingDistance() < ARRIVING; });
}

Routine ShowPerson::WalkTo(Vec3 place, float turn) {
    SetOff(place);
    // Having no path also ends the wait, or he would stand for ever before a place he cannot
    // reach.
    co_await WaitUntil(
        [this] { return !_agent->_pPathPending() && (_agent->_pReachedEndOfPath() || !_agent->_pHasPath()); });
    // From here on the position is set by hand, so the agent must have no goal left.
    _agent->ClearPath();
    _isWalking = false;

    const Quat wanted = FromEuler({0, turn, 0});
    // Takes his own height, so that only the way along the floor has to be made up.
    place.y = Position().y;
    // What stands in the way of the place stays in the way.
    if (glm::distance(place, Position()) > LAST_STEP) place = Position();
    while (AngleBetween(Object().Rotation(), wanted) > 0.5f || !IsSamePoint(Position(), place)) {
        Object().SetRotation(TurnTowards(Object().Rotation(), wanted, TURNING_RATE * Clock::Delta()));
        SetPosition(MoveTowards(Position(), place, LAST_STEP_SPEED * Clock::Delta()));
        co_await NextFrame();
    }
}

Routine ShowPerson::HopTo(Vec3 place, Quat turn, bool isSeat) {
    _isOffTheFloor = true;
    if (!isSeat) _animator->SetBool(IS_SITTING, false);
    const Vec3 from = Position();
    const Quat turnedFrom = Object().Rotation();
    for (float share = 0; share < 1;) {
        // Cut off at 1, so the last round lands exactly on the place, however long the frame was.
        share = std::min(share + Clock::Delta() / HOP_SECONDS, 1.0f);
        // The curve is 0 at both ends and 1 in the middle, where he is 0.22 m above the straight
        // line.
        SetPosition(Blend(from, place, share) + UP * (HOP_HEIGHT * 4 * share * (1 - share)));
        Object().SetRotation(Blend(turnedFrom, turn, share));
        // The shade stays on the floor below him while he is in the air.
        _shade->SetPosition({Position().x, _host->FloorHeight(Position()), Position().z});
        if (share > 0.5f) {
            _animator->SetBool(IS_SITTING, isSeat);
            _shade->SetActive(!isSeat);
        }
        co_await NextFrame();
    }
    // Whoever sits stays off the floor, so walkers do not step aside for him.
    _isOffTheFloor = isSeat;
}

// Leaves him as HopTo onto a seat would, but at once.
void ShowPerson::SitAt(Vec3 place, Quat turn) {
    _isOffTheFloor = true;
    SetPosition(place);
    Object().SetRotation(turn);
    _animator->SetBool(IS_SITTING, true);
    _shade->SetActive(false);
}
