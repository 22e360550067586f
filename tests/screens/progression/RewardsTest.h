#pragma once

#include <filesystem>

#include "economy/currency/CurrencyController.h"
#include "platform/ui/UiRect.h"
#include "screens/ScreenQueries.h"
#include "tests/support/OpenCafeTest.h"

/// An open café in which nothing earns by itself, so that every change of a balance is a reward.
class RewardsTest : public OpenCafeTest {
protected:
    /// Long enough for all notes and coins to land.
    static constexpr double FLIGHT_SECONDS = 3;

    RewardsTest() { game->GoToCafe(); }

    static double Money() { return CurrencyController::_pInstance()->_pMoney(); }
    static double Gold() { return CurrencyController::_pInstance()->_pGold(); }
    static bool IsSeen(std::string_view path) { return GameRun::Find(path).Object().IsActiveInScene(); }

    void Wait(double seconds) { game->app.RunFor(seconds); }
    void TapTwice(std::string_view path) {
        const Rect place = GameRun::Find(path).ScreenRect();
        for (int tap = 0; tap < 2; ++tap) game->TapAt({place.x + place.width / 2, place.y + place.height / 2});
    }

    /// The next run finds only what was on the disk at this moment.
    void KillAndRestart() {
        const Files::Path copy = device.folder.string() + "-killed";
        std::filesystem::copy(device.folder, copy, std::filesystem::copy_options::recursive);
        game.reset();
        std::filesystem::remove_all(device.folder);
        std::filesystem::rename(copy, device.folder);
        Restart();
        game->GoToCafe();
    }
};
