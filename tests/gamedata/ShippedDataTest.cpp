/*
 * Runs the game with the data it ships and checks that items, cafes, screens, prices and bundles
 * fit together. Most tests walk through an enum or a list of assets and compare it with another
 * source, such as the remote sections or the menus of the cafes. The fixture starts a game on a
 * test device, and its helpers run the app until the remote data is ready before they read a
 * section. Tests that need a cafe or the map move the game there first.
 */
#include <gmock/gmock.h>

#include <map>
#include <set>

#include "economy/currency/CurrencyController.h"
#include "economy/happiness/RemoteRoad.h"
#include "flow/GameController.h"
#include "flow/map/CafeOnMap.h"
#include "gamedata/CafeData.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/IAPBundle.h"
#include "online/RemoteConfigFacade.h"
#include "online/TruskBuildInfo.h"
#include "persistence/SaveManager.h"
#include "platform/object/ClassRegistry.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "screens/hud/map/CafePin.h"
#include "services/ads/InterstitialAdController.h"
#include "tests/support/GameRun.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenHelper.h"

using namespace GameDefines;
using testing::HasSubstr;
using testing::Not;
using TovixEngine::BaaS::RemoteConfigFacade;

namespace {

class ShippedDataTest : public testing::Test {
protected:
    Json Section(std::string_view name) {
        // The sections are there only once the config data is ready, so the app has to run until
        // then before the instance is asked.
        game.app.RunUntil(RemoteConfigFacade::_pIsConfigDataReady);
        return RemoteConfigFacade::_pInstance()->GetConfigDataSection(name);
    }
    // A multiset keeps duplicates, so an item handed out in two places is counted twice and can be
    // told from one that is given once.
    std::multiset<int> ItemsGivenAsRewards() {
        std::multiset<int> items;
        for (const Json& entry : Section("InteriorDesignItems").Elements()) items.insert(entry["ItemId"].AsInt());
        for (const char* road : {"HappinessDedoDuzizir", "HappinessChinese", "HappinessMexican", "HappinessLapLand"}) {
            for (const Json& stage : Section(road).Elements()) {
                items.insert(stage["ItemVipId"].AsInt());
                // The SubId is an item number only when the reward is an inventory item.
                // Collecting it for other rewards would count numbers that mean something else.
                if (stage["RewardId"].AsInt() == static_cast<int>(EHappinessReward::INVENTORY_ITEM))
                    items.insert(stage["SubId"].AsInt());
            }
        }
        return items;
    }

