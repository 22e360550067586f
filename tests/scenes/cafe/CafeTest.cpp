// The real cafés, played for minutes. For the long form, half an hour with each of five seeds:
//     CAFE_MINUTES=30 CAFE_SEEDS=5 test_scenes_cafe

#include <gmock/gmock.h>

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <set>

#include <fmt/format.h>

#include "CafeWatcher.h"
#include "cafe/CafeController.h"
#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/areas/FrontOfHouse.h"
#include "cafe/areas/Management.h"
#include "cafe/areas/MoneyCollectionPointController.h"
#include "cafe/jobs/WanderJob.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/people/Customer.h"
#include "cafe/people/Manager.h"
#include "cafe/people/Waiter.h"
#include "cafe/tables/Tile.h"
#include "economy/currency/CurrencyController.h"
#include "flow/map/MapController.h"
#include "gamedata/CafeData.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/GlobalDefines.h"
#include "platform/base/Random.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Scenes.h"
#include "platform/world/ModelRenderer.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/OpenCafeTest.h"

namespace {
using EState = Character::EState;
using GameDefines::ECafe;

constexpr Vec2 PHONE{540, 960};

// A variable that is set but does not begin with a number counts as 0, since atoi returns that.
int Setting(const char* name, int usual) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}

double Money() { return CurrencyController::_pInstance()->_pMoney(); }

template <class Person, class Test>
bool Anybody(Test test) {
    return std::ranges::any_of(ObjectRegistry::FindAll<Person>(), [&](const Ref<Person>& one) { return test(*one); });
}

// Money is under way while bags wait at the collection point, a manager is not idle, or a waiter
// has a job other than wandering. The closing loop of the day test waits for this to turn false.
bool IsMoneyOnItsWay() {
    return MoneyCollectionPointController::_pInstance()->_pMoneyBags() > 0 ||
           Anybody<Manager>([](const Manager& manager) { return manager._pState() != EState::IDLE; }) ||
           Anybody<Waiter>([](const Waiter& waiter) {
               return waiter.CurrentJob() && !dynamic_cast<WanderJob*>(waiter.CurrentJob().get());
           });
}

// ---- a long day

struct Day {
    ECafe cafe;
    bool isFull;
    int seed;
};

class CafeDayTest : public testing::TestWithParam<Day> {};

TEST_P(CafeDayTest, EverybodyIsServedAndEveryBillIsBanked) {
    // Seeded before the device and the game are made, so that their start already draws from the
    // given seed.
    Random::SeedEveryRun(GetParam().seed);
    Random::Seed(GetParam().seed);
    TestDevice device;
    GameRun game(device, PHONE, GameRun::StartingIn(GetParam().cafe));
    game.GoToCafe();
    ASSERT_EQ(Scenes::Active(), EnumText(GetParam().cafe));
    CafeSetUp::SkipLessons();
    if (GetParam().isFull) {
        CafeSetUp::BuyEverything();
    } else {
        CafeSetUp::BuyTable();
    }
    // New cooks jump for joy, and new zones get their floor.
    game.app.RunFor(3);
    // Read after the purchases, and with no game time before the watcher starts, so that both
    // count the same takings.
    const double moneyAtFirst = Money();
    CafeWatcher& watcher = CafeWatcher::Start();

    const int minutes = Setting("CAFE_MINUTES", 3);
    game.app.RunFor(minutes * 60);
    // Lower bounds that grow with the time played. Three minutes ask for (3 - 1) * 12 = 24 bills
    // in a full café, whose first minute is not counted, and for 3 * 2 / 3 = 2 at a single table.
    EXPECT_GE(watcher.bills, GetParam().isFull ? (minutes - 1) * 12 : minutes * 2 / 3);
    RecordProperty("bills", watcher.bills);
    RecordProperty("guests", watcher.guestsPaid);

    // Closing time: nobody is seated any more, and the last bag goes to the vault.
    FrontOfHouse::_pInstance()->SetEnabled(false);
    // Goes on second by second until the guests have left and the money is in, for half an hour of
    // game time at most. If that runs out, the expectations below fail.
    for (int second = 0; second < 1800 && (watcher.GuestsInside() > 0 || IsMoneyOnItsWay()); ++second)
        game.app.RunFor(1);
    game.app.RunFor(5);

    EXPECT_EQ(watcher.Faults(), "");
    EXPECT_EQ(watcher.GuestsInside(), 0);
    EXPECT_EQ(watcher.guestsPaid, watcher.guestsSeated);
    EXPECT_FALSE(IsMoneyOnItsWay());
    // A bill counts at its table and again at the vault, where each load of bags is rounded up.
    const double banked = Money() - moneyAtFirst - watcher.billedRoundedUp;
    // Rounding up adds less than 1 to a load, and there are no more loads than bills. With 24
    // bills over 5,000 in all, between 5,000 and 5,024 must arrive; the factor of 1e-9 allows for
    // floating-point error.
    EXPECT_GE(banked, watcher.billed * (1 - 1e-9));
    EXPECT_LE(banked, watcher.billed * (1 + 1e-9) + watcher.bills);
}

