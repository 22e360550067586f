/*
 * Takes a guest through its visit as a state machine. SwitchState does the work that a new state
 * needs once, OnCharacterUpdate what it needs in a frame, and two arrivals switch the state from
 * there: at the queue's end and at the seat. On the street a tween carries the body without the
 * controller's pass; in the café the pathfinding agent walks it, and at the table it becomes a
 * child of the table and keeps to its seat. Objects are used again through the pool, so Initialise
 * must clear the last visit before the first state is set.
 */
#include "cafe/people/Customer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "cafe/CafeController.h"
#include "cafe/areas/AdGuy.h"
#include "cafe/areas/FrontOfHouse.h"
#include "cafe/areas/QueuePoint.h"
#include "cafe/bubbles/DialogueData.h"
#include "cafe/people/CharacterController.h"
#include "cafe/people/CitizenGroup.h"
#include "cafe/tables/Seat.h"
#include "cafe/tables/Tile.h"
#include "core/collections/CollectionExtensions.h"
#include "core/pools/ObjectPoolProject.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GlobalDefines.h"
#include "platform/animation/Animator.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Sequence.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/walking/PathRequester.h"
#include "platform/walking/PathfindingAgent.h"
#include "platform/world/JointFollower.h"
#include "platform/world/ParticleEffect.h"
#include "screens/hud/ScreenCafeRoot.h"

REGISTER(Customer)

const int Customer::IDLE_INDEX_STRINGTOHASH = Animator::Id("IdleIndex");
const int Customer::SITTING_IDLE_ANGER_INDEX = Animator::Id("SittingIdleAngerIndex");
const int Customer::IS_ORDERING = Animator::Id("IsOrdering_b");

namespace {
constexpr float SLOWEST_STROLL = 3;
constexpr float FASTEST_STROLL = 4;
/// How close a passer-by comes to the one in front.
constexpr float STROLL_GAP = 1.2f;
/// What the animator is told of a passer-by, whatever its pace.
constexpr float STROLL_STRIDE = 1;
constexpr int IDLE_POSES = 10;
/// Of the ground behind the ropes, as the scene marks it.
constexpr int QUEUE_LANE_TAG = 1;
/// The front of the queue looks past the desk, along the street.
constexpr Vec3 PAST_THE_DESK = RIGHT * -10.0f;

constexpr Vec3 SITTING_VISUAL_POSITION{0, 0.5f, 0.2f};
constexpr float SITTING_DOWN_SECONDS = 0.5f;
// Measured on the level, in the scene's units.
constexpr float SEAT_TOLERANCE = 0.1f;
constexpr float SEAT_HOP_HEIGHT = 1;
constexpr float SEAT_HOP_SECONDS = 0.25f;

constexpr float CHANCE_TO_SPEAK = 0.5f;
constexpr float RESPONSE_HEIGHT = 0.8f;
constexpr float FEEDBACK_HEIGHT = 0.5f;

Tween HopOntoSeat(SceneObject& guest, Vec3 seat) {
    return Tween::Jump(guest, seat, SEAT_HOP_HEIGHT, 1, SEAT_HOP_SECONDS).Eased(Ease::LINEAR);
}

Ref<DialogueData> GuestLines() {
    const auto game = GameController::_pInstance();
    return game ? game->_pDialogeData() : Ref<DialogueData>();
}
}  // namespace

// ---- out of the pool and back

Customer::Customer() : _finalPosition(GlobalDefines::INVALID_VECTOR_3) {}

Ref<Customer> Customer::TakeFromPool() {
    const Ref<SceneObject> object = ObjectPoolProject::GetObjectFromPool(ePooledObjects::CUSTOMER);
    return object ? object->Get<Customer>() : Ref<Customer>();
}

void Customer::OnEnable() {
    Character::OnEnable();
    CameraController::_OnFocusCamera->Add<&Customer::HideStateCanvas>(*this);
}

void Customer::OnDisable() {
    Character::OnDisable();
    CameraController::_OnFocusCamera->Remove<&Customer::HideStateCanvas>(*this);
}

void Customer::OnExitCafe(GameDefines::ECafe) { Remove(); }

