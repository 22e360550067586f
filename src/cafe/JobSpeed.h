#pragma once

#include "gamedata/GameDefines.h"

/// How many times as fast as usual things go in the open café.
namespace JobSpeed {

/// By the bonuses of the dishes that the café owns.
float FromDishes(GameDefines::EMenuItemBuffType buffType);
/// The same, and times the feeding frenzy while it runs: for cooking and eating.
float FromDishesAndFrenzy(GameDefines::EMenuItemBuffType buffType);

}  // namespace JobSpeed
