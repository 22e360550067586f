#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <stdexcept>
#include <string_view>

#include "cafe/CafeController.h"
#include "cafe/tables/Tile.h"
#include "flow/map/MapController.h"
#include "platform/object/ClassRegistry.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/SceneObject.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/GameRun.h"

/// The first café of a new player who has skipped the lessons. CafeSetUp buys what a test needs.
class OpenCafeTest : public testing::Test {
protected:
    OpenCafeTest() {
        Start();
        CafeSetUp::SkipLessons();
    }

    static CafeController& Cafe() { return *CafeController::_pInstance(); }
    static Tile& Place(int index) { return *Cafe()._pTiles().at(static_cast<std::size_t>(index)); }
    /// By its path in the café's template.
    static SceneObject& Find(std::string_view path) { return *ObjectRegistry::FindObject("Cafe")->Find(path); }
    /// For values that only files set.
    template <class Value, class Holder>
    static Value& Field(Holder& holder, std::string_view name) {
        return *static_cast<Value*>(ClassInfo::Of(holder)->Field(name)->address(&holder));
    }

    /// Quits, and starts again so much later. Ends in the frame in which the café has opened.
    void Restart(double secondsAway = 0) {
        game.reset();
        device.now = device.now + TimeSpan::FromSeconds(secondsAway);
        Start();
    }
    /// Loads the café again, as a visit to the map would.
    void LeaveAndComeBack() {
        const Ref<CafeController> old = Cafe();
        CafeController::_OnExitCafe->Raise(GameDefines::ECafe::VARI_REREDAR);
        MapController::LoadCafeDataAndScene(GameDefines::ECafe::VARI_REREDAR);
        ASSERT_TRUE(game->app.RunUntil([old] { return !old && IsOpen(); }));
    }

    TestDevice device;
    std::unique_ptr<GameRun> game;

private:
    static bool IsOpen() { return CafeController::_pExists() && Cafe()._pIsInitialised(); }
    void Start() {
        game = std::make_unique<GameRun>(device);
        if (!game->app.RunUntil(IsOpen)) throw std::runtime_error("the café did not open: " + game->log.Problems());
    }
};
