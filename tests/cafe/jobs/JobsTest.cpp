/*
 * Plays whole café runs to check how the waiter works through the job queue: which job he takes
 * next, and how he carries food and money. TakeOrderOf brings a table to the point where one order
 * covers its guests, and OrderBeingCooked then finds that order at a cook. From there the tests
 * run frames until a state is reached and compare dishes, guests and waiter. NoteJob is put into
 * the queue as a probe that records when its turn comes.
 */
#include <gmock/gmock.h>

#include "cafe/areas/MoneyCollectionPointController.h"
#include "cafe/jobs/JobController.h"
#include "cafe/jobs/Order.h"
#include "cafe/jobs/TakeFoodToTableJob.h"
#include "cafe/jobs/WanderJob.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/people/KitchenWorker.h"
#include "cafe/people/Waiter.h"
#include "gamedata/CafeMenuItem.h"
#include "tests/support/GuestsInCafeTest.h"

namespace {
/// Is done as soon as it is worked on, and says so.
class NoteJob final : public JobBase {
public:
    // The priority is written straight into the field inherited from JobBase, so a test can choose
    // it freely.
    NoteJob(int priority, std::function<void()> onWork) : _onWork(std::move(onWork)) { _priority = priority; }
    void OnStart(Character& character, Callback<> onStart, Callback<> onFinish) override {
        Initialise(character, onStart, onFinish);
    }
    void OnUpdate() override {
        // The callback runs before OnFinish, so whatever it records describes the café while this
        // job is still the current one.
        _onWork();
        OnFinish();
    }

private:
    std::function<void()> _onWork;
};

class JobsTest : public GuestsInCafeTest {
protected:
    template <class Job>
    bool IsDoing() const {
        // The cast gives null for a job of another type as well as for no job at all, so both read
        // as false.
        return dynamic_cast<Job*>(waiter->CurrentJob().get());
    }

    /// A table whose guests are all in one order.
    std::vector<Ref<Customer>> TakeOrderOf(int guests) {
        // With the waiter switched off, guests pile up as ordering until the whole table is ready.
        // If he were active, he could take the first guest's order before the others had sat down,
        // and the count would never reach the full number.
        waiter->Object().SetActive(false);
        table = SeatTable(guests);
        EXPECT_TRUE(app.RunUntil([&] { return table->_pNumOrderingCustomers() == guests; }));
        waiter->Object().SetActive(true);
        EXPECT_TRUE(app.RunUntil([&] { return table->_pNumOrderingCustomers() == 0; }));
        return Guests(EState::WAITING_FOR_FOOD);
    }

    /// The order, once a cook has begun with it.
    std::shared_ptr<Order> OrderBeingCooked() {
        std::shared_ptr<Order> order;
        const auto cooks = ObjectRegistry::FindAll<KitchenWorker>();
        EXPECT_TRUE(app.RunUntil([&] {
            // Keeps the first order that turns up and no longer asks the remaining cooks. The list
            // of cooks is made once, before the wait.
            for (const auto& cook : cooks) order = order ? order : cook->_pOrder();
            return order != nullptr;
        }));
        return order;
    }

