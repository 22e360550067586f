/*
 * Plays the happiness road of a café through the controller: reading a configured road, claiming
 * its free and VIP rewards, and carrying progress over a restart or from older saves. A test first
 * plants its save fields and configuration, then enters the café, and only then asks the
 * controller or reads the save. Stages are counted from zero in the save and in claims, but from
 * one in _pCurrentHappinessStage.
 */
#include <gtest/gtest.h>

#include "economy/happiness/HappinessController.h"
#include "tests/economy/EconomyTest.h"

namespace {

class HappinessRoadTest : public EconomyTest {
protected:
    static constexpr bool FREE = false, VIP = true;
    // Stage 1 of this road leads to the café with id 2, MEXICAN, at 6 points. The last amount,
    // 5,000,000,000, does not fit into 32 bits, so it also shows that amounts are kept in 64.
    static constexpr char SHORT_ROAD[] = R"("HappinessDedoDuzizir": [
        {"Happiness": 5, "RewardId": 2, "SubId": 61, "ItemVipId": 118},
        {"Happiness": 6, "RewardId": 3, "SubId": 2, "ItemVipId": -1},
        {"Happiness": 5000000000, "RewardId": 0, "AmountFree": 1, "AmountVip": 3, "ItemVipId": -1}])";

    static HappinessController& Happiness() { return *HappinessController::_pInstance(); }

    // The fields have to be in the save before Enter, which is when the controller takes them up.
    // The value is an int64_t like the amounts it is measured against.
    void EnterAt(int stage, int64_t value) {
        SaveManager::SaveField("VARI_REREDARHCHS", stage);
        SaveManager::SaveField("VARI_REREDARHCHV", value);
        Enter();
    }
};

