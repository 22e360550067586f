/*
 * Plays the sheet of a single table, from buying the place to levels, the track tabs, premium
 * tables, adverts and styles. A case opens a table, chooses a tab, touches a button and compares
 * the card's texts with the table's own level and income and with the balances. The tabs share one
 * page, so a tab has to be chosen before its price or title is read. Texts that promise something
 * are read before the purchase, because the card changes with it.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "PanelTest.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/inventory/InteriorDesignController.h"
#include "economy/inventory/InventoryController.h"
#include "platform/services/PlayerScript.h"
#include "platform/ui/Button.h"
#include "platform/ui/CanvasGroup.h"
#include "screens/hud/panels/AreaPanelTable.h"
#include "screens/hud/panels/ScreenOverlayAssignTable.h"
#include "screens/hud/panels/TableAssignButton.h"
#include "services/ads/AdFacade.h"

namespace {

class TablePanelTest : public PanelTest {
protected:
    static inline const std::string BUY = PAGES + "Table/For sale/Bottom/Buy";
    static inline const std::string HEAD = PAGES + "Table/Bought/Top/Card/";
    static inline const std::string TABS = PAGES + "Table/Bought/Middle/";
    // The same elements serve each of the track tabs, so a path under here means whichever tab is
    // chosen at the time.
    static inline const std::string TRACK = TABS + "Card/Page/Track/";
    static inline const std::string PREMIUM = TABS + "Card/Page/Premium/";

    void OpenFirstTable() { Open(*CafeSetUp::BuyTable()); }
    void WatchAdvert(const std::string& button, AdvertOutcome outcome) {
        // The button depends on a loaded advert, hence the wait and one more frame. The outcome
        // must be set before the tap that starts the advert, and the clock then runs for its whole
        // length and two seconds more.
        ASSERT_TRUE(game->app.RunUntil([] { return TovixEngine::Ads::AdFacade::_pInstance()->_pRewardVideoReady(); }));
        RunFrames(1);
        PlayerScript::Next(outcome);
        game->Tap(button);
        game->app.RunFor(PlayerScript::Seconds() + 2);
    }
    /// A premium table is presented in a popup.
    static void CloseWhatCoversThePanel() {
        // The panel is passed as the one screen that stays open.
        ScreenBaseProject::CloseAllOverlayScreens(ScreenOverlayAreas::_pInstance());
    }
};

TEST_F(TablePanelTest, APlaceIsSoldOnceHoweverOftenItIsTappedAndEarnsWhatWasPromised) {
    // With the first place bought, the second is for sale at 50. The 49 set below is therefore one
    // too few.
    CafeSetUp::BuyTable();
    SetMoney(49);
    Open(Place(1));
    EXPECT_EQ(GameRun::TextAt(PAGES + "Table/For sale/Top/Card/Name"), "Table 2");
    EXPECT_FALSE(IsSeen(SHEET + "Arrows"));
    const std::string promised = GameRun::TextAt(PAGES + "Table/For sale/Top/Card/Bill/Amount");
    game->Tap(BUY);
    EXPECT_FALSE(Place(1).IsBought());

    SetMoney(1000);
    RunFrames(1);
    // The position is kept because the button is gone after the sale. The remaining taps land on
    // whatever stands there next, and they must neither raise the level nor cost more than the 50
    // that leave 950.
    const Rect button = GameRun::Find(BUY).ScreenRect();
    for (int i = 0; i < 6; ++i) game->TapAt({button.x + button.width / 3, button.y + button.height / 2});
    game->app.RunFor(0.6);
    EXPECT_EQ(Place(1)._pLevel(), 0);
    EXPECT_EQ(Money(), 950);
    EXPECT_EQ(GameRun::TextAt(HEAD + "Figures/Bill/Amount"), promised);
    EXPECT_EQ(GameRun::Find("ScreenOverlayAreas/Safe/Slide/Root").AnchoredPosition().y, 325);
    EXPECT_EQ(GameRun::Find(TABS + "Decor/Face").Object().LocalScale(), Vec3(1)) << "the chosen tab has its full size";

    // With the page on another table, the upgrade must go to the table now shown and leave the one
    // just bought at level 0.
    game->Tap(SHEET + "Arrows/Right");
    EXPECT_EQ(GameRun::TextAt(HEAD + "Name"), "Table 1");
    game->Tap(HEAD + "Upgrade");
    EXPECT_EQ(Place(0)._pLevel(), 1);
    EXPECT_EQ(Place(1)._pLevel(), 0);
}

TEST_F(TablePanelTest, ThePageIsNeverEmptyWhileTheTableOrTheTabChanges) {
    CafeSetUp::BuyTable();
    OpenFirstTable();
    for (const auto& [button, text] :
         {std::pair(SHEET + "Arrows/Right", HEAD + "Name"), std::pair(SHEET + "Arrows/Left", HEAD + "Name"),
          std::pair(TABS + "Seats", TRACK + "Title")}) {
        TapTogether({button});
        float alpha = 1;
        // The alphas of nested groups multiply, so each parent up to the root counts: 0.5 inside
        // 0.8 is seen as 0.4. The reading comes right after the tap, in the middle of the change.
        for (Ref<SceneObject> part = GameRun::Find(text).Object(); part; part = part->Parent()) {
            if (const Ref<CanvasGroup> group = part->Get<CanvasGroup>()) alpha *= group->Alpha();
        }
        EXPECT_GE(alpha, 0.4f) << button;
        game->app.RunFor(1);
    }
}

TEST_F(TablePanelTest, ALevelShortensOrderingAndEatingAsTheCardSays) {
    OpenFirstTable();
    const std::string times = HEAD + "Figures/Times/Amount";
    EXPECT_THAT(GameRun::TextAt(times), testing::ContainsRegex("6\\.00 .*10\\.00"));
    SetMoney(1000);
    RunFrames(1);
    for (int level = 1; level <= 3; ++level) game->Tap(HEAD + "Upgrade");
    // Three levels take ordering from 6.00 to 5.97 and eating from 10.00 to 9.98. The pattern
    // leaves room for markup between the two figures.
    EXPECT_THAT(GameRun::TextAt(times), testing::ContainsRegex("5\\.97 .*9\\.98"));
}

TEST_F(TablePanelTest, EveryTabSellsItsTrackAndRaisesTheBillAsItSays) {
    const struct {
        std::string tab;
        ETrack track;
        double price, gain;
    } steps[] = {{"Seats", ETrack::SEAT, 10, 10},
                 {"Decor", ETrack::DECOR, 20, 14},
                 {"Cutlery", ETrack::CONDIMENT, 56, 24},
                 {"Plants", ETrack::PLANTS, 160, 40},
                 {"Lighting", ETrack::LIGHTING, 440, 69}};
    // The conversion stops at the first character that is not part of the number, so markup behind
    // it does no harm.
    const auto shownBill = [] { return std::stod(GameRun::TextAt(HEAD + "Figures/Bill/Amount")); };
    // With doubled earnings the card and the table's own income need not agree, so the gain is
    // checked on the table and the promise against the card.
    BuffModifierController::AddBuffModifierByType(GameDefines::EBuffModifierType::MOD_DOUBLE_INGAME_EARNINGS_FOREVER);
    OpenFirstTable();
    EXPECT_EQ(GameRun::TextAt(TRACK + "Title"), "Décor");
    for (const auto& step : steps) {
        SetMoney(step.price);
        game->Tap(TABS + step.tab);
        // Must be read before the purchase, since afterwards the tag speaks of the next level.
        const std::string promise = GameRun::TextAt(TRACK + "Income/Tag/Amount");
        const double bill = Place(0)._pIncome(), billBefore = shownBill();
        TapTogether({TRACK + "Money"});
        EXPECT_EQ(LevelOf(Place(0), step.track), 1) << step.tab;
        EXPECT_EQ(Place(0)._pIncome(), bill + step.gain) << step.tab;
        // The plus sign and the bracket enclose the whole number, so a rise of 20 is not found in
        // a promise of +200.
        EXPECT_THAT(promise, testing::HasSubstr(fmt::format("+{}<", shownBill() - billBefore)));
        EXPECT_EQ(Money(), 0) << step.tab;
    }
    EXPECT_EQ(GameRun::TextAt(PAGES + "Table/Bought/Bottom/Percent"), "42%");

    AddGold(10000);
    const double gold = Gold();
    // Five taps, but only three levels are left. They cost 26, 110 and 340 gold, 476 together, and
    // the other two taps take nothing.
    for (int i = 0; i < 5; ++i) game->Tap(TRACK + "Gold");
    EXPECT_EQ(GameRun::TextAt(TABS + "Lighting/Face/Count"), "5/5");
    EXPECT_EQ(Gold(), gold - 26 - 110 - 340);
    EXPECT_TRUE(IsSeen(TRACK + "Max"));
}

TEST_F(TablePanelTest, TheLessonsGiftCostsNothing) {
    OpenFirstTable();
    int presses = 0;
    AreaPanelTable::_OnUpgradePressed->Add(Cafe(), [&] { ++presses; });
    SetMoney(500);
    game->Tap(TABS + "Seats");
    EXPECT_EQ(&AreaPanelTable::GetUpgradeSeatingTabButton()->Object(), &GameRun::Find(TABS + "Seats").Object());
    AreaPanelTable::ToggleUpgradeFree(true);
    // Two fingers on the same button in one frame must take the gift once, raise the event once
    // and leave the 500 alone.
    TapTogether({TRACK + "Money", TRACK + "Money"});
    EXPECT_EQ(LevelOf(Place(0), ETrack::SEAT), 1);
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(Money(), 500);
}

TEST_F(TablePanelTest, AGoalOpensItsTab) {
    using enum Goal::EGoalType;
    OpenFirstTable();
    AreaPanelTable::ForceTabSelectionFromGoalScreen(UPGRADE_CUTLERY);
    // This goal has no tab of its own, so the cutlery stays chosen.
    AreaPanelTable::ForceTabSelectionFromGoalScreen(RESEARCH);
    EXPECT_EQ(GameRun::TextAt(TRACK + "Title"), "Cutlery");
    AreaPanelTable::ForceTabSelectionFromGoalScreen(UPGRADE_INTERIOR_DESIGN);
    EXPECT_TRUE(IsSeen(PREMIUM + "Gold"));
    // From the premium page the same goal leads back to a track, and the purchase shows that it is
    // the décor.
    AreaPanelTable::ForceTabSelectionFromGoalScreen(RESEARCH);
    game->Tap(TRACK + "Money");
    EXPECT_EQ(LevelOf(Place(0), ETrack::DECOR), 1);
}

TEST_F(TablePanelTest, PremiumTablesComeForAWatchedAdvertOrForGoldUntilNoneIsLeft) {
    OpenFirstTable();
    game->Tap(TABS + "Premium");
    // An advert that is closed early gives nothing. One watched to its end gives a level, which
    // the tab counts from 1 and so shows as "Lvl 2".
    WatchAdvert(PREMIUM + "Advert", AdvertOutcome::CLOSED_EARLY);
    EXPECT_EQ(InteriorDesignController::_pLevel(), 0);
    WatchAdvert(PREMIUM + "Advert", AdvertOutcome::WATCHED);
    EXPECT_EQ(InteriorDesignController::_pLevel(), 1);
    EXPECT_EQ(GameRun::TextAt(TABS + "Premium/Face/Count"), "Lvl 2");

    AddGold(1000);
    const double gold = Gold();
    // Nine rounds are more than the seven tables left, and each round puts two fingers on the
    // button. At 15 gold apiece exactly 105 may be spent.
    for (int i = 0; i < 9; ++i) {
        // The popup of the table just won would cover the button, so it is closed and given time
        // to go.
        CloseWhatCoversThePanel();
        game->app.RunFor(0.6);
        TapTogether({PREMIUM + "Gold", PREMIUM + "Gold"});
    }
    EXPECT_EQ(Gold(), gold - 7 * 15);
    EXPECT_EQ(GameRun::TextAt(PREMIUM + "Income/Tag/Amount"), "<sprite=0> 176") << "a tenth of it for two dishes";
    EXPECT_TRUE(IsSeen(PREMIUM + "Max"));
    EXPECT_FALSE(IsSeen(PREMIUM + "Advert"));
}

TEST_F(TablePanelTest, TheBoostsWorkWhenTheirButtonsAreSwitchedOn) {
    const std::string boosts = PAGES + "Table/Bought/Boosts";
    OpenFirstTable();
    ASSERT_FALSE(IsSeen(boosts));
    // The boosts are hidden by default, so the test shows them itself before using them.
    GameRun::Find(boosts).Object().SetActive(true);
    WatchAdvert(boosts + "/Income", AdvertOutcome::WATCHED);
    EXPECT_TRUE(Place(0).IsBoostIncomeEventTimerActive());

    // Unlike the income boost, this button opens a window first, and the advert starts from there.
    game->Tap(boosts + "/Level");
    WatchAdvert("ScreenOverlayAreas/Boost/Window/Board/Watch", AdvertOutcome::WATCHED);
    EXPECT_EQ(GameRun::TextAt(HEAD + "Level"), "Level 25");
    EXPECT_FALSE(IsSeen("ScreenOverlayAreas/Boost"));
}

TEST_F(TablePanelTest, AStyleFromTheListGoesOntoTheTable) {
    constexpr auto ROYAL = GameDefines::EInventoryItem::TABLE_ROYAL;
    const std::string list = "ScreenOverlayAssignTable/Safe/Rise/Column/";
    InventoryController::AddToAllCafesInventory(InventoryController::GetInventoryItemFromType(ROYAL));
    OpenFirstTable();
    game->Tap(HEAD + "Style");
    EXPECT_FALSE(IsSeen(CLOSE));
    // Looked up anew at each call, so the tick is read from the button that the list holds at that
    // moment.
    const auto newest = [] { return &ScreenOverlayAssignTable::_pInstance()->GetFtueMenuAssignButton()->Object(); };
    const Rect card = UiRect::Of(*newest()).ScreenRect();
    EXPECT_FALSE(newest()->Find("Tick")->IsActive());
    game->TapAt({card.x + card.width / 2, card.y + card.height / 2});
    EXPECT_EQ(Place(0)._pCurrentTableItem(), ROYAL);
    EXPECT_TRUE(newest()->Find("Tick")->IsActive());
    EXPECT_EQ(GameRun::Find(list + "List/Styles").Object().Children().size(), 2u);

    // Going back leaves the list and returns to the panel. A tap outside the list, tried next,
    // closes the panel as well and ends in the café.
    game->PressBack();
    EXPECT_TRUE(IsSeen(CLOSE));
    game->Tap(HEAD + "Style");
    game->Tap("ScreenOverlayAssignTable/Safe/Outside");
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
}

}  // namespace
