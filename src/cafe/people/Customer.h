#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cafe/people/Character.h"
#include "platform/frame/Tween.h"
#include "platform/object/Event.h"

class CitizenGroup;
class Image;
class JointFollower;
class QueuePoint;
class Seat;
class Tile;

/// A guest: passes by, queues, sits down, orders, eats, pays, and leaves for the pool that it came from.
///
/// It moves only its own body. The promoter, the front of house, its table and the waiters switch it from state to
/// state.
class Customer final : public Character {
public:
    static constexpr float MOVEMENT_SPEED_ON_SCREEN = 5;
    static constexpr float VISUAL_OFFSET_Y = 0.15f;
    /// Only for its pose: HappinessController scores the patience of guests.
    static constexpr float DELAY_BEFORE_ANGRY = 40;
    static constexpr float MOVE_SPEED_WANDERING_DEFAULT = 4;

    static inline PerRun<Event<>> _OnLeaveTable;

    /// One out of the pool, not yet initialised; none when the pool gives none.
    static Ref<Customer> TakeFromPool();

    Customer();

    /// For one that has just come out of the pool. Whoever took it gives it its first state.
    void Initialise();
    void SwitchState(EState state) override;
    void OnCharacterUpdate() override;
    /// Puts a passer-by this share of its way further down the street.
    void SkipAhead(float share) { WanderOnFrom(Blend(_pPosition(), _finalPosition, share)); }
    /// Back to the pool.
    void Remove();

    void SetQueuePoint(Ref<QueuePoint> queuePoint) { _queuePoint = queuePoint; }
    void SetTileAndSeat(Tile& tile, std::shared_ptr<Seat> seat);
    /// Hops over to another seat of its table.
    void MoveToNewSeatPosition(const Seat& seat);

    // ---- the meal (CustomerMeal.cpp)

    /// The food jumps onto the table after the delay; eating begins at once.
    void ReceiveOrder(const std::string& foodItem, Ref<SceneObject> foodObj, float delay);
    /// Puts the food in front of the customer.
    void MoveFood();

    // ----

    std::shared_ptr<Order> _pOrder() const override { return nullptr; }
    Ref<QueuePoint> _pMyQueuePoint() const { return _queuePoint; }
    Ref<Tile> _pTile() const { return _tile; }
    const std::shared_ptr<Seat>& _pSeat() const { return _seat; }
    Ref<SceneObject> _pFoodObj() const { return _foodObj; }
    void _pFoodObj(Ref<SceneObject> foodObj) { _foodObj = foodObj; }
    const std::string& _pFoodItem() const { return _foodItem; }
    Tween _pMovingToFinalDestinationSequence() const { return _movingToFinalDestinationSequence; }
    void _pMovingToFinalDestinationSequence(Tween sequence) { _movingToFinalDestinationSequence = sequence; }
    /// For one that is put in its place and does not walk there: it counts as arrived.
    void _pDestination(Vec3 destination);

    void OnEnable() override;
    void OnDisable() override;

protected:
    void SetMoveSpeed() override;
    void OnExitCafe(GameDefines::ECafe cafe) override;

private:
    static constexpr std::string_view DEBUG_LOG_PREFIX = "[Customer] ";
    static const int IDLE_INDEX_STRINGTOHASH, SITTING_IDLE_ANGER_INDEX, IS_ORDERING;

    void ChooseLook();

    void StartWandering();
    void StartWalkingToQueue();
    void StartQueuing();
    void StartWalkingToTable();
    void StartOrdering();
    void StartWaitingForFood();
    void StartEating();
    void StartPaying();
    void StartLeaving();

    void UpdateWalkingToQueue();
    void UpdateQueuing();
    void UpdateWalkingToTable();
    void UpdatePatience();
    void UpdateEating();

    void WanderOnFrom(Vec3 position);
    void KeepBehindOtherPassersBy();
    float StreetLeft() const { return glm::distance(_pPosition(), _finalPosition); }
    void JoinQueueList();
    void SetHolder(SceneObject* holder);
    void JumpOntoSeat();
    void StandUp();
    void KeepOutOfQueueLane(bool keepsOut);
    void RestartPatience();
    void FaceTable();
    void ShrinkFood(float share);
    void FinishEating();
    void ClearAwayFood();
    void ThrowFoodOntoTable(float delay);
    Vec3 FoodPosition() const;
    void SayPerhaps(const std::optional<std::string>& line, float height) const;
    void SetAnimatorBool(int parameter, bool value);
    void SetAnimatorInt(int parameter, int value);
    void ShowShadow(bool isShown);
    void HoldInHand(const Ref<JointFollower>& prop, bool isHeld);

    void PopInStateCanvas();
    void ShowProgress(float progress);
    void PopOutStateCanvas();
    void HideStateCanvas();

    Ref<SceneObject> _visual;
    Ref<Image> _stateProgressBar;
    Ref<SceneObject> _stateCanvasObj;
    Ref<SceneObject> _stateRect;
    std::vector<Ref<CitizenGroup>> _citizenGroups;
    Ref<ParticleEffect> _eatingPfx;
    /// In the hand while eating, and while paying.
    Ref<JointFollower> _bite, _coin;

    Ref<QueuePoint> _queuePoint;
    Ref<Tile> _tile;
    std::shared_ptr<Seat> _seat;
    Ref<SceneObject> _foodObj;
    Tween _movingToFinalDestinationSequence;
    Tween _movingToNewSeatPosition;
    bool _isMovingSeat = false;
    float _eatTimer = 0;
    float _eatingTime = 0;
    double _startTimeBeforeGettingAngry = 0;
    std::string _foodItem;
    bool _isFoodOnTable = false;
    Vec3 _visualPosition{0};
    EState _previousState = EState::IDLE;
    /// Where its street ends. It is kept from one visit to the next.
    Vec3 _finalPosition;
    float _moveSpeedWandering = MOVE_SPEED_WANDERING_DEFAULT;

    FIELDS(Character, _visual, _stateProgressBar, _stateCanvasObj, _stateRect, _citizenGroups, _eatingPfx, _bite, _coin)
};