TEST_F(HappinessRoadTest, TheConfigurationReplacesACafesRoadAndItsPrizes) {
    Restart(SHORT_ROAD);
    Enter();
    EXPECT_EQ(Happiness()._pMaxHappinesStage(), 3);
    // Stage 9 lies beyond a road of three, and the amount of the last stage is given for it.
    EXPECT_EQ(Happiness().GetAmountToReachStage(9), 5'000'000'000);
    for (const int item : {61, 118}) EXPECT_TRUE(HappinessController::IsRewardItem(static_cast<EInventoryItem>(item)));
    EXPECT_FALSE(HappinessController::IsRewardItem(EInventoryItem::BEER));
    EXPECT_TRUE(HappinessController::IsRewardItem(ECafe::MEXICAN));
    EXPECT_FALSE(HappinessController::IsRewardItem(ECafe::GOLDEN_DRAGON));
    // The short road counts for the first café alone; this one keeps its built-in road of 11
    // stages.
    Enter(ECafe::GOLDEN_DRAGON);
    EXPECT_EQ(Happiness()._pMaxHappinesStage(), 11);
}

TEST_F(HappinessRoadTest, ARoadThatCannotBePlayedIsRefused) {
    // Each entry is a road of a single stage with one defect, such as a missing or negative amount
    // or an unknown id. One defect refuses the whole road, is logged once, and leaves the built-in
    // 11 stages in force.
    for (const std::string stage :
         {R"("AmountFree": 5)", R"("Happiness": "many")", R"("Happiness": 5, "AmountFree": -5)",
          R"("Happiness": 5, "RewardId": 4)", R"("Happiness": 5, "RewardId": 2, "SubId": 9999)",
          R"("Happiness": 5, "RewardId": 3, "SubId": 17)", R"("Happiness": 5, "ItemVipId": -7)"}) {
        Restart(R"("HappinessDedoDuzizir": [{)" + stage + "}]");
        Enter();
        EXPECT_EQ(log.Count(Log::Level::ERROR, "cannot be played"), 1) << stage;
        log.Clear();
        EXPECT_EQ(Happiness()._pMaxHappinesStage(), 11) << stage;
    }
}

TEST_F(HappinessRoadTest, AFreeClaimMovesOnAndVipRewardsWait) {
    EnterAt(1, 25);
    // With stage 1 filled, stage 0 is already behind the player and stage 2 is not reached yet, so
    // neither can be claimed this way.
    EXPECT_FALSE(Happiness().AttemptRewardClaim(0, FREE));
    EXPECT_FALSE(Happiness().AttemptRewardClaim(2, VIP));
    EXPECT_TRUE(Happiness().AttemptRewardClaim(1, FREE));
    EXPECT_FALSE(Happiness().AttemptRewardClaim(1, FREE));
    // The claim moved from index 1 to index 2, which is reported as 3, and the value begins again
    // at 0.
    EXPECT_EQ(Happiness()._pCurrentHappinessStage(), 3);
    EXPECT_EQ(Happiness()._pCurrentHappinessValue(), 0);
    EXPECT_FALSE(Happiness().AttemptRewardClaim(2, VIP));
    EXPECT_TRUE(Happiness().AttemptRewardClaim(1, VIP));

    Enter();
    EXPECT_FALSE(Happiness().AttemptRewardClaim(1, VIP));
    // The VIP reward of stage 0 was passed over long ago and can still be had after coming back.
    EXPECT_TRUE(Happiness().AttemptRewardClaim(0, VIP));
    Leave();
    // Claims are saved in the order they were made, not sorted by stage.
    EXPECT_EQ(Saved("VARI_REREDARHCCRV"), "1|0");
}

TEST_F(HappinessRoadTest, ComingBackToAFullLastStageGivesNoSecondVipReward) {
    SaveManager::SaveField("VARI_REREDARHCVFR", true);
    // Stage 12 is past the end of the built-in road, and the player lands on its last stage, index
    // 10.
    EnterAt(12, 700);
    EXPECT_TRUE(Happiness().AttemptRewardClaim(10, VIP));
    Enter();
    EXPECT_FALSE(Happiness().IsRewardAvailableToClaim(10, VIP));
    EXPECT_TRUE(Happiness().AttemptRewardClaim(10, FREE));
    // The free reward of the last stage is handed out without being remembered as claimed, unlike
    // the VIP one, which is given once.
    EXPECT_FALSE(Happiness().HasClaimedReward(10, FREE));
}

TEST_F(HappinessRoadTest, AWonCafeIsUnlockedAtTheNextStartAndAwaitsTheMapOnlyOnce) {
    Restart(SHORT_ROAD);
    // Six points are just what stage 1 of the short road asks for.
    EnterAt(1, 6);
    EXPECT_FALSE(GameController::IsCafeUnlocked(ECafe::MEXICAN));
    EXPECT_TRUE(Happiness().AttemptRewardClaim(1, FREE));
    HappinessController::_pCafeAwaitingUnlock(ECafe::MEXICAN);
    Restart(SHORT_ROAD);
    Enter();
    EXPECT_TRUE(GameController::IsCafeUnlocked(ECafe::MEXICAN));
    EXPECT_TRUE(HappinessController::_pIsCafeAwaitingUnlock());

    Restart(SHORT_ROAD);
    // The setter works on the save alone. If the claimed stage put the café back in waiting when
    // the road is loaded, the map would unpack it at each start.
    HappinessController::_pCafeAwaitingUnlock(ECafe::NULL_);  // as the map does, without a controller
    Enter();
    EXPECT_FALSE(HappinessController::_pIsCafeAwaitingUnlock());
}

TEST_F(HappinessRoadTest, OldAndDamagedSavesAreTakenOver) {
    // The old fields carry no café name. They are moved to the first café's fields and win over
    // the damaged -4 planted there: index 2 is reported as stage 3.
    SaveManager::SaveField("HCHS", 2);
    // The empty part, the x and the second 0 are dropped, which leaves 0|1.
    SaveManager::SaveField("HCCR", "0||x|1|0");
    SaveManager::SaveField("HCCWTU", 77);
    EnterAt(-4, -9);
    EXPECT_FALSE(SaveManager::HasKey("HCHS"));
    EXPECT_EQ(Saved("VARI_REREDARHCCR"), "0|1");
    EXPECT_EQ(Happiness()._pCurrentHappinessStage(), 3);
    EXPECT_EQ(Happiness()._pCurrentHappinessValue(), 0);
    EXPECT_FALSE(HappinessController::_pIsCafeAwaitingUnlock());
}

}  // namespace
