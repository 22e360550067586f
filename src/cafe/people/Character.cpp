/*
 * Moves, turns and animates a person around a walking agent. SetDestination stores a callback and
 * sends the agent off, and the agent's arrival event runs that callback. Once registered, the
 * character is updated by the controller, which turns the agent's speed into animation.
 * Subscriptions to café and agent events last from creation to destruction, while boost effects
 * and animator flags are set afresh each time the character is enabled.
 */
#include "cafe/people/Character.h"

#include <cmath>
#include <limits>
#include <utility>

#include "cafe/CafeController.h"
#include "cafe/people/CharacterController.h"
#include "cafe/people/OncePerFrame.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/buffs/CafeSpeedController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "platform/animation/Animator.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/walking/PathfindingAgent.h"
#include "platform/walking/WalkingGround.h"
#include "platform/world/Camera.h"
#include "platform/world/ModelRenderer.h"
#include "platform/world/ParticleEffect.h"

REGISTER(Character)

const int Character::SPEED = Animator::Id("Speed_f");
const int Character::IS_SITTING = Animator::Id("IsSitting_b");
const int Character::IS_EATING = Animator::Id("IsEating_b");
const int Character::IS_PAYING = Animator::Id("IsPaying_b");
const int Character::IS_ANGRY = Animator::Id("IsAngry_b");
const int Character::IS_COOKING = Animator::Id("IsCooking_b");
const int Character::JUMP = Animator::Id("Jump_t");

namespace {
constexpr auto MOVEMENT_BOOST = GameDefines::EBuffModifierType::MOD_MOVEMENT_SPEED_BOOST;
constexpr float SLOWEST_WALK = 0.01f;
constexpr float BOOSTED_STRIDE = 2;
/// Whoever faces a point within a degree does not turn.
const float FACING_COSINE = std::cos(glm::radians(1.0f));

constexpr float GREETING_CROUCH_SECONDS = 0.5f;
constexpr float GREETING_JUMP_SECONDS = 0.5f;
constexpr float GREETING_JUMP_HEIGHT = 1;
constexpr float GREETING_REST_SECONDS = 1.5f;

// One answer is shared by all characters, which holds because the boost belongs to the open café
// and not to a person.
PerRun<OncePerFrame<bool>> isMovementBoosted;
}  // namespace

// ---- life

void Character::OnCreate() {
    Component::OnCreate();
    CafeController::_OnEnterCafe->Add<&Character::OnEnterCafe>(*this);
    CafeController::_OnExitCafe->Add<&Character::OnExitCafe>(*this);
    if (_agent) _agent->_OnReachedDestination.Add<&Character::OnAgentReachedDestination>(*this);
    _id = (*_nextUniqueId)++;
    // Starts again at 0 before the next increment could overflow the int.
    if (*_nextUniqueId == std::numeric_limits<int>::max()) _nextUniqueId = 0;
    _transform = Object();
}

void Character::OnEnable() {
    Component::OnEnable();
    // Read at each enabling because the id depends on the café that is open now.
    _speedBoostEventId = BuffModifierController::GetEventId(GameController::_pCurrentCafe(), MOVEMENT_BOOST);
    _hasSpeedBoostEffects = !_speedBoostEffects.empty();
    if (_hasSpeedBoostEffects) {
        // Level 0 matches no effect, so this switches all of them off. The present level is then
        // applied if the speed controller exists.
        OnCafeSpeedChange(0);
        CafeSpeedController::_OnCafeSpeedChange->Add<&Character::OnCafeSpeedChange>(*this);
        if (const auto cafeSpeed = CafeSpeedController::_pInstance()) OnCafeSpeedChange(cafeSpeed->_pCafeSpeedLevel());
    }
    if (_animator) {
        // A copy that is used again may still be sitting, paying or eating from its last use.
        for (const int parameter : {IS_SITTING, IS_PAYING, IS_EATING}) _animator->SetBool(parameter, false);
    }
    // Pools make their copies before the buffs are there.
    if (_agent && BuffModifierController::_pInstance())
        _agent->_pSpeedBoost(static_cast<float>(BuffModifierController::GetBuffMultiplier(MOVEMENT_BOOST)));
}

void Character::OnDisable() {
    // Tests the flag that OnEnable set, so a listener is removed only where one was added.
    if (_hasSpeedBoostEffects) CafeSpeedController::_OnCafeSpeedChange->Remove<&Character::OnCafeSpeedChange>(*this);
    Component::OnDisable();
}

void Character::OnDestroy() {
    CafeController::_OnEnterCafe->Remove<&Character::OnEnterCafe>(*this);
    CafeController::_OnExitCafe->Remove<&Character::OnExitCafe>(*this);
    if (_agent) _agent->_OnReachedDestination.Remove<&Character::OnAgentReachedDestination>(*this);
    Component::OnDestroy();
}

void Character::RegisterWithController() {
    if (const auto controller = CharacterController::_pInstance())
        controller->AddCharacter(_id, Object(), Callback<>::To<&Character::OnCharacterUpdate>(*this), _characterType);
}

void Character::UnregisterFromController() {
    if (const auto controller = CharacterController::_pInstance()) controller->RemoveCharacter(_id);
}

void Character::OnCharacterUpdate() {
    if (!WalkingGround::Active()) return;
    UpdateAnimator();
    SetMoveSpeed();
}

// ---- walking

