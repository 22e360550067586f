/*
 * Checks how the store room is filled by vans and emptied by orders, and what a save keeps of it.
 * The tests follow the food countdown, which runs between deliveries, and compare the stock with
 * the number of boxes lent by the pool. Some set the stock or call a van directly so as not to
 * wait for the countdown.
 */
#include "flow/TimedEventController.h"
#include "persistence/SaveManager.h"
#include "platform/ui/RichText.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tests/cafe/kitchen/BackOfHouseTest.h"

namespace {

constexpr const char* FOOD_COUNTDOWN = "FOOD_STORE_EVENTVARI_REREDAR";
constexpr const char* FOOD_KEY = "STORE_FOOD_ITEMS_VARI_REREDAR";

class StoreRoomTest : public BackOfHouseTest {
protected:
    static float FoodCountdown() {
        float seconds = -1;
        // Minus one stands for "no countdown is running", which is why the tests wait for values
        // below or above zero.
        return TimedEventController::TryGetEventTime(FOOD_COUNTDOWN, seconds) ? seconds : -1;
    }
    static void TakeFood(int amount) {
        // Reserves before taking, so the number of reserved items is back where it was afterwards.
        Store().AllocateFoodItem(amount);
        Store().GetStoreRoomItem(KitchenWorker::EWorkArea::KITCHEN, amount);
    }
};

TEST_F(StoreRoomTest, VansComeByThemselvesAndAtOnceWhenALevelIsBought) {
    EXPECT_NEAR(SecondsUntil([] { return FoodCountdown() < 0; }), 53, 2.5);
    game->app.RunFor(5);
    EXPECT_EQ(Store()._pNumFoodItems(), 6 + 2);
    EXPECT_EQ(Lent(ePooledObjects::BARREL), 6 + 2);

    TheKitchen().UpgradeAreaItem(EAreaUpgradeType::STORE_ROOM);
    game->app.RunFor(1);
    TheKitchen().UpgradeAreaItem(EAreaUpgradeType::STORE_ROOM);  // brings no second van
    SecondsUntil([] { return FoodCountdown() > 0; });
    EXPECT_NEAR(FoodCountdown(), 47, 0.1);
    game->app.RunFor(10);
    // The first van left 8, and the one after the upgrades brings 4. The drinks stay at 6 + 2, as
    // only the food side was upgraded.
    EXPECT_EQ(Store()._pNumFoodItems(), 8 + 4);
    EXPECT_EQ(Store()._pNumDrinkItems(), 8);
    EXPECT_EQ(Lent(ePooledObjects::FOODBOX), 12);
    EXPECT_EQ(Store().Object().Find("Food/Gauge/Stock/Number")->Get<RichText>()->Text(), "12");

    Start();
    EXPECT_EQ(Store()._pFoodStoreLevel(), 2);
    EXPECT_EQ(Store()._pNumFoodItems(), 12);
    EXPECT_GT(FoodCountdown(), 0);
}

TEST_F(StoreRoomTest, AVanWaitsForRoomAndNeverOverfills) {
    // Removing a negative amount adds: 6 - 40 = -34, which lifts the stock from 6 to 40, where the
    // store is full.
    Store().RemoveFoodItem(6 - 40);
    Store().MakeDelivery(GameDefines::EStoreRoomType::FOOD);
    game->app.RunFor(10);
    // While the van waits for room, the countdown to the next one does not run.
    EXPECT_LT(FoodCountdown(), 0);
    TakeFood(1);
    SecondsUntil([] { return FoodCountdown() > 0; });
    // One item was taken, so the van may fill just that one place.
    EXPECT_EQ(Store()._pNumFoodItems(), 40);
}

TEST_F(StoreRoomTest, CratesInTheAirCountForASaveAndForATopUp) {
    TakeFood(4);
    Store().MakeDelivery(GameDefines::EStoreRoomType::FOOD);
    // Two boxes are left in the store and two are on their way from the van. Four are lent while
    // the stock still says 2.
    SecondsUntil([] { return Lent(ePooledObjects::FOODBOX) == 4; });
    ASSERT_EQ(Store()._pNumFoodItems(), 2);
    OnApplicationPauseManager::SaveNow();
    // The save counts 2 + 2, so closing the game now would not lose the load.
    EXPECT_EQ(SaveManager::LoadField<int>(FOOD_KEY), 4);

    StoreRoomController::PrepareForFtue();
    game->app.RunFor(5);
    EXPECT_EQ(Store()._pNumFoodItems(), 6 + 2);
    EXPECT_EQ(Lent(ePooledObjects::FOODBOX), 8);
    EXPECT_EQ(Store()._pNumDrinkItems(), 6);
}

}  // namespace
