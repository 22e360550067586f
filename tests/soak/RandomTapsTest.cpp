/*
 * Treats the café roughly and checks that the books, the log and the screens stay in order. Each
 * case starts from a CarelessPlayer, which joins a game run with an auditor and a careless hand.
 * The long case plays one run per seed and adds up what was booked, while the short ones press on
 * a single purchase many times and leave a café twice.
 */
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <string>

#include "cafe/CafeController.h"
#include "economy/currency/CurrencyController.h"
#include "platform/services/PlayerScript.h"
#include "platform/ui/UiRect.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/map/ScreenMap.h"
#include "tests/soak/Auditor.h"
#include "tests/soak/CarelessHand.h"
#include "tests/soak/Temptations.h"
#include "tests/soak/Trial.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/GameRun.h"

namespace {

/// In a café with some money to spend. The seed is that of the fingers.
struct CarelessPlayer {
    // The auditor is built before this body runs, so the table and the gifts of money happen under
    // its eyes.
    explicit CarelessPlayer(std::uint64_t seed = 1) : hand(game, seed) {
        game.GoToCafe();
        CafeSetUp::BuyTable(2);
        CurrencyController::_pInstance()->AddMoney(50'000, GameDefines::EAddCurrencyReason::REWARD);
        CurrencyController::_pInstance()->AddGold(200, GameDefines::EAddCurrencyReason::REWARD);
        game.app.RunFor(1);
    }

    TestDevice device;
    GameRun game{device};
    const std::shared_ptr<Auditor> auditor = Auditor::Watch(game);
    CarelessHand hand;
};

// One seed feeds the game, the dice and the hand, and the game is seeded before the player is
// built, because building it starts the run. The trace names the seed in the form in which it can
// be set to play it again.
void FumbleForMinutes(int seed, Belongings::Counts& tally) {
    // A temptation comes before moves 0, 6, 12 and so on, 50 in all. The cancelled purchases are
    // lined up for even seeds, so odd seeds play with a store that is left as it is.
    constexpr int MOVES = 300, MOVES_BETWEEN_TEMPTATIONS = 6, CANCELLED_PURCHASES = 50;
    SCOPED_TRACE(fmt::format("SOAK_FIRST={}", seed));
    Trial::SeedGame(seed);
    RandomGenerator dice(seed);
    CarelessPlayer player(seed);
    // Who buys whatever is offered soon sees no more adverts.
    for (int i = 0; seed % 2 == 0 && i < CANCELLED_PURCHASES; ++i) PlayerScript::Next(PurchaseOutcome::USER_CANCELLED);

    for (int move = 0; move < MOVES; ++move) {
        if (move % MOVES_BETWEEN_TEMPTATIONS == 0) Temptations::BringAny(player.game, dice);
        player.hand.Fumble();
        // A stray screen ends this seed at once, but as the assertion leaves just this function,
        // the caller goes on with the next seed.
        ASSERT_EQ(CarelessHand::StrayScreen(), "") << "move " << move;
    }

    EXPECT_EQ(player.hand.FindDamage(), "");
    EXPECT_THAT(player.auditor->TakeFaults(), testing::IsEmpty());
    EXPECT_THAT(Trial::TakeErrors(player.game), testing::IsEmpty());
    for (const auto& [name, count] : player.auditor->Tally()) {
        if (!name.starts_with("goal ")) tally[name] += count;
    }
}

TEST(RandomTapsTest, TheBooksAreRightAndTheCafeStillAnswersAfterMinutesOfFumbling) {
    // SOAK_FIRST=5 with SOAK_SEEDS=3 plays seeds 5, 6 and 7.
    const int first = Trial::Setting("FIRST", 1), seeds = Trial::Setting("SEEDS", 2);
    Belongings::Counts tally;
    for (int seed = first; seed < first + seeds; ++seed) FumbleForMinutes(seed, tally);
    Trial::Report(fmt::format("taps: {} seeds; booked: {}", seeds, tally));
}

TEST(RandomTapsTest, HammeringOnABundleBuysItOnce) {
    CarelessPlayer player;
    // Opens the shop by the gold counter, presses the middle of the bundle's button in the given
    // way and returns the gold gained. It calms the game first, since the second call starts from
    // whatever the first purchase left on the screen.
    const auto goldFrom = [&](const auto& press) {
        player.hand.CalmDown();
        player.game.Tap("ScreenLayerTopMain/Safe/Column/Gold");
        player.game.app.RunFor(1);
        const double before = CurrencyController::_pInstance()->_pGold();
        const Rect buy =
            GameRun::Find("ScreenOverlayPremiumShop/Safe/Slide/View/List/Gold/COIN_BUNDLE_1/Buy").ScreenRect();
        press(Vec2(buy.x + buy.width / 2, buy.y + buy.height / 2));
        player.game.app.RunFor(10);
        return CurrencyController::_pInstance()->_pGold() - before;
    };
    const double once = goldFrom([&](Vec2 point) { player.hand.Touch({point}); });
    // Without this, two purchases that both gave nothing would count as equal.
    ASSERT_GT(once, 0);
    EXPECT_EQ(goldFrom([&](Vec2 point) { player.hand.Hammer(point); }), once);
}

TEST(RandomTapsTest, ACafeIsLeftOnceHoweverOftenItIsAsked) {
    CarelessPlayer player;
    CafeController::ExitCafe();
    CafeController::ExitCafe();
    // The exit is recognised by a log line with this ending, so a change to that text would break
    // the count.
    const auto isExit = [](const Log::Line& line) { return line.text.ends_with(" Tweens"); };
    EXPECT_EQ(std::ranges::count_if(player.game.log.Lines(), isExit), 1);
    EXPECT_TRUE(player.game.app.RunUntil([] { return IsScreenShowing<ScreenMap>(); }, 10));
}

}  // namespace
