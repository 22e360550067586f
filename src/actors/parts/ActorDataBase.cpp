/*
 * Keeps the registry of actors and builds new ones from templates. CreateActor copies a template,
 * sets place and blueprint, then activates the copy; OnCreate gives the data part the next id and
 * enters its logic part under it, and OnDestroy takes the entry out again. Both mark the cached id
 * list as dirty, and _pActorIds rebuilds it on demand.
 */
#include "actors/parts/ActorDataBase.h"

#include "actors/parts/ActorLogicBase.h"
#include "actors/parts/ActorMessagesBase.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"

namespace TovixActor {

REGISTER(ActorDataBase)

Ref<ActorLogicBase> ActorDataBase::CreateActor(std::string_view resourceName, Vec3 position, Blueprint bp) {
    return CreateActor(resourceName, position, NO_TURN, bp);
}

Ref<ActorLogicBase> ActorDataBase::CreateActor(std::string_view resourceName, Vec3 position, Quat rotation,
                                               Blueprint bp) {
    if (resourceName.empty()) return {};
    return CreateActor(Resources::Template(resourceName), position, rotation, bp);
}

Ref<ActorLogicBase> ActorDataBase::CreateActor(Ref<SceneObject> actorTemplate, Vec3 position, Quat rotation,
                                               Blueprint bp) {
    if (!actorTemplate) return {};
    SceneObject& copy = SceneObject::Copy(*actorTemplate);
    const Ref<ActorLogicBase> actor = copy.Get<ActorLogicBase>();
    if (!actor) {
        // A copy without a logic part could not be handed back to the caller, so it must not stay
        // in the scene.
        SceneObject::Destroy(copy);
        return {};
    }
    actor->_pPosition(position);
    // Only the direction of the rotation is passed on; a roll about that direction is lost.
    actor->_pForward(rotation * FORWARD);
    // Must come before the activation: on waking, the logic part picks its brain and its full
    // health from what the blueprint says.
    if (bp) actor->_pDataBlueprint(bp);
    copy.SetActive(true);
    return actor;
}

void ActorDataBase::DestroyActor(int idActor) {
    Ref<ActorLogicBase> actor;
    // An object without a logic part is registered with an empty reference, so a known id alone is
    // not enough. The entry stays in the registry until OnDestroy runs.
    if (FindActor(idActor, actor) && actor) SceneObject::Destroy(actor->Object());
}

bool ActorDataBase::FindActor(int idActor, Ref<ActorLogicBase>& foundActor) {
    const auto found = _actorsDict->find(idActor);
    const bool isKnown = found != _actorsDict->end();
    foundActor = isKnown ? found->second : nullptr;
    return isKnown;
}

const std::vector<int>& ActorDataBase::_pActorIds() {
    if (*_actorListDirty) {
        // Refilled in place, so a reference from an earlier call sees the new content. Copy the
        // list before a loop that creates or destroys actors and calls this again.
        _actorsIds->clear();
        for (const auto& [id, actor] : *_actorsDict) _actorsIds->push_back(id);
        _actorListDirty = false;
    }
    return *_actorsIds;
}

bool ActorDataBase::CheckFlag(eFlagsActorBase flag) const {
    return (static_cast<int>(_flags) & static_cast<int>(flag)) != 0;
}

void ActorDataBase::SetFlag(eFlagsActorBase flag, bool set) {
    if (CheckFlag(flag) != set) ToggleFlag(flag);
}

// Flips the bits by exclusive or: flags 5 with flag 4 become 1, and a second call makes them 5
// again.
void ActorDataBase::ToggleFlag(eFlagsActorBase flag) {
    _flags = static_cast<eFlagsActorBase>(static_cast<int>(_flags) ^ static_cast<int>(flag));
}

void ActorDataBase::OnCreate() {
    // Wiped before the base class runs, so that values filled in from there on survive.
    _healthMaxBase = NO_MAX_HEALTH;
    _moveSystType.clear();
    DataBlueprintBehaviour::OnCreate();
    _actorLogicBase = Get<ActorLogicBase>();
    _actorMsgBase = Get<ActorMessagesBase>();
    // A part that still holds an id is registered already; going on would enter it a second time
    // under a new number.
    if (_idActor != NO_ACTOR) return;
    _idActor = (*_nextIdActor)++;
    _actorsDict->emplace(_idActor, _actorLogicBase);
    _actorListDirty = true;
}

void ActorDataBase::OnDestroy() {
    DataBlueprintBehaviour::OnDestroy();
    _actorsDict->erase(_idActor);
    _idActor = NO_ACTOR;
    _actorListDirty = true;
}

}  // namespace TovixActor
