#pragma once

#include <memory>
#include <vector>

#include "actors/ActorTypes.h"
#include "actors/parts/ActorMotion.h"
#include "platform/object/SceneObject.h"

namespace DataBlueprints {
class DataBlueprint;
}

namespace TovixActor {

class ActorDataBase;
class ActorMessagesBase;
class ActorVisualBase;
class BrainActorBase;
class MovementSystemBase;
class SquadBase;

/// The part that stands for the whole actor: health and death, squad, child actors, and the brain, which it drives.
/// It comes to life afresh whenever its object is switched on.
class ActorLogicBase : public Component {
public:
    static constexpr char DEBUG_LOG_PREFIX[] = "ActorLogicBase - ";
    static constexpr char BPPARAM_BRAIN_BLUEPRINT[] = "BrainBlueprint";
    static constexpr char BPPARAM_BRAIN_CLASSNAME[] = "BrainClassName";
    static constexpr float DEBUG_SPHERE_RADIUS = 0.25f;

    ActorLogicBase();
    ~ActorLogicBase() override;

    // ---- identity and state

    int _pIdActor() const;
    bool _pIsChild() const { return _isChildActor; }
    bool _pIsInUse() const { return _inUse; }
    void _pIsInUse(bool value);
    virtual bool _pIsAlive() const { return _alive && _inUse; }
    virtual void _pIsAlive(bool value);
    virtual bool _pIsDead() const { return !_pIsAlive(); }
    virtual bool _pIsPlayer() const { return _isPlayer; }
    virtual void _pIsPlayer(bool value) { _isPlayer = value; }
    /// Nobody notices an actor until its class says that it is.
    virtual bool _pIsTargetable() const { return false; }
    virtual bool _pShouldUpdateLogic() const { return true; }
    float _pTimeAlive() const { return _timeAlive; }
    bool _pIsLocalActor() const { return true; }
    bool _pIsOnHostMachine() const { return true; }
    Ref<ActorMessagesBase> _pActorMessages() const { return _actorMsgs; }
    /// Refills the data part. A brain that exists already stays.
    void _pDataBlueprint(Ref<DataBlueprints::DataBlueprint> blueprint);

    virtual void InitialiseActor();
    /// Takes it out of the game without a death, together with its child actors.
    void ReturnActor();
    virtual void DisposeOfActorObject();

    // ---- health

    virtual float _pHealth() const { return _healthCurrent; }
    /// Kept between 0 and the maximum. Writing 0 does not kill.
    virtual void _pHealth(float value);
    virtual float _pHealthMax() const;
    float _pHealthNormalised() const;
    virtual void TakeDamage(float amount, Vec3 pos, Vec3 normal, int damagerActorId, bool quiet, int damageType);
    virtual void OnDeath(bool quiet, int damageType, int killerId);
    virtual void NotifySpawnControllerOfDeathOrDespawn() {}

    // ---- motion, as measured in the last late update

    virtual float _pSpeed() const { return _motion.Speed(); }
    virtual Vec3 _pVelocity() const { return _motion.Velocity(); }
    virtual bool _pIsMoving() const { return _motion.IsMoving(); }
    virtual bool _pHasMovedThisFrame() const { return !IsSamePoint(_pPosition(), _motion.LastPosition()); }
    virtual bool _pIsAttacking() const;
    virtual void Teleport(Vec3 position, Vec3 direction);
    virtual void StopAllMovement();
    /// Where a class of actors starts to walk. Answers whether it takes the order.
    virtual bool OnBrainGivenDestination(Vec3 /*position*/, float /*speedNorm*/) { return true; }

    // ---- place

    virtual Vec3 _pPosition() const { return Object().Position(); }
    virtual void _pPosition(Vec3 value) { Object().SetPosition(value); }
    virtual Vec3 _pPositionLocal() const { return Object().LocalPosition(); }
    virtual void _pPositionLocal(Vec3 value) { Object().SetLocalPosition(value); }
    virtual Quat _pRotation() const { return Object().Rotation(); }
    virtual void _pRotation(Quat value) { Object().SetRotation(value); }
    virtual Quat _pRotationLocal() const { return Object().LocalRotation(); }
    virtual void _pRotationLocal(Quat value) { Object().SetLocalRotation(value); }
    virtual Vec3 _pForward() const { return Object().Forward(); }
    virtual void _pForward(Vec3 value) { Object().SetForward(value); }
    virtual Vec3 _pRight() const { return Object().Right(); }
    virtual void _pRight(Vec3 value) { Object().SetRight(value); }
    virtual Vec3 _pUp() const { return Object().Up(); }
    virtual void _pUp(Vec3 value) { Object().SetUp(value); }
    /// What others aim at.
    Ref<SceneObject> _pTargetTrans() const { return _targetMarker ? _targetMarker : Ref(Object()); }
    Vec3 _pTargetPos() const { return _pTargetTrans()->Position(); }
    Quat _pTargetRot() const { return _pTargetTrans()->Rotation(); }
    virtual Vec3 _pLookOrigin() const { return _lookOrigin ? _lookOrigin->Position() : _pTargetPos(); }
    /// As the visual part says; false without one.
    bool _pIsInCameraViewPart() const;
    bool _pIsInCameraViewFull() const;

    // ---- relations

    Ref<SquadBase> _pSquad() const { return _squad; }
    /// Leaves the old squad. To join a new one, call its AddMember, which comes here.
    void _pSquad(Ref<SquadBase> squad);
    bool _pIsMemberOfSquad() const { return static_cast<bool>(_squad); }
    Ref<BrainActorBase> _pBrain() const;
    Ref<MovementSystemBase> _pMovementSystem() const;
    bool _pHasTarget() const;
    bool _pHasTargetValid() const;
    virtual eAllegiance _pAllegiance() const;
    bool _pHasChildrenActors() const { return !_childrenActors.empty(); }
    /// It is switched on and returned together with this actor.
    virtual void RegisterChildActor(Ref<ActorLogicBase> child);
    /// Unless it has one.
    void CreateBrain();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDestroy() override;
    void OnUpdate() override;
    void OnFixedUpdate() override;
    void OnLateUpdate() override;

    virtual void FindReferenceVelocityAndSpeed();
    virtual void CreateBrainForActorTypeClass();

    Ref<ActorDataBase> _actorData;
    Ref<ActorVisualBase> _actorVis;
    Ref<ActorMessagesBase> _actorMsgs;
    std::unique_ptr<BrainActorBase> _brain;
    ActorMotion _motion;

private:
    bool IsActing() const { return _pShouldUpdateLogic() && _pIsAlive(); }
    void SetDataFlag(eFlagsActorBase flag, bool set);

    Ref<SceneObject> _targetMarker;
    Ref<SceneObject> _lookOrigin;
    Ref<SquadBase> _initialSquad;
    bool _isPlayer = false;
    bool _isChildActor = false;
    bool _renderDebugInfoActor = false;
    bool _renderDebugInfoBrain = false;
    bool _renderDebugInfoBehaviours = false;
    bool _renderDebugInfoKnowledge = false;

    bool _firstUpdate = false;
    bool _alive = true;
    bool _inUse = true;
    float _timeAlive = 0;
    float _healthCurrent = 0;
    Ref<SquadBase> _squad;
    std::vector<Ref<ActorLogicBase>> _childrenActors;

    FIELDS(Component, _targetMarker, _lookOrigin, _initialSquad, _isPlayer, _isChildActor, _renderDebugInfoActor,
           _renderDebugInfoBrain, _renderDebugInfoBehaviours, _renderDebugInfoKnowledge)
};

}  // namespace TovixActor
