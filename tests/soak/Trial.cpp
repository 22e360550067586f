/*
 * Small helpers for the trials: they read settings from the environment, print figures, seed the
 * game and collect errors from its log.
 */
#include "tests/soak/Trial.h"

#include <fmt/format.h>

#include <cstdio>
#include <cstdlib>

#include "cafe/CafeController.h"
#include "platform/base/Random.h"
#include "tests/support/GameRun.h"

// SOAK_MINUTES=90 gives 90 for "MINUTES". Text that does not begin with a number makes std::stoi
// throw, so a bad setting stops the test instead of falling back to the short form.
int Trial::Setting(const std::string& name, int shortForm) {
    const char* value = std::getenv(("SOAK_" + name).c_str());
    return value ? std::stoi(value) : shortForm;
}

void Trial::Report(const std::string& figures) {
    if (Setting("REPORTS", 0) == 0) return;
    fmt::print("{}\n", figures);
    // A trial can run for hours, and without this its lines could wait in the buffer when output
    // goes to a file.
    std::fflush(stdout);
}

void Trial::SeedGame(std::uint64_t seed) {
    Random::SeedEveryRun(seed);
    Random::Seed(seed);
}

// The instance is asked only once it is known to exist.
bool Trial::IsCafeOpen() { return CafeController::_pExists() && CafeController::_pInstance()->_pIsInitialised(); }

std::vector<std::string> Trial::TakeErrors(GameRun& game) {
    std::vector<std::string> errors;
    for (const Log::Line& line : game.log.Lines()) {
        // The store's answer to a player who says no is logged as an error, but is none of the game's.
        if (line.level < Log::Level::ERROR || line.text.ends_with("OnPurchaseFailed: USER_CANCELLED")) continue;
        errors.push_back(
            fmt::format("{}: {} {}", line.level == Log::Level::ERROR ? "error" : "exception", line.text, line.about));
    }
    // Drops the lines passed over above as well, so a cancelled purchase does not reach the check
    // in GameRun's destructor.
    game.log.Clear();
    return errors;
}
