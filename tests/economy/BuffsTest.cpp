/*
 * Checks how owned and timed buffs change earnings, the offline cap and the café's speed gauge.
 * Buffs reach the controller as owned modifiers, as timed events whose id joins the café's name
 * and the modifier's, or as remote values that are read at a start. The tests then compare the
 * resulting amounts, levels and saved text. Enter() has to come before any of this, since it loads
 * the café that the buffs apply to.
 */
#include <vector>

#include "economy/buffs/BuffModifier.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/buffs/CafeSpeedController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/TimedEventController.h"
#include "tests/economy/EconomyTest.h"

namespace {

using Buffs = BuffModifierController;
using Modifier = GameDefines::EBuffModifierType;
using Stream = GameDefines::ERevenueStream;

class BuffsTest : public EconomyTest {
protected:
    // Puts 100 through the buffs, so results read as percentages. NULL_ stands for the café that
    // is open, as the test of the cash boost shows.
    static double Buffed(GameDefines::ERevenueStream stream) {
        return Buffs::ApplyModifersToCurrencyValue(stream, 100, ECafe::NULL_);
    }
    static CafeSpeedController& Gauge() { return *CafeSpeedController::_pInstance(); }
};

TEST_F(BuffsTest, EachKindOfEarningsTakesItsOwnBuffs) {
    Enter();
    EXPECT_DOUBLE_EQ(Buffed(Stream::INGAME_EARNINGS), 110) << "the two first dishes";
    InventoryController::UnlockAll();
    double fullMenu = 100;
    // Only dishes that raise the café's income count, and their shares are added up, not
    // multiplied with each other.
    for (const Ref<CafeMenuItem>& dish : Menu()) {
        if (dish->_pBuffType() == GameDefines::EMenuItemBuffType::CAFE_INCOME) fullMenu += 100 * dish->_pBuffAmount();
    }
    const double withFiveStars = 2 * fullMenu;
    EXPECT_DOUBLE_EQ(Buffed(Stream::INGAME_EARNINGS), withFiveStars);
    for (const auto type : {Modifier::MOD_DOUBLE_INGAME_EARNINGS_FOREVER, Modifier::MOD_PLUS_50_EARNINGS,
                            Modifier::MOD_PLUS_200_EARNINGS})
        Buffs::AddBuffModifierByType(type);
    // The percentages are added first, 1 + 0.5 + 2 = 3.5, and the owned doubling multiplies that
    // sum. Multiplying them one by one would give 1.5 * 3 = 4.5 instead.
    EXPECT_DOUBLE_EQ(Buffed(Stream::INGAME_EARNINGS), withFiveStars * 2 * 3.5);
    EXPECT_EQ(Buffed(Stream::OFFLINE_EARNINGS), 100);
    Buffs::AddBuffModifierByType(Modifier::MOD_DOUBLE_OFFLINE_EARNINGS_FOREVER);
    EXPECT_EQ(Buffed(Stream::OFFLINE_EARNINGS), 200);
    EXPECT_EQ(Buffed(Stream::HARD_CURRENCY), 0);
}

TEST_F(BuffsTest, TheCashBoostCountsInItsCafeWhileItRuns) {
    Enter();
    // A boost that runs in another café must leave this one's earnings alone.
    Buffs::AddToEventModifier("MEXICANMOD_2X_CASH_BOOST", 60, 60);
    EXPECT_EQ(Buffed(Stream::OFFLINE_EARNINGS), 100);
    Buffs::AddToEventModifier("VARI_REREDARMOD_2X_CASH_BOOST", 2, 60);
    EXPECT_EQ(Buffed(Stream::OFFLINE_EARNINGS), 200);
    // The dishes' tenth and the boost multiply: 100 * 1.1 * 2.
    EXPECT_DOUBLE_EQ(Buffed(Stream::INGAME_EARNINGS), 220);
    app->RunFor(2.5);
    // Starts at -1 to show that the call writes 0 even when it returns false.
    float seconds = -1;
    EXPECT_FALSE(Buffs::TryGetEventModifierRemainingTime("VARI_REREDARMOD_2X_CASH_BOOST", seconds));
    EXPECT_EQ(seconds, 0);
    EXPECT_EQ(Buffed(Stream::OFFLINE_EARNINGS), 100);
}

TEST_F(BuffsTest, TheOfflineCapGrowsByTheCafesUpgradesAndOwnedHours) {
    Enter();
    Buffs::SetManagementOfflineEarningsCapModLevel(ECafe::MEXICAN, 2);
    Buffs::AddBuffModifierByType(Modifier::MOD_PLUS_1_HOUR_OFFLINE_EARNINGS_CAP);
    Buffs::AddBuffModifierByType(Modifier::MOD_PLUS_8_HOUR_OFFLINE_EARNINGS_CAP);
    // The owned hours, 1 + 8, count in every café; the two management levels add two more hours in
    // the Mexican one only.
    EXPECT_EQ(Buffs::ApplyModifersToOfflineEarningsCap(10, ECafe::VARI_REREDAR), 10 + 9 * 3600);
    EXPECT_EQ(Buffs::ApplyModifersToOfflineEarningsCap(10, ECafe::MEXICAN), 10 + 11 * 3600);
}

TEST_F(BuffsTest, OwnedModifiersAreKeptOnceAndUnknownOnesDropped) {
    // The list is joined with "~". FOO names no modifier and must be gone from the save at the
    // end.
    SaveManager::SaveField("BUFF_MODIFERS_", "MOD_RENAME_CAFE~FOO");
    Enter();
    int grants = 0;
    Buffs::_OnApplyBuffModifier->Add(Gauge(), [&](auto) { ++grants; });
    Buffs::AddBuffModifierByType(Modifier::MOD_REMOVE_ADS);
    Buffs::AddBuffModifierByType(Modifier::MOD_REMOVE_ADS);
    // The event is raised for both grants, although the modifier is stored once.
    EXPECT_EQ(grants, 2);
    Restart();
    Enter();
    EXPECT_EQ(Saved("BUFF_MODIFERS_"), "MOD_RENAME_CAFE~MOD_REMOVE_ADS");
    EXPECT_TRUE(Buffs::IsBuffModifierActive(Modifier::MOD_REMOVE_ADS));
}

TEST_F(BuffsTest, RemoteValuesTuneTheCopiesUnlessTheyAreAbsurd) {
    // Values that are no number, negative or far too large are passed over, and the modifier keeps
    // the value it was shipped with. One bad field does not stop the others: the multiplier 3 is
    // taken although the duration beside it is "long".
    Restart(R"("RewardedAdverts": [{"Key": "RT_IPAW", "Value": 60}, {"Key": "RT_MD", "Value": 50},
        {"Key": "BDFSB_M", "Value": 3}, {"Key": "BDFSB_D", "Value": "long"},
        {"Key": "BDFF_D", "Value": -1}, {"Key": "BDFF_M", "Value": 1e300}])");
    Enter();
    EXPECT_EQ(Buffs::GetModifier(Modifier::MOD_2X_CASH_BOOST)->_pMax(), 60);
    // The remote values go into the controller's copy, so the asset keeps its own numbers.
    EXPECT_EQ(Resources::Asset<BuffModifier>("buff-cash-boost")->_pDuration(), 600);
    EXPECT_EQ(Buffs::GetBuffMultiplier(Modifier::MOD_MOVEMENT_SPEED_BOOST), 3);
    EXPECT_EQ(Buffs::GetModifier(Modifier::MOD_MOVEMENT_SPEED_BOOST)->_pDuration(), 120);
    EXPECT_EQ(Buffs::GetModifier(Modifier::MOD_FEEDING_FRENZY)->_pDuration(), 180);
    EXPECT_EQ(Buffs::GetBuffMultiplier(Modifier::MOD_FEEDING_FRENZY), 2);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "MOD_FEEDING_FRENZY-"), 2);
    // The fixture fails on error lines, so the two expected ones are cleared once they are
    // counted.
    log.Clear();
}

