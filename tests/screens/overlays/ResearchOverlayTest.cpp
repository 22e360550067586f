/*
 * Drives the research overlay through its states of ready, running and done, both by its buttons
 * and directly through ResearchController. The fixture starts each test with 100 gold and the
 * overlay open. Tests then look at three things that must agree afterwards: the gold taken, the
 * controller's state, and which screens, HUD button and camera lock remain. A finished item has to
 * be collected before the next research can be checked, so several tests do that by hand between
 * rounds.
 */
#include "economy/inventory/InventoryController.h"
#include "economy/inventory/ResearchController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/input/Input.h"
#include "platform/ui/Image.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "screens/overlays/progression/ScreenOverlayNewMenuItem.h"
#include "screens/overlays/progression/ScreenOverlayResearch.h"
#include "screens/overlays/settings/ScreenOverlayLocalNotifications.h"
#include "services/review/ProjectInAppReviewFacade.h"
#include "tests/screens/overlays/OverlayTest.h"

namespace {

class ResearchOverlayTest : public OverlayTest {
protected:
    using EState = ResearchController::EResearchState;
    // A full path, because the HUD lies outside the fixture's root. It goes to game->Tap and not
    // to Tap, which would put the root in front.
    static constexpr char HUD_BUTTON[] = "ScreenLayerMainHUD/Safe/Places/Research";

    ResearchOverlayTest() : OverlayTest("ScreenOverlayResearch/Rise/Counter/Stand") {
        SetGold(100);
        Open();
    }

    void Open() { game->Tap(HUD_BUTTON); }
    static bool IsOpen() { return IsScreenShowing<ScreenOverlayResearch>(); }
    static ResearchController& Research() { return *ResearchController::_pInstance(); }
    // Goes straight to the controller, which avoids the question about notifications that the
    // start button brings up. The short wait lets the overlay follow the new state.
    void StartResearch() {
        Research().StartResearch();
        Wait(0.1);
    }
    static void FindAllButOneDish() {
        const auto cafe = GameController::_pCurrentCafe();
        // Picked before anything is added, since the list of locked dishes shrinks in the loop. At
        // least one dish has to be locked, or back() has nothing to return.
        const Ref<InventoryItemBase> last = InventoryController::GetListOfLockedMenuItems(cafe)->back();
        for (const Ref<InventoryItemBase>& item : InventoryController::GetAllResearchableItems(cafe)) {
            if (item != last) InventoryController::AddToInventory(item, cafe);
        }
    }
    static bool HasHudButton() { return GameRun::Find(HUD_BUTTON).Object().IsActiveInScene(); }
    // Needs the new item's overlay to be up. The first tap turns up the item, and the button can
    // be used half a second later.
    void RevealAndCollect() {
        game->Tap("ScreenOverlayNewMenuItem/Stage/Place");
        Wait(0.5);
        game->Tap("ScreenOverlayNewMenuItem/Stage/Collect");
        Wait(3);
    }
};

TEST_F(ResearchOverlayTest, FromTheStartToTheReveal) {
    EXPECT_EQ(Text("Ready/Start/Content/Tag/Amount"), "8m");
    EXPECT_FALSE(IsSeen("Energy")) << "it never runs out";
    EXPECT_FALSE(IsSeen("Progress"));
    Tap("Ready/Start");
    ASSERT_TRUE(IsScreenShowing<ScreenOverlayLocalNotifications>());
    // Closes only the question on top, and the research started beneath it goes on.
    game->PressBack();
    EXPECT_TRUE(IsSeen("Running") && IsSeen("Progress"));
    // Matches 7m 50s to 7m 59s, as some seconds of the 8m have gone by.
    EXPECT_TRUE(Text("Progress/Text").starts_with("7m 5"));

    // 500 s are more than the 480 s that the research takes.
    game->StayAway(500);
    Wait(1);
    const Ref<InventoryItemBase> item = Research()._pCurrentResearchedItem();
    ASSERT_TRUE(item);
    Tap("Done/Collect");
    EXPECT_FALSE(IsOpen());
    // The item is owned as soon as it is collected from the overlay, before its card has been
    // revealed.
    EXPECT_TRUE(InventoryController::IsItemInAnyInventoryByType(item->_pItemType()));
    EXPECT_EQ(GameRun::TextAt("ScreenOverlayNewMenuItem/Stage/Place/Card/Face/Name"), item->GetLocalisedMenuItemName());

    RevealAndCollect();
    EXPECT_TRUE(ProjectInAppReviewFacade::_pHasRatedApp());
    EXPECT_FALSE(IsScreenShowing<ScreenOverlayNewMenuItem>());
    EXPECT_TRUE(IsSeen("Ready"));
    // The research overlay is still open beneath the reveal and keeps the camera locked until it
    // is closed too.
    EXPECT_FALSE(CameraController::_pCanPanAndZoom());
    game->PressBack();
    EXPECT_TRUE(CameraController::_pCanPanAndZoom());
}

TEST_F(ResearchOverlayTest, OnlyADishThatRaisesTheEarningsShowsMoney) {
    for (const Ref<CafeMenuItem>& dish : GameController::_pCurrentCafeData()->_pMenuData()) {
        // The card is filled without showing the overlay, so every dish can be checked in one run.
        ScreenOverlayNewMenuItem::_pInstance()->InitialiseCard(dish);
        const auto picture =
            GameRun::Find("ScreenOverlayNewMenuItem/Stage/Place/Card/Face/Bonus/Tag/Icon").Get<Image>();
        EXPECT_EQ(picture->GetSprite() == Sprite::Named("money"),
                  dish->_pBuffType() == GameDefines::EMenuItemBuffType::CAFE_INCOME)
            << dish->GetLocalisedMenuItemName();
    }
}

/// The developers' short cuts are compiled out of a release.
TEST_F(ResearchOverlayTest, NoKeyFinishesIt) {
    StartResearch();
    Input::Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = "R"});
    Wait(0.1);
    EXPECT_TRUE(IsSeen("Running"));
}