void Customer::Initialise() {
    // Whatever still moves belongs to the last visit.
    Tween::KillAllOf(Object());
    // The hop that would have cleared this flag may just have been killed. Left set, it would keep
    // FaceTable from working at the next table.
    _isMovingSeat = false;
    ToggleAgentActive(false);
    _queuePoint = {};
    _tile = {};
    _seat = {};
    _foodObj = {};
    _isAtDestination = false;
    KeepOutOfQueueLane(false);
    if (_visual) {
        // The visual has tweens of its own for sitting down and standing up, which killing those
        // of the body does not reach. It goes back to its standing place, 0.15 above the body's
        // origin.
        Tween::KillAllOf(*_visual);
        _visualPosition = UP * VISUAL_OFFSET_Y;
        _visual->SetLocalPosition(_visualPosition);
    }
    // Must come before the props are put away, because HoldInHand ties them to the figure of the
    // renderer that is chosen here.
    ChooseLook();
    HoldInHand(_bite, false);
    HoldInHand(_coin, false);
    HideStateCanvas();
    ShowShadow(true);
    RegisterWithController();
}

void Customer::ChooseLook() {
    const Ref<CitizenGroup> chosen = CollectionExtensions::GetRandom(_citizenGroups);
    if (!chosen) return;
    for (const Ref<CitizenGroup>& group : _citizenGroups) {
        if (group) group->Object().SetActive(group == chosen);
    }
    // Renderer and animator are overwritten through references, so the animator calls that follow
    // go to the new look.
    chosen->Initialise(_renderer, _animator);
    if (_renderer) _renderer->Object().SetLocalPosition(Vec3(0));
}

// Ends a visit from the end of the stroll, from the end of the walk home, or when the café is
// left. The lists and the pass let go of the customer before the pool gets it.
void Customer::Remove() {
    if (const auto controller = CharacterController::_pInstance()) controller->RemoveCustomerWandering(*this);
    ToggleAgentActive(false);
    UnregisterFromController();
    ObjectPoolProject::ReturnObjectToPool(ePooledObjects::CUSTOMER, Object());
}

// ---- states

void Customer::SwitchState(EState state) {
    // StartOrdering needs to know whether the guest came on foot, so the old state is saved before
    // the base class overwrites it.
    _previousState = _state;
    Character::SwitchState(state);
    switch (state) {
        case EState::WANDERING:
            return StartWandering();
        case EState::WALK_TO_END_OF_QUEUE:
            return StartWalkingToQueue();
        case EState::QUEUING:
            return StartQueuing();
        case EState::WALK_TO_TABLE:
            return StartWalkingToTable();
        case EState::ORDERING:
            return StartOrdering();
        case EState::WAITING_FOR_FOOD:
            return StartWaitingForFood();
        case EState::EATING:
            return StartEating();
        case EState::PAYING:
            return StartPaying();
        case EState::LEAVE:
            return StartLeaving();
        default:
            return;
    }
}

void Customer::OnCharacterUpdate() {
    Character::OnCharacterUpdate();
    switch (_state) {
        case EState::WANDERING:
            // The tween gives the agent no speed to show, so the animator is told a fixed stride.
            return SetAnimatorMoveSpeed(STROLL_STRIDE);
        case EState::WALK_TO_END_OF_QUEUE:
            return UpdateWalkingToQueue();
        case EState::QUEUING:
            return UpdateQueuing();
        case EState::WALK_TO_TABLE:
            return UpdateWalkingToTable();
        case EState::ORDERING:
        case EState::WAITING_FOR_FOOD:
            UpdatePatience();
            return FaceTable();
        case EState::EATING:
            return UpdateEating();
        case EState::PAYING:
            return FaceTable();
        default:
            return;
    }
}

void Customer::SetMoveSpeed() {
    if (_agent) _agent->_pMaxSpeed(MOVEMENT_SPEED_ON_SCREEN);
}

void Customer::_pDestination(Vec3 destination) {
    _destination = destination;
    _isAtDestination = true;
}

// ---- the street

void Customer::StartWandering() {
    Vec3 start = _pPosition();
    if (const auto cafe = CafeController::_pInstance()) {
        cafe->GetCustomerSpawnAndEndPoint(true, start, _finalPosition);
        SetHolder(nullptr);
        // Drawn before the walk begins, since KeepBehindOtherPassersBy can only lower it.
        _moveSpeedWandering = Random::Range(SLOWEST_STROLL, FASTEST_STROLL);
    }
    if (const auto controller = CharacterController::_pInstance()) controller->AddCustomerWandering(*this);
    WanderOnFrom(start);
    // A tween carries it down the street. One more pass sets its legs going.
    ToggleAgentActive(false);
    UnregisterFromController();
}

// Starts the stroll afresh from any point of the street, for a new passer-by and for one that
// skips ahead. The position is set first because the way left is measured from it, and the pace
// must be settled before the tween takes it.
void Customer::WanderOnFrom(Vec3 position) {
    Tween::KillAllOf(Object());
    SetPosition(position);
    Object().SetForward(_finalPosition - position);
    KeepBehindOtherPassersBy();
    Tween::MoveAtSpeed(Object(), _finalPosition, _moveSpeedWandering)
        .OnComplete(Callback<>::To<&Customer::Remove>(*this));
}

