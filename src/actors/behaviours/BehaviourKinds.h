#pragma once

#include "platform/base/Enum.h"

namespace TovixActor {

/// The stacks of a brain, in the order in which they run. NUM_BTYPE also stands for all of them, or for none given.
ENUM(eBType, MOVE, ATTACK, MISC, ROOT, NUM_BTYPE)

/// The kinds of behaviour. The first three are no behaviours: pushing NONE empties a stack, USE_DEFAULT restores it.
ENUM(eBehaviourCore, NONE, USE_DEFAULT, NO_CHANGE, ATTACK_RANGED_CORE, MOVE_WITHIN_RANGE, MOVE_TO_TARGET,
     ATTACK_MELEE_CORE, MOVE_TO_POSIITON, ZCS_AT_NODE_DEFAULT, ZCS_TRAVERS_LINK_DEFAULT,
     ZCS_TRAVERS_LINK_WAIT_ON_THREAT, RETURN_HOME, NUM_BEHAVIOURS)

/// The kinds that this game adds.
ENUM(eBehaviourProject, NUM_BEHAVIOURS)

}  // namespace TovixActor
