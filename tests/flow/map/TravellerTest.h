#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "gamedata/GameDefines.h"
#include "platform/base/Maths.h"
#include "platform/object/Ref.h"
#include "tests/support/GameRun.h"

class CafeOnMap;
class CurrencyController;

/// A player who goes between the cafés and the globe by touches. The game begins in the first café, in the season.
class TravellerTest : public testing::Test {
protected:
    using ECafe = GameDefines::ECafe;
    static constexpr double HOUR = 3600, DAY = 24 * HOUR;

    TravellerTest() { Start(); }

    /// Quits, and starts again so much later.
    void Restart(double secondsAway = 0);
    /// The process is killed, and started again.
    void Crash();

    void OpenMap();
    void WaitForMap();
    /// Until its splash has gone.
    void WaitForCafe(ECafe cafe);
    /// Until its panel shows.
    void FlyTo(ECafe cafe);
    void EnterFocusedCafe(ECafe cafe);
    void TravelTo(ECafe cafe);
    /// Collects from the popup of this name, which must come.
    void Collect(const std::string& screen);
    /// In pixels from the lower left corner, over a third of a second.
    void Drag(Vec2 from, Vec2 to);

    /// None for a café that is not on the globe.
    static Ref<CafeOnMap> Marker(ECafe cafe);
    static Vec2 PlaceOf(ECafe cafe);
    /// The name of the map's panel that shows; empty when there is none.
    static std::string Panel();
    static CurrencyController& Purse();

    static inline const std::string TOP = "ScreenMap/Safe/Top/", FOR_SALE = "ScreenMap/Safe/For sale/Rise/Board/";

    TestDevice device;
    /// Ten days after the first start.
    std::string seasonEnd = "2030-03-14 12:00";
    Vec2 window{540, 960};
    std::unique_ptr<GameRun> game;

private:
    void Start();
};
