/*
 * Makes a saved game in which all cafés are unlocked and bought out, and gives it to later runs as
 * a device. WriteFullSave plays on a device of its own and copies its folder out at the end.
 * FullSaveDevice copies that into its own folder, so a run does not write to the stored save.
 */
#include "bench/figures/FullSave.h"

#include <filesystem>

#include "bench/figures/Figures.h"
#include "flow/GameController.h"
#include "flow/map/MapController.h"
#include "gamedata/GlobalDefines.h"
#include "online/TruskBuildInfo.h"
#include "persistence/SaveManager.h"
#include "tests/robot/Tourist.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/GameRun.h"

namespace {
void CopyFolder(const Files::Path& from, const Files::Path& to) {
    using enum std::filesystem::copy_options;
    std::filesystem::copy(from, to, recursive | overwrite_existing);
}

void Enter(GameRun& game, GameDefines::ECafe cafe) {
    constexpr double SECONDS_TO_LEAVE = 1;
    MapController::LoadCafeDataAndScene(cafe);
    game.app.RunFor(SECONDS_TO_LEAVE);
    game.GoToCafe();
}
}  // namespace

FullSaveDevice::FullSaveDevice(const Files::Path& save) {
    CopyFolder(save, folder);
    now = now + TimeSpan::FromSeconds(3600);
}

void OpenSeason() { TruskBuildInfo::Initialize("SEASON_END=2030-03-20 23:59"); }

void WriteFullSave(const Files::Path& save) {
    TestDevice device;
    {
        GameRun game(device, {540, 960}, [] {
            OpenSeason();
            // Appends to the stored list, so that the lessons already in it stay completed.
            const auto lessons = SaveManager::LoadField<std::string>(GlobalDefines::SK_COMPLETED_FTUE_MODULES);
            SaveManager::SaveField(GlobalDefines::SK_COMPLETED_FTUE_MODULES, lessons + "~LAPLAND");
        });
        game.GoToCafe();
        const GameDefines::ECafe first = GameController::_pCurrentCafe();
        for (const GameDefines::ECafe cafe : GlobalDefines::CAFES) {
            // The game already stands in the first café, so only the others are unlocked.
            if (cafe != first) GameController::UnlockCafe(cafe);
            Enter(game, cafe);
            CafeSetUp::BuyEverything();
            Tourist(game).ReturnToCafe();
        }
        GameController::SaveUnlockedCafes();
        Enter(game, first);
    }
    // The block above has ended, so the game is destroyed before its files are copied.
    CopyFolder(device.folder, save);
}
