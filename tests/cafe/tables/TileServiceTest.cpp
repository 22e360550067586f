/*
 * Checks how a table serves its guests in turns of ordering and paying, and what happens to dish,
 * chairs and money around them. The fixture takes the place of door and waiter: SeatGuest puts a
 * guest on a free chair, AddOrderingCustomer or AddPayingCustomer reports him to the table, and
 * OnWaiterTakingOrderOrPayment lets the time of the turn run. Most tests run a frame between the
 * last two, so that the table can begin the turn. SecondsToEndOfTurn then runs frames until the
 * state changes.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <string>
#include <vector>

#include "cafe/bubbles/EmojiBubble.h"
#include "cafe/bubbles/Popup.h"
#include "cafe/jobs/JobController.h"
#include "cafe/people/Customer.h"
#include "cafe/people/Waiter.h"
#include "cafe/tables/Seat.h"
#include "cafe/tables/Table.h"
#include "economy/currency/CurrencyController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/world/Camera.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "tests/support/OpenCafeTest.h"

using testing::ElementsAre;

namespace {

constexpr double FRAME = 1 / 30.0;
constexpr double FIRST_JOB_TIME = 6;

/// One table with two chairs. Nobody is let in and no waiter comes: the test does both.
class TileServiceTest : public OpenCafeTest {
protected:
    TileServiceTest() {
        game->GoToCafe();
        // Closed and cleared of waiters before the table is bought, so nobody can sit down or be
        // served while the café runs on.
        Find("Front of house").SetActive(false);
        for (const auto& waiter : ObjectRegistry::FindAll<Waiter>()) SceneObject::Destroy(waiter->Object());
        table = CafeSetUp::BuyTable(2);
        game->app.RunFor(1.5);
    }

    // Needs a free chair, and the table has two. Guest and chair must know each other, and the
    // table must have the guest on its list, before he starts to order. The table's turn does not
    // begin from this alone: the tests add him to the ordering guests themselves.
    Ref<Customer> SeatGuest() {
        std::shared_ptr<Seat> seat;
        EXPECT_TRUE(table->IsSeatAvailableOnTable(seat));
        const Ref<Customer> guest = Customer::TakeFromPool();
        guest->Initialise();
        guest->SetPosition(seat->_pTransform()->Position());
        guest->SetTileAndSeat(*table, seat);
        seat->_pCustomer(guest);
        table->AllocateCustomer(guest);
        guest->SwitchState(Character::EState::ORDERING);
        return guest;
    }

    double SecondsToEndOfTurn() {
        const Tile::EState turn = table->_pCurrentState();
        int frames = 0;
        // Stops after 1000 frames, about 33 seconds, so a turn that never ends gives a wrong time
        // and not an endless loop. The result is exact to one frame, hence the tolerances of a few
        // frames.
        for (; table->_pCurrentState() == turn && frames < 1000; ++frames) game->app.Frame(FRAME);
        return frames * FRAME;
    }

    Ref<Tile> table;
};

TEST_F(TileServiceTest, ATurnWaitsForItsWaiterAndTakesInWhoeverComesMeanwhile) {
    const Ref<Customer> first = SeatGuest();
    table->AddOrderingCustomer(first);
    // Added a second time on purpose: the list of those who ordered must still name him once.
    table->AddOrderingCustomer(first);
    game->app.RunFor(10);
    EXPECT_EQ(table->_pCurrentState(), Tile::EState::ORDERING);
    // Ten seconds are more than the turn takes, yet the time left is still whole because no waiter
    // has come.
    EXPECT_EQ(table->_pEventTimeNormalised(), 1);
    EXPECT_FALSE(table->_pTilePopup());

    table->OnWaiterTakingOrderOrPayment();
    ASSERT_TRUE(table->_pTilePopup());
    EXPECT_EQ(table->_pTilePopup()->_pType(), Popup::EPopupType::ORDERING);
    const Ref<Customer> second = SeatGuest();
    // He joins a turn that is already running. It must not start again or grow longer, and both
    // guests finish together.
    table->AddOrderingCustomer(second);
    Tile::Customers ordered;
    table->_OnFinishOrdering.Add(Cafe(), [&](const Tile::Customers& guests) { ordered = guests; });

    EXPECT_NEAR(SecondsToEndOfTurn(), FIRST_JOB_TIME, 2 * FRAME);
    EXPECT_THAT(ordered, ElementsAre(first, second));
    EXPECT_EQ(second->_pState(), Character::EState::WAITING_FOR_FOOD);
    EXPECT_EQ(CafeController::_pNumCustomersServed(), 2);
    EXPECT_EQ(table->_pCurrentState(), Tile::EState::NULL_);
    EXPECT_FALSE(table->_pTilePopup());
    EXPECT_TRUE(JobController::_pInstance()->GetJob());
    // The first call took the only job, so the two guests share one order.
    EXPECT_FALSE(JobController::_pInstance()->GetJob());
}

TEST_F(TileServiceTest, TapsShortenATurnOnlyWhileTheWaiterIsThere) {
    table->AddOrderingCustomer(SeatGuest());
    game->app.Frame(FRAME);
    table->OnPopupPressed();
    // A tap before the waiter has come must take nothing off the time.
    EXPECT_EQ(table->_pBoostedTimeNormalised(), 1);

    table->OnWaiterTakingOrderOrPayment();
    table->OnPopupPressed();
    table->OnPopupPressed();
    // Two taps of 0.26 leave 0.48, which is 2.88 of the 6 seconds. The event time is a value of
    // its own and is still whole, since no frame has run yet.
    EXPECT_NEAR(table->_pBoostedTimeNormalised(), 0.48, 1e-5);
    EXPECT_EQ(table->_pEventTimeNormalised(), 1);
    EXPECT_NEAR(SecondsToEndOfTurn(), 0.48 * FIRST_JOB_TIME, 3 * FRAME);
}

TEST_F(TileServiceTest, OnlyATurnThatATapFinishesEndsWithAPop) {
    // Four taps make 1.04, more than the whole turn. The round without taps comes first, as a
    // ripple left over from the other would spoil it. The two rounds use up both chairs.
    for (const int taps : {0, 4}) {
        table->AddOrderingCustomer(SeatGuest());
        game->app.Frame(FRAME);
        table->OnWaiterTakingOrderOrPayment();
        for (int tap = 0; tap < taps; ++tap) table->OnPopupPressed();
        SecondsToEndOfTurn();
        EXPECT_EQ(ScreenCafeRoot::_pInstance()->Object().Find("Ripple")->IsActive(), taps > 0);
    }
}

TEST_F(TileServiceTest, AnAngryFaceShowsWhileGuestsWaitTooLongAndATapCalmsThem) {
    // The guests come one second apart, so they have not been waiting equally long.
    for (int guest = 0; guest < 2; ++guest) {
        table->AddOrderingCustomer(SeatGuest());
        game->app.RunFor(1);
    }
    const Ref<EmojiBubble> face = ObjectRegistry::Find<EmojiBubble>();
    ASSERT_TRUE(face);
    EXPECT_FALSE(face->_pShown());
    const auto runUntilAngry = [&] {
        EXPECT_TRUE(game->app.RunUntil([&] { return table->HasActivelyUnhappyCustomers(); }, 30));
        // The face needs some time to appear after the guests have become angry.
        game->app.RunFor(2);
    };
    const Vec2 middleOfTable = Camera::Main()->ToScreen(table->Position());

    runUntilAngry();
    game->TapAt(middleOfTable);
    game->app.RunFor(1);
    EXPECT_FALSE(table->HasUnhappyCustomers(true, false));
    EXPECT_FALSE(face->_pShown());
    EXPECT_FALSE(Cafe()._pCurrentCafeArea()) << "the tap has gone through to the table";

    // Angry guests take their time to order.
    runUntilAngry();
    table->OnWaiterTakingOrderOrPayment();
    const double angryTime = GameController::_pGameData()->_pHappinessFillDurationAngry();
    // The turn lasts as long as the longer of the two times, so a short anger time would not make
    // it end early.
    EXPECT_NEAR(SecondsToEndOfTurn(), std::max(angryTime, FIRST_JOB_TIME), 2 * FRAME);
    EXPECT_FALSE(face->Object().IsActive());
}

TEST_F(TileServiceTest, PayingFollowsOrderingAndIsCreditedOnceRoundedUp) {
    const auto pizza = InventoryController::GetInventoryItemFromType(GameDefines::EInventoryItem::PIZZA);
    InventoryController::AddToInventory(pizza, GameDefines::ECafe::VARI_REREDAR);
    const Ref<Customer> payer = SeatGuest();
    table->AddOrderingCustomer(SeatGuest());
    // One guest wants to pay while the other wants to order. The table must take the order first
    // and then go on to the payment without a new call.
    table->AddPayingCustomer(payer);
    // An empty guest must do no harm; he is still counted, which is why the event below reports
    // two.
    table->AddPayingCustomer(nullptr);
    game->app.Frame(FRAME);
    table->OnWaiterTakingOrderOrPayment();
    // 6 / 1.15 is about 5.2 seconds.
    EXPECT_NEAR(SecondsToEndOfTurn(), FIRST_JOB_TIME / 1.15, 2 * FRAME) << "pizza speeds up ordering by 15%";
    ASSERT_EQ(table->_pCurrentState(), Tile::EState::PAYING);

    std::vector<std::string> events;
    // Three listeners write into one list, so the test sees their order: the event for any table,
    // the meal, and last the table's own event, by which time its state is already NULL_.
    Tile::_OnAnyTileFinishedPaying->Add(Cafe(), [&](Tile&, const Tile::Customers& guests) {
        events.push_back("paid " + std::to_string(guests.size()));
    });
    CafeController::_OnMealPurchased->Add(Cafe(), [&] { events.push_back("meal"); });
    table->_OnFinishPaying.Add(Cafe(), [&] { events.push_back(EnumText(table->_pCurrentState())); });
    table->UpgradeAreaItem(GameDefines::EAreaUpgradeType::DECOR);
    // Read after the upgrade, so the price of the upgrade is not part of the difference.
    const double before = CurrencyController::_pInstance()->_pMoney();
    table->OnWaiterTakingOrderOrPayment();
    EXPECT_NEAR(SecondsToEndOfTurn(), FIRST_JOB_TIME, 2 * FRAME) << "but not paying";

    EXPECT_THAT(events, ElementsAre("paid 2", "meal", "NULL"));
    EXPECT_EQ(payer->_pState(), Character::EState::LEAVE);
    EXPECT_EQ(table->_pNumPayingCustomers(), 0);
    // A bill of 34, and 10% for the two dishes that the café starts with.
    EXPECT_EQ(CurrencyController::_pInstance()->_pMoney() - before, 38);
}

TEST_F(TileServiceTest, TheDishIsClearedAwayWithTheLastGuest) {
    const Ref<SceneObject> dish = table->Object().Find("Menu/Card/Dish");
    const Ref<Customer> first = SeatGuest();
    const Ref<Customer> last = SeatGuest();
    first->SwitchState(Character::EState::LEAVE);
    EXPECT_TRUE(dish->IsActive());
    // The next one is on the way already.
    const Ref<Customer> next = Customer::TakeFromPool();
    next->Initialise();
    next->SwitchState(Character::EState::WALK_TO_TABLE);
    // On the table's list but not yet on a chair, so he must not keep the old dish there once the
    // last seated guest has gone.
    table->AllocateCustomer(next);
    last->SwitchState(Character::EState::LEAVE);
    EXPECT_FALSE(dish->IsActive());

    table->AddOrderingCustomer(SeatGuest());
    game->app.Frame(FRAME);
    EXPECT_TRUE(dish->IsActive());
}

TEST_F(TileServiceTest, GuestsEndUpOnChairsOfTheirOwnWhenTheFurnitureChanges) {
    const Ref<Customer> guests[] = {SeatGuest(), SeatGuest()};
    const auto expectAllSeated = [&] {
        game->app.RunFor(2);
        EXPECT_EQ(table->NumOfSeatedCustomers(), 2);
        for (const Ref<Customer>& guest : guests) {
            // The chair must be one of the table's present ones. A guest who still held a chair of
            // the replaced furniture would fail here even if he sat in the right place.
            EXPECT_THAT(table->_pTable()->_pSeats(), testing::Contains(guest->_pSeat()));
            EXPECT_LT(glm::distance(guest->Position(), guest->_pSeat()->_pTransform()->Position()), 0.02f);
        }
    };
    table->UpgradeAreaItem(GameDefines::EAreaUpgradeType::SEAT);
    expectAllSeated();
    table->AssignTablePrefab(GameDefines::EInventoryItem::TABLE_ROYAL);
    expectAllSeated();
    // The layout that is there already: no chair stays taken by somebody who has moved.
    table->ProcessAreaUpgrade(GameDefines::EAreaUpgradeType::SEAT, table->_pSeatLevel());
    expectAllSeated();
}

TEST_F(TileServiceTest, ACafeOpensWithGuestsWhoWantToOrder) {
    for (int i = 0; i < 4; ++i) CafeSetUp::BuyTable(CafeSetUp::MOST_SEATS);
    Restart();
    // Five tables, counting the one from the constructor. How many guests are expected depends on
    // the seat level: at least one at level 1 and two otherwise.
    for (const Ref<Tile>& tile : Cafe()._pTiles()) {
        EXPECT_GE(tile->NumOfSeatedCustomers(), tile->_pSeatLevel() == 1 ? 1 : 2);
        // Guests who are there at the start must be on the ordering list too, or no waiter would
        // be called for them.
        EXPECT_EQ(tile->_pNumOrderingCustomers(), tile->NumOfSeatedCustomers());
    }
}

}  // namespace
