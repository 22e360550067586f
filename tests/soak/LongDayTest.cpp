/*
 * Plays one run of the game for a set number of minutes on the game's clock and checks after each
 * round that nothing has gone wrong. A round lets the robot play, brings a temptation, interrupts
 * the game in a way that the round number decides, then fumbles at random. Between rounds the heap
 * in use is noted as the least value of each hour, and the end of the day is compared with the
 * stretch before it. The loop stops when the time is up or the robot reports trouble.
 */
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gmock/gmock.h>
#include <malloc.h>

#include <algorithm>
#include <string>
#include <vector>

#include "cafe/CafeController.h"
#include "flow/GameController.h"
#include "online/TruskBuildInfo.h"
#include "platform/frame/Clock.h"
#include "platform/services/PlayerScript.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "tests/robot/Robot.h"
#include "tests/soak/Auditor.h"
#include "tests/soak/CarelessHand.h"
#include "tests/soak/Temptations.h"
#include "tests/soak/Trial.h"
#include "tests/support/GameRun.h"

namespace {

/// One run of the game that goes on and on: the robot, a careless hand, pauses and trips take turns.
class LongDayTest : public testing::Test {
protected:
    static constexpr double HOUR = 3600, MEGABYTE = 1e6;

    // The body runs after the members below are built, so the game is already loading and the
    // auditor exists when the exit event is subscribed to.
    LongDayTest() {
        // For the first hours the player says no in the store, and so sees adverts.
        for (int i = 0; i < 600; ++i) PlayerScript::Next(PurchaseOutcome::USER_CANCELLED);
        CafeController::_OnExitCafe->Add(*auditor, [this](GameDefines::ECafe) { ++trips; });
    }

    /// The short form would spend its time in the lessons.
    static TestDevice& Prepared(TestDevice& device) {
        // Without SOAK_MINUTES this is 0 and GameRun marks the lessons as done; any positive
        // number starts a new player who goes through them.
        device.isNewPlayer = Trial::Setting("MINUTES", 0) > 0;
        return device;
    }

    // The robot plays 20 to 119 steps, and up to 49 careless moves follow. Faults and errors are
    // taken at the end of each round, so a failure belongs to the round whose trace is printed.
    void PlayRound(Robot& robot) {
        EXPECT_TRUE(robot.Play(20 + dice.Below(100))) << robot.Trouble();
        Temptations::BringAny(game, dice);
        Interrupt();
        for (int moves = dice.Below(50); moves > 0; --moves) hand.Fumble();
        // Looked for in about one round of three.
        if (dice.Below(3) == 0) {
            EXPECT_EQ(hand.FindDamage(), "");
        }
        EXPECT_THAT(auditor->TakeFaults(), testing::IsEmpty());
        EXPECT_THAT(Trial::TakeErrors(game), testing::IsEmpty());
        ++rounds;
    }

    void Interrupt() {
        // The count goes up at the end of PlayRound, so the first round is case 0. Remainders 4
        // and 5 both end in the short absence of less than a minute.
        switch (rounds % 6) {
            case 0:
                if (IsScreenShowing<ScreenCafeRoot>())
                    RobotHand(game).Press(ScreenLayerMainHUD::_pInstance()->_pMapButton());
                return game.app.RunFor(dice.Fraction() * 4);
            case 1:
                game.app.SetFocus(false);
                game.app.RunFor(5);
                return game.app.SetFocus(true);
            case 2:
                // The machine sleeps.
                return game.StayAway(dice.Fraction() * 9 * HOUR);
            case 3:
                Temptations::BuyInShop(game, dice);
                return;
            default:
                return game.StayAway(dice.Fraction() * 60);
        }
    }

    /// Cafés and the globe differ in size, so only what is held in the first café is compared.
    void NoteMemory() {
        // Called between rounds, when the game may be on the map or in another café; such moments
        // give no sample.
        if (!Trial::IsCafeOpen() || GameController::_pCurrentCafe() != GameDefines::ECafe::VARI_REREDAR) return;
        const struct mallinfo2 heap = mallinfo2();
        // Bytes in use from the ordinary heap plus those in blocks mapped on their own, which the
        // first figure leaves out.
        const double megabytes = static_cast<double>(heap.uordblks + heap.hblkhd) / MEGABYTE;
        const auto hour = static_cast<std::size_t>(Clock::UnscaledTime() / HOUR);
        if (hour >= leastMegabytesByHour.size()) {
            // Hours that had no sample are filled with the present value. With 3 entries and hour
            // 9, entries 3 to 9 all get it, so no zero can pass for a low point.
            leastMegabytesByHour.resize(hour + 1, megabytes);
            Trial::Report(fmt::format("hour {}: {:.2f} MB", hour, megabytes));
        }
        leastMegabytesByHour[hour] = std::min(leastMegabytesByHour[hour], megabytes);
    }

    /// In the first half the player is still building, and sees things for the first time.
    void ExpectNoGrowth() const {
        constexpr double MOST_GROWTH_MEGABYTES = 1;
        // At least 12 hours are needed, or nothing is compared. With 12 entries the quarter is 3,
        // and the least of hours 9 to 11 must stay under the least of hours 6 to 8 plus 1 MB.
        const std::ptrdiff_t quarter = std::ssize(leastMegabytesByHour) / 4;
        if (quarter < 3) return;
        const auto end = leastMegabytesByHour.end();
        EXPECT_LT(*std::min_element(end - quarter, end),
                  *std::min_element(end - 2 * quarter, end - quarter) + MOST_GROWTH_MEGABYTES);
    }

    // Members are built in this order, and it matters: the game needs the device, the auditor and
    // the hand need the game, and the hand draws its seed from the dice.
    RandomGenerator dice{Random::Bits()};
    TestDevice device;
    GameRun game{Prepared(device), {540, 960}, [] { TruskBuildInfo::Initialize("SEASON_END=2030-03-20 23:59"); }};
    const std::shared_ptr<Auditor> auditor = Auditor::Watch(game);
    CarelessHand hand{game, dice()};
    int rounds = 0, trips = 0;
    std::vector<double> leastMegabytesByHour;
};

TEST_F(LongDayTest, NoErrorLineNoGrowthAndNeverStuck) {
    const double seconds = 60.0 * Trial::Setting("MINUTES", 3);
    Robot robot(game, {.watchesAdverts = true, .thinksAloud = Trial::Setting("TRACE", 0) > 0});
    // The clock is looked at between rounds only, so the last round may run past the limit.
    while (Clock::UnscaledTime() < seconds && robot.Trouble().empty()) {
        SCOPED_TRACE(fmt::format("from minute {:.0f}", Clock::UnscaledTime() / 60));
        PlayRound(robot);
        NoteMemory();
    }

    EXPECT_EQ(robot.Trouble(), "");
    ExpectNoGrowth();
    Belongings::Counts tally = auditor->Tally();
    std::erase_if(tally, [](const auto& entry) { return entry.first.starts_with("goal "); });
    Trial::Report(fmt::format("day: {:.1f} hours, {} rounds, {} trips; least MB of each hour: {:.2f}; booked: {}",
                              Clock::UnscaledTime() / HOUR, rounds, trips, fmt::join(leastMegabytesByHour, " "),
                              tally));
}

}  // namespace
