// Measures the whole game against its limits. bench/run calls it once for each figure.

#include <fmt/format.h>

#include <cstdio>
#include <exception>
#include <string_view>

#include "bench/figures/Figures.h"
#include "bench/figures/Meter.h"
#include "platform/base/Random.h"

namespace {
constexpr char USAGE[] = "usage: cafe-figures prepare|screens|saving|start|cafes SAVE_FOLDER\n";

/// False when there is no such task.
bool Perform(std::string_view task, const Files::Path& save, Scoreboard& board) {
    if (task == "prepare") {
        WriteFullSave(save);
    } else if (task == "screens") {
        MeasureScreens(board);
    } else if (task == "saving") {
        MeasureSaving(board, save);
    } else if (task == "start") {
        MeasureStart(board, save);
    } else if (task == "cafes") {
        MeasureCafes(board, save);
    } else {
        return false;
    }
    return true;
}
}  // namespace

int main(int count, char** words) {
    // Both seeds are set before the task builds a game, so they hold for all of it.
    Random::SeedEveryRun(1);
    Random::Seed(1);
    try {
        Scoreboard board;
        // The count is checked first, as words[1] and words[2] exist only then. The exit code is 0
        // when all limits hold, 1 when one is missed, and 2 for wrong words or an exception.
        // Preparing prints no figure, so it ends with 0 unless it throws.
        if (count == 3 && Perform(words[1], words[2], board)) return board.DoAllHold() ? 0 : 1;
        std::fputs(USAGE, stderr);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
    }
    return 2;
}