TEST_F(BuffsTest, TapsChargeTheGaugeUpToItsTop) {
    Enter();
    // The charge adds up to 4.5, 5, 14.5, 15 and 24 seconds. The pairs at 4.5 and 5 and at 14.5
    // and 15 sit on both sides of a step.
    for (const auto& [seconds, level] : {std::pair(4.5f, 1), {0.5f, 2}, {9.5f, 3}, {0.5f, 4}, {9.0f, 4}}) {
        Gauge().OnBoostCafeSpeed(seconds);
        EXPECT_EQ(Gauge()._pCafeSpeedLevel(), level);
    }
    EXPECT_EQ(Gauge()._pEventTimeNormalised(), 1);
    app->RunFor(16.5);
    std::string text;
    EXPECT_TRUE(Gauge().TryGetTimeRemainingFormatted(text));
    // The last tap went over the top and the excess was lost: a charge of 24 would still have 7.5
    // seconds left here.
    EXPECT_TRUE(text.starts_with("04")) << text;
}

TEST_F(BuffsTest, RushHourHoldsTheGaugeAndLeavesItFull) {
    Enter();
    std::vector<int> levels;
    std::vector<bool> rushHour;
    CafeSpeedController::_OnCafeSpeedChange->Add(Gauge(), [&](int level) { levels.push_back(level); });
    CafeSpeedController::_OnRushHourModifier->Add(Gauge(), [&](bool isOn) { rushHour.push_back(isOn); });
    Buffs::AddToEventModifier("VARI_REREDARMOD_RUSH_HOUR", 10, 10);
    // Four seconds after the rush hour's end the gauge has started to drain but is still on level
    // 4, so no further change has been reported.
    app->RunFor(14);
    EXPECT_EQ(levels, std::vector{4});
    app->RunFor(17);
    // Each level is reported once on the way down, and the empty gauge then removes its timed
    // event.
    EXPECT_EQ(levels, (std::vector{4, 3, 2, 1, 0}));
    EXPECT_EQ(rushHour, (std::vector{true, false}));
    EXPECT_FALSE(TimedEventController::HasEventId("VARI_REREDARCAFE_SPEED"));
}

}  // namespace
