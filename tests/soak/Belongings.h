#pragma once

#include <map>
#include <string>
#include <vector>

/// What the player has, by name, as the running game knows it: never read from the save.
namespace Belongings {

using Counts = std::map<std::string, double>;

/// No scene is starting up, so all can be asked for.
bool AreLoaded();
/// Levels, items, cafés, rewards taken: what play never takes away. Those of a café are there only while it is open.
Counts Things();
/// Gold, each café's money, and the open café's happiness. Rewards in flight count.
Counts Balances();

/// One line for each count of the second that the first has, too, with another value.
std::vector<std::string> Differences(const Counts& before, const Counts& after);

}  // namespace Belongings
