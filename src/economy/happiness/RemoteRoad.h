#pragma once

#include <optional>

#include "economy/happiness/HappinessController.h"
#include "gamedata/GameDefines.h"

/// The cafés' roads in the remote configuration: one section for each, with one object for each stage.
namespace RemoteRoad {

/// None when the section is missing or no array; and, with an error line, when the road could not be played.
std::optional<HappinessController::Road> Read(GameDefines::ECafe cafe);

}  // namespace RemoteRoad
