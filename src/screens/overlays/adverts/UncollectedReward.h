#pragma once

#include <optional>
#include <string_view>

/// Saves that a placement's video was watched in the open café, until its reward has been collected. So the reward
/// outlasts a game that ends between the two.
namespace UncollectedReward {

/// With the money or gold that was promised, if any.
void Remember(std::string_view placement, double amount = 0);
std::optional<double> Find(std::string_view placement);
void Forget(std::string_view placement);

}  // namespace UncollectedReward
