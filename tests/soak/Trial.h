#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

class GameRun;

/// What the trials share.
namespace Trial {

/// The number in the environment's SOAK_<name>, which tools/soak sets; otherwise that of the short form.
int Setting(const std::string& name, int shortForm);
/// A line of figures. The short forms keep quiet.
void Report(const std::string& figures);

/// For this run of the game and all later ones.
void SeedGame(std::uint64_t seed);
bool IsCafeOpen();
/// The error lines since the last call. The log is emptied, or it would grow for as long as the game runs.
std::vector<std::string> TakeErrors(GameRun& game);

}  // namespace Trial
