#pragma once

#include "actors/squads/SquadBase.h"

namespace TovixActor {

/// The base of this game's squads. Each still has to say who may join and who may be targeted.
class SquadProject : public SquadBase {
    FIELDS(SquadBase)
};

}  // namespace TovixActor
