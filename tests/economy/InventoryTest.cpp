/*
 * Checks who owns which dish and style, and the three systems that build on it: research, interior
 * design and the star rating. Items are owned per café; dishes found by research stay in the café
 * that found them, while styles go to all cafés. Research chooses a result, holds it until it is
 * collected, and only then puts it into the inventory. Design hands out a configured row of styles
 * that research leaves alone, and the stars follow from the share of the menu that is owned. Most
 * tests enter a café first, because the research controller and its lists exist only there.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "economy/inventory/InteriorDesignController.h"
#include "economy/inventory/InventoryController.h"
#include "economy/inventory/ResearchController.h"
#include "economy/inventory/StarRatingController.h"
#include "flow/TimedEventController.h"
#include "gamedata/GlobalDefines.h"
#include "tests/economy/EconomyTest.h"

namespace {

using Inventory = InventoryController;
using Design = InteriorDesignController;
using State = ResearchController::EResearchState;
using GameDefines::EInventoryType;
using enum GameDefines::EInventoryItem;

// The ids run against the order of the row, ROYAL before FANCY, so sorting by id would be noticed.
constexpr char ROYAL_THEN_FANCY[] = R"("InteriorDesignItems": [{"ItemId": 64}, {"ItemId": 63}])";

class InventoryTest : public EconomyTest {
protected:
    static constexpr ECafe FIRST = ECafe::VARI_REREDAR;

    static ResearchController& Research() { return *ResearchController::_pInstance(); }
    // An item that is not owned comes back as an empty reference, which turns into false.
    static bool Owns(EInventoryItem item, ECafe cafe = FIRST) {
        return bool(Inventory::GetItemInInventory(item, cafe));
    }
    // The item is looked up in any café, so a café can be given something its own menu does not
    // offer.
    static void Give(EInventoryItem item, ECafe cafe = FIRST) {
        Inventory::AddToInventory(Inventory::GetInventoryItemDataFromAnyCafe(item), cafe);
    }
    // Collecting moves the waiting result into the inventory. NULL_ means that nothing was
    // waiting.
    static EInventoryItem Collect() {
        Inventory::Item item;
        return Research().TryCollectResearchedItem(item) ? item->_pItemType() : NULL_;
    }
    static int MenuSize(ECafe cafe = FIRST) { return static_cast<int>(Menu(cafe).size()); }
    /// The dishes and styles that research finds in the first café.
    static int NumResearchItems() {
        // Enum members without an item give an empty reference and are left out, as are items
        // owned from the start and those unlocked in some other way than by research.
        return static_cast<int>(std::ranges::count_if(TableOf<EInventoryItem>().Members(), [](const auto& member) {
            const Inventory::Item item = Inventory::GetInventoryItemFromType(static_cast<EInventoryItem>(member.value));
            return item && item->_pUnlockType() == GameDefines::EUnlockType::GACHA && !item->_pIsStartUnlocked();
        }));
    }
};

TEST_F(InventoryTest, ItemsAreOwnedByOneCafeAndOutlastARestart) {
    Enter();
    Give(PIZZA);
    Give(PIZZA, ECafe::LAPLAND);  // which does not offer it
    Restart();
    EXPECT_TRUE(Owns(PIZZA));
    EXPECT_TRUE(Owns(PIZZA, ECafe::LAPLAND));
    EXPECT_FALSE(Owns(PIZZA, ECafe::MEXICAN));
    EXPECT_TRUE(SaveManager::HasKey("VARI_REREDAR_RMI_PIZZA"));
}

TEST_F(InventoryTest, AnotherCafesCopyIsTheSameItem) {
    Enter();
    Inventory::AddToInventory(Inventory::GetInventoryItemData(TABLE_FANCY, ECafe::MEXICAN), ECafe::MEXICAN);
    int added = 0;
    // Counts one call for each café that receives an item.
    Inventory::_OnItemAddedToInventory->Add(Research(), [&](auto) { ++added; });
    // NULL_ is passed over, and MEXICAN already has the table, so the count is one less than the
    // number of cafés.
    Inventory::AddToInventoryFromBundle({NULL_, TABLE_FANCY, ROAST_TURKEY});
    EXPECT_EQ(added, std::ssize(GlobalDefines::CAFES) - 1) << "all other cafés";
    EXPECT_FALSE(Owns(ROAST_TURKEY)) << "bundles know only the first café's items";
    const auto locked = Inventory::GetAllLockedItemsOfType(EInventoryType::TABLE, ECafe::LAPLAND);
    for (const Inventory::Item& item : locked.value()) EXPECT_NE(item->_pItemType(), TABLE_FANCY);
}

TEST_F(InventoryTest, GuestsOrderOnlyOwnedDishes) {
    std::set<EInventoryItem> ordered;
    // Forty draws make it very unlikely that an owned dish is missed. With four dishes drawn
    // evenly, a given one would be missing with a chance of 0.75 to the power of 40, about 1 in
    // 100,000. A much longer list of starting dishes would need more draws.
    for (int i = 0; i < 40; ++i) ordered.insert(Inventory::GetRandomMenuItem(FIRST)->_pItemType());
    std::set<EInventoryItem> owned;
    for (const Ref<CafeMenuItem>& dish : Menu()) {
        if (dish->_pIsStartUnlocked()) owned.insert(dish->_pItemType());
    }
    EXPECT_EQ(ordered, owned);
    EXPECT_EQ(Inventory::GetFoodMenuItem(ECafe::MEXICAN)->_pItemType(), MEX_BEEF_BURRITOS) << "its drink comes first";
    EXPECT_FALSE(Inventory::GetRandomMenuItem(ECafe::NULL_));
}

TEST_F(InventoryTest, WithoutResearchThereAreNoListsOfLockedItems) {
    // No café has been entered, so there is no research to ask. The answer is no list at all,
    // which is different from an empty list that would mean everything is unlocked.
    EXPECT_FALSE(Inventory::GetListOfLockedMenuItems(FIRST));
    EXPECT_FALSE(Inventory::GetAllLockedItemsOfType(EInventoryType::FLOOR, FIRST));
    EXPECT_FALSE(Inventory::IsAllResearchComplete(FIRST));
}

TEST_F(InventoryTest, ANewPlayerHasAStarInEveryCafe) {
    for (const ECafe cafe : GlobalDefines::CAFES) {
        Enter(cafe);
        EXPECT_EQ(StarRatingController::_pInstance()->GetStarRating(), 1)
            << EnumText(cafe) << ": a tenth of its menu must be owned from the start";
    }
}

TEST_F(InventoryTest, StarsFollowTheShareOfTheMenu) {
    struct Case {
        int dishes, stars;
        double bonus, nextBonus;
        int missing;
    };
    Enter();
    StarRatingController& rating = *StarRatingController::_pInstance();
    const int first = Inventory::GetNumInventoryMenuItems(FIRST), all = MenuSize();
    // Shares are rounded up to whole dishes. On a menu of 30, a quarter is 7.5, so the second star
    // comes with the eighth dish and not the seventh.
    const auto part = [all](double share) { return static_cast<int>(std::ceil(share * all)); };
    const int second = part(0.25), third = part(0.5), fourth = part(0.75);
    // The rows must go up in dishes, because the loop below can only add to the menu. They stand
    // on both sides of a threshold where it matters: one dish short, and exactly there.
    for (const Case& c :
         {Case{first, 1, 0, 25, second - first}, Case{second - 1, 1, 0, 25, 1}, Case{second, 2, 25, 50, third - second},
          Case{fourth - 1, 3, 50, 75, 1}, Case{fourth, 4, 75, 100, all - fourth}, Case{all, 5, 100, 0, 0}}) {
        SCOPED_TRACE(c.dishes);
        while (Inventory::GetNumInventoryMenuItems(FIRST) < c.dishes)
            ASSERT_TRUE(Research().ResearchFoodItemImmediately());
        EXPECT_EQ(rating.GetStarRating(), c.stars);
        EXPECT_EQ(rating.GetIncomeBonusPercentage(), c.bonus);
        EXPECT_EQ(rating.GetNextIncomeBonusPercentage(), c.nextBonus);
        // Starts at -1 to show that the count is written even when the call returns false. With
        // the full menu it must become 0.
        int missing = -1;
        EXPECT_EQ(rating.TryGetNextDishCount(missing), c.missing != 0);
        EXPECT_EQ(missing, c.missing);
    }
    EXPECT_FALSE(Research().ResearchFoodItemImmediately());
    EXPECT_TRUE(ResearchController::IsAllMenuResearchComplete());
}

TEST_F(InventoryTest, ResearchRunsWhileTheGameIsClosedAndItsResultIsCollectedOnce) {
    Enter();
    Research().StartResearch();
    EXPECT_TRUE(SaveManager::HasKey("SKHDR"));
    // The game is closed before the clock is moved, so that the 475 seconds pass while nothing is
    // running.
    app.reset();
    device.now = device.now + TimeSpan::FromSeconds(475);
    Restart();
    Enter();
    // Research takes 480 seconds. After 475 of them 5 are left, and running the game for these
    // completes it.
    EXPECT_EQ(Research()._pResearchState(), State::RESEARCHING);
    app->RunFor(5);
    ASSERT_EQ(Research()._pResearchState(), State::COMPLETE);
    // The result is chosen when the research completes, not when it is collected, so it can be
    // compared after the restart.
    const EInventoryItem result = Research()._pCurrentResearchedItem()->_pItemType();

    Restart();
    Enter();
    EXPECT_EQ(Saved("VARI_REREDARCRI"), EnumText(result)) << "a crash now would not lose it";
    EXPECT_FALSE(Owns(result));
    EXPECT_EQ(Collect(), result);
    EXPECT_TRUE(Owns(result));
    // Entering again must not bring the collected result back.
    Enter();
    EXPECT_EQ(Research()._pResearchState(), State::WAITING);
    EXPECT_EQ(Collect(), NULL_);
}

TEST_F(InventoryTest, TheFirstResultsAreFixedAndWaitForTheirCafe) {
    // Only entries that name a usable item count. The bare 7, the unknown 84 and the text are
    // passed over without stopping the row, and item 2 yields no result either, so FRIES comes
    // first and COFFEE second.
    Restart(
        R"("InitResearchItems": [{"ItemId": 2}, {"ItemId": 9}, 7, {"ItemId": 84}, {"ItemId": "x"}, {"ItemId": 6}])");
    // Research in another café finds something of its own and must not use up the first café's
    // fixed results.
    Enter(ECafe::MEXICAN);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "84"), 1);
    log.Clear();
    Research().InstantResearch();
    EXPECT_NE(Collect(), NULL_);
    Enter();
    for (const EInventoryItem expected : {FRIES, COFFEE}) {
        Research().InstantResearch();
        EXPECT_EQ(Collect(), expected);
        EXPECT_FALSE(Owns(expected, ECafe::MEXICAN));
    }
}

TEST_F(InventoryTest, ResearchFindsEachOfItsItemsOnceAndThenStops) {
    Enter();
    std::set<EInventoryItem> found;
    // Counted before anything is found. The loop then needs a new item in each round, so a
    // repeated or missing one fails.
    const int numItems = NumResearchItems();
    for (int i = 0; i < numItems; ++i) {
        Research().InstantResearch();
        // Taken before Collect removes it from research, since the check on the other café still
        // needs it afterwards.
        const Inventory::Item item = Research()._pCurrentResearchedItem();
        ASSERT_TRUE(item);
        EXPECT_EQ(item->_pUnlockType(), GameDefines::EUnlockType::GACHA);
        EXPECT_TRUE(found.insert(Collect()).second);
        EXPECT_EQ(Owns(item->_pItemType(), ECafe::MEXICAN), !item.As<CafeMenuItem>()) << "decor goes to all cafés";
    }
    // With nothing left to find, neither a normal nor an instant start may leave the waiting
    // state.
    Research().StartResearch();
    Research().InstantResearch();
    EXPECT_EQ(Research()._pResearchState(), State::WAITING);
}

TEST_F(InventoryTest, AStyleThatWaitsInAnotherCafeIsNotFoundAgain) {
    Enter(ECafe::MEXICAN);
    Research().InstantResearch();
    // Collects dishes until a style comes up. The bound is the size of the menu: by then the
    // dishes are used up and only styles can follow.
    for (int dishes = 0; dishes < MenuSize(ECafe::MEXICAN) && Research()._pCurrentResearchedItem().As<CafeMenuItem>();
         ++dishes) {
        Collect();
        Research().InstantResearch();
    }
    const EInventoryItem waiting = Research()._pCurrentResearchedItem()->_pItemType();
    // The style is left uncollected here, so no café owns it while it is already taken as a
    // result.
    Leave();

    Enter();
    // The waiting style still counts as a research item, so one less is left to find here.
    const int numOthers = NumResearchItems() - 1;
    for (int i = 0; i < numOthers; ++i) {
        Research().InstantResearch();
        ASSERT_NE(Collect(), waiting);
    }
    EXPECT_FALSE(Owns(waiting));
    Leave();
    Enter(ECafe::MEXICAN);
    EXPECT_EQ(Collect(), waiting);
}

TEST_F(InventoryTest, TheWaitingResultIsNoLongerLocked) {
    Restart(R"("InitResearchItems": [{"ItemId": 9}])");
    Enter();
    Research().InstantResearch();
    // Item 9 is FRIES, and it is waiting as a result. Instant food research has to skip it, or the
    // same dish would be given twice, so it stops one short of the full menu.
    while (Research().ResearchFoodItemImmediately()) {
    }
    EXPECT_FALSE(Owns(FRIES));
    EXPECT_EQ(Inventory::GetNumInventoryMenuItems(FIRST), MenuSize() - 1);
}

TEST_F(InventoryTest, InteriorDesignGivesItsStylesInOrderAndRaisesTheBill) {
    Restart(ROYAL_THEN_FANCY);
    Enter();
    EXPECT_EQ(Design::_pCurrentItem(), TABLE_BASIC);
    // Styles in the design row are kept out of research, otherwise they could be won both ways.
    for (const Inventory::Item& item : Inventory::GetAllResearchableItems(FIRST))
        EXPECT_NE(item->_pItemType(), TABLE_FANCY);
    Design::UnlockNextItem();
    // A design style goes to all cafés, not just to the one where it was unlocked.
    EXPECT_TRUE(Owns(TABLE_ROYAL, ECafe::LAPLAND));
    EXPECT_EQ(Design::GetIncome(), 20);
    Leave();
    Enter(ECafe::GOLDEN_DRAGON);
    EXPECT_EQ(Design::GetIncome(), 100) << "the owned style is not counted again";
    EXPECT_EQ(Design::_pNextItem(), TABLE_FANCY);
    Design::UnlockNextItem();
    // The row is used up by now, so this call changes nothing and the level stays at 2.
    Design::UnlockNextItem();

    Restart(ROYAL_THEN_FANCY);
    Enter();
    EXPECT_EQ(Design::_pLevel(), 2);
    EXPECT_EQ(Design::_pCurrentItem(), TABLE_FANCY);
    EXPECT_EQ(Design::_pNextItem(), NULL_);
}

TEST_F(InventoryTest, InteriorDesignPassesOverAStyleThatWasWonElsewhere) {
    Restart(ROYAL_THEN_FANCY);
    Enter();
    Give(TABLE_ROYAL, ECafe::MEXICAN);
    EXPECT_EQ(Design::_pNextItem(), TABLE_FANCY);
    Design::UnlockNextItem();
    EXPECT_TRUE(Owns(TABLE_FANCY));
    // The level counts the styles that design handed out itself. ROYAL was won elsewhere and
    // skipped, so one unlock makes level 1.
    EXPECT_EQ(Design::_pLevel(), 1);
    EXPECT_EQ(Design::_pNextItem(), NULL_);
}

TEST_F(InventoryTest, ADamagedDesignLevelIsCountedFromTheOwnedStyles) {
    for (const int level : {-3, 2000000000}) {
        SCOPED_TRACE(level);
        Restart(ROYAL_THEN_FANCY);
        // One style of the row is owned, so the level is worked out as 1 whatever the save says.
        Give(TABLE_ROYAL);
        SaveManager::SaveField("SK_ID_L", level);
        SaveManager::SaveField("SK_ID_NI", 9999);
        Enter();
        EXPECT_EQ(Design::_pLevel(), 1);
        EXPECT_EQ(Design::_pNextItem(), TABLE_FANCY);
        // One message for the level and one for the next item, neither of which can be used.
        EXPECT_EQ(log.Count(Log::Level::ERROR, "[InteriorDesignController] "), 2);
        log.Clear();
    }
}

}  // namespace
