/*
 * Adds the lookup of the project's own data and visual parts. The base creation runs first and
 * makes the brain, so these two references are still empty in the brain's constructor.
 */
#include "actors/parts/ActorLogicProject.h"

#include "actors/parts/ActorDataProject.h"
#include "actors/parts/ActorVisualProject.h"
#include "platform/object/Registration.h"

namespace TovixActor {

REGISTER(ActorLogicProject)

void ActorLogicProject::OnCreate() {
    ActorLogicBase::OnCreate();
    _actorDataProject = Get<ActorDataProject>();
    _actorVisProject = Get<ActorVisualProject>();
}

}  // namespace TovixActor
