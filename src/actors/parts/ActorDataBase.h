#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "actors/ActorTypes.h"
#include "actors/blueprints/DataBlueprintBehaviour.h"
#include "platform/base/PerRun.h"

namespace TovixActor {

class ActorLogicBase;
class ActorMessagesBase;

/// An actor's id, flags and tuning values, and the registry in which all actors are found by their ids.
/// It must come before the other parts on its object: they read what its blueprint has filled in.
class ActorDataBase : public DataBlueprints::DataBlueprintBehaviour {
public:
    using Blueprint = Ref<DataBlueprints::DataBlueprint>;
    using ActorsById = std::map<int, Ref<ActorLogicBase>>;

    // ---- all actors

    /// None when there is no such template, or when it has no logic part. Store the template inactive: then the actor
    /// wakes with its place and blueprint already set.
    static Ref<ActorLogicBase> CreateActor(std::string_view resourceName, Vec3 position, Blueprint bp = {});
    static Ref<ActorLogicBase> CreateActor(std::string_view resourceName, Vec3 position, Quat rotation,
                                           Blueprint bp = {});
    static Ref<ActorLogicBase> CreateActor(Ref<SceneObject> actorTemplate, Vec3 position, Quat rotation,
                                           Blueprint bp = {});
    /// Its whole object goes at the end of the frame.
    static void DestroyActor(int idActor);
    static bool FindActor(int idActor, Ref<ActorLogicBase>& foundActor);
    static bool ActorExists(int idActor) { return _actorsDict->contains(idActor); }
    /// The oldest first.
    static const std::vector<int>& _pActorIds();
    static const ActorsById& _pActorDict() { return *_actorsDict; }

    // ---- this actor

    int _pIdActor() const { return _idActor; }
    /// Below 0: it cannot be hurt.
    virtual float _pHealthMaxBase() const { return _healthMaxBase; }
    const std::string& _pMoveSystClassName() const { return _moveSystType; }

    eFlagsActorBase _pFlagsBase() const { return _flags; }
    void _pFlagsBase(eFlagsActorBase flags) { _flags = flags; }
    /// Whether any of its bits is set.
    bool CheckFlag(eFlagsActorBase flag) const;
    void SetFlag(eFlagsActorBase flag, bool set);
    void ToggleFlag(eFlagsActorBase flag);
    virtual void ClearFlags() { _flags = eFlagsActorBase::NONE; }

    static constexpr float NO_MAX_HEALTH = -1;

protected:
    void OnCreate() override;
    void OnDestroy() override;

    Ref<ActorLogicBase> _actorLogicBase;
    Ref<ActorMessagesBase> _actorMsgBase;

private:
    static inline PerRun<int> _nextIdActor;
    static inline PerRun<ActorsById> _actorsDict;
    static inline PerRun<std::vector<int>> _actorsIds;
    static inline PerRun<bool> _actorListDirty;

    // From the blueprint only: what a file sets here is wiped at creation.
    float _healthMaxBase = NO_MAX_HEALTH;
    std::string _moveSystType;

    int _idActor = NO_ACTOR;
    eFlagsActorBase _flags = eFlagsActorBase::NONE;

    FIELDS(DataBlueprintBehaviour, _healthMaxBase, _moveSystType)
};

}  // namespace TovixActor
