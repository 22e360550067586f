/*
 * Plays whole journeys between the map and the cafés through the real screens: buying or winning a
 * café, entering it, earning there and coming back. Money belongs to a single café while gold is
 * shared, and purchases, offline earnings and the map's labels all depend on that difference.
 * Tests prepare the purse or the save, tap their way through, and then read the controllers and
 * the texts on screen. Waiting between the taps matters, because panels and overlays take time to
 * arrive.
 */
#include <fmt/format.h>
#include <malloc.h>

#include <cstdlib>

#include "cafe/CafeController.h"
#include "cafe/areas/Management.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/happiness/HappinessController.h"
#include "economy/happiness/HappinessReward.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "flow/map/CafeOnMap.h"
#include "flow/map/MapController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "persistence/SaveManager.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/io/NumberText.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "platform/world/ParticleEffect.h"
#include "tests/flow/map/TravellerTest.h"
#include "tests/support/CafeSetUp.h"

namespace {

class CafesTest : public TravellerTest {
protected:
    static constexpr ECafe FIRST = ECafe::VARI_REREDAR, SECOND = ECafe::GOLDEN_DRAGON, THIRD = ECafe::MEXICAN;
    // What the second café costs in money or in gold. The amounts in the tests are reckoned from
    // these.
    static constexpr double PRICE = 20'000'000, GOLD_PRICE = 500;

    // Adds the difference to what is there, which may be negative.
    static void SetGold(double gold) { Purse().AddGold(gold - Purse()._pGold(), {}); }
    // The path has to exist, since the result is used without a check.
    static SceneObject& Part(ECafe cafe, std::string_view path) { return *Marker(cafe)->Object().Find(path); }
    static bool Hops(ECafe cafe) { return Part(cafe, "Plaza/Crate").Get<ClipPlayer>()->IsPlaying(); }