TEST_F(ResearchOverlayTest, StaysClosedAfterTheLastItem) {
    Ref<InventoryItemBase> item;
    // Each pass collects the previous item and finishes another. The loop ends with the last item
    // finished but not collected, which is what the taps below need.
    for (Research().InstantResearch(); !ResearchController::_pIsAllResearchComplete(); Research().InstantResearch()) {
        ASSERT_TRUE(Research().TryCollectResearchedItem(item));
    }
    Wait(0.1);
    Tap("Done/Collect");
    RevealAndCollect();
    EXPECT_FALSE(IsOpen() || IsScreenShowing<ScreenOverlayNewMenuItem>());
}

TEST_F(ResearchOverlayTest, TheHudLeadsToTheLastItemUntilItIsCollected) {
    FindAllButOneDish();
    game->PressBack();
    Research().InstantResearch();
    Wait(0.1);
    // Everything is researched, yet the button has to stay, or the finished item could not be
    // reached.
    ASSERT_TRUE(HasHudButton());
    Open();
    Tap("Done/Collect");
    RevealAndCollect();
    EXPECT_TRUE(ResearchController::IsAllMenuResearchComplete());
    EXPECT_FALSE(HasHudButton());
}

TEST_F(ResearchOverlayTest, ARewardThatTakesTheLastDishEndsResearch) {
    FindAllButOneDish();
    StartResearch();
    // Takes the very dish that the running research would have found, so the timer, the overlay
    // and the HUD button all have to go.
    ASSERT_TRUE(Research().ResearchFoodItemImmediately());
    Wait(1);
    EXPECT_EQ(Research().GetRemainingResearchTime(), 0) << "a reminder would promise a result";
    EXPECT_FALSE(IsOpen() || HasHudButton());
    EXPECT_FALSE(GameRun::Find("ScreenLayerMainHUD/Safe/Places/Vase").Object().IsActive())
        << "it stands there for good, and looks like a button";
    EXPECT_TRUE(CameraController::_pCanPanAndZoom());
}

TEST_F(ResearchOverlayTest, GoldIsTakenOnce) {
    TapTogether("Ready/Instant", "Ready/Start");
    // One finger pays 10 to finish at once and the other starts the ordinary research. Only the
    // first may count: 100 - 10 = 90, and the state is complete.
    EXPECT_EQ(Purse()._pGold(), 90);
    EXPECT_EQ(Research()._pResearchState(), EState::COMPLETE);

    Ref<InventoryItemBase> item;
    // Empties the result so that another research can start.
    Research().TryCollectResearchedItem(item);
    StartResearch();
    TapTogether("Running/Pay", "Running/Pay");
    // Finishing a running research costs 8 here, and 90 - 8 = 82. Charging both fingers would
    // leave 74.
    EXPECT_EQ(Purse()._pGold(), 82);
    EXPECT_EQ(Research()._pResearchState(), EState::COMPLETE);
}

TEST_F(ResearchOverlayTest, TakesNoGoldWhileItSlidesAway) {
    TapQuickly(GameRun::Find("ScreenOverlayResearch/Rise/Counter/Close"));
    // Nothing has settled since the close was tapped, so the button is still on its way out under
    // the finger.
    TapQuickly(GameRun::Find(Path("Ready/Instant")));
    EXPECT_EQ(Purse()._pGold(), 100);
}

TEST_F(ResearchOverlayTest, TooLittleGoldLeadsToTheShop) {
    // One less than the price of 10.
    SetGold(9);
    Tap("Ready/Instant");
    EXPECT_EQ(Purse()._pGold(), 9);
    EXPECT_FALSE(IsOpen());
    EXPECT_TRUE(IsScreenShowing<ScreenOverlayPremiumShop>());
}

TEST_F(ResearchOverlayTest, OnlyARewardedAdvertFinishes) {
    for (const auto outcome : {AdvertOutcome::WATCHED, AdvertOutcome::REWARDED_LATE, AdvertOutcome::CLOSED_EARLY}) {
        SCOPED_TRACE(EnumText(outcome));
        // Only the watched advert leaves the overlay open, so the round after the late reward has
        // to open it again to reach the advert button.
        if (!IsOpen()) Open();
        StartResearch();
        WatchAdvert("Running/Watch", outcome);
        EXPECT_EQ(IsOpen(), outcome == AdvertOutcome::WATCHED);
        Ref<InventoryItemBase> item;
        // Collecting also clears the result, so the next round can start a research of its own.
        EXPECT_EQ(Research().TryCollectResearchedItem(item), outcome != AdvertOutcome::CLOSED_EARLY);
    }
}

TEST_F(ResearchOverlayTest, EndedFromOutsideWhileClosingItStillWorks) {
    TapQuickly(GameRun::Find("ScreenOverlayResearch/Rise/Counter/Close"));
    // Cuts the closing slide short. The camera lock must still be released, and the overlay must
    // open and close normally afterwards.
    ScreenBaseProject::CloseAllOverlayScreens();
    Wait(1);
    EXPECT_TRUE(CameraController::_pCanPanAndZoom());
    Open();
    ASSERT_TRUE(IsOpen());
    game->PressBack();
    EXPECT_FALSE(IsOpen());
}

}  // namespace
