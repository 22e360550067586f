/*
 * Follows money bags from the pile through the manager's hands to the bank, and checks what
 * upgrades of the office and other areas bring. Tests drop bags, trigger a trip and wait for the
 * manager's states, from collecting over the way to the vault to the deposit. The money is
 * compared only at chosen states, because a trip credits it at the deposit and not at the pick-up.
 */
#include "cafe/areas/Management.h"

#include <cmath>

#include "cafe/areas/FrontOfHouse.h"
#include "cafe/areas/MoneyCollectionPointController.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/people/Manager.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "platform/world/ModelRenderer.h"
#include "tests/cafe/kitchen/BackOfHouseTest.h"

namespace {

using EState = Character::EState;

class ManagementTest : public BackOfHouseTest {
protected:
    static MoneyCollectionPointController& Spot() { return *MoneyCollectionPointController::_pInstance(); }
    static double Money() { return CurrencyController::_pInstance()->_pMoney(); }
    /// The dishes of a new café add a bonus.
    static double Credit(double deposit) {
        // Buffs and rounding up are applied to each deposit separately, so two deposits may credit
        // more than one of the same sum. Expected values therefore add up one credit per trip.
        return std::ceil(BuffModifierController::ApplyModifersToCurrencyValue(
            GameDefines::ERevenueStream::INGAME_EARNINGS, deposit, GameDefines::ECafe::VARI_REREDAR));
    }
    static EState ManagerState() { return ObjectRegistry::Find<Manager>()->_pState(); }
    static void DropBags(int count, double each, Ref<SceneObject> from = {}) {
        for (int i = 0; i < count; ++i) Spot().AddMoneyBag(from, each);
    }
    void WaitForManager(EState state) {
        SecondsUntil([state] { return ManagerState() == state; });
    }
};

TEST_F(ManagementTest, TheManagerBanksFiveAverageBagsATripUntilNoneAreLeft) {
    const double start = Money();
    // Six bags hold 210 together, 35 on average. The first trip takes five averages, 5 × 35 = 175,
    // whichever bags are picked up, and leaves 35 for the second.
    for (const double amount : {10, 20, 30, 40, 50, 60}) DropBags(1, amount, Spot()._pMoneyDropPoint());
    Management::_pInstance()->TryTriggerManagerCollectMoney();

    WaitForManager(EState::COLLECTING_MONEY);
    EXPECT_NEAR(SecondsUntil([] { return ManagerState() == EState::TAKE_MONEY_TO_VAULT; }), 6, 0.1);
    EXPECT_EQ(Lent(ePooledObjects::MONEYBAG), 1);
    EXPECT_NEAR(SecondsUntil([] { return ManagerState() == EState::DEPOSIT_MONEY; }), 1.5 / 0.4, 0.6);
    // On arrival at the vault nothing is credited yet. That comes when the deposit is over.
    EXPECT_EQ(Money(), start);
    WaitForManager(EState::WALK_TO_MONEY_COLLECTION_POINT);
    EXPECT_EQ(Money(), start + Credit(175));

    WaitForManager(EState::IDLE);
    game->app.RunFor(20);
    EXPECT_EQ(Money(), start + Credit(175) + Credit(35));
    EXPECT_EQ(Lent(ePooledObjects::POPUP), 0);
}

TEST_F(ManagementTest, NoMoneyIsLostOrDoubledBetweenTheCountAndThePile) {
    int taken = 0;
    DropBags(120, 1);
    // All 120 bags are counted, but the pile shows no more than 50 of them.
    EXPECT_EQ(Lent(ePooledObjects::MONEYBAG), 50);
    for (int trip = 0; trip < 9; ++trip) Spot().RemoveMoneyBags(taken);
    EXPECT_EQ(Spot()._pMoneyBags(), 75);
    // Nine trips took 45 bags and left 75 in the count but only 5 in the pile. The tenth takes
    // those 5 and with them the value of all 75, so the count never outlives the pile.
    Spot().RemoveMoneyBags(taken);
    EXPECT_EQ(taken, 5);
    EXPECT_DOUBLE_EQ(Spot()._pDepositMoney(), 75);

    // With nothing left, the deposit must fall back to 0, or the former 75 would be banked again.
    Spot().RemoveMoneyBags(taken);
    EXPECT_EQ(taken, 0);
    EXPECT_EQ(Spot()._pDepositMoney(), 0);

    // Still in the air when the manager comes.
    DropBags(7, 10, Spot()._pMoneyDropPoint());
    // Bags count as soon as they are dropped, so all seven are taken in flight: 7 × 10 = 70. Their
    // objects must still find the way back to the pool.
    Spot().RemoveMoneyBags(taken);
    EXPECT_EQ(Spot()._pDepositMoney(), 70);
    game->app.RunFor(1);
    EXPECT_EQ(Lent(ePooledObjects::MONEYBAG), 0);
}

TEST_F(ManagementTest, QuittingAtAnyStepOfATripBanksEveryBagOnce) {
    for (const EState step : {EState::COLLECTING_MONEY, EState::DEPOSIT_MONEY, EState::IDLE}) {
        const double start = Money();
        DropBags(3, 100);
        Management::_pInstance()->TryTriggerManagerCollectMoney();
        WaitForManager(step);
        Start();
        // Before the trip has ended the three bags are back in the pile after the restart, even if
        // the manager had reached the deposit. After it they are banked and must not return.
        EXPECT_EQ(Lent(ePooledObjects::MONEYBAG), step == EState::IDLE ? 0 : 3);
        WaitForManager(EState::IDLE);
        EXPECT_EQ(Money(), start + Credit(300)) << EnumText(step);
    }
}

TEST_F(ManagementTest, LevelsAndWaitersLastOverARestart) {
    const Ref<Management> office = Management::_pInstance();
    const double firstSpeed = office->_pManagerMoveSpeed();
    for (int level = 0; level < 10; ++level) office->LevelUp();
    office->UpgradeAreaItem(EAreaUpgradeType::EXTRA_STAFF);
    // The upgrade does not bring the waiter in at once. He is there when the café is next set up.
    EXPECT_EQ(ObjectRegistry::FindAll<Waiter>().size(), 1u);
    EXPECT_EQ(office->GetAreaUpgradeCost(), 120);  // 25 × 1.17^10
    const double speed = office->_pManagerMoveSpeed();
    EXPECT_GT(speed, firstSpeed);

    game.reset();
    game.emplace(device).GoToCafe();
    EXPECT_EQ(ObjectRegistry::FindAll<Waiter>().size(), 2u);
    EXPECT_EQ(Management::_pInstance()->_pManagerMoveSpeed(), speed);
}

TEST_F(ManagementTest, EveryAreaHasMoreToShowWithEachMegaUpgrade) {
    const auto countModels = [](CafeAreaBase& area) { return area.Object().GetAllBelow<ModelRenderer>().size(); };
    const Ref<CafeAreaBase> areas[] = {Kitchen::_pInstance(), Bar::_pInstance(), Management::_pInstance(),
                                       FrontOfHouse::_pInstance()};
    for (const Ref<CafeAreaBase>& area : areas) {
        for (int step = 1; step <= 4; ++step) {
            // Counted anew before each boost, so that every step has to add a model of its own.
            const auto before = countModels(*area);
            area->BoostToNextMegaUpgrade();
            EXPECT_GT(countModels(*area), before) << EnumText(area->_pAreaType()) << ' ' << step;
        }
    }
}

}  // namespace