    void ExpectCelebrated(ECafe cafe) {
        EXPECT_EQ(Panel(), "Open");
        EXPECT_FALSE(Part(cafe, "Plaza/Crate").IsActive());
        EXPECT_TRUE(Part(cafe, "Plaza/House").IsActive());
        EXPECT_TRUE(Part(cafe, "Party").Get<ParticleEffect>()->IsPlaying());
        // Holds because each test that celebrates has opened just one café besides the first.
        EXPECT_EQ(GameRun::TextAt(TOP + "Cafes/Count"), "2");
    }
    void BuySecondCafeAndEnter() {
        // Exactly the price, so no gold is left over after the purchase.
        SetGold(GOLD_PRICE);
        OpenMap();
        FlyTo(SECOND);
        game->Tap(FOR_SALE + "Gold");
        EnterFocusedCafe(SECOND);
        // The welcome overlay lies over the café and has to be collected before anything below it
        // can be used.
        Collect("ScreenOverlayWelcomeBonus");
    }
};

TEST_F(CafesTest, TheMoneyOfAllCafesBuysTheSecondOneForGood) {
    TravelTo(ECafe::LAPLAND);
    Purse()._pMoney(1000);
    TravelTo(FIRST);
    // With the 1,000 in LAPLAND this makes 19,991,000, which is 9,000 short, and there is no gold
    // either. All the attempts below have to be turned down.
    Purse()._pMoney(PRICE - 10'000);
    OpenMap();
    FlyTo(SECOND);
    game->Tap(FOR_SALE + "Money");
    game->Tap(FOR_SALE + "Gold");
    EXPECT_FALSE(MapController::TryCafePurchase(true));
    EXPECT_EQ(Panel(), "For sale");

    // Now there are 20,000,400 in all but only 19,999,400 in the current café. It can be bought,
    // but the crate keeps still.
    Purse().AddMoney(9'400, {});
    EXPECT_FALSE(Hops(SECOND)) << "only the current café's money makes it hop";
    game->Tap(FOR_SALE + "Money");
    ExpectCelebrated(SECOND);
    EXPECT_EQ(GameRun::TextAt(TOP + "Money/Amount"), "400");

    Crash();
    EXPECT_TRUE(GameController::IsCafeUnlocked(SECOND));
    // The current café is emptied first. LAPLAND pays the missing 600 and keeps 400, which is also
    // the sum that the map shows.
    EXPECT_EQ(Purse().GetCafeMoney(FIRST), 0);
    EXPECT_EQ(Purse().GetCafeMoney(ECafe::LAPLAND), 400);
}

TEST_F(CafesTest, GoldBuysItOnceAndTheWelcomeBonusComesOnce) {
    SetGold(2 * GOLD_PRICE);
    OpenMap();
    game->app.RunFor(0.1);
    EXPECT_TRUE(Hops(SECOND));
    // Not a matter of gold: the third café is won and not sold, so its crate gives no sign.
    EXPECT_FALSE(Hops(THIRD));
    FlyTo(SECOND);
    game->Tap(FOR_SALE + "Gold");
    ExpectCelebrated(SECOND);
    // The café is owned by now, so a second purchase is refused and the other 500 gold stay.
    EXPECT_FALSE(MapController::TryCafePurchase(false));
    EXPECT_EQ(Purse()._pGold(), GOLD_PRICE);

    EnterFocusedCafe(SECOND);
    Restart();  // before the claim
    Collect("ScreenOverlayWelcomeBonus");
    EXPECT_GT(Purse()._pMoney(), 5000);
    TravelTo(SECOND);
    // No overlay in the location means that no second bonus was offered.
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
}

TEST_F(CafesTest, GoldFromTheShopCanBeSpentAtOnce) {
    SetGold(GOLD_PRICE - 1);
    OpenMap();
    FlyTo(SECOND);
    game->Tap(TOP + "Gold/Plus");
    EXPECT_EQ(game->Location(), "ScreenMap.ScreenOverlayPremiumShop");
    game->app.RunFor(1);
    game->Tap("ScreenOverlayPremiumShop/Safe/Slide/View/List/Gold/COIN_BUNDLE_1/Buy");
    // The shop delivers after a while, so the test waits for the gold and not for a fixed time.
    ASSERT_TRUE(game->app.RunUntil([] { return Purse()._pGold() > GOLD_PRICE; }, 10));
    game->app.RunFor(2);
    game->Tap(TOP + "Back");
    game->app.RunFor(1);
    // Back closed only the shop. The panel for the second café is still open beneath it and has to
    // know of the new gold.
    game->Tap(FOR_SALE + "Gold");
    ExpectCelebrated(SECOND);
}

TEST_F(CafesTest, TheMapSaysHowMuchHigherBillsAreAndTicksOffWhatIsOpen) {
    GameController::UnlockCafe(THIRD);  // out of turn
    OpenMap();
    const struct {
        ECafe cafe;
        std::string line, look;
    } lines[] = {{SECOND, "2", "Current"}, {THIRD, "3", "Previous"}};
    // The second café is the next one to be had although the third is already open, so the marks
    // do not simply follow the order of the list.
    for (const auto& [cafe, line, look] : lines) {
        const auto bill = [](ECafe of) {
            return CafeData::LoadCafeData(of)->GetUpgradeIncome(GameDefines::EAreaUpgradeType::SEAT, 0);
        };
        const SceneObject& shown = GameRun::Find("ScreenMap/Safe/Perks/Rise/" + line + "/" + look).Object();
        EXPECT_TRUE(shown.IsActiveInScene()) << line;
        // If a seat paid 3 here and 1 in the first café, this would be (3 / 1 - 1) * 100, shown as
        // +200%.
        const double percent = (bill(cafe) / bill(FIRST) - 1) * 100;
        const std::string gain = fmt::format("+{}% ", DisplayLocale::Current().Number(percent));
        EXPECT_TRUE(shown.Find("Perk")->Get<RichText>()->Text().starts_with(gain)) << gain;
    }
}

TEST_F(CafesTest, EachHasAPurseWithItsSignAndGivesTheFirstTableAway) {
    const std::string sign = "ScreenCafeRoot/Safe/Next table/Sign/Button";
    const std::string buy = "ScreenOverlayAreas/Safe/Slide/Root/Column/Pages/Table/For sale/Bottom/Buy";
    for (const ECafe cafe : {FIRST, ECafe::LAPLAND}) {
        const Sprite worn = GameRun::Find("ScreenLayerTopMain/Safe/Column/Money/Icon/Flag").Get<Image>()->GetSprite();
        EXPECT_EQ(worn, CafeData::LoadCafeData(cafe)->_pFlag());
        // Travels after the first check, so the second round looks at LAPLAND, and the free table
        // below is tested there as well.
        if (cafe == FIRST) TravelTo(ECafe::LAPLAND);
    }
    game->app.RunFor(2);
    EXPECT_EQ(GameRun::TextAt(sign + "/Content/Tag/Amount"), "Free");
    game->Tap(sign);
    game->app.RunFor(1);
    EXPECT_TRUE(GameRun::Find(buy + "/Content/Free").Object().IsActiveInScene());
    EXPECT_FALSE(GameRun::Find(buy + "/Content/Tag").Object().IsActiveInScene());
}

TEST_F(CafesTest, TheThirdIsWonOnTheHappinessRoadAndUnpacksItselfOnce) {
    constexpr int CAFE_STAGE = 14;
    // Stages are saved from zero, so the fourteenth is 13, the same index as in the list of
    // rewards below.
    SaveManager::SaveField("VARI_REREDARHCHS", CAFE_STAGE - 1);
    SaveManager::SaveField("VARI_REREDARHCHV", int64_t{1000});
    // The game is already running, so the planted fields count only after this reload.
    HappinessController::_pInstance()->Load();
    game->app.RunFor(1);
    game->Tap("ScreenLayerTopMain/Safe/Column/Happiness/Visuals/Claim");
    game->app.RunFor(2);
    const std::string road = "ScreenOverlayHappinessRewardRoad";
    const auto stages = GameRun::Find(road).Object().GetAllBelow<HappinessReward>();
    // The road repeats the same button for each stage, so the right one is tapped by its place on
    // the screen.
    const Rect claim = stages.at(CAFE_STAGE - 1)->Object().GetBelow<Button>()->Rectangle().ScreenRect();
    game->TapAt({claim.x + claim.width / 2, claim.y + claim.height / 2});
    ASSERT_EQ(HappinessController::_pCafeAwaitingUnlock(), THIRD);
    game->app.RunFor(2);
    game->Tap(road + "/Rise/Counter/Close");

    // Nothing sends the player to the map here; closing the road with a won café does it.
    WaitForMap();
    EXPECT_TRUE(Part(THIRD, "Plaza/Crate").IsActive()) << "not behind the splash";
    game->app.RunFor(2);
    ExpectCelebrated(THIRD);
    EnterFocusedCafe(THIRD);
    Collect("ScreenOverlayWelcomeBonus");
    EXPECT_GE(Purse()._pMoney(), 50'000);

    Crash();
    OpenMap();
    // The unpacking was used up on the first visit. After the crash the map opens without turning
    // to the café again.
    EXPECT_FALSE(MapController::_pIsCafeFocused());
    EXPECT_TRUE(Part(THIRD, "Plaza/House").IsActive());
}

TEST_F(CafesTest, EachCafeKeepsItsOwnAndEarnsWhileThePlayerIsElsewhere) {
    const auto researchWait = [](ECafe cafe) {
        float seconds = 0;
        // Without such a countdown the wait stays 0.
        TimedEventController::TryGetEventTime(EnumText(cafe) + "RESEARCH_COOLDOWN", seconds);
        return seconds;
    };
    for (int table = 0; table < 3; ++table) CafeSetUp::BuyTable(2);
    game->app.RunFor(60);
    BuySecondCafeAndEnter();
    const double left = Purse().GetCafeMoney(FIRST);
    EXPECT_EQ(CafeController::NumOfTablesPurchased(), 0);
    // The first café's wait has run for the minute above and the journey, while the second one's
    // began only on entering.
    EXPECT_GT(researchWait(SECOND), researchWait(FIRST) + 60);
    CafeSetUp::BuyTable();
    game->StayAway(HOUR);
    Collect("ScreenOverlayOfflineEarnings");

    OpenMap();
    const double second = Purse().GetCafeMoney(SECOND);
    // Being away has earned something for the first café, but it is paid out only on entering.
    // Until then it stands on the name board alone.
    EXPECT_EQ(Purse().GetCafeMoney(FIRST), left);
    FlyTo(FIRST);
    EXPECT_NE(Part(FIRST, "Name board/Earnings/Amount").Get<RichText>()->Text(), "0");
    EnterFocusedCafe(FIRST);
    EXPECT_EQ(CafeController::NumOfTablesPurchased(), 3);
    Collect("ScreenOverlayOfflineEarnings");
    EXPECT_GT(Purse()._pMoney(), left + 100);
    // Collecting in one café leaves the other's purse as it was.
    EXPECT_EQ(Purse().GetCafeMoney(SECOND), second);
}

TEST_F(CafesTest, TheGlobePromisesWhatTheCafePaysAndABoostCountsWhileItLasted) {
    constexpr double BOOST_SECONDS = HOUR / 2;
    for (int table = 0; table < 3; ++table) CafeSetUp::BuyTable(2);
    CafeSetUp::BuyTrack(*Management::_pInstance(), GameDefines::EAreaUpgradeType::OFFLINE_EARNINGS);
    BuffModifierController::AddToEventModifier("VARI_REREDARMOD_2X_CASH_BOOST", BOOST_SECONDS, BOOST_SECONDS);
    BuySecondCafeAndEnter();
    Restart(5 * HOUR);
    OpenMap();
    FlyTo(FIRST);
    std::string promised = Part(FIRST, "Name board/Earnings/Amount").Get<RichText>()->Text();
    // The text has separators between the thousands, and std::stod would stop at the first one.
    std::erase(promised, ',');

    EnterFocusedCafe(FIRST);
    const double paid = CafeController::_pInstance()->_pOfflineEarnings();
    EXPECT_NEAR(std::stod(promised), paid, paid / 1000) << "but for the seconds on the way";
    // A boost that doubles the income for half an hour is worth another half hour of it, so 5
    // hours away pay like 5.5.
    const double full = CurrencyController::GetCafeIdleIncome(FIRST) * (5 * HOUR + BOOST_SECONDS);
    EXPECT_NEAR(paid, full * GameController::_pGameData()->_pOfflineEarningsMultipiler(), paid / 100);
}

/// TRIPS=100 makes it a soak.
TEST_F(CafesTest, TripsLoseNothingAndLeaveNothingBehind) {
    // A value that is no number gives 0 trips, and the checks inside the loop are then not made.
    const int trips = std::getenv("TRIPS") ? std::atoi(std::getenv("TRIPS")) : 3;
    const auto objects = [] { return ObjectRegistry::FindAll<Component>(SceneObject::Which::ALL).size(); };
    const auto bytes = [&] {
        // Captured log lines take up heap themselves and would be counted as growth.
        game->log.Clear();
        return mallinfo2().uordblks;
    };
    for (int table = 0; table < 3; ++table) CafeSetUp::BuyTable(2);
    const double gold = Purse()._pGold();
    // A first round trip before measuring, so that whatever is loaded once and kept is already
    // part of the starting figures.
    TravelTo(FIRST);
    OpenMap();
    const std::size_t objectsBefore = objects(), bytesBefore = bytes();

    for (int trip = 0; trip < trips; ++trip) {
        const double money = Purse()._pMoney();
        game->Tap(TOP + "Back");
        WaitForCafe(FIRST);
        ASSERT_EQ(CafeController::NumOfTablesPurchased(), 3);
        // The coins are still flying when the café is left in the next line. Their worth must
        // arrive all the same.
        Purse().AddMoneyFromUiPositionWithExplosionPfx(100, Vec3(0), {});
        CafeController::ExitCafe();
        WaitForMap();
        ASSERT_GE(Purse()._pMoney(), money + 100 - 1e-6) << "money that still flew";
        ASSERT_EQ(game->log.Count(Log::Level::ERROR, ""), 0) << game->log.Problems();
    }
    EXPECT_EQ(Purse()._pGold(), gold);
    EXPECT_EQ(objects(), objectsBefore);
    const std::size_t bytesAfter = bytes();
    // The difference is unsigned and would wrap if memory had shrunk, hence the signed type.
    RecordProperty("growth", std::to_string(static_cast<long long>(bytesAfter - bytesBefore)));
    // The allowance is for all trips together. At 100 trips it comes to 5,000 bytes for each, so a
    // soak is much stricter than the usual three.
    EXPECT_LT(bytesAfter, bytesBefore + 500'000);
}
TEST_F(CafesTest, PinsTellHowEachCafeIsHadAndLeadToIt) {
    const std::string pins = "ScreenMap/Pins/";
    const auto isSeen = [&](const std::string& path) { return GameRun::Find(pins + path).Object().IsActiveInScene(); };
    SetGold(GOLD_PRICE);
    OpenMap();
    game->app.RunFor(0.5);
    EXPECT_EQ(GameRun::TextAt(pins + "Chinese/Pin/Board/Name"), "Jade Lantern");
    // One pin for each way to have a café: open already, for sale, to be won, and the winter one,
    // of which only the board is checked.
    for (const char* tag : {"Burger/Pin/Open", "Chinese/Pin/Price", "Mexican/Pin/To be won", "Winter/Pin/Board"})
        EXPECT_TRUE(isSeen(tag)) << tag;
    EXPECT_FALSE(isSeen("Mexican/Pin/Price"));

    game->Tap(pins + "Chinese/Pin/Price");
    ASSERT_TRUE(game->app.RunUntil([] { return Panel() == "For sale"; }, 6));
    game->app.RunFor(0.6);
    // The pin gives way while its café is in focus, and it returns after Back, now marked as open.
    EXPECT_FALSE(isSeen("Chinese/Pin"));
    game->Tap(FOR_SALE + "Gold");
    game->Tap(TOP + "Back");
    EXPECT_TRUE(game->app.RunUntil([&] { return isSeen("Chinese/Pin/Open"); }, 6));
    // The globe goes on turning by itself, and a pin on its far side has to disappear. The long
    // limit leaves time for that.
    EXPECT_TRUE(game->app.RunUntil([&] { return !isSeen("Chinese/Pin"); }, 120)) << "the globe turns it away";
}

}  // namespace