void Character::SetDestination(Vec3 position, Callback<> onReached) {
    // Numbers the walks, so that the arrival code can tell whether its callback has begun another
    // one.
    ++_walksBegun;
    _isAtDestination = false;
    // Replaces the callback of a walk that is still under way, which then never runs.
    _OnReachedDestination = std::move(onReached);
    // The height of the target is ignored: someone standing at height 0 who is sent to (5, 3, 2)
    // walks to (5, 0, 2).
    _destination = {position.x, _pPosition().y, position.z};
    // The agent may have been switched off, as it is during the greeting jump, so it is woken
    // before it gets its target.
    ToggleAgentActive(true);
    if (_agent) _agent->SetDestination(_destination);
}

void Character::ToggleAgentActive(bool isActive) {
    if (_agent) _agent->SetAgentActive(isActive);
}

void Character::OnAgentReachedDestination() {
    // The last test keeps a repeated arrival event from running the callback twice for one walk.
    if (!_agent || _agent->_pPathPending() || _isAtDestination) return;
    const unsigned walk = _walksBegun;
    _OnReachedDestination();
    // If the callback calls SetDestination, the count goes from, say, 4 to 5 and the flag stays
    // false. Setting it anyway would make the new walk's arrival be ignored.
    if (walk == _walksBegun) _isAtDestination = true;
}

void Character::RotateToTargetPosition(Vec3 target, float rotationSpeed) {
    const Mat4& place = Object().WorldMatrix();
    // Height is left out so that the body turns without tilting. Column 3 of the matrix is the
    // position and column 2 the forward direction.
    const Vec3 way = Normalised({target.x - place[3].x, 0, target.z - place[3].z});
    // Someone standing right on the target has no direction to turn to.
    if (way == Vec3(0) || glm::dot(way, Normalised(Vec3(place[2]))) >= FACING_COSINE) return;
    // Turns by a fraction in each call, so it has to be called every frame: 0.02 seconds at speed
    // 5 covers a tenth of the remaining turn, which slows down towards the end.
    Object().SetRotation(Blend(Object().Rotation(), LookRotation(way), Clock::Delta() * rotationSpeed));
}

void Character::SpawnWithJump() {
    // The routine uses the animator without checking it, so the check belongs here.
    if (_animator && _agent) StartRoutine(JumpOnTheSpot());
}

Routine Character::JumpOnTheSpot() {
    // The position is read only after the rest of the frame has run, so a move made right after
    // the spawn still counts.
    co_await EndOfFrame();
    // The agent must not steer the body while the tweens move it.
    ToggleAgentActive(false);
    if (_spawnEffect) _spawnEffect->Play();
    if (const auto cafe = CafeController::_pInstance(); cafe && cafe->_pMainCamera()) {
        const Vec3 toCamera = cafe->_pMainCamera()->Position() - _pPosition();
        Object().SetForward({toCamera.x, 0, toCamera.z});
    }
    _animator->SetTrigger(JUMP);
    co_await WaitSeconds(GREETING_CROUCH_SECONDS);

    Tween::Jump(Object(), _pPosition(), GREETING_JUMP_HEIGHT, 1, GREETING_JUMP_SECONDS).Eased(Ease::LINEAR);
    // A full turn in the same time as the jump, so the character lands facing the camera again.
    Tween::RotateBy(Object(), UP * 360.0f, GREETING_JUMP_SECONDS).Eased(Ease::LINEAR);
    // This wait runs alongside the half-second jump, which leaves about one second of standing
    // before the agent takes over.
    co_await WaitSeconds(GREETING_REST_SECONDS);
    ToggleAgentActive(true);
}

// ---- speed

bool Character::IsSpeedBoostRunning() const {
    return isMovementBoosted->Get([this] { return TimedEventController::IsTimedEventActive(_speedBoostEventId); });
}

void Character::AddSpeedBoostModifier() {
    if (!_agent) return;
    const bool isFast = IsSpeedBoostRunning();
    _agent->_pIsFastMovement(isFast);
    if (!_hasSpeedBoostEffects) return;
    const Ref<SceneObject>& effect = _speedBoostEffects.back();
    // Switched only when the state differs, as this may run often.
    if (effect && effect->IsActive() != isFast) effect->SetActive(isFast);
}

void Character::OnCafeSpeedChange(int level) {
    // With three effects, level 2 shows the second alone and level 0 shows none. Level 4 is passed
    // over and leaves everything as it was.
    if (level > std::ssize(_speedBoostEffects)) return;
    int effectLevel = 0;
    for (const Ref<SceneObject>& effect : _speedBoostEffects) {
        ++effectLevel;
        if (effect) effect->SetActive(effectLevel == level);
    }
}

// ---- looks

void Character::UpdateAnimator() {
    if (!_animator || !_agent) return;
    _agentVelocity = glm::length(_agent->_pDesiredVelocity());
    // Tiny leftover speeds count as standing, so the walk animation does not creep.
    if (_agentVelocity < SLOWEST_WALK) _agentVelocity = 0;
    // Under a boost the animation gets twice the speed: 1.5 becomes 3.
    SetAnimatorMoveSpeed(IsSpeedBoostRunning() ? _agentVelocity * BOOSTED_STRIDE : _agentVelocity);
    _animator->SetBool(IS_ANGRY, _isAngry);
}

void Character::SetAnimatorMoveSpeed(float speed) {
    // The animator passes over a value that it has already.
    if (_animator) _animator->SetFloat(SPEED, speed);
}

void Character::SetVisible(bool isVisible) {
    // Only the model and its shadow are hidden; the character stays active and goes on walking.
    if (_renderer) _renderer->SetEnabled(isVisible);
    if (_shadow) _shadow->SetActive(isVisible);
}
