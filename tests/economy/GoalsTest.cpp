/*
 * Plays the list of goals on the economy fixture: three goals are active, a completed one gives
 * its slot to the next, and claiming its reward records it as done. Complete() and Claim() are
 * separate steps, and much here depends on what happens between them, such as a change of café or
 * a restart. The counters for guests, research, cooking and adverts live in the same saved record
 * as the claimed goals. Other tests feed that record damaged text, and the last one plays the list
 * to its end.
 */
#include <gtest/gtest.h>

#include <set>

#include "cafe/areas/AdGuy.h"
#include "economy/goals/GoalsController.h"
#include "economy/goals/Reward.h"
#include "economy/inventory/InventoryController.h"
#include "gamedata/CafeMenuItem.h"
#include "services/ads/ProjectAdFacade.h"
#include "tests/economy/EconomyTest.h"

namespace {

class GoalsTest : public EconomyTest {
protected:
    using Ids = std::vector<std::string>;

    static Ids Active() {
        Ids ids;
        for (const Ref<Goal>& goal : GoalsController::_pActiveGoals()) ids.push_back(goal->Id());
        return ids;
    }
    // The slot must be filled; at() throws on an index past the active goals.
    static void Complete(std::size_t slot) {
        GoalsController::_pInstance()->CompleteGoal(GoalsController::_pActiveGoals().at(slot));
    }
    static void Claim() { GoalsController::ClaimGoalReward(GoalsController::_pInstance()->Object()); }

