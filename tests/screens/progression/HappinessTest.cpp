/*
 * Drives the happiness reward road inside an open café and checks what it pays. Guests are mostly
 * played by raising the tile events by hand in Serve, stages are set by rewriting two save fields
 * in GoToStage, and rewards are collected by tapping the overlay at screen positions. Results are
 * read from the happiness value, the balances and the inventory. A stage has to be set before the
 * road is opened, and effects are checked only after simulated time has passed, since payments
 * need FLIGHT_SECONDS to arrive.
 */
#include <gtest/gtest.h>

#include "cafe/people/Customer.h"
#include "economy/happiness/HappinessController.h"
#include "economy/happiness/HappinessReward.h"
#include "economy/inventory/InventoryController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GlobalDefines.h"
#include "persistence/SaveManager.h"
#include "platform/services/PlayerScript.h"
#include "platform/ui/RichText.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/UiRect.h"
#include "screens/overlays/progression/ScreenOverlayHappinessRewardRoad.h"
#include "tests/screens/progression/RewardsTest.h"
#include "ui/PlainText.h"

namespace {

class HappinessTest : public RewardsTest {
protected:
    using Road = ScreenOverlayHappinessRewardRoad;
    // Seconds of waiting between a happy and an unhappy guest: the tests serve at 14 and at 16.
    static constexpr double PATIENCE = 15;
    static constexpr char OFFER[] = "ScreenOverlayHappinessRewardRoad/Rise/Counter/Front/Header/Offer";
    static constexpr char CLOSE[] = "ScreenOverlayHappinessRewardRoad/Rise/Counter/Close";

    static HappinessController& Happiness() { return *HappinessController::_pInstance(); }

    /// The stages before it count as passed.
    void GoToStage(int number, int64_t value) {
        // Saving comes before the two fields are overwritten. The other way round it could put the
        // controller's present stage and value back over them before Load reads them.
        Happiness().Save();
        // The save counts stages from 0 and the tests from 1, so stage 13 is stored as 12.
        SaveManager::SaveField("VARI_REREDARHCHS", number - 1);
        SaveManager::SaveField("VARI_REREDARHCHV", value);
        Happiness().Load();
        Wait(0.1);
    }
    void OpenRoad() {
        TryShowOverlay<Road>();
        Wait(1.5);
    }
    // Needs the road to be open, as it looks below the overlay's instance. Stage 1 is element 0 of
    // the list, and a number beyond the last stage throws.
    static SceneObject& Part(int stageNumber, std::string_view path) {
        const auto stages = Road::_pInstance()->Object().GetAllBelow<HappinessReward>();
        return *stages.at(static_cast<std::size_t>(stageNumber - 1))->Object().Find(path);
    }
    // The place is measured once, before the first tap, so the second tap lands on the same spot
    // even if the first one has hidden the button or moved the road.
    void TapTwiceOn(int stageNumber, std::string_view path) {
        const Rect place = UiRect::Of(Part(stageNumber, path)).ScreenRect();
        for (int tap = 0; tap < 2; ++tap) game->TapAt({place.x + place.width / 2, place.y + place.height / 2});
    }