std::vector<Day> Days() {
    std::vector<Day> days;
    for (const ECafe cafe : GlobalDefines::CAFES) {
        // Each seed gives two days in a café, one with a single table and one with everything
        // bought: five seeds make ten days for each café.
        for (int seed = 1; seed <= Setting("CAFE_SEEDS", 1); ++seed)
            days.insert(days.end(), {{cafe, false, seed}, {cafe, true, seed}});
    }
    return days;
}

// Test names have to be unique, so they combine the café, its size and the seed.
INSTANTIATE_TEST_SUITE_P(, CafeDayTest, testing::ValuesIn(Days()), [](const auto& info) {
    return fmt::format("{}_{}Seed{}", EnumText(info.param.cafe), info.param.isFull ? "FifteenTables" : "OneTable",
                       info.param.seed);
});

TEST(CafeMenuTest, EveryDishHasAModelOfItsOwn) {
    TestDevice device;
    GameRun game(device);
    game.GoToCafe();
    for (const ECafe cafe : GlobalDefines::CAFES) {
        // A new set for each café: two cafés may share a model, two dishes of one menu may not.
        std::set<std::string> models;
        for (const Ref<CafeMenuItem>& dish : CafeData::LoadCafeData(cafe)->_pMenuData()) {
            SCOPED_TRACE(dish->Name());
            ASSERT_TRUE(dish->_pFoodPrefab());
            const Ref<ModelRenderer> renderer = SceneObject::Copy(*dish->_pFoodPrefab()).GetBelow<ModelRenderer>();
            ASSERT_TRUE(renderer);
            EXPECT_TRUE(Files::Exists(Files::DataFolder() / "models" / (renderer->ModelName() + ".json")));
            EXPECT_TRUE(models.insert(renderer->ModelName()).second) << "shares " << renderer->ModelName();
        }
    }
}

// ---- going away

/// All that the player owns in the open café.
std::string Inventory() {
    std::vector<Ref<CafeAreaBase>> areas{Kitchen::_pInstance(), Bar::_pInstance(), Management::_pInstance(),
                                         FrontOfHouse::_pInstance()};
    for (const Ref<Tile>& table : CafeController::_pInstance()->_pTiles()) areas.push_back(table);
    // The state is put into text so that a failed comparison prints the line of the area that
    // differs.
    std::string text = fmt::format("{} money, {} waiters\n", Money(), ObjectRegistry::FindAll<Waiter>().size());
    for (const Ref<CafeAreaBase>& area : areas) {
        text += fmt::format("{}: level {}, tracks", area->Object().Path(), area->_pLevel());
        for (const auto& track : area->_pUpgrades()) text += fmt::format(" {}", track->_pLevel());
        text += "\n";
    }
    return text;
}

class CafeAbsenceTest : public OpenCafeTest {
protected:
    CafeAbsenceTest() {
        CafeSetUp::BuyTable(2);
        CafeSetUp::BuyTable(3);
        Management::_pInstance()->UpgradeAreaItem(GameDefines::EAreaUpgradeType::EXTRA_STAFF);
    }

    /// Goes away and comes back at each moment of a guest's road, and of the money's.
    void GoAwayAtEveryMoment(const std::function<void()>& goAwayAndComeBack) {
        // The list covers the states of guests and of staff. The café is entered anew for each,
        // and the wait ends as soon as any character is in that state.
        for (const EState moment : {EState::WALK_TO_END_OF_QUEUE, EState::ORDERING, EState::WAITING_FOR_FOOD,
                                    EState::DO_WORK, EState::EATING, EState::PAYING, EState::LEAVE,
                                    EState::WALK_TO_TABLE, EState::COLLECTING_MONEY, EState::TAKE_MONEY_TO_VAULT}) {
            SCOPED_TRACE(EnumText(moment));
            game->GoToCafe();
            const auto isNow = [&] { return Anybody<Character>([&](auto& one) { return one._pState() == moment; }); };
            for (int tenths = 0; !isNow(); ++tenths) {
                // 3,000 steps of a tenth of a second make five minutes; a state not seen by then
                // fails the test instead of looping for ever.
                ASSERT_LT(tenths, 3000) << "the café has come to a halt";
                game->app.RunFor(0.1);
            }
            // Taken without letting time run after the moment was met, so nothing can be earned
            // between this reading and the departure.
            const std::string before = Inventory();
            goAwayAndComeBack();
            ASSERT_EQ(Inventory(), before);
        }
    }
};

TEST_F(CafeAbsenceTest, QuittingLosesNothing) {
    GoAwayAtEveryMoment([this] { Restart(); });
}

TEST_F(CafeAbsenceTest, LeavingLosesNothing) {
    GoAwayAtEveryMoment([this] {
        const Ref<CafeController> left = CafeController::_pInstance();
        CafeController::ExitCafe();
        // The old controller has to be gone before the café is loaded again, or the last wait
        // could be met by the one being left.
        ASSERT_TRUE(game->app.RunUntil([&] { return !left; }));
        game->app.RunFor(2);
        MapController::LoadCafeDataAndScene(GameDefines::ECafe::VARI_REREDAR);
        // Existing is not enough: the inventory is compared right after this, so the café must
        // have finished initialising.
        ASSERT_TRUE(game->app.RunUntil([] { return CafeController::_pExists() && Cafe()._pIsInitialised(); }));
    });
}
}  // namespace