    // Looked up while the fixture is constructed, after the base class, so the café must have its
    // waiter by then.
    Ref<Waiter> waiter = ObjectRegistry::Find<Waiter>();
    Ref<Tile> table;
};

TEST_F(JobsTest, AStrollingWaiterTakesTheOldestJobWhateverItsPriority) {
    ASSERT_TRUE(IsDoing<WanderJob>());
    std::vector<int> done;
    // The numbers 2, 9, 0 neither rise nor fall, so seeing them again in this sequence can only
    // mean order of arrival. Each lambda copies its priority, because the loop variable is gone
    // when the job runs.
    for (const int priority : {2, 9, 0})
        JobController::_pInstance()->AddJob(
            std::make_shared<NoteJob>(priority, [&, priority] { done.push_back(priority); }));
    app.RunFor(0.2);
    EXPECT_THAT(done, testing::ElementsAre(2, 9, 0));
    EXPECT_TRUE(IsDoing<WanderJob>());
}

TEST_F(JobsTest, ASecondQueueThatGoesLeavesTheFirstInPlace) {
    const Ref<JobController> queue = JobController::_pInstance();
    SceneObject& second = SceneObject::Make("Second");
    second.Add<JobController>();
    SceneObject::Destroy(second);
    // Frames run after the Destroy, so clean-up that is put off until then has happened before the
    // instance is compared.
    app.RunFor(0.1);
    EXPECT_EQ(JobController::_pInstance(), queue);
}

TEST_F(JobsTest, TheDishesTravelAsAStackAndEachGuestGetsOne) {
    ASSERT_EQ(TakeOrderOf(3).size(), 3u);
    const std::shared_ptr<Order> order = OrderBeingCooked();
    // What the guests ordered is not fixed here, so the expected side is worked out from the item.
    const bool isFood = order->_pItem()->_pMenuType() == GameDefines::EMenuItemType::FOOD;
    ASSERT_TRUE(app.RunUntil([&] { return !order->_pFoodStack().empty(); }));
    EXPECT_EQ(order->_pOrderPickupPosition().x < 0, isFood) << "the kitchen is on the left, the bar on the right";

    // A copy, because the dishes are still compared by index after the waiter has handed them out.
    const std::vector<Ref<SceneObject>> dishes = order->_pFoodStack();
    ASSERT_TRUE(app.RunUntil([&] { return dishes[0]->Parent() == waiter->_pTransform(); }));
    app.RunFor(1);
    for (int i = 0; i < 3; ++i) {
        // Dish 0 rides on top: its place is 0.25 × 2 = 0.5 above the carry point, dish 1 is at
        // 0.25 and dish 2 at the point itself.
        const Vec3 place = waiter->_pFoodCarryPoint()->Position() + UP * (0.25f * static_cast<float>(2 - i));
        EXPECT_LT(glm::distance(dishes[i]->Position(), place), 0.01f) << i;
    }
    // Picking up the stack must release its place at the station, or later orders would find it
    // taken.
    EXPECT_THAT(order->Station()->_pFoodPointUsedIndex(), testing::Each(0));

    ASSERT_TRUE(app.RunUntil([&] { return IsDoing<WanderJob>(); }));
    app.RunFor(0.5);
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(order->_pCustomers()[i]->_pFoodObj(), dishes[i]);
        EXPECT_LT(glm::distance(dishes[i]->Position(), table->Position() + UP), 0.7f);
    }
}

TEST_F(JobsTest, MissingDishesSendTheirGuestsHomeAndFreeTheWaiter) {
    game->AllowErrors();
    TakeOrderOf(3);
    const std::shared_ptr<Order> order = OrderBeingCooked();
    ASSERT_TRUE(app.RunUntil([&] { return !order->_pFoodStack().empty(); }));
    // Leaves two entries for three guests: an empty one for guest 0, the real dish for guest 1 and
    // nothing for guest 2. That covers both a null dish and a stack that is too short.
    order->_pFoodStack({{}, order->_pFoodStack()[1]});

    const std::vector<Ref<Customer>>& guests = order->_pCustomers();
    ASSERT_TRUE(RunUntil(guests[1], EState::EATING));
    EXPECT_EQ(guests[0]->_pState(), EState::LEAVE);
    EXPECT_EQ(guests[2]->_pState(), EState::LEAVE);
    EXPECT_EQ(game->log.Count(Log::Level::ERROR, "CUSTOMER COUNT IN ORDER NOT EQUAL TO FOOD STACK!!"), 1);
    EXPECT_EQ(game->log.Count(Log::Level::EXCEPTION), 0);
    EXPECT_TRUE(app.RunUntil([&] { return IsDoing<WanderJob>(); }, 2));
}

TEST_F(JobsTest, TheBillIsCarriedAwayBeforeTheNextJob) {
    const Ref<Customer> guest = TakeOrderOf(1).at(0);
    ASSERT_TRUE(RunUntil(guest, EState::LEAVE));
    EXPECT_EQ(waiter->_pMoneyAmount(), table->_pIncome());
    EXPECT_TRUE(waiter->Object().Find("Hand/Bag")->IsActive());

    // Stays empty until the job has run, which tells "not yet worked on" apart from "no bags".
    std::optional<int> bagsByThen;
    // Queued while the bag is still in the waiter's hand. The count is read at the moment the job
    // is worked on, so a 1 shows that the bag was delivered first.
    JobController::_pInstance()->AddJob(std::make_shared<NoteJob>(
        0, [&] { bagsByThen = MoneyCollectionPointController::_pInstance()->_pMoneyBags(); }));
    ASSERT_TRUE(app.RunUntil([&] { return bagsByThen.has_value(); }));
    EXPECT_EQ(bagsByThen, 1);
    EXPECT_FALSE(waiter->Object().Find("Hand/Bag")->IsActive());
}
}  // namespace
