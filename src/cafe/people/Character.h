#pragma once

#include <memory>
#include <string>
#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Routine.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"

class Animator;
class ModelRenderer;
class Order;
class ParticleEffect;
class PathfindingAgent;

/// What all people of a café share: an id, a state, walking to a destination, and an animator that follows it.
///
/// People have no frame hook of their own. They register with the CharacterController, which calls OnCharacterUpdate.
/// Agent, animator, shadow and effects may all be missing: what needs them does nothing then.
class Character : public Component {
public:
    MEMBER_ENUM(EState, IDLE, WANDERING, WALK_TO_END_OF_QUEUE, QUEUING, WALK_TO_TABLE, ORDERING, WAITING_FOR_FOOD,
                EATING, LEAVE, PAYING, FIND_CLOSEST_WORK_STATION, WALK_TO_WORK_STATION, DO_WORK,
                WALK_TO_MONEY_COLLECTION_POINT, COLLECTING_MONEY, TAKE_MONEY_TO_VAULT, DEPOSIT_MONEY,
                WALK_TO_STORE_ROOM, COLLECT_FOOD_ITEM, WALK_TO_BAR_POINT, ANGRY)

    /// How fast everybody turns to face something.
    static constexpr float TURN_SPEED = 4;

    /// The order that the person is working on.
    virtual std::shared_ptr<Order> _pOrder() const = 0;
    virtual void SwitchState(EState state) { _state = state; }
    /// Once a frame, from the controller. An override calls this first.
    virtual void OnCharacterUpdate();

    /// Walks there, keeping its own height. For whoever stands there already the callback runs inside the call.
    virtual void SetDestination(Vec3 position, Callback<> onReached = {});
    /// The agent moves and turns the object only while it is on.
    virtual void ToggleAgentActive(bool isActive);
    /// One frame's share of a level turn towards the point.
    void RotateToTargetPosition(Vec3 target, float rotationSpeed);
    /// How newly hired staff greet the player.
    void SpawnWithJump();

    void OnVisible() { SetVisible(true); }
    void OnNotVisible() { SetVisible(false); }

    EState _pState() const { return _state; }
    Ref<PathfindingAgent> _pAgent() const { return _agent; }
    Vec3 _pPosition() const { return Position(); }
    GameDefines::ECharacter _pCharacterType() const { return _characterType; }
    bool _pIsVisibleFromCamera() const { return true; }
    bool _pIsAtDestination() const { return _isAtDestination; }
    int _pId() const { return _id; }
    double _pMoneyAmount() const { return _moneyAmount; }
    void _pMoneyAmount(double amount) { _moneyAmount = amount; }
    Ref<SceneObject> _pTransform() const { return _transform; }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    /// Ids of the animator's parameters.
    static const int SPEED, IS_SITTING, IS_EATING, IS_PAYING, IS_ANGRY, IS_COOKING, JUMP;

    /// Sets the agent's top speed for this frame.
    virtual void SetMoveSpeed() {}
    virtual void OnEnterCafe(GameDefines::ECafe) {}
    virtual void OnExitCafe(GameDefines::ECafe) {}

    /// Starts and ends the calls of OnCharacterUpdate.
    void RegisterWithController();
    void UnregisterFromController();
    /// For staff, in every frame: they hurry while the movement speed boost runs.
    void AddSpeedBoostModifier();
    void SetAnimatorMoveSpeed(float speed);

    GameDefines::ECharacter _characterType = GameDefines::ECharacter::WAITER;
    Ref<PathfindingAgent> _agent;
    Ref<Animator> _animator;
    Ref<SceneObject> _shadow;
    Ref<ModelRenderer> _renderer;
    EState _state = EState::IDLE;
    Vec3 _destination{0};
    bool _isAtDestination = false;
    bool _isAngry = false;
    double _moneyAmount = 0;
    Ref<SceneObject> _transform;

private:
    static inline PerRun<int> _nextUniqueId;

    void UpdateAnimator();
    bool IsSpeedBoostRunning() const;
    void OnAgentReachedDestination();
    void OnCafeSpeedChange(int level);
    void SetVisible(bool isVisible);
    Routine JumpOnTheSpot();

    /// One for each level of the café's speed. The last one also shows the movement speed boost.
    std::vector<Ref<SceneObject>> _speedBoostEffects;
    Ref<ParticleEffect> _spawnEffect;
    int _id = 0;
    float _agentVelocity = 0;
    bool _hasSpeedBoostEffects = false;
    std::string _speedBoostEventId;
    Callback<> _OnReachedDestination;
    /// Tells whether an arrival's callback has sent the person on.
    unsigned _walksBegun = 0;

    FIELDS(Component, _characterType, _agent, _animator, _shadow, _speedBoostEffects, _spawnEffect)
    HANDLERS(OnVisible, OnNotVisible)
};