// Nobody steps aside, so a walk is only as fast as lets everybody in front reach the street's end first.
void Customer::KeepBehindOtherPassersBy() {
    const auto controller = CharacterController::_pInstance();
    if (!controller) return;
    const float wayLeft = StreetLeft();
    for (const Ref<Customer>& other : controller->CustomersWandering()) {
        // Ends of the street on opposite sides of x = 0 mean opposite directions, and those who
        // come the other way do not hold anybody up.
        if (!other || other->_finalPosition.x * _finalPosition.x < 0) continue;
        const float othersWayLeft = other->StreetLeft();
        // The customer is in this list too. Its own way left equals wayLeft, so it drops out here
        // along with those behind it.
        if (othersWayLeft <= 0 || othersWayLeft >= wayLeft) continue;
        // With 20 to go behind somebody who has 18 to go at pace 3, the limit is 3 * 18.8 / 18,
        // about 3.13. The other arrives after 6 seconds, when this one still has 1.2 left. The
        // slowest stroll wins over the gap where the limit falls below it.
        const float fastest = other->_moveSpeedWandering * (wayLeft - STROLL_GAP) / othersWayLeft;
        _moveSpeedWandering = std::min(_moveSpeedWandering, std::max(fastest, SLOWEST_STROLL));
    }
}

void Customer::SetHolder(SceneObject* holder) {
    Object().SetParent(holder);
    // The table may be in the middle of a bounce.
    Object().SetLocalScale(Vec3(1));
}

// ---- the queue

void Customer::StartWalkingToQueue() {
    // The stroll would otherwise pull against the agent and, at the street's end, send the guest
    // back to the pool.
    Tween::KillAllOf(Object());
    ToggleAgentActive(true);
    JoinQueueList();
    // The stroll took it out of the pass, and without the pass nobody would notice its arrival.
    RegisterWithController();
    if (const auto promoter = AdGuy::_pInstance())
        SetDestination(CollectionExtensions::Last(promoter->_pQueuePoints())->_pPosition());
}

void Customer::UpdateWalkingToQueue() {
    const auto promoter = AdGuy::_pInstance();
    if (!_isAtDestination || !promoter) return;
    // The last point is looked up again, since the points are asked for anew on arrival.
    _queuePoint = CollectionExtensions::Last(promoter->_pQueuePoints());
    SwitchState(EState::QUEUING);
}

void Customer::JoinQueueList() {
    const auto controller = CharacterController::_pInstance();
    if (!controller) return;
    controller->AddCustomerInQueue(_pId());
    controller->RemoveCustomerWandering(*this);
}

void Customer::StartQueuing() {
    JoinQueueList();
    SetAnimatorInt(IDLE_INDEX_STRINGTOHASH, Random::Range(0, IDLE_POSES));
}

// Moves up one place at a time. A guest at index 3 faces point 2 and waits while somebody holds
// it; once it is free, the guest claims it, gives up point 3 and walks on. At the front it only
// turns.
void Customer::UpdateQueuing() {
    const auto desk = FrontOfHouse::_pInstance();
    const auto promoter = AdGuy::_pInstance();
    if (!desk || !promoter || !_queuePoint) return;
    const int place = promoter->GetQueuePointIndex(_queuePoint);
    if (place <= 0) return RotateToTargetPosition(desk->_pTapPosition() + PAST_THE_DESK, TURN_SPEED);

    const Ref<QueuePoint> ahead = promoter->GetQueuePointAtIndex(place - 1);
    RotateToTargetPosition(ahead->_pPosition(), TURN_SPEED);
    if (ahead->_pCustomer()) return;
    // Claimed before the walk starts, so that nobody else updated in the same pass takes the same
    // point.
    ahead->_pCustomer(*this);
    // The exchange yields the point being left. Emptying it lets the next guest behind move up.
    std::exchange(_queuePoint, ahead)->_pCustomer({});
    SetDestination(ahead->_pPosition());
}

// ---- the table

void Customer::SetTileAndSeat(Tile& tile, std::shared_ptr<Seat> seat) {
    _tile = tile;
    _seat = std::move(seat);
}

