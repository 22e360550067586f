#pragma once

#include <optional>
#include <string_view>

#include "flow/GameController.h"

/// Saves that a placement's video was watched in a café, until its reward has been collected. So the reward
/// outlasts a game that ends between the two.
namespace UncollectedReward {

/// In the open café, with the money or gold that was promised, if any.
void Remember(std::string_view placement, double amount = 0);
std::optional<double> Find(std::string_view placement, GameDefines::ECafe cafe = GameController::_pCurrentCafe());
void Forget(std::string_view placement, GameDefines::ECafe cafe = GameController::_pCurrentCafe());

}  // namespace UncollectedReward
