#pragma once

#include <string>
#include <variant>
#include <vector>

#include "platform/base/Enum.h"
#include "platform/base/Maths.h"
#include "platform/object/Ref.h"

class SceneObject;

/// The side that an actor is on. Neutral ones are nobody's enemy.
ENUM(eAllegiance, PLAYER, ENEMY, NEUTRAL)

namespace TovixActor {

/// The id that no actor has.
inline constexpr int NO_ACTOR = -1;

/// Bits.
enum class eFlagsActorBase { NONE = 0, IN_USE = 1, IS_ALIVE = 2 };

ENUM(ePriority, LOW = -200, MEDIUM = 0, HIGH = 200)

/// Handed through to a move or a behaviour as it starts; what they mean is up to that one.
using Argument = std::variant<std::monostate, bool, int, float, std::string, Vec3, Ref<SceneObject>>;
using Arguments = std::vector<Argument>;

}  // namespace TovixActor
