/*
 * Follows guests through a visit, from the street to the table, the meal and the bill, and checks
 * the walking rules that they share with the staff. Most tests let the café run until a guest
 * reaches a state and then look at pose, position or elapsed time. Others watch the crowd in the
 * street over many moments, because what they check depends on who happens to be there. A few
 * place people by hand to test a single decision.
 */
#include <gmock/gmock.h>

#include <set>

#include "cafe/people/CharacterController.h"
#include "cafe/people/Waiter.h"
#include "cafe/tables/Seat.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "platform/animation/Animator.h"
#include "platform/frame/Clock.h"
#include "platform/walking/PathfindingAgent.h"
#include "platform/world/FigureRenderer.h"
#include "tests/support/GuestsInCafeTest.h"

namespace {
using GameDefines::EBuffModifierType;

void StartBoost(EBuffModifierType boost) {
    // A boost counts as active while a timed event with its id is running. The id depends on the
    // current café, so the café must be open before this is called.
    TimedEventController::AddEventTimer(BuffModifierController::GetEventId(GameController::_pCurrentCafe(), boost),
                                        600);
}

bool Shows(const Ref<Customer>& guest, const char* pose) {
    return guest->Object().GetBelow<Animator>()->StateId() == Animator::Id(pose);
}

class CustomerTest : public GuestsInCafeTest {
protected:
    Ref<Customer> SendGuestToTable() {
        table = SeatTable(1);
        // The at() throws if nobody is on the way to the table, which ends the test there instead
        // of going on with a guest who does not exist.
        return Guests(EState::WALK_TO_TABLE).at(0);
    }

    double SecondsOfEating(const Ref<Customer>& guest) {
        // The guest must not have finished eating yet, since both states are waited for in turn
        // and timed from the first moment they are seen.
        EXPECT_TRUE(RunUntil(guest, EState::EATING));
        const double start = Clock::Time();
        EXPECT_TRUE(RunUntil(guest, EState::PAYING));
        return Clock::Time() - start;
    }