void Customer::StartWalkingToTable() {
    // Time left and full time start out equal.
    if (_tile) _eatTimer = _eatingTime = static_cast<float>(_tile->_pEatingTime());
    if (const auto lines = GuestLines()) SayPerhaps(lines->GetRandomCustomerResponse(), RESPONSE_HEIGHT);
    if (_seat) {
        // Freed as the guest sets out, so the queue moves up without waiting for it to sit.
        if (_queuePoint) _queuePoint->_pCustomer({});
        SetDestination(_seat->_pTransform()->Position());
        _queuePoint = {};
    }
    if (const auto controller = CharacterController::_pInstance()) controller->RemoveCustomerInQueue(_pId());
}

void Customer::UpdateWalkingToTable() {
    // Arrival does not count while a path is still being worked out.
    if (!_isAtDestination || (_agent && _agent->_pPathPending())) return;
    // The chairs of a table that is being upgraded go round. Its own may have stood elsewhere when it set out.
    if (_seat && _seat->_pTransform()) {
        const Vec3 seat = _seat->_pTransform()->Position();
        // A chair that is off by 0.3 and 0.4 is 0.5 away, so the guest sets out again; at 0.03 and
        // 0.04 it is 0.05 away and the guest sits. Height does not count.
        if (std::hypot(seat.x - _destination.x, seat.z - _destination.z) > SEAT_TOLERANCE) return SetDestination(seat);
    }
    SwitchState(EState::ORDERING);
}

void Customer::StartOrdering() {
    // The agent must let go of the body before the table takes it over, or both would move it.
    ToggleAgentActive(false);
    // Not before it sits: a table that spins for an upgrade would fling it across the hall.
    if (_tile) SetHolder(_tile->_pTableTrans().Get());
    ShowShadow(false);
    SetAnimatorBool(IS_SITTING, true);
    SetAnimatorBool(IS_ORDERING, true);
    if (_visual) {
        _isMovingSeat = true;
        Tween::Move(*_visual, SITTING_VISUAL_POSITION, SITTING_DOWN_SECONDS, Tween::Space::LOCAL)
            .OnComplete(*this, [this] { _isMovingSeat = false; });
    }
    // Only a guest that walked here hops up and reports to the table. One that is put into this
    // state otherwise skips both.
    if (_previousState == EState::WALK_TO_TABLE && _tile) {
        JumpOntoSeat();
        _tile->AddOrderingCustomer(*this);
    }
    RestartPatience();
}

void Customer::JumpOntoSeat() {
    Tween::FinishAllOf(Object());
    _isMovingSeat = true;
    // The look target takes the guest's own height, which keeps the turn level. Hop and turn run
    // together for the same quarter of a second.
    const Vec3 table = _tile->Position();
    _movingToFinalDestinationSequence =
        Sequence()
            .Append(HopOntoSeat(Object(), _destination))
            .Join(Tween::LookAt(Object(), {table.x, _pPosition().y, table.z}, SEAT_HOP_SECONDS))
            .OnComplete(*this, [this] { _isMovingSeat = false; });
}

void Customer::MoveToNewSeatPosition(const Seat& seat) {
    Tween::FinishAllOf(Object());
    _isMovingSeat = true;
    const Ref<SceneObject> chair = seat._pTransform();
    const Tween hop = HopOntoSeat(Object(), chair->Position());
    _movingToNewSeatPosition = Sequence().Append(hop).OnComplete(*this, [this, chair] {
        // A new table twirls, so the chair has moved on during the hop. It may also be back in its pool by now.
        if (chair->IsActiveInScene()) SetPosition(chair->Position());
        // The agent did not make this move itself, so it has to be told where the body is now.
        if (_agent) _agent->Teleport(Position());
        _isMovingSeat = false;
        // Only now is the guest in its new place, which the food has to match.
        MoveFood();
    });
}

void Customer::FaceTable() {
    // During a hop the tween owns position and rotation, and snapping to the seat here would cut
    // it short.
    if (_isMovingSeat || !_tile) return;
    RotateToTargetPosition(_tile->Position(), TURN_SPEED);
    if (!_seat || !_seat->_pTransform()) return;
    const Vec3 seat = _seat->_pTransform()->Position();
    // Follows the chair when the table turns or its chairs are shifted.
    if (!IsSamePoint(seat, _pPosition())) SetPosition(seat);
}

void Customer::StartWaitingForFood() {
    SetAnimatorBool(IS_ORDERING, false);
    RestartPatience();
}

// Ordering and waiting for food each begin with full patience and the calm pose.
void Customer::RestartPatience() {
    SetAnimatorInt(SITTING_IDLE_ANGER_INDEX, 0);
    _startTimeBeforeGettingAngry = Clock::RealTime();
}

