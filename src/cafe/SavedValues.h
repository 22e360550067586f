#pragma once

#include <string_view>

#include "gamedata/GameDefines.h"

/// Reading what a café has saved. What makes no sense is reported, and replaced by the nearest thing that does.
namespace SavedValues {

/// The fallback when nothing is saved.
int LoadNumber(std::string_view key, int fallback, int lowest, int highest);
GameDefines::EInventoryItem LoadItem(std::string_view key, GameDefines::EInventoryItem fallback);

}  // namespace SavedValues