    Ref<Tile> table;
};

TEST_F(CustomerTest, EachStepOfTheRoadHasItsPose) {
    const Ref<Customer> guest = SendGuestToTable();
    // Held separately, because the chair is still examined after the guest has left it.
    const std::shared_ptr<Seat> seat = guest->_pSeat();
    const std::pair<EState, const char*> road[] = {{EState::WALK_TO_TABLE, "walk"},   {EState::ORDERING, "order"},
                                                   {EState::WAITING_FOR_FOOD, "sit"}, {EState::EATING, "eat"},
                                                   {EState::PAYING, "pay"},           {EState::LEAVE, "walk"}};
    for (const auto& [state, pose] : road) {
        ASSERT_TRUE(RunUntil(guest, state)) << pose;
        // Leaves time for the change of pose to finish; the state has to last longer than this for
        // its pose to be the one seen.
        app.RunFor(0.7);
        EXPECT_TRUE(Shows(guest, pose)) << pose;
        const bool isOnSeat = glm::distance(guest->Position(), seat->_pTransform()->Position()) < 0.01f;
        // The guest is on the chair in each step but the first and the last, the two with the pose
        // "walk".
        EXPECT_EQ(isOnSeat, std::string_view(pose) != "walk") << pose;
    }
    EXPECT_FALSE(seat->_pCustomer());
    // A guest who has left either goes out of use or joins the passers-by again.
    EXPECT_TRUE(app.RunUntil([&] { return !guest->Object().IsActive() || guest->_pState() == EState::WANDERING; }));
}

TEST_F(CustomerTest, SulksAfterFortySecondsAndCalmsDownOnceTheOrderIsTaken) {
    const Ref<Waiter> waiter = ObjectRegistry::Find<Waiter>();
    // Without a waiter, nobody takes the order and the guest's patience can run out.
    waiter->Object().SetActive(false);
    const Ref<Customer> guest = SendGuestToTable();
    ASSERT_TRUE(RunUntil(guest, EState::ORDERING));
    // The two runs look at 39.5 and 40.5 seconds, just before and just after the change.
    app.RunFor(39.5);
    EXPECT_TRUE(Shows(guest, "order"));
    app.RunFor(1);
    EXPECT_TRUE(Shows(guest, "sulk"));

    waiter->Object().SetActive(true);
    ASSERT_TRUE(RunUntil(guest, EState::WAITING_FOR_FOOD));
    app.RunFor(0.1);
    EXPECT_TRUE(Shows(guest, "sit"));
}

TEST_F(CustomerTest, EatsForTheTablesTimeAndTwiceAsFastInAFrenzy) {
    const double usual = SecondsOfEating(SendGuestToTable());
    const double buff = InventoryController::TotalCollectedMenuItemBuffAmount(
        GameDefines::EMenuItemBuffType::EATING_SPEED, GameController::_pCurrentCafe());
    // The buff speeds up eating, so it divides the time: with 0.1, a meal of 11 seconds would take
    // 10.
    EXPECT_NEAR(usual, table->_pEatingTime() / (1 + buff), 0.1);

    StartBoost(EBuffModifierType::MOD_FEEDING_FRENZY);
    // A second guest has to be let in, since the first has already eaten.
    FrontOfHouse::_pInstance()->SetEnabled(true);
    ASSERT_TRUE(app.RunUntil([] { return !Guests(EState::WALK_TO_TABLE).empty(); }));
    EXPECT_NEAR(SecondsOfEating(Guests(EState::WALK_TO_TABLE)[0]), usual / 2, 0.1);
}

TEST_F(CustomerTest, TheDishFollowsToANewSeatAndIsGivenUpAfterTheMeal) {
    const Ref<Customer> guest = SendGuestToTable();
    ASSERT_TRUE(RunUntil(guest, EState::EATING));
    const Ref<SceneObject> dish = guest->_pFoodObj();
    app.RunFor(2);
    const Vec3 before = guest->Position();
    table->UpgradeAreaItem(GameDefines::EAreaUpgradeType::SEAT);
    app.RunFor(1.5);
    // Makes sure that the guest really moved; otherwise the dish could pass simply by staying
    // where it was.
    ASSERT_GT(glm::distance(guest->Position(), before), 1);
    // The dish belongs halfway between guest and table centre: with the guest at x = 2 and the
    // table at x = 0, it should be at x = 1. Height is left out of the comparison.
    const Vec3 off = dish->Position() - (guest->Position() + table->Position()) / 2.0f;
    EXPECT_LT(std::hypot(off.x, off.z), 0.05f);

    ASSERT_TRUE(RunUntil(guest, EState::PAYING));
    app.RunFor(1.1);
    EXPECT_FALSE(guest->_pFoodObj());
    // Asking the pool for the same kind of dish yields this very object, which shows that it was
    // given back and not destroyed.
    EXPECT_EQ(GameController::GetFoodObjFromPool(guest->_pFoodItem()), dish);
}

TEST_F(CustomerTest, ATableThatSpinsLeavesItsComingGuestAlone) {
    const Ref<Customer> guest = SendGuestToTable();
    const Vec3 before = guest->Position();
    // The guest has a chair but is still walking to it, so turning the table must not carry him
    // along. No frame runs in between, so his own steps cannot blur the result.
    table->_pTableTrans()->SetLocalEuler({0, 180, 0});
    EXPECT_EQ(guest->Position(), before);
}

TEST_F(CustomerTest, PassersByComeInAllLooksAndMoveTheirLegs) {
    std::set<std::string> looks, shirts;
    // Two minutes in steps of ten seconds, with the sets gathering whatever has been seen so far.
    for (int i = 0; i < 12; ++i) {
        app.RunFor(10);
        int standing = 0;
        for (const Ref<Customer>& guest : Guests(EState::WANDERING)) {
            const auto skins = guest->Object().GetAllBelow<FigureRenderer>();
            // One figure per guest, and the lines below rely on there being a first one.
            ASSERT_EQ(skins.size(), 1u);
            looks.insert(skins[0]->ModelName());
            shirts.insert(skins[0]->SlotMaterial(0)->Name());
            standing += !Shows(guest, "stroll");
        }
        EXPECT_LE(standing, 1) << "but for one who has just set out";
    }
    EXPECT_EQ(looks.size(), 20u);
    EXPECT_EQ(shirts.size(), 12u);
}

TEST_F(CustomerTest, PassersByGoBothWaysEachInTheirOwnLane) {
    constexpr float BETWEEN_THE_LANES = -4.2f, IN_FRONT_OF_THE_CAFE = 7;
    std::set<bool> waysSeen;
    for (int i = 0; i < 10; ++i) {
        app.RunFor(2);
        for (const Ref<Customer>& guest : Guests(EState::WANDERING)) {
            const bool goesRight = guest->Object().Forward().x > 0;
            EXPECT_EQ(goesRight, guest->Position().z > BETWEEN_THE_LANES);
            // Only walkers within 7 of the middle count as seen, so both directions must really
            // pass the café and not just appear at the far ends.
            if (std::abs(guest->Position().x) < IN_FRONT_OF_THE_CAFE) waysSeen.insert(goesRight);
        }
    }
    EXPECT_EQ(waysSeen.size(), 2u);
}

TEST_F(CustomerTest, PassersByNeverWalkThroughEachOther) {
    constexpr float SHOULDER_WIDTH = 0.75f;
    for (int look = 0; look < 200; ++look) {
        const std::vector<Ref<Customer>> walkers = Guests(EState::WANDERING);
        // With too few walkers, the comparison of pairs would pass without having checked much.
        ASSERT_GE(walkers.size(), 10u);
        for (std::size_t a = 0; a < walkers.size(); ++a) {
            // Taking b below a compares each pair once and nobody with himself.
            for (std::size_t b = 0; b < a; ++b)
                ASSERT_GT(glm::distance(walkers[a]->Position(), walkers[b]->Position()), SHOULDER_WIDTH) << look;
        }
        app.RunFor(0.25);
    }
}

TEST_F(CustomerTest, OneCalledInItsFirstFrameStillReachesTheQueue) {
    const Ref<Customer> guest = CharacterController::_pInstance()->SpawnCustomer();
    // No frame has run since the spawn, so the change of state must work before the guest's first
    // update.
    guest->SwitchState(EState::WALK_TO_END_OF_QUEUE);
    EXPECT_TRUE(RunUntil(guest, EState::QUEUING));
}

TEST_F(CustomerTest, ThePromoterGetsTheNearestWhoIsNotPastHim) {
    const auto people = CharacterController::_pInstance();
    const Ref<Customer> past = people->SpawnCustomer(), far = people->SpawnCustomer(), near = people->SpawnCustomer();
    // He is nearest at distance 1, but his x is already beyond the promoter's -100. Of the other
    // two, near is 3 away and far about 5.1. Seen from -200, all three are past, so there is
    // nobody to return.
    past->SetPosition({-99, 0, 0});
    far->SetPosition({-101, 0, 5});
    near->SetPosition({-103, 0, 0});
    EXPECT_EQ(people->GetClosestCustomerToAdGuy({-100, 0, 0}), near);
    EXPECT_FALSE(people->GetClosestCustomerToAdGuy({-200, 0, 0}));
}

class CharacterTest : public GuestsInCafeTest {};

TEST_F(CharacterTest, ArrivalIsReportedOnceAndMaySendThePersonOn) {
    const Ref<Customer> person = Customer::TakeFromPool();
    person->Initialise();
    person->SetPosition({0, 0, -4});
    int arrivals = 0;
    const auto count = Callback<>::Unowned([&] { ++arrivals; });

    // The goal differs from the position in height alone, so the person is there at once. The call
    // on the agent below must still leave the count at one.
    person->SetDestination({0, 7, -4}, count);
    EXPECT_TRUE(person->_pIsAtDestination()) << "heights do not count";
    person->_pAgent()->OnReachedDestination();
    EXPECT_EQ(arrivals, 1);

    // The first arrival sets the next goal from inside its own callback. If ending the first walk
    // wiped out that new goal, the person would stay near x = 2 and the second arrival would not
    // be counted.
    person->SetDestination({2, 0, -4}, Callback<>::Unowned([&] { person->SetDestination({-3, 0, -4}, count); }));
    ASSERT_TRUE(app.RunUntil([&] { return person->_pIsAtDestination(); }));
    EXPECT_EQ(arrivals, 2);
    EXPECT_NEAR(person->Position().x, -3, 0.15f);
}

TEST_F(CharacterTest, TheSpeedBoostHurriesStaffButNoGuests) {
    const Ref<Waiter> waiter = ObjectRegistry::Find<Waiter>();
    const auto topSpeed = [&] {
        float top = 0;
        // Six seconds of frames. The largest step counts and not the average, as the waiter may
        // stop or turn on his way; 0.06 in one frame of 0.02 seconds is a speed of 3.
        for (int frame = 0; frame < 300; ++frame) {
            const Vec3 before = waiter->Position();
            app.Frame(0.02);
            top = std::max(top, glm::distance(before, waiter->Position()) / 0.02f);
        }
        return top;
    };
    EXPECT_NEAR(topSpeed(), 3, 0.05f);
    StartBoost(EBuffModifierType::MOD_MOVEMENT_SPEED_BOOST);
    EXPECT_NEAR(topSpeed(), 6, 0.1f);
    EXPECT_TRUE(waiter->Object().Find("Hurry")->IsActive());
    // Checked while the boost is still running, so it shows that a queuing guest is left out of
    // it.
    EXPECT_FALSE(Guests(EState::QUEUING).at(0)->_pAgent()->_pIsFastMovement());
}
}  // namespace
