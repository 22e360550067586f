#pragma once

#include <memory>
#include <vector>

#include "actors/parts/ActorMotion.h"
#include "platform/object/SceneObject.h"

namespace TovixActor {

class ActorDataBase;
class ActorLogicBase;
class ActorMessagesBase;
class MovementSystemBase;

/// What is seen of an actor: its motion, whether it is in the picture, the effects of its death, and the movement
/// system, which it drives. Unlike the logic part it goes on after death.
class ActorVisualBase : public Component {
public:
    static constexpr char DEBUG_LOG_PREFIX[] = "ActorVisualBase - ";

    ActorVisualBase();
    ~ActorVisualBase() override;

    int _pIdActor() const;
    Ref<ActorLogicBase> _pActorLogic() const { return _actorLogic; }
    Ref<MovementSystemBase> _pMovementSystem() const;
    /// These two go by the data part's flags, which follow the logic part at the next fixed step.
    virtual bool _pIsAlive() const;
    bool _pIsInUse() const;
    bool _pIsLocalActor() const { return true; }
    bool _pIsOnHostMachine() const { return true; }
    bool _pHasHandledFirstNetworkUpdate() const { return true; }

    // ---- motion, as measured in the last late update

    virtual bool _pIsMoving() const { return _motion.IsMoving(); }
    virtual float _pSpeed() const { return _motion.Speed(); }
    virtual Vec3 _pVelocity() const { return _motion.Velocity(); }
    virtual Vec3 _pDirMove() const { return Normalised(_motion.Velocity()); }

    // ---- place

    virtual Vec3 _pPosition() const { return Object().Position(); }
    virtual Vec3 _pForward() const { return Object().Forward(); }
    virtual Vec3 _pRight() const { return Object().Right(); }
    virtual Vec3 _pUp() const { return Object().Up(); }
    virtual Vec3 _pLookOrigin() const;
    Ref<SceneObject> _pTargetTrans() const;
    Vec3 _pTargetPos() const { return _pTargetTrans()->Position(); }
    Quat _pTargetRot() const { return _pTargetTrans()->Rotation(); }
    bool _pIsInCameraViewPart() const { return _isInCameraViewPart; }
    bool _pIsInCameraViewFull() const { return _isInCameraViewFull; }

    // ---- told by the logic part

    virtual void InitialiseActorVisual();
    /// For the effects of a hit.
    virtual void TakeDamage(float /*amount*/, Vec3 /*pos*/, Vec3 /*normal*/, int /*damageType*/, int /*damagerId*/) {}
    virtual void OnDeath(bool quiet, int damageType, int killerId);
    virtual void ReturnActor();

    /// Unless it has one.
    void CreateMovementSystem();

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnUpdate() override;
    void OnFixedUpdate() override;
    void OnLateUpdate() override;

    /// In every frame. Without an override an actor always counts as seen.
    virtual void UpdateInCameraView() {}
    virtual void CreateMovementSystemForActorTypeClass();

    Ref<ActorDataBase> _actorData;
    Ref<ActorLogicBase> _actorLogic;
    Ref<ActorMessagesBase> _actorMsgs;
    std::unique_ptr<MovementSystemBase> _movementSystem;
    bool _isInCameraViewPart = true;
    bool _isInCameraViewFull = true;

private:
    /// Templates, left where the actor dies.
    std::vector<Ref<SceneObject>> _prefabsOnDeath;
    bool _renderDebugInfoMoves = false;

    bool _firstUpdate = true;
    ActorMotion _motion;

    FIELDS(Component, _prefabsOnDeath, _renderDebugInfoMoves)
};

}  // namespace TovixActor