    const Ids firstThree{"UPGRADE_SEATING12", "UPGRADE_DECOR12", "PURCHASE_TABLE21"};
};

TEST_F(GoalsTest, TheNextGoalTakesTheSlotAndTheRecordIsSaved) {
    Enter();
    EXPECT_EQ(Active(), firstThree);
    Complete(1);
    Claim();
    GoalsController::OnResearchedItemCollected();
    // The new goal takes the freed slot, so the other two stay where they were.
    EXPECT_EQ(Active(), (Ids{firstThree[0], "UPGRADE_CUTLERY12", firstThree[2]}));

    Restart();
    EXPECT_EQ(Saved("SK_GC_CG"), R"({"_completedGoals":["UPGRADE_DECOR12"],"_attractCustomerCount":0,)"
                                 R"("_researchCount":1,"_speedUpCookingCount":0,"_numAdsWatched":0})");
    Enter();
    // The slots are not saved. After a start they are filled in the order of the list, which moves
    // the new goal to the end.
    EXPECT_EQ(Active(), (Ids{firstThree[0], firstThree[2], "UPGRADE_CUTLERY12"}));
}

TEST_F(GoalsTest, AGoalThatWasNeverPaidComesRoundAgain) {
    Enter();
    Complete(0);
    Complete(1);
    // Completing slot 0 brings in the cutlery goal. When slot 1 is completed too, the first goal
    // is still unpaid and therefore the next open one in the list, so it returns in slot 1.
    EXPECT_EQ(Active(), (Ids{"UPGRADE_CUTLERY12", firstThree[0], firstThree[2]}));
    Restart();
    Enter();
    EXPECT_EQ(Active(), firstThree);
}

TEST_F(GoalsTest, AGoalClaimedInTheNextCafeIsDoneForGood) {
    Enter();
    Complete(0);
    const Ids before = Active();
    Enter(ECafe::GOLDEN_DRAGON);
    EXPECT_EQ(Active(), before);
    // The reward is claimed in another café than the one where the goal was completed, and must
    // still be recorded.
    Claim();
    Restart();
    Enter();
    EXPECT_EQ(Active(), (Ids{firstThree[1], firstThree[2], "UPGRADE_CUTLERY12"}));
}

TEST_F(GoalsTest, ACounterCompletesItsGoalOnReachingTheTarget) {
    // The record holds just one field; the others take their defaults. The three guests were
    // counted before the goal was active and still count towards it.
    SaveManager::SaveField("SK_GC_CG", R"({"_attractCustomerCount":3})");
    Enter();
    while (!GoalsController::IsGoalTypeActive(Goal::EGoalType::ATTRACT, 5)) {
        Complete(0);
        Claim();
    }
    AdGuy::_OnAttractCustomer->Raise();
    // Another counter moves while the guests stand at 4 of 5, which must not complete the guests'
    // goal.
    GoalsController::OnSpeedUpCooking();
    EXPECT_FALSE(GoalsController::_pCompletedGoal());
    AdGuy::_OnAttractCustomer->Raise();
    ASSERT_TRUE(GoalsController::_pCompletedGoal());
    EXPECT_EQ(GoalsController::_pCompletedGoal()->Id(), "ATTRACT010") << "or older saves would get it again";
}

TEST_F(GoalsTest, OnlyWatchedAdvertsCountUpToTheTarget) {
    Enter();
    // A rewarded video that was broken off does not count, but a finished interstitial does, hence
    // 1.
    ProjectAdFacade::_OnRewardVideoFinished->Raise(false);
    ProjectAdFacade::_OnInterstitialFinished->Raise();
    EXPECT_EQ(GoalsController::_pNumOfAdsWatched(), 1);
    EXPECT_FALSE(GoalsController::_pIsWatchAdGoalClaimable());
    for (int i = 0; i < 20; ++i) ProjectAdFacade::_OnRewardVideoFinished->Raise(true);
    // 1 + 20 would be 21; the counter stops at its target of 8.
    EXPECT_EQ(GoalsController::_pNumOfAdsWatched(), 8);
    EXPECT_TRUE(GoalsController::_pIsWatchAdGoalClaimable());
}

TEST_F(GoalsTest, ARecordThatDoesNotParseStartsAfresh) {
    SaveManager::SaveField("SK_GC_CG", R"({"_completedGoals":["UPGRADE_SEAT)");
    Enter();
    EXPECT_EQ(log.Count(Log::Level::ERROR, "[GoalsController]  Load failed."), 1);
    // The fixture fails on error lines, so the expected one is cleared after it has been counted.
    log.Clear();
    EXPECT_EQ(Active(), firstThree);
}

TEST_F(GoalsTest, OneBadFieldOfTheRecordLeavesTheOthers) {
    SaveManager::SaveField("SK_GC_CG",
                           R"({"_completedGoals":["UPGRADE_DECOR12"],"_researchCount":?,"_numAdsWatched":3})");
    Enter();
    log.Clear();
    EXPECT_EQ(Active(), (Ids{firstThree[0], firstThree[2], "UPGRADE_CUTLERY12"}));
    EXPECT_EQ(GoalsController::_pNumOfAdsWatched(), 3);
}

TEST_F(GoalsTest, TheShippedListCanBePlayedToItsEnd) {
    Enter();
    const int dishesAtStart = InventoryController::GetNumInventoryMenuItems(ECafe::VARI_REREDAR);
    std::set<std::string> seen;
    while (!GoalsController::_pIsAllGoalsComplete()) {
        const Goal& goal = *GoalsController::_pActiveGoals().front();
        // A goal that comes round again would keep this loop going for ever, so a repeated id ends
        // the test.
        ASSERT_TRUE(seen.insert(goal.Id()).second) << goal.Id();
        // None of these characters may be left in a text, as they would point to an unfilled
        // placeholder, markup or a bare key.
        EXPECT_EQ(goal.GetDescriptionRaw().find_first_of("<{_"), std::string::npos) << goal.GetDescriptionRaw();
        EXPECT_FALSE(goal.GetDescription().empty()) << goal.Id();
        Complete(0);
        Claim();
    }
    EXPECT_EQ(seen.size(), 54);
    // Four of the rewards along the way are dishes, which land in the inventory when they are
    // claimed.
    EXPECT_EQ(InventoryController::GetNumInventoryMenuItems(ECafe::VARI_REREDAR), dishesAtStart + 4);
}

}  // namespace
