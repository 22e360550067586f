/*
 * Feeds hand-written JSON sections to clones of the game-data assets and checks which values are
 * taken over, which are refused and what the getters then return. A Process call applies a
 * section, and the fields, the getters or the log are read afterwards. The untouched asset serves
 * as the yardstick for what a refused value must leave in place. Several tests apply more than one
 * section to the same object, so the order of calls inside them matters.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "flow/TimedEventController.h"
#include "gamedata/BoostData.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/GameData.h"
#include "gamedata/IAPBundle.h"
#include "gamedata/TableUpgradeCosts.h"
#include "platform/io/Json.h"
#include "platform/scene/Resources.h"
#include "tests/support/BareRun.h"

using GameDefines::EAreaUpgradeType;
using GameDefines::EBoostType;
using GameDefines::EInventoryItem;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class RemoteSectionsTest : public BareRun {
protected:
    template <class T>
    static T& CopyOf(std::string_view asset) {
        // Writing into the asset itself would also change what the tests compare against, so the
        // changes go into a clone.
        return *Resources::Clone(*Resources::Asset<T>(asset));
    }
    // The value is pasted in as raw JSON, so a string has to bring its own quotes. The doubled
    // braces are how fmt writes a single one, and the result is an array with one entry.
    static Json Entry(std::string_view key, std::string_view value) {
        return Json::Parse(fmt::format(R"([{{"Key": "{}", "Value": {}}}])", key, value));
    }

    const GameData& shipped = *Resources::Asset<GameData>("game-data");
    GameData& data = CopyOf<GameData>("game-data");
};

TEST_F(RemoteSectionsTest, SoundValuesReachTheirFieldsInTheCopyOnly) {
    // One section carries ids for several receivers. Each Process call must pick out its own and
    // pass over the others without logging a problem. The value 4.9 ends up as 4 in a whole-number
    // field, so the fraction is cut off, not rounded.
    const Json section = Json::Parse(R"([{"Key": "GD_SM", "Value": 77}, {"Key": "R_MNE", "Value": 4.9},
        {"Key": "F_UHF", "Value": false}, {"Key": "OE_OEAM", "Value": 5}, {"Key": "IPTT_IFT", "Value": 45},
        {"Key": "AD_TBAA", "Value": 30}, {"Key": "BDFG_FGA", "Value": 9}, {"Key": "IPTT_IMPS", "Value": -1}])");
    // The result tells whether a field changed, not whether the section could be read. That is why
    // the same section yields false when it is applied again.
    EXPECT_TRUE(data.ProcessGameDataJson(section));
    EXPECT_EQ(data._pStartMoney(), 77);
    EXPECT_EQ(data._pMaxNumEnergy(), 4);
    EXPECT_FALSE(data._pUseHappinessSystem());
    EXPECT_NE(data._pOfflineEarningsAdMultiplier(), 5) << "that id belongs to another section";
    EXPECT_FALSE(data.ProcessGameDataJson(section)) << "nothing changes the second time";
    EXPECT_NE(shipped._pStartMoney(), 77);

    data.ProcessRewardAdsDataJson(section);
    data.ProcessInterstitialAdsDataJson(section);
    EXPECT_EQ(data._pOfflineEarningsAdMultiplier(), 5);
    EXPECT_EQ(data._pInterstitialCooldown(), 45);
    EXPECT_EQ(data._pInterstitialMaxPerSession(), -1) << "no limit";

    BoostData& boosts = CopyOf<BoostData>("boost-data");
    EXPECT_TRUE(boosts.ProcessRewardsAdsDataJson(section));
    EXPECT_EQ(boosts._pTimeBetweenTabsAppearing(), 30);
    EXPECT_EQ(boosts._pFreeGoldAmount(), 9);
    EXPECT_THAT(log.Problems(), IsEmpty());
}

TEST_F(RemoteSectionsTest, UnsoundValuesAreRefused) {
    // A case without a complaint stands for a value that is passed over silently: a string or
    // number of the wrong type, or an id in the wrong case. The other cases have the right type
    // but lie out of range, and the one error they cause must name the field.
    const struct {
        std::string_view key, value, complaint;
    } cases[] = {
        {"GD_SM", "\"77\"", ""},
        {"gd_sm", "77", ""},
        {"F_UHF", "0", ""},
        {"MU_MBUC", "-1", "_managementBaseUpgradeCost"},
        {"MU_MUCM", "0", "_managementUpgradeCostMultiplier"},
        {"T_TUCM", "1e300", "_tableUpgradeCostMultiplier"},
        {"R_RT", "-480", "_researchTime"},
        {"R_ERT", "0", "_energyRechargeTime"},
        {"H_TBA", "-3", "_timeAngry"},
        {"SR_FSSA", "1000000", "_foodStoreInitAmount"},
        {"SR_DSMA", "1001", "_drinkStoreMaxAmount"},
    };
    for (const auto& c : cases) {
        // The log gathers messages across the loop, so without this the count of one case would
        // include those of the cases before it.
        log.Clear();
        EXPECT_FALSE(data.ProcessGameDataJson(Entry(c.key, c.value))) << c.key;
        EXPECT_EQ(log.Count(Log::Level::ERROR, c.complaint), c.complaint.empty() ? 0 : 1) << c.key;
    }
}

TEST_F(RemoteSectionsTest, ListsLeaveOutUnknownNames) {
    // Commas, semicolons, bars and spaces all separate names here, and lower case is accepted. The
    // unknown name is logged and left out while the names after it are still read.
    EXPECT_TRUE(data.ProcessRewardAdsDataJson(Entry("MT_TAP", R"("FOOD_FRENZY, free_gold; nap|FREE_MONEY")")));
    EXPECT_THAT(data._pToastAdPlacements(),
                ElementsAre(EBoostType::FOOD_FRENZY, EBoostType::FREE_GOLD, EBoostType::FREE_MONEY));
    EXPECT_THAT(log.Problems(), HasSubstr("Unexpected ad placement string:  nap"));

    using Module = FtueModuleBase::EModuleType;
    data.ProcessFTUEDataJson(Entry("FTUE_DM", R"("research,NO_SUCH")"));
    EXPECT_TRUE(data.IsFTUEModuleDisabled(Module::RESEARCH));
    EXPECT_FALSE(data.IsFTUEModuleDisabled(Module::PURCHASE_TABLE));
    // A new list replaces the earlier one instead of adding to it, so RESEARCH is enabled again.
    data.ProcessFTUEDataJson(Entry("FTUE_DM", R"("")"));
    EXPECT_FALSE(data.IsFTUEModuleDisabled(Module::RESEARCH));
    EXPECT_FALSE(data.IsFTUEModuleDisabled(Module::PURCHASE_TABLE));
}

TEST_F(RemoteSectionsTest, BrokenElementsKeepTheShippedEntries) {
    // The position in the array is the index of the interval it sets, so a bad element must not
    // shift those after it. Here 9 goes to index 0 and 0.5 to index 4, the number, the empty
    // object and the zero leave 1 to 3 as shipped, and index 5 has no place among the five.
    data.ProcessAttractCustomerIntervalsJson(
        Json::Parse(R"([{"Interval": 9}, 3, {}, {"Interval": 0}, {"Interval": 0.5}, {"Interval": 1}])"));
    const std::vector<float>& usual = shipped._pAttractIntervals();
    EXPECT_THAT(data._pAttractIntervals(), ElementsAre(9, usual[1], usual[2], usual[3], 0.5));
    EXPECT_THAT(log.Problems(), HasSubstr("ProcessAttractCustomerIntervalElementJson: Unexpected data type: Int"));
    EXPECT_THAT(log.Problems(), HasSubstr("index out of range: 5 (size=5)"));

    // Fields are judged one by one: the cost in the second element is taken although the interval
    // beside it is refused.
    data.ProcessFoodStoreRoomJson(Json::Parse(R"([7, {"Cost_Money": 123, "Delivery_Interval": -1}])"));
    // A negative level counts as level 0, and the price asked for a level is that of the step to
    // the next one, so 123 comes from the entry at index 1.
    EXPECT_EQ(data.GetFoodStoreUpgradeCostMoney(-3), 123);
    EXPECT_EQ(data.GetFoodStoreDeliveySpeed(1), shipped.GetFoodStoreDeliveySpeed(1));
    EXPECT_EQ(data.GetDrinkStoreUpgradeCostMoney(0), shipped.GetDrinkStoreUpgradeCostMoney(0));
    // Past the last level there is nothing left to buy, which is reported as -1, while the
    // delivery speed still has to be a usable positive number.
    EXPECT_EQ(data.GetFoodStoreUpgradeCostMoney(9), -1);
    EXPECT_GT(data.GetFoodStoreDeliveySpeed(9), 0);

    // Three costs make the levels 0 to 2, hence a top level of 2. The two elements that follow are
    // only logged.
    data.ProcessCafeTableDataJson(Json::Parse(R"([{"UpgradeCosts": [0, 5, 6]}, {}, "x"])"));
    EXPECT_EQ(data.GetAreaUpgradeMaxLevel(EAreaUpgradeType::SEAT), 2);
    EXPECT_THAT(log.Problems(), HasSubstr("ProcessCafeTableData: No UpgradeCosts data for table: 1"));
    EXPECT_THAT(log.Problems(), HasSubstr("ProcessCafeTableData: Unexpected tableData type: String"));
}

TEST_F(RemoteSectionsTest, NoLevelOfATrackBecomesFree) {
    // A refused cost falls back on the old one at the same index. In the third case 10 and 20 stay
    // and 30 is appended. In the fourth, index 4 has no old cost to fall back on, so the track
    // ends there and the 5 behind it is dropped too.
    const struct {
        std::string_view costs;
        std::vector<double> expected;
    } cases[] = {
        {"[0, 50, 500]", {0, 50, 500}},
        {"[0, 50]", {0, 50}},
        {R"([0, "50", -1, 30])", {0, 10, 20, 30}},
        {R"([0, 1, 2, 3, "4", 5])", {0, 1, 2, 3}},
        {"[]", {0, 10, 20}},
        {"7", {0, 10, 20}},
    };
    for (const auto& c : cases) {
        // Each case first restores the same three costs, since the fallback depends on what the
        // track held before.
        for (const std::string_view costs : {std::string_view("[0, 10, 20]"), c.costs})
            data.ProcessAreaUpgradeCostsJson(
                Json::Parse(fmt::format(R"([{{"UpgradeType": "Attract", "UpgradeCosts": {}}}])", costs)));
        EXPECT_EQ(data._pAttractUpgrades()._pValues(), c.expected) << c.costs;
    }

    // These costs have a fixed number of places: 5 is taken, -6 leaves the 2, and 7 finds no
    // place.
    TableUpgradeCosts fixed{{1, 2}};
    EXPECT_TRUE(fixed.ProcessCostData("costs", Json::Parse("[5, -6, 7]")));
    EXPECT_THAT(fixed._pCosts(), ElementsAre(5, 2));
}

TEST_F(RemoteSectionsTest, TimesFallAndTheManagersSpeedRisesWithTheLevel) {
    data.ProcessGameDataJson(Json::Parse(R"([{"Key": "T_TESMIN", "Value": 5}, {"Key": "T_TESMAX", "Value": 100},
        {"Key": "MU_MMSMIN", "Value": 1}, {"Key": "MU_MMSMAX", "Value": 3}])"));
    EXPECT_EQ(data.GetTableEatSpeed(-1), 100);
    // The time falls by 0.2 a level, so level 473 gives 100 - 473 * 0.2 = 5.4. From level 474 on
    // the minimum itself is returned, and levels below 0 give the maximum.
    EXPECT_FLOAT_EQ(data.GetTableEatSpeed(473), 5.4f);
    EXPECT_EQ(data.GetTableEatSpeed(474), 5);
    EXPECT_EQ(data.GetTableEatSpeed(9999), 5);
    // The speed climbs from 1 to 3 by 0.02 a level, so level 25 gives 1 + 25 * 0.02 = 1.5. Level
    // 99 already gives the full 3.
    EXPECT_FLOAT_EQ(data.GetManagerMoveSpeed(25), 1.5f);
    EXPECT_EQ(data.GetManagerMoveSpeed(99), 3);
}

TEST_F(RemoteSectionsTest, ABundleKeepsItsItemsUntilTheSectionNamesSome) {
    IAPBundle& bundle = CopyOf<IAPBundle>("BUNDLE_XMAS");
    const std::vector<EInventoryItem> authored = bundle._pInventoryItems();
    EXPECT_TRUE(bundle.ProcessRemoteConfigData("BFO_GV", 999));
    EXPECT_EQ(bundle._pGold(), 999);
    EXPECT_EQ(bundle._pInventoryItems(), authored);

    bundle.ProcessRemoteConfigData("BFO_INV4", 85);
    bundle.ProcessRemoteConfigData("BFO_INV3", 84);
    bundle.ProcessRemoteConfigData("BFO_INV2", "61");
    bundle.ProcessRemoteConfigData("BFO_INV1", 60);
    // The whole list is compared in order, so no authored item may remain beside these two.
    EXPECT_THAT(bundle._pInventoryItems(), ElementsAre(EInventoryItem::TABLE_BASIC, EInventoryItem::FLOOR_BRICK));
}

TEST_F(RemoteSectionsTest, AnOffersEndDateSetsItsCountdown) {
    IAPBundle& bundle = CopyOf<IAPBundle>("BUNDLE_XMAS");
    bundle.ProcessRemoteConfigData("BFO_ED", (device.now + TimeSpan::FromHours(1)).ToIso());
    // An unreadable date leaves the countdown from the call before: one hour left, measured
    // against 3600 seconds, gives 1.
    bundle.ProcessRemoteConfigData("BFO_ED", "soon");
    EXPECT_EQ(TimedEventController::GetTimedEventNormalised("BUNDLE_XMAS", 3600), 1);

    bundle.ProcessRemoteConfigData("BFO_ED", "2020-01-23 23:59");
    EXPECT_FALSE(TimedEventController::HasEventId("BUNDLE_XMAS"));
    EXPECT_EQ(bundle._pExpiryTimeSecs(), 0);
}

TEST_F(RemoteSectionsTest, AnItemTakesOnlyExactUnlockTypes) {
    // A new, blank item is used instead of a clone, so its name shows the placeholder for a text
    // that was never set.
    CafeMenuItem& item = *Resources::NewAsset<CafeMenuItem>("soup");
    item.ProcessData(Json::Parse(R"({"Type": "AD", "Gold_Cost": 12})"));
    // Both fields are refused here, so the type and the cost from the first call must survive.
    item.ProcessData(Json::Parse(R"({"Type": "gacha", "Gold_Cost": -1})"));
    EXPECT_EQ(item._pUnlockType(), GameDefines::EUnlockType::AD);
    EXPECT_EQ(item._pHardCurrencyCost(), 12);
    EXPECT_EQ(item.GetLocalisedMenuItemName(), "NODE_NOT_SET - ");
}

}  // namespace
