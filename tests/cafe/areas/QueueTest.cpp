/*
 * Measures how guests join the queue, how taps, the automatic queue and upgrades change its pace,
 * and how the desk sends guests to a table. The fixture empties the queue and listens to the
 * promoter's two events, which give the entry times and the number of successful taps. The tests
 * then let the clock run and compare the gaps between entries or seatings with the interval in
 * force.
 */
#include <gmock/gmock.h>

#include "cafe/CafeController.h"
#include "cafe/areas/QueuePoint.h"
#include "cafe/people/CharacterController.h"
#include "platform/frame/Clock.h"
#include "platform/world/Camera.h"
#include "tests/support/GuestsInCafeTest.h"

namespace {
class QueueTest : public GuestsInCafeTest {
protected:
    /// The queue begins empty.
    QueueTest() {
        // Removing the guests is not enough: the points and the list of those in the queue are
        // cleared too, so that no place still counts as taken.
        for (const EState state : {EState::WALK_TO_END_OF_QUEUE, EState::QUEUING}) {
            for (const Ref<Customer>& guest : Guests(state)) guest->Remove();
        }
        for (const Ref<QueuePoint>& point : promoter->_pQueuePoints()) point->_pCustomer({});
        CharacterController::_pInstance()->_pCustomersInQueue({});
        AdGuy::_OnCustomerEnter->Add(*promoter, [this] { entries.push_back(Clock::Time()); });
        AdGuy::_OnAttractCustomer->Add(*promoter, [this] { ++taps; });
    }

    void Tap(const CafeAreaBase& area) { game->TapAt(Vec2(Camera::Main()->ToScreen(area._pTapPosition()))); }
    bool RunUntilEntries(std::size_t count) {
        return app.RunUntil([&] { return entries.size() == count; });
    }

    Ref<AdGuy> promoter = AdGuy::_pInstance();
    Ref<FrontOfHouse> desk = FrontOfHouse::_pInstance();
    std::vector<double> entries;
    int taps = 0;
};

TEST_F(QueueTest, ItFillsFromTheFrontAndRefillsAtOnce) {
    app.RunFor(60);
    // At one guest every 7 s, a minute would be enough for eight. That only five came shows that
    // the queue stops when its points are full.
    ASSERT_EQ(entries.size(), 5u);
    EXPECT_NEAR(entries[2] - entries[1], 7, 0.1);
    const std::vector<Ref<Customer>> guests = Guests(EState::QUEUING);
    for (const Ref<QueuePoint>& point : promoter->_pQueuePoints()) {
        const auto standsThere = [&](auto& guest) {
            return glm::distance(guest->Position(), point->Position()) < 0.15f;
        };
        EXPECT_EQ(std::ranges::count_if(guests, standsThere), 1) << point->Name();
    }

    const Ref<Customer> first = promoter->GetCustomerFromFrontOfQueue();
    CafeSetUp::BuyTable();
    ASSERT_TRUE(RunUntil(first, EState::WALK_TO_TABLE));
    EXPECT_FALSE(AdGuy::IsCustomerAtEndOfQueue()) << "the next one has yet to step forward";
    app.RunFor(0.1);
    // The sixth guest enters almost at once when a place gets free, without waiting out the usual
    // 7 s.
    EXPECT_EQ(entries.size(), 6u);
    app.RunFor(1.5);
    EXPECT_TRUE(AdGuy::IsCustomerAtEndOfQueue());
}

TEST_F(QueueTest, ATapOnThePromoterCallsSomebodyWhileThereIsRoom) {
    ASSERT_TRUE(RunUntilEntries(1));
    // One guest is there already, so four of the seven taps find room and the other three do
    // nothing. None of them may select the promoter as the current area.
    for (int i = 0; i < 7; ++i) Tap(*promoter);
    EXPECT_EQ(entries.size(), 5u);
    EXPECT_EQ(taps, 4);
    EXPECT_FALSE(CafeController::_pInstance()->_pCurrentCafeArea());
}

TEST_F(QueueTest, TheAutoQueueFillsItAtOnceAndTakesNoTaps) {
    promoter->SetAutoQueue(true);
    // One frame lets the automatic queue take over before the tap, which then must not count.
    app.Frame(1 / 30.0);
    Tap(*promoter);
    app.RunFor(0.2);
    EXPECT_EQ(entries.size(), 5u);
    EXPECT_EQ(taps, 0);
}

TEST_F(QueueTest, AShorterIntervalCutsTheCountdownAndALongerOneLeavesIt) {
    ASSERT_TRUE(RunUntilEntries(1));
    desk->UpgradeAreaItem(GameDefines::EAreaUpgradeType::ATTRACT);
    ASSERT_TRUE(RunUntilEntries(2));
    // The upgrade cuts the countdown already running from 7 s to 4 s. The longer time set here
    // leaves the running one alone, so the next gap is 4 s as well and not 20 s.
    promoter->SetAttractJobTime(20);
    ASSERT_TRUE(RunUntilEntries(3));
    EXPECT_NEAR(entries[1] - entries[0], 4, 0.1);
    EXPECT_NEAR(entries[2] - entries[1], 4, 0.1);
}

TEST_F(QueueTest, TheDeskSeatsOneGuestEachIntervalAndItsLevelsShortenThat) {
    // Lets the queue fill first, so that the gaps measured later are those of the desk and not
    // those of arriving guests.
    app.RunFor(40);
    const Ref<Tile> table = CafeSetUp::BuyTable(4);
    const auto timeOfGuest = [&](int number) {
        EXPECT_TRUE(app.RunUntil([&] { return table->NumOfSeatedCustomers() == number; }));
        return Clock::Time();
    };
    const double first = timeOfGuest(1);
    EXPECT_EQ(desk->GetAreaUpgradeCost(), 15);
    for (int i = 0; i < 10; ++i) desk->LevelUp();
    EXPECT_EQ(desk->GetAreaUpgradeCost(), 69);
    while (desk->_pLevel() < 99) desk->LevelUp();

    // The levels were gained during the countdown to the second guest, who still comes after 3 s.
    // Only the third is seated after the shorter 0.8 s.
    const double second = timeOfGuest(2);
    EXPECT_NEAR(second - first, 3, 0.1) << "the running countdown keeps its time";
    EXPECT_NEAR(timeOfGuest(3) - second, 0.8, 0.1);
}

TEST_F(QueueTest, ThoseWhoStandThereAtOpeningAreSeatedAndTheIntervalIsRestored) {
    for (int i = 0; i < 2; ++i) desk->UpgradeAreaItem(GameDefines::EAreaUpgradeType::ATTRACT);
    Restart();
    EXPECT_EQ(AdGuy::_pInstance()->_pJobTime(), 2.5f);
    // Some guests stand there from the beginning, but not all five places are taken.
    EXPECT_THAT(AdGuy::_pInstance()->_pNumCustomersInQueue(), testing::AllOf(testing::Ge(1), testing::Le(4)));
    // Fetched before entering the café, so that the guest who orders later is one who stood there
    // at the opening.
    const Ref<Customer> first = AdGuy::_pInstance()->GetCustomerFromFrontOfQueue();
    ASSERT_TRUE(first);
    game->GoToCafe();
    CafeSetUp::BuyTable();
    EXPECT_TRUE(game->app.RunUntil([&] { return first->_pState() == Character::EState::ORDERING; }, 15));
}
}  // namespace