    /// A table's events for one guest who waits so long for the waiter, with one more of them before the order is
    /// taken. Answers what the guest did to the happiness.
    int64_t Serve(double wait, Tile::CustomersEvent* meanwhile = nullptr) {
        const int64_t before = Happiness()._pCurrentHappinessValue();
        // One guest is made at the first call and used again by the later ones in the same test.
        if (!_guest) _guest = SceneObject::Make("Guest").Add<Customer>();
        const Tile::Customers guests{_guest};
        Tile::_OnCustomerOrderingStarted->Raise(Place(0), *_guest);
        Wait(wait);
        // Raised after the whole wait, so with PATIENCE + 1 it reaches a guest whose patience has
        // already run out.
        if (meanwhile) meanwhile->Raise(Place(0), guests);
        Tile::_OnAnyTileFinishedOrdering->Raise(Place(0), guests);
        Wait(2);
        Tile::_OnAnyTileFinishedPaying->Raise(Place(0), guests);
        Wait(FLIGHT_SECONDS);
        return Happiness()._pCurrentHappinessValue() - before;
    }

private:
    Ref<Customer> _guest;
};

TEST_F(HappinessTest, AGuestIsJudgedByTheWaitForTheWaiter) {
    GoToStage(2, 0);
    // The value stands at 0 and does not fall below it, so this unhappy guest changes nothing. The
    // next one raises it to 1, and then the same long wait takes that point away.
    EXPECT_EQ(Serve(PATIENCE + 1), 0);
    EXPECT_EQ(Serve(PATIENCE - 1), 1);
    EXPECT_EQ(Serve(PATIENCE + 1), -1);
    EXPECT_EQ(Serve(PATIENCE + 1, &*Tile::_OnUserTappedEmojiBubble), 1);
    EXPECT_EQ(Serve(PATIENCE + 1, &*Tile::_OnUserInteractWhileOrdering), 1);
    OpenRoad();
    // While the road is open, even a guest who is served at once adds nothing.
    EXPECT_EQ(Serve(0), 0);
}

TEST_F(HappinessTest, AGuestWhoIsServedInTimeBehindAnOverlayStaysHappy) {
    Customer& guest = SceneObject::Make("Guest").Add<Customer>();
    Tile::_OnCustomerOrderingStarted->Raise(Place(0), guest);
    OpenRoad();
    // The order is taken 1.5 seconds after it started, with the road still open. Were the event
    // missed behind the overlay, the guest would count as waiting through the 15 seconds below and
    // end up unhappy.
    Tile::_OnAnyTileFinishedOrdering->Raise(Place(0), {guest});
    game->PressBack();
    Wait(PATIENCE);
    EXPECT_FALSE(HappinessController::IsCustomerUnhappy(guest._pId()));
}

TEST_F(HappinessTest, RealGuestsFillTheFirstStageAndNoMore) {
    CafeSetUp::BuyTable(2);
    ASSERT_TRUE(game->app.RunUntil([] { return Happiness()._pReadyForLevelUp(); }, 400));
    Wait(FLIGHT_SECONDS);
    // The stage is full by now, so one more happy guest adds nothing, and the stage stays at 1
    // until its reward is collected.
    EXPECT_EQ(Serve(0), 0);
    EXPECT_EQ(Happiness()._pCurrentHappinessStage(), 1);
}

TEST_F(HappinessTest, TheRoadGlidesToTheReadyStageWhichPaysOnce) {
    GoToStage(13, 800);
    const double before = Gold();
    OpenRoad();
    TapTwiceOn(13, "Free/Collect");
    EXPECT_TRUE(Part(13, "Tick").IsActiveInScene());
    EXPECT_TRUE(Part(13, "Track/Arrow").IsActiveInScene());
    // The player leaves right after the taps, before the payment has had its FLIGHT_SECONDS. The 5
    // gold must still arrive, and only once for two taps.
    game->StayAway(5);
    Wait(FLIGHT_SECONDS);
    EXPECT_EQ(Gold(), before + 5);

    game->PressBack();
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
    EXPECT_TRUE(CameraController::_pCanPanAndZoom() && CameraController::_pCanTapTiles());
    // The new run sees just what is on the disk at this point, so the gold and the step from stage
    // 13 to 14 must have been saved by now.
    KillAndRestart();
    EXPECT_EQ(Gold(), before + 5);
    EXPECT_EQ(Happiness()._pCurrentHappinessStage(), 14);
}

TEST_F(HappinessTest, WithNothingToCollectTheRoadOpensAtThePlayersStage) {
    // A stage is in view only if it lies wholly within the viewport: with a road from 100 to 700,
    // a part from 650 to 730 does not count.
    const auto isInView = [](int stageNumber) {
        const Rect road = Road::_pInstance()->_pScrollRect()->Viewport().ScreenRect();
        const Rect stage = UiRect::Of(Part(stageNumber, "Free")).ScreenRect();
        return stage.y >= road.y && stage.y + stage.height <= road.y + road.height;
    };
    for (const int stage : {1, 14, 20}) {
        SCOPED_TRACE(stage);
        GoToStage(stage, 0);
        OpenRoad();
        // Stage 20 lies past the end of the road, which then opens at stage 16.
        EXPECT_TRUE(isInView(std::min(stage, 16)));
        game->Tap(CLOSE);
    }
    OpenRoad();
    game->Tap(OFFER);
    Wait(FLIGHT_SECONDS);
    game->Tap(CLOSE);
    OpenRoad();
    // The player is still at stage 20, but the pass has made the VIP reward of stage 1
    // collectable, and a waiting reward goes before the player's own stage.
    EXPECT_TRUE(isInView(1)) << "its VIP reward waits";
}

TEST_F(HappinessTest, CashStagesPayMinutesOfIdleIncome) {
    CafeSetUp::BuyTable();
    GoToStage(5, 100);
    const double before = Money(), income = CurrencyController::GetCafeIdleIncome(GameDefines::ECafe::VARI_REREDAR);
    // With no income the last check would pass even if nothing were paid.
    ASSERT_GT(income, 0);
    OpenRoad();
    TapTwiceOn(5, "Free/Collect");
    Wait(FLIGHT_SECONDS);
    // Two taps bring one payment of 120 times the income: an income of 0.5 adds 60.
    EXPECT_NEAR(Money(), before + income * 120, 1e-6);
}

TEST_F(HappinessTest, VipRewardsNeedThePass) {
    GoToStage(3, 30);
    const double before = Gold();
    OpenRoad();
    TapTwiceOn(1, "VIP/Collect");
    // Scripts the outcome of the next purchase only; the later tap on the offer goes through.
    PlayerScript::Next(PurchaseOutcome::USER_CANCELLED);
    game->Tap(OFFER);
    Wait(FLIGHT_SECONDS);
    TapTwiceOn(1, "VIP/Collect");
    Wait(FLIGHT_SECONDS);
    EXPECT_EQ(Gold(), before);
    EXPECT_EQ(game->log.Count(Log::Level::ERROR, "USER_CANCELLED"), 1);
    game->log.Clear();

    game->Tap(OFFER);
    Wait(FLIGHT_SECONDS);
    EXPECT_FALSE(IsSeen(OFFER));
    for (const int stage : {1, 3}) TapTwiceOn(stage, "VIP/Collect");
    TapTwiceOn(3, "Free/Collect");
    Wait(FLIGHT_SECONDS);
    // The VIP rewards of stages 1 and 3 and the free one of stage 3 add up to 15 gold and the two
    // items below, each given once despite the double taps.
    EXPECT_EQ(Gold(), before + 15);
    for (const int item : {61, 118})
        EXPECT_TRUE(InventoryController::IsItemInAnyInventoryByType(static_cast<GameDefines::EInventoryItem>(item)));

    game->Tap(CLOSE);
    // With the pass a happy guest counts 2 instead of 1.
    EXPECT_EQ(Serve(0), 2);
}

TEST_F(HappinessTest, BuyingThePassLeavesTheRoadWhereItWas) {
    GoToStage(15, 1500);
    OpenRoad();
    const float before = UiRect::Of(Part(15, "Free")).ScreenRect().y;
    game->Tap(OFFER);
    Wait(FLIGHT_SECONDS);
    ASSERT_FALSE(IsSeen(OFFER));
    // The offer has gone from the header by now; the stage may shift by one pixel at most.
    EXPECT_NEAR(UiRect::Of(Part(15, "Free")).ScreenRect().y, before, 1);
}

TEST_F(HappinessTest, TheLastStageOffersBothRewardsEachTimeItIsFilled) {
    GoToStage(16, 0);
    for (int round = 0; round < 2; ++round) {
        // Claims count stages from 0, so 15 is stage 16. The second round shows that claiming
        // empties the stage and that filling it again brings both rewards back.
        EXPECT_FALSE(Happiness().IsRewardAvailableToClaim(15, true));
        Happiness()._pDeltaHappiness(1500);
        EXPECT_TRUE(Happiness().AttemptRewardClaim(15, false));
        EXPECT_TRUE(Happiness().AttemptRewardClaim(15, true));
    }
}

TEST_F(HappinessTest, ARenamedCafeStandsOnTheRoadAsPlainText) {
    // The name holds markup and an emoji; the label has to carry it in its AsPlainText form so
    // that the tags show as text.
    const std::string name = "<sprite=0>~🍔|<#F00>";
    SaveManager::SaveField(std::string("MEXICAN") + GlobalDefines::SK_CAFE_NAME, name);
    OpenRoad();
    const auto labels = Part(14, "Free").GetAllBelow<RichText>();
    EXPECT_TRUE(std::ranges::any_of(labels, [&](const auto& label) { return label->Text() == AsPlainText(name); }));
}

TEST_F(HappinessTest, ClosingTheRoadAfterWinningACafeLeavesOnce) {
    GoToStage(14, 1000);
    OpenRoad();
    TapTwiceOn(14, "Free/Collect");
    // Collecting only marks the café as awaiting its unlock; the exit follows when the road is
    // closed, and two quick taps on the button must raise it once.
    EXPECT_EQ(HappinessController::_pCafeAwaitingUnlock(), GameDefines::ECafe::MEXICAN);
    int exits = 0;
    CafeController::_OnExitCafe->Add(Cafe(), [&](GameDefines::ECafe) { ++exits; });
    TapTwice(CLOSE);
    EXPECT_EQ(exits, 1);
}

}  // namespace
