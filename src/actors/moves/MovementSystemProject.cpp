/*
 * Answers a lookup of a move by its hash with a logged warning and a fallback, -1 as the priority
 * and the invalid string as the name, so the caller still gets a value.
 */
#include "actors/moves/MovementSystemProject.h"

#include <fmt/format.h>

#include "core/helpers/InvalidValues.h"
#include "platform/base/Log.h"

namespace TovixActor {

int MovementSystemProject::GetMovePriority(unsigned hashId) const {
    Log::Warning(fmt::format("{}GetMovePriority - move not found, HashId: {}", DEBUG_LOG_PREFIX, hashId));
    return -1;
}

std::string MovementSystemProject::GetMoveNameFromHash(unsigned hashId) const {
    Log::Warning(fmt::format("{}GetMoveNameFromHash - move not found, HashId: {}", DEBUG_LOG_PREFIX, hashId));
    return InvalidValues::INVALID_STRING;
}

}  // namespace TovixActor