void Customer::UpdatePatience() {
    // With a start at 100 the pose stays calm up to and including 140 and changes after that. It
    // stays changed until patience is restarted.
    if (_startTimeBeforeGettingAngry < Clock::RealTime() - DELAY_BEFORE_ANGRY)
        SetAnimatorInt(SITTING_IDLE_ANGER_INDEX, 1);
}

void Customer::StartPaying() {
    SetAnimatorBool(IS_EATING, false);
    SetAnimatorBool(IS_PAYING, true);
    HoldInHand(_bite, false);
    HoldInHand(_coin, true);
    if (_eatingPfx) _eatingPfx->Stop();
    if (_tile) _tile->AddPayingCustomer(*this);
    if (const auto lines = GuestLines()) SayPerhaps(lines->GetRandomCustomerFeedback(), FEEDBACK_HEIGHT);
    PopOutStateCanvas();
}

void Customer::StartLeaving() {
    const auto cafe = CafeController::_pInstance();
    // Checked before anything is undone, so a guest that cannot leave keeps its seat, table and
    // food.
    if (!cafe || !CharacterController::_pInstance()) return;
    // Comes before the food is cleared away, because finishing a hop to another seat can still put
    // the food in its new place.
    StandUp();
    ClearAwayFood();
    // Seat and table are told while the guest still knows them; the references are dropped only
    // afterwards.
    if (_seat) _seat->_pCustomer({});
    if (_tile) _tile->RemoveAllocatedCustomer(*this);
    _tile = {};
    _seat = {};

    // A guest that never strolled has no street end yet. Only the end is wanted here, so the start
    // is thrown away.
    if (_finalPosition == GlobalDefines::INVALID_VECTOR_3) {
        Vec3 unusedStart;
        cafe->GetCustomerSpawnAndEndPoint(true, unusedStart, _finalPosition);
    }
    // The shortest way home would lead right through those who are waiting.
    KeepOutOfQueueLane(true);
    // Asked for after the queue lane is closed, so that the path is sought under that rule.
    // Arrival ends the visit.
    SetDestination(_finalPosition, Callback<>::To<&Customer::Remove>(*this));
    HideStateCanvas();
    if (_eatingPfx) _eatingPfx->Stop();
    _OnLeaveTable->Raise();
}

void Customer::KeepOutOfQueueLane(bool keepsOut) {
    // Tag 1 gives the mask 2, and only that bit is taken out of the permitted tags. With 0 nothing
    // is taken out, which is how Initialise opens the lane again for the next visit.
    const unsigned forbidden = keepsOut ? 1u << QUEUE_LANE_TAG : 0;
    if (const auto requester = Get<PathRequester>()) requester->SetTags(NavigationShape::ALL_TAGS & ~forbidden);
}

void Customer::StandUp() {
    // The walk keeps the height that it begins at, so a hop to another seat must be over.
    _movingToNewSeatPosition.Finish();
    _movingToFinalDestinationSequence.Finish();
    SetAnimatorBool(IS_PAYING, false);
    SetAnimatorBool(IS_SITTING, false);
    HoldInHand(_bite, false);
    HoldInHand(_coin, false);
    // Let go before the walk, or a turning table would carry the guest along.
    SetHolder(nullptr);
    if (_visual) Tween::Move(*_visual, _visualPosition, SITTING_DOWN_SECONDS, Tween::Space::LOCAL);
    ShowShadow(true);
}

// ---- looks

void Customer::SayPerhaps(const std::optional<std::string>& line, float height) const {
    const auto screen = ScreenCafeRoot::_pInstance();
    // The line may be absent, and then nothing is shown whatever the draw.
    if (screen && Random::Value() < CHANCE_TO_SPEAK && line)
        screen->DisplayDialogueAtWorldPosition(*line, _pPosition() + UP * height);
}

void Customer::SetAnimatorBool(int parameter, bool value) {
    if (_animator) _animator->SetBool(parameter, value);
}

void Customer::SetAnimatorInt(int parameter, int value) {
    if (_animator) _animator->SetInt(parameter, value);
}

void Customer::ShowShadow(bool isShown) {
    if (_shadow) _shadow->SetActive(isShown);
}

void Customer::HoldInHand(const Ref<JointFollower>& prop, bool isHeld) {
    if (!prop) return;
    const Ref<FigureRenderer> figure = _renderer.As<FigureRenderer>();
    prop->SetFigure(figure);
    // A prop follows a joint of the figure. When the renderer is of another kind there is none to
    // follow, so the prop stays hidden even if it should be held.
    prop->Object().SetActive(isHeld && figure);
}
