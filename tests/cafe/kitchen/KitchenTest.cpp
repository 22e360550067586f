/*
 * Checks the way of an order through the kitchen and bar: stock is taken, a cook works at a
 * station, and the dishes end as a stack on the pass. The tests place orders without a table and
 * read the result from the order, the tickets, the store and the cooks' states. Times are measured
 * in game seconds by running frames until a cook enters or leaves DO_WORK. Several tests write to
 * the pass or the stock directly to bring about a shortage.
 */
#include <algorithm>
#include <cmath>

#include "cafe/jobs/JobController.h"
#include "cafe/kitchen/OrderTicket.h"
#include "cafe/kitchen/WorkStation.h"
#include "cafe/people/KitchenWorker.h"
#include "flow/TimedEventController.h"
#include "platform/ui/Image.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "tests/cafe/kitchen/BackOfHouseTest.h"

namespace {

using EState = Character::EState;

class KitchenTest : public BackOfHouseTest {
protected:
    static Character& Chef() { return *CafeController::_pChefs().front(); }
    static std::vector<Ref<OrderTicket>> Tickets() { return ObjectRegistry::FindAll<OrderTicket>(); }
    static long RedTickets() {
        // A ticket counts as red when its image has no green left in its colour.
        return std::ranges::count_if(
            Tickets(), [](Ref<OrderTicket> t) { return t->Object().GetBelow<Image>()->GetColour().g == 0; });
    }
    void WaitUntilOnPass(const std::shared_ptr<Order>& order) {
        SecondsUntil([&] { return !order->_pFoodStack().empty(); });
    }
    double SecondsOfCooking() {
        // Waits for the first chef to begin and then measures until he stops. If he is already at
        // work when this is called, it returns only the time that remains.
        SecondsUntil([] { return Chef()._pState() == EState::DO_WORK; });
        return SecondsUntil([] { return Chef()._pState() != EState::DO_WORK; });
    }
};

TEST_F(KitchenTest, OrdersUseTheirOwnStockAndEndAsStacksOnThePass) {
    const auto food = PlaceOrder(3), drink = PlaceOrder(2, "SODA");
    EXPECT_EQ(Tickets().size(), 2u);
    WaitUntilOnPass(food);
    WaitUntilOnPass(drink);
    game->app.RunFor(1);

    // Both stocks start at six: 6 - 3 burgers leaves 3, and 6 - 2 sodas leaves 4.
    EXPECT_EQ(Store()._pNumFoodItems(), 3);
    EXPECT_EQ(Store()._pNumDrinkItems(), 4);
    // Items reserved for an order must not stay reserved once they have been fetched.
    EXPECT_EQ(Store()._pNumAllocatedFoodItems() + Store()._pNumAllocatedDrinkItems(), 0);
    EXPECT_EQ(Lent(ePooledObjects::FOODBOX), 3);
    EXPECT_EQ(Lent(ePooledObjects::POPUP), 0);
    EXPECT_TRUE(Tickets().empty());
    ASSERT_EQ(food->_pFoodStack().size(), 3u);
    // Dishes on the pass are 0.25 apart, so the third lies 2 × 0.25 = 0.5 above the spot.
    EXPECT_LT(glm::distance(food->_pFoodStack()[2]->Position(), food->_pOrderPickupPosition() + UP * 0.5f), 0.01f);
    // Only the food takes a spot in the kitchen; the drinks stand at the bar.
    EXPECT_EQ(TheKitchen()._pFoodPointUsedIndex(), (std::vector{1, 0, 0, 0, 0, 0}));
    // GetJob hands a job out and removes it, so two calls in a row need one job for each stack.
    EXPECT_TRUE(JobController::_pInstance()->GetJob() && JobController::_pInstance()->GetJob());
}

TEST_F(KitchenTest, ASmallOrderPassesOneThatLacksStockAndTheChefIsAngryUntilTheVanComes) {
    // Leaves 6 - 4 = 2 items: too few for the order of three, enough for the order of one. After
    // the small order one item is left, the van brings two, and the large order uses up all three.
    Store().RemoveFoodItem(4);
    const auto large = PlaceOrder(3), small = PlaceOrder(1);
    WaitUntilOnPass(small);
    game->app.RunFor(2);
    EXPECT_EQ(Chef()._pState(), EState::ANGRY);
    EXPECT_TRUE(TheKitchen()._pNotEnoughItemsToStartOrder());

    Store().MakeDelivery(GameDefines::EStoreRoomType::FOOD);
    WaitUntilOnPass(large);
    EXPECT_EQ(Store()._pNumFoodItems(), 0);
}

TEST_F(KitchenTest, AFullPassHoldsOrdersBackAndTenTicketsTurnRed) {
    // Marks each spot on the pass as taken, though no dish lies there.
    std::ranges::fill(TheKitchen()._pFoodPointUsedIndex(), 1);
    std::vector<std::shared_ptr<Order>> orders;
    for (int i = 0; i < 11; ++i) orders.push_back(PlaceOrder(1));
    game->app.RunFor(1);
    EXPECT_EQ(TheKitchen()._pNumQueuedOrders(), 0);
    EXPECT_EQ(RedTickets(), 10);

    // Frees a spot in the middle, so the index 4 checked below shows that the order went to the
    // free spot and not simply to the first.
    TheKitchen()._pFoodPointUsedIndex()[4] = 0;
    WaitUntilOnPass(orders[0]);
    EXPECT_EQ(orders[0]->_pFoodOnPassIndex(), 4);
    EXPECT_EQ(RedTickets(), 0);
    ASSERT_EQ(Tickets().size(), 9u);
    EXPECT_EQ(Tickets().front()->_pOrder(), orders[1]);

    // The next one finds no spot when it is done, and is not lost.
    SecondsOfCooking();
    game->app.RunFor(0.2);
    EXPECT_TRUE(orders[1]->_pFoodStack().empty());
    EXPECT_EQ(TheKitchen()._pNumQueuedOrders(), 8);
    // No order is placed between the two counts, so the rise from 8 to 9 does not come from a new
    // one.
    std::ranges::fill(TheKitchen()._pFoodPointUsedIndex(), 0);
    game->app.RunFor(0.2);
    EXPECT_EQ(TheKitchen()._pNumQueuedOrders(), 9);
}

TEST_F(KitchenTest, CookingIsShortenedByTheFrenzyAndByTaps) {
    PlaceOrder(1);
    EXPECT_NEAR(SecondsOfCooking(), 14, 0.1);

    TimedEventController::AddEventTimer("VARI_REREDARMOD_FEEDING_FRENZY", 100);
    PlaceOrder(1);
    // The running event halves the usual time: 14 / 2 = 7 seconds.
    EXPECT_NEAR(SecondsOfCooking(), 7, 0.1);

    PlaceOrder(1);
    const Ref<Popup> popup = WaitForPopup();
    popup->BtnOnPressed();
    popup->BtnOnPressed();
    // Each tap takes 0.26 of the whole time away, so two leave 0.48 of 7 seconds, about 3.4. No
    // frame runs between the taps and the start of the measurement.
    EXPECT_NEAR(SecondsOfCooking(), 7 * (1 - 2 * 0.26), 0.2);
    const SceneObject& ripple = *ScreenCafeRoot::_pInstance()->Object().Find("Ripple");
    // Here the remaining time ran out by itself, so there must be no ripple.
    EXPECT_FALSE(ripple.IsActive());

    // Gives the earlier popup time to go, since WaitForPopup accepts whichever popup is showing.
    game->app.RunFor(0.5);
    PlaceOrder(1);
    const Ref<Popup> last = WaitForPopup();
    // Three taps make 0.78, and the 0.6 seconds between them add less than 0.1 of a seven-second
    // job, so the fourth tap is the one that finishes it.
    for (int tap = 0; tap < 4; ++tap) {
        last->BtnOnPressed();
        game->app.RunFor(0.2);
    }
    EXPECT_TRUE(ripple.IsActive()) << "a job that a tap finishes ends with a ripple";
}

TEST_F(KitchenTest, CooksTakeTurnsAtAStationUntilALookAddsMore) {
    // Counts chefs only; the barmen are a list of their own.
    const auto cooking = [] {
        return std::ranges::count(CafeController::_pChefs(), EState::DO_WORK,
                                  [](auto chef) { return chef->_pState(); });
    };
    PlaceOrder(1);
    PlaceOrder(1);
    TheKitchen().UpgradeAreaItem(EAreaUpgradeType::EXTRA_STAFF);
    // Nine seconds are fewer than the 14 that a burger takes, so the first chef is still cooking
    // and the new one has no station to use.
    game->app.RunFor(9);
    EXPECT_EQ(cooking(), 1);

    for (int level = 0; level < 24; ++level) TheKitchen().LevelUp();
    EXPECT_LT(SecondsUntil([&] { return cooking() == 2; }), 3);
    game->app.RunFor(1.5);
    for (const Ref<Character>& chef : CafeController::_pChefs()) {
        EXPECT_LT(chef->Object().Forward().z, -0.95f) << "faces the player";
        EXPECT_GT(chef->Position().z, 27.3f) << "stands behind the counter";
    }

    const double prepSpeed = TheKitchen()._pPrepSpeed();
    EXPECT_LT(prepSpeed, 13);
    EXPECT_EQ(TheKitchen().GetAreaUpgradeCost(), 866);  // 20 × 1.17^24
    // A new run on the same device must bring back the level, the second chef and the second
    // station from the save. The bar was not upgraded and keeps its one barman.
    Start();
    EXPECT_EQ(TheKitchen()._pPrepSpeed(), prepSpeed);
    EXPECT_EQ(CafeController::_pChefs().size(), 2u);
    EXPECT_EQ(CafeController::_pBarmen().size(), 1u);
    EXPECT_EQ(TheKitchen().Object().GetAllBelow<WorkStation>().size(), 2u);
}

TEST_F(KitchenTest, CooksKeepBehindTheCountersAndUseTheSideDoors) {
    for (int i = 0; i < 4; ++i) {
        PlaceOrder(1);
        PlaceOrder(1, "SODA");
    }
    // 1800 frames of 1/30 second make one minute.
    for (int frame = 0; frame < 60 * 30; ++frame) {
        game->app.Frame(1 / 30.0);
        for (const Ref<Character>& cook : {CafeController::_pChefs()[0], CafeController::_pBarmen()[0]}) {
            // The absolute value folds the kitchen on the left and the bar on the right onto one
            // set of limits.
            const float side = std::abs(cook->Position().x), depth = cook->Position().z;
            // Aisle and yard overlap where side is 7.05 to 7.8 and depth is 26.9 to 28. A cook has
            // to pass through that corner to get from one to the other.
            const bool isInAisle = side > 2.5f && side < 7.8f && depth > 26.9f && depth < 28;
            const bool isInYard = side > 7.05f && side < 7.8f && depth > 23.9f && depth < 28;
            ASSERT_TRUE(isInAisle || isInYard) << cook->Name() << " at " << side << ", " << depth;
        }
    }
    // Without this, cooks who never left their place would pass the test.
    EXPECT_GE(KitchenBase::_pNumFoodCooked(), 6);
}

TEST_F(KitchenTest, ADishSquashesAsItLandsOnThePassAndSpringsBack) {
    const auto order = PlaceOrder(1);
    SecondsUntil([&] { return !order->_pFoodStack().empty(); });
    const Ref<SceneObject> dish = order->_pFoodStack().front();
    // The squash must be seen within half a second of the dish joining the stack, and 0.2 seconds
    // later the scale must be back at one.
    EXPECT_LT(SecondsUntil([&] { return dish->LocalScale().y < 0.9f; }), 0.5);
    game->app.RunFor(0.2);
    EXPECT_LT(glm::distance(dish->LocalScale(), Vec3(1)), 1e-4f);
}

}  // namespace
