/*
 * Accepts only owners of class ActorLogicProject; any other is logged and dropped, which leaves a
 * brain without an owner.
 */
#include "actors/brain/BrainProject.h"

#include "actors/parts/ActorLogicProject.h"
#include "platform/base/Log.h"

namespace TovixActor {

REGISTER_IN(BrainFactory, BrainProject)

BrainProject::BrainProject(Ref<ActorLogicBase> owner, Ref<DataBlueprints::DataBlueprint> blueprint)
    : BrainActorBase(owner, blueprint) {
    if (!owner || _pOwnerProject()) return;
    const ActorLogicBase& refused = *owner;
    Log::Error("BrainProject - Const - trying to create a brain with an incompatable typeclass actor!! Class:" +
               ShortTypeName(typeid(refused)));
    // Update and IssueMoveOrder return early without an owner, so the refused actor is left alone.
    _ownerActor = {};
}

Ref<ActorLogicProject> BrainProject::_pOwnerProject() const { return _ownerActor.As<ActorLogicProject>(); }

}  // namespace TovixActor