    // The device must be declared before the game, because the game is built with it and members
    // are built in the order of their declaration. It is also destroyed after the game for the
    // same reason.
    TestDevice device;
    // The build info set here carries the end of the season that the test about the season looks
    // for in the remote sections.
    GameRun game{device, {540, 960}, [] { TruskBuildInfo::Initialize("SEASON_END=2031-01-02 23:59"); }};
};

TEST_F(ShippedDataTest, EveryItemHasItsTextsItsIconAndOneWayToGetIt) {
    const std::multiset<int> rewards = ItemsGivenAsRewards();
    std::set<std::string> dishNames;
    // The first member of the enum is left out, so an asset is demanded only of those that follow.
    for (const auto& [text, number] : TableOf<EInventoryItem>().Members().subspan(1)) {
        SCOPED_TRACE(text);
        const Ref<InventoryItemBase> item = Resources::Asset<InventoryItemBase>(text);
        // The checks below go through the pointer, so the test has to stop here when an item has
        // no asset.
        ASSERT_TRUE(item);
        EXPECT_EQ(EnumText(item->_pItemType()), text);
        // Name and description are joined so that one check finds the placeholder in either of
        // them.
        EXPECT_THAT(item->GetLocalisedMenuItemName() + item->GetLocalisedMenuItemDesc(),
                    Not(HasSubstr("NODE_NOT_SET")));
        EXPECT_TRUE(item->_pIcon());
        // Such an item counts as researchable, but is never drawn.
        const bool isGivenOnly = item->_pUnlockType() == EUnlockType::DEFAULT && !item->_pIsStartUnlocked();
        // An item that can only be given must appear among the rewards exactly once; with none it
        // could never be had. An item that is unlocked in another way must not appear there at
        // all.
        EXPECT_EQ(rewards.count(number), isGivenOnly ? 1u : 0u);
        // The cast gives null for items that are not dishes, and those skip the checks on the
        // prefab and the name.
        if (const Ref<CafeMenuItem> dish = item.As<CafeMenuItem>()) {
            EXPECT_TRUE(dish->_pFoodPrefab());
            EXPECT_TRUE(dishNames.insert(dish->_pName()).second) << "dishes are pooled by name";
        }
    }
}

TEST_F(ShippedDataTest, EveryCafeCanStartFromNothingAndHasNoFreeUpgrade) {
    using enum EAreaUpgradeType;
    ASSERT_EQ(GameController::_pInstance()->_pAllCafeData().size(), GlobalDefines::CAFES.size());
    for (const Ref<CafeData>& cafe : GameController::_pInstance()->_pAllCafeData()) {
        SCOPED_TRACE(cafe->Name());
        // Seats at level 0 must already earn something, or a cafe with nothing bought could never
        // pay for its first upgrade.
        EXPECT_GT(cafe->GetUpgradeIncome(SEAT, 0), 0);
        for (const EAreaUpgradeType track : {SEAT, DECOR, CONDIMENT, LIGHTING, PLANTS}) {
            EXPECT_EQ(cafe->GetPurchaseCostMoney(track), 0);
            // GetMaxLevel acts as a count of levels here, so the last valid level is one less.
            const int top = cafe->GetMaxLevel(track) - 1;
            for (int level = 0; level <= top; ++level) {
                // Prices must be above zero on each level below the top and must not be on the top
                // one, where there is nothing left to buy.
                EXPECT_EQ(cafe->GetUpgradeCostMoney(track, level, EAreaType::TABLE) > 0, level < top);
                EXPECT_EQ(cafe->GetUpgradeCostGold(track, level, EAreaType::TABLE) > 0, level < top);
                // The next income is the gain of a step, not the new total. The loop includes the
                // top level, so the getters must also cope with being asked for the level after
                // it.
                EXPECT_EQ(cafe->GetUpgradeIncome(track, level) + cafe->GetNextUpgradeIncome(track, level),
                          cafe->GetUpgradeIncome(track, level + 1));
            }
        }
        // The set drops duplicates, so a cafe may start with several dishes, but they must cover
        // both food and drink and no third kind.
        std::set<EMenuItemType> owned;
        for (const Ref<CafeMenuItem>& dish : cafe->_pMenuData()) {
            if (dish->_pIsStartUnlocked()) owned.insert(dish->_pMenuType());
        }
        EXPECT_THAT(owned, testing::ElementsAre(EMenuItemType::FOOD, EMenuItemType::DRINK));
    }
}

TEST_F(ShippedDataTest, EveryDishIsOnTheMenuOfOneCafe) {
    // Starting this dish at 1 makes it pass while it is on no menu. Once a cafe lists it, the
    // count becomes 2 and the test fails until this entry is removed.
    std::map<std::string, int> menus = {{"CHOCOLATE_LOG", 1}};  // kept for another season
    for (const Ref<CafeData>& cafe : GameController::_pInstance()->_pAllCafeData()) {
        for (const Ref<CafeMenuItem>& dish : cafe->_pMenuData()) ++menus[EnumText(dish->_pItemType())];
    }
    for (const auto& item : TableOf<EInventoryItem>().Members().subspan(1)) {
        if (Resources::Asset<CafeMenuItem>(item.text)) {
            // Looking up a dish that no menu listed creates a count of 0, so a forgotten dish
            // fails just like one that is listed twice.
            EXPECT_EQ(menus[std::string(item.text)], 1) << item.text;
        }
    }
}

TEST_F(ShippedDataTest, NoTwoScreensHaveOneDepth) {
    std::map<int, std::string> screens;
    for (const std::string& name : Resources::Names(Resources::Kind::TEMPLATE)) {
        if (!name.starts_with("screens/Screen")) continue;
        const Ref<ScreenBase> screen = Resources::TemplateOf<ScreenBase>(name);
        ASSERT_TRUE(screen) << name;
        // When the depth is already taken, try_emplace leaves the first screen in the map and
        // returns its entry, so the message can name both screens.
        const auto [other, isFree] = screens.try_emplace(screen->_pDepth(), name);
        EXPECT_TRUE(isFree) << name << " and " << other->second << " both have _uiScreenDepth " << other->first;
    }
    // Without a lower bound, the test would pass with nothing checked if the name prefix ever
    // stopped matching.
    EXPECT_GT(screens.size(), 40u);
}

TEST_F(ShippedDataTest, EveryCafeHasItsPlaceOnTheGlobeItsPinAndItsRoad) {
    game.GoToCafe();
    for (const ECafe cafe : GlobalDefines::CAFES) EXPECT_TRUE(RemoteRoad::Read(cafe)) << EnumText(cafe);

    ScreenHelper::ShowLoadingScreenAndLoadScene("Map");
    ASSERT_TRUE(game.app.RunUntil([] { return Scenes::Active() == "Map"; }));
    std::vector<ECafe> pins, places;
    // The field is reached through the class registry by its name. The cast from the bare address
    // is unchecked, so it must be changed together with the type of _cafe.
    for (const Ref<CafePin>& pin : ObjectRegistry::FindAll<CafePin>(SceneObject::Which::ALL))
        pins.push_back(*static_cast<ECafe*>(ClassInfo::Of(*pin)->Field("_cafe")->address(pin.Get())));
    for (const Ref<CafeOnMap>& place : ObjectRegistry::FindAll<CafeOnMap>(SceneObject::Which::ALL))
        places.push_back(place->_pCafe());
    // Comparing whole lists in any order catches a missing cafe as well as one that appears twice.
    EXPECT_THAT(pins, testing::UnorderedElementsAreArray(GlobalDefines::CAFES));
    EXPECT_THAT(places, testing::UnorderedElementsAreArray(GlobalDefines::CAFES));
}

TEST_F(ShippedDataTest, AreaPricesComeFromTheGameDataAndTheCafesMultiplier) {
    using enum EAreaUpgradeType;
    // This is the game's own data object and not a clone, so the prices set below are the ones the
    // cafe reads.
    GameData& data = *GameController::_pGameData();
    data.ProcessAreaUpgradeCostsJson(Json::Parse(R"([{"UpgradeType": "ExtraChef", "UpgradeCosts": [0, 7, 8]},
        {"UpgradeType": "ExtraBarista", "UpgradeCosts": [0, 11]}, {"UpgradeType": "ExtraWaiter", "UpgradeCosts": [0, 13]}])"));
    data.ProcessDrinkStoreRoomJson(Json::Parse(R"([{}, {"Cost_Money": 17}])"));
    const CafeData& cafe = *CafeData::LoadCafeData(ECafe::GOLDEN_DRAGON);
    const int times = cafe._pCafeDataMultiplier();
    // The area picks the staff track: chefs for the kitchen, baristas for the bar, waiters for
    // management, and no price for tables. Level -5 counts as level 0 and costs the entry at index
    // 1, which is 7, while level 2 is the last and gives -1. Staff prices are scaled by the cafe's
    // multiplier, but the 17 of the store room is not.
    const struct {
        EAreaUpgradeType track;
        int level;
        EAreaType area;
        int expected;
    } cases[] = {
        {EXTRA_STAFF, -5, EAreaType::KITCHEN, 7 * times},
        {EXTRA_STAFF, 2, EAreaType::KITCHEN, -1},
        {EXTRA_STAFF, 0, EAreaType::BAR, 11 * times},
        {EXTRA_STAFF, 0, EAreaType::MANAGEMENT, 13 * times},
        {EXTRA_STAFF, 0, EAreaType::TABLE, 0},
        {STORE_ROOM, 0, EAreaType::BAR, 17},
        {INTERIOR_DESIGN, 0, EAreaType::TABLE, 0},
    };
    for (const auto& c : cases) EXPECT_EQ(cafe.GetUpgradeCostMoney(c.track, c.level, c.area), c.expected);
    // The gold price grows with the level: level 4 costs 4 + 1 = 5 times the base.
    EXPECT_EQ(cafe.GetUpgradeCostGold(ATTRACT, 4, EAreaType::BAR), 5 * cafe._pAttractGoldBaseUpgradeCost());
    // An index past the end of the menu gives the last dish.
    EXPECT_EQ(cafe.GetCafeMenuItem(99)->Name(), cafe._pMenuData().back()->Name());

    EXPECT_EQ(cafe._pName(), "Jade Lantern");
    // A name saved under this key takes the place of the shipped one, and the cafe object already
    // loaded must show it at once.
    SaveManager::SaveField("GOLDEN_DRAGONSKCN", "Wok On");
    EXPECT_EQ(cafe._pName(), "Wok On");
}

TEST_F(ShippedDataTest, TheSeasonEndsWhenTheBuildSays) {
    EXPECT_THAT(Section("GameData").ToJson(), HasSubstr(R"("LLC_ED","Value":"2031-01-02 23:59")"));
    EXPECT_THAT(Section("XmasBundle").ToJson(), HasSubstr("2031-01-02 23:59"));
}

TEST_F(ShippedDataTest, EveryProductHasABundleAndARestoredOneGivesNoGold) {
    for (const auto& product : TableOf<PurchaseFacadeBridge::EPurchaseItemId>().Members().subspan(1))
        EXPECT_EQ(EnumText(Resources::Asset<IAPBundle>(product.text)->_pId()), product.text);

    game.GoToCafe();
    const CurrencyController& currency = *CurrencyController::_pInstance();
    const double gold = currency._pGold();
    IAPBundle& bundle = *Resources::Asset<IAPBundle>("BUNDLE_MASTER_PACK");
    // The argument marks a purchase as restored: its lasting effect, the removal of ads, is
    // applied again, but the gold is not paid out a second time.
    bundle.Apply(true);
    EXPECT_TRUE(InterstitialAdController::_pIsAdsRemoved());
    EXPECT_EQ(currency._pGold(), gold);
    bundle.Apply(false);
    EXPECT_GE(currency._pGold(), gold + bundle._pGold());
}

}  // namespace
