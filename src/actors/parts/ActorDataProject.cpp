/*
 * Lets the base class register the actor, then looks up the project's own kind of logic part.
 */
#include "actors/parts/ActorDataProject.h"

#include "actors/parts/ActorLogicProject.h"
#include "platform/object/Registration.h"

namespace TovixActor {

REGISTER(ActorDataProject)

void ActorDataProject::OnCreate() {
    ActorDataBase::OnCreate();
    _actorLogicProject = Get<ActorLogicProject>();
}

}  // namespace TovixActor
