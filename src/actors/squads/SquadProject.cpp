#include "actors/squads/SquadProject.h"

#include "platform/object/Registration.h"

namespace TovixActor {

REGISTER(SquadProject)

}  // namespace TovixActor
