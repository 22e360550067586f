/*
 * Plays through the life of a cafe's tables on a running game: buying and levelling places,
 * upgrading their furniture, opening zones, tapping and reloading. Tests act through Place() and
 * Cafe(), then compare prices, shown models, raised events and saved keys. Game data, save data
 * and the static events are state shared with the game, so a formula set through Formula() counts
 * for the calculations that follow, and Restart() shows what survives in the save.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <string>
#include <vector>

#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/bubbles/Popup.h"
#include "cafe/tables/Table.h"
#include "cafe/tables/TableItem.h"
#include "cafe/tables/TableZone.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/GameData.h"
#include "persistence/SaveManager.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/ui/Image.h"
#include "platform/walking/WalkingGround.h"
#include "platform/world/Camera.h"
#include "platform/world/ModelRenderer.h"
#include "screens/hud/panels/CafeUpgradePanel.h"
#include "tests/support/OpenCafeTest.h"
#include "tutorial/FtueController.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

using Track = GameDefines::EAreaUpgradeType;
using GameDefines::EInventoryItem;

/// The furniture and markers of a place, without its guests.
std::vector<std::string> ModelsShown(const Tile& place) {
    // A model that is used twice is listed twice, which lets the tests count chairs.
    std::vector<std::string> models;
    for (const auto& renderer : place.Object().GetAllBelow<ModelRenderer>()) models.push_back(renderer->ModelName());
    return models;
}

// Only raises a level, and the target must be within reach: a table at 474 stays there whatever
// LevelUp does, so a higher target would loop forever.
void LevelUpTo(CafeAreaBase& area, int level) {
    while (area._pLevel() < level) area.LevelUp();
}

class TileTest : public OpenCafeTest {
protected:
    // Gives a reference into the game data itself, so assigning to it changes the formula that
    // tables use from then on.
    static std::string& Formula(std::string_view name) {
        return Field<std::string>(*GameController::_pGameData(), name);
    }
};

TEST_F(TileTest, APlaceShowsWhatWasBoughtForIt) {
    Tile& place = Place(1);
    EXPECT_THAT(ModelsShown(place), UnorderedElementsAre("place-free", "place-marker"));
    const Ref<SceneObject> dish = place.Object().Find("Menu/Card/Dish");
    EXPECT_FALSE(dish->IsActive());
    // The first LevelUp on a free place is its purchase: the marker models give way to a table
    // with one chair, and the dish on the menu card appears.
    place.LevelUp();
    EXPECT_TRUE(dish->IsActive());
    EXPECT_EQ(dish->Get<Image>()->GetSprite(), place._pMenuItem()->_pIcon());
    EXPECT_THAT(ModelsShown(place), UnorderedElementsAre("table-basic", "chair-basic"));
    EXPECT_EQ(place._pIncome(), 10);

    // Two kinds of track are mixed here. The seat upgrade adds a second chair-basic beside the
    // first, while the second decor upgrade leaves only decor-2, because a higher tier replaces
    // the model of the lower one.
    for (const Track track :
         {Track::SEAT, Track::DECOR, Track::DECOR, Track::CONDIMENT, Track::PLANTS, Track::LIGHTING})
        place.UpgradeAreaItem(track);
    EXPECT_THAT(ModelsShown(place), UnorderedElementsAre("table-basic", "chair-basic", "chair-basic", "decor-2",
                                                         "cutlery-1", "plants-1", "lighting-1"));
    EXPECT_EQ(place._pIncome(), 287);
    EXPECT_EQ(place.GetAreaItemUpgradeCostMoney(Track::CONDIMENT), 3400);
    EXPECT_EQ(place.GetAreaItemUpgradeGoldCost(Track::CONDIMENT), 15);
    EXPECT_FLOAT_EQ(place.GetTotalProgressNormalised(), 11 / 24.0f);
}

TEST_F(TileTest, TablesAreNumberedAndPricedInTheOrderOfPurchase) {
    // All three handlers write into one list, so that the order between different events can be
    // checked and not just their number.
    std::vector<std::string> events;
    Tile::_OnTilePurchase->Add(Cafe(), [&] { events.push_back("purchase"); });
    Tile::_OnLevelChanged->Add(Cafe(), [&] { events.push_back("level"); });
    Tile::_OnAreaUpgrade->Add(Cafe(), [&] { events.push_back("upgrade"); });
    std::vector<int> counts;
    // The total is read inside the handler, which proves that the new table is already counted
    // when the event is raised. The second LevelUp of place 3 adds no entry, since it buys
    // nothing.
    GameController::_OnTablePurchased->Add(
        Cafe(), [&](GameDefines::ECafe) { counts.push_back(GameController::_pTotalNumTablesPurchased()); });

    // Price follows the number of tables already bought, not the position: place 3 is free as the
    // first one, and place 0 then costs 50 as the second.
    EXPECT_EQ(Place(3).GetAreaUpgradeCost(), 0);
    Place(3).LevelUp();
    Place(3).LevelUp();
    EXPECT_THAT(events, ElementsAre("purchase", "upgrade", "level", "upgrade"));
    EXPECT_EQ(Place(0).GetAreaUpgradeCost(), 50);
    Place(0).LevelUp();
    EXPECT_EQ(Place(3)._pName(), "Table 1");
    EXPECT_EQ(Place(0)._pName(), "Table 2");
    // The saved number counts from 0 while the name counts from 1, so place 0, bought second,
    // stores 1 and is called "Table 2".
    EXPECT_EQ(SaveManager::LoadField<int>("VARI_REREDARTILE_UPGRADE_TIER_0"), 1);
    // This key goes by the position of the place, not by its table number. Two LevelUp calls leave
    // 1, because a table just bought has level 0.
    EXPECT_EQ(SaveManager::LoadField<int>("AREA_ITEM_LEVEL_VARI_REREDARTABLE3"), 1);
    EXPECT_THAT(counts, ElementsAre(1, 2));
}

TEST_F(TileTest, LevelsComeInStepsOfTwentyFive) {
    // Levels count from 0, so level 12 is the 13th of its 25 steps: 13 / 25 = 0.52. Level 24
    // completes the first step and starts again at 0 with mega level 1, and level 30 gives 6 / 25
    // = 0.24. At 474 all 19 steps are complete (475 / 25), and progress stays at 1 instead of
    // falling back to 0. The boost is offered in the later part of a step, at 13 but not yet at
    // 12.
    const struct {
        int level, megaLevel;
        float progress;
        bool offersBoost;
    } cases[] = {{12, 0, 0.52f, false}, {13, 0, 0.56f, true},  {23, 0, 0.96f, true},
                 {24, 1, 0, false},     {30, 1, 0.24f, false}, {474, 19, 1, false}};
    Tile& table = Place(0);
    // One table serves all rows, so they must stay sorted by level: LevelUpTo cannot go back down.
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.level);
        LevelUpTo(table, expected.level);
        EXPECT_EQ(table._pMegaUpgradeLevel(), expected.megaLevel);
        EXPECT_FLOAT_EQ(table.LevelProgressNormalised(), expected.progress);
        EXPECT_EQ(table.IsUpgradeBoostAvailable(), expected.offersBoost);
        EXPECT_NEAR(table.GetAreaUpgradeCost(), std::pow(1.005, expected.level), 0.006);
    }
    // 474 is the last level, and one more LevelUp must change neither the level nor the mega
    // level.
    table.LevelUp();
    EXPECT_EQ(table._pLevel(), 474);
    EXPECT_EQ(table._pMegaUpgradeLevel(), 19);
    EXPECT_NEAR(table._pJobTime(), 1, 0.02);
}

TEST_F(TileTest, FormulasKnowTheirOwnNames) {
    Tile& table = *CafeSetUp::BuyTable();
    // Inside the cost formula both names count from 1. Level 23 with mega level 0 becomes 24 * 100
    // + 1 = 2401, and level 24 with mega level 1 becomes 25 * 100 + 2 = 2502.
    Formula("_tableUpgradeCostFormula") = "TableLevel*100+TableMegaUpgradeLevel";
    EXPECT_EQ(table.CalcUpgradeCost(23), 2401);
    EXPECT_EQ(table.CalcUpgradeCost(24), 2502);

    // The income formula has a vocabulary of its own: it says MegaUpgradeLevel where the cost
    // formula says TableMegaUpgradeLevel. Neither name may be carried over to the other formula.
    Formula("_tableBasePriceFormula") = "TableBasePrice*MegaUpgradeLevel+OrderSpeed+EatingSpeed*100";
    EXPECT_EQ(table.GetTableIncome(), 1016);
    // The running boost doubles the result of the formula, from 1016 to 2032.
    table.SetBoostIncomeEventTimer();
    EXPECT_EQ(table.GetTableIncome(), 2032);
    EXPECT_THAT(table.GetBoostIncomeTimeFormatted(), testing::StartsWith("5"));
}

TEST_F(TileTest, ABrokenFormulaNeverMakesALevelCheap) {
    game->AllowErrors();
    Tile& table = *CafeSetUp::BuyTable();
    // Four ways to go wrong: a name that belongs to the income formula, a negative price (1 - 1 *
    // 5 = -4 for a new table), a value that is not a number, and text that cannot be evaluated.
    // Each must end in a price beyond reach, not in a free or cheap level.
    for (const char* formula : {"MegaUpgradeLevel", "1-TableLevel*5", "0/0", "2*"}) {
        Formula("_tableUpgradeCostFormula") = formula;
        EXPECT_GT(table.GetAreaUpgradeCost(), 1e30) << formula;
    }
    EXPECT_EQ(game->log.Count(Log::Level::ERROR, "Unexpected token: MegaUpgradeLevel"), 1);
}

TEST_F(TileTest, EveryStyleHasTablesEnoughWithOneChairOnEachSeat) {
    for (int i = 0; i < 3; ++i) CafeSetUp::BuyTable(CafeSetUp::MOST_SEATS);
    for (const Ref<TableItem>& style : Cafe()._pCafeData()->_pTableData()) {
        SCOPED_TRACE(style->_pName());
        Cafe().SetAllTablesTo(style->_pItemType());
        // The third place is checked, so a style that brings fewer than three tables fails here
        // before its models are counted.
        ASSERT_TRUE(Place(2)._pTable());
        // One table model plus one chair for each seat; a missing chair or two chairs on one seat
        // would both change the sum.
        EXPECT_EQ(ModelsShown(Place(2)).size(), 1u + CafeSetUp::MOST_SEATS);
    }
    Cafe().SetAllTablesTo(EInventoryItem::TABLE_BURGER);
    EXPECT_THAT(ModelsShown(Place(0)), testing::Contains("table-burger"));
    // Restyling covers the tables that exist at that moment; one bought later starts with the
    // basic style again.
    EXPECT_EQ(CafeSetUp::BuyTable()->_pCurrentTableItem(), EInventoryItem::TABLE_BASIC);
}

TEST_F(TileTest, ATapReachesThePlaceUnderTheFinger) {
    game->GoToCafe();
    std::vector<Tile*> pressed;
    Tile::_OnTilePressed->Add(Cafe(), [&](Tile& tile) { pressed.push_back(&tile); });
    // This tap must not press a tile, which the single entry expected in the list at the end
    // confirms.
    game->TapAt(Vec2(Camera::Main()->ToScreen(Find("Zones/Left/Places/3").Position())));
    // That was the locked zone, whose offer would take the next tap.
    CafeUpgradePanel::_pInstance()->ClosePanel();
    game->app.RunFor(0.5);
    game->TapAt(Vec2(Camera::Main()->ToScreen(Place(1)._pTapPosition())));
    EXPECT_THAT(pressed, ElementsAre(&Place(1)));
}

TEST_F(TileTest, ARingTimerTakesNoTapsMeantForOtherPlaces) {
    game->GoToCafe();
    CafeSetUp::BuyTable();
    // Without waiting for the popup the test would prove nothing, as there would be no timer yet
    // that could catch the tap.
    ASSERT_TRUE(game->app.RunUntil([] { return static_cast<bool>(ObjectRegistry::Find<Popup>()); }));
    game->app.RunFor(1);
    std::vector<Tile*> pressed;
    Tile::_OnTilePressed->Add(Cafe(), [&](Tile& tile) { pressed.push_back(&tile); });
    game->TapAt(Vec2(Camera::Main()->ToScreen(Place(3)._pTapPosition())));
    EXPECT_THAT(pressed, ElementsAre(&Place(3)));
}

TEST_F(TileTest, ALessonCanHideAllPlacesButItsOwn) {
    struct HidingLesson : FtueModuleBase {
        HidingLesson() { _hideTilesExceptFtue = true; }
    } lesson;
    // The event is raised by hand, so only the lesson's flag matters here and no real lesson has
    // to run. Place 0 is the one that stays visible.
    FtueController::_OnModuleStart->Raise(lesson);
    EXPECT_THAT(ModelsShown(Place(0)), testing::Contains("place-marker"));
    EXPECT_THAT(ModelsShown(Place(1)), testing::IsEmpty());

    FtueController::_OnModuleFinish->Raise(lesson);
    // Two seconds let the sign come back completely; the scale must then be exactly 1, not some
    // value on the way there.
    game->app.RunFor(2);
    EXPECT_THAT(ModelsShown(Place(1)), testing::Contains("place-marker"));
    EXPECT_EQ(Place(1).Object().Find("For sale")->LocalScale(), Vec3(1));
}

TEST_F(TileTest, ZonesKeepTheirTablesWhicheverIsBoughtFirst) {
    // Looks the zone up on each call, so that after Restart it gives the zone of the reloaded
    // cafe.
    const auto zone = [](std::size_t index) { return Cafe()._pTableZones()[index]; };
    zone(2)->OnPurchased(true);
    LevelUpTo(*zone(2)->Tiles()[0], 7);
    zone(1)->OnPurchased(true);
    LevelUpTo(*zone(1)->Tiles()[1], 3);
    // Places are listed in the order in which zones open. Each zone has five, so the first place
    // of zone 2 becomes number 5 although zone 1 comes before it.
    EXPECT_EQ(Ref<Tile>(Place(5)), zone(2)->Tiles()[0]);

    Restart();
    ASSERT_EQ(Cafe()._pTiles().size(), 15u);
    // Levels must return to the zone they were reached in, whatever numbers the places had before
    // the restart.
    EXPECT_EQ(zone(2)->Tiles()[0]->_pLevel(), 7);
    EXPECT_EQ(zone(1)->Tiles()[1]->_pLevel(), 3);
    EXPECT_EQ(CafeController::NumOfTablesPurchased(), 2);
    EXPECT_FALSE(Find("Zones/Left/Locked").IsActive());
}

TEST_F(TileTest, WaitersCanReachTheTablesOfZonesThatOpenAtTheSameMoment) {
    game->GoToCafe();
    // Both zones open without a frame between them, so the mesh has to end up covering both and
    // not just one of them.
    Cafe().UnlockTableZoneFromBundle();
    Cafe().UnlockTableZoneFromBundle();
    game->app.RunFor(1);
    for (const Ref<Tile>& place : Cafe()._pTiles()) {
        SCOPED_TRACE(place->Object().Path());
        const NavigationMesh& mesh = WalkingGround::Active()->Mesh();
        const Vec3 orderPoint = place->_pOrderPoint()->Position();
        // The point where the waiter takes the order must lie on the mesh or close to it.
        EXPECT_LT(glm::distance(*mesh.NearestPoint(orderPoint), orderPoint), 0.3f);
        // The table itself must be cut out of the mesh. Without this check a mesh that runs
        // straight through the furniture would pass as well.
        EXPECT_GT(glm::distance(*mesh.NearestPoint(place->Position()), place->Position()), 1.3f);
    }
}

TEST_F(TileTest, AZoneThatWasPaidForOpensEvenWithoutItsBounds) {
    game->AllowErrors();
    TableZone& left = *Cafe()._pTableZones()[1];
    // Takes away the bounds that the zone needs for scanning the mesh. The error is logged once,
    // yet the places and the saved purchase must still come through.
    Field<Ref<HitBox>>(left, "_collider") = nullptr;
    left.OnPurchased(true);
    game->app.RunFor(1);
    EXPECT_EQ(game->log.Count(Log::Level::ERROR, "[TableZone]  Collider not assigned. Needed to scan the Nav Mesh"), 1);
    EXPECT_EQ(Cafe()._pTiles().size(), 10u);
    EXPECT_TRUE(SaveManager::HasKey("EXPANSION_VARI_REREDARLEFT"));
}

TEST_F(TileTest, SavedNonsenseGivesATableThatWorks) {
    const std::string key = "AREA_ITEM_LEVEL_VARI_REREDARTABLE0";
    // Each number is brought back to the nearest valid value: level 474, table number 0, decor 4
    // and at least one chair. The unknown style falls back to the basic table.
    SaveManager::SaveField(key, 1'000'000);
    SaveManager::SaveField(key + "SEAT", -7);
    SaveManager::SaveField(key + "DECOR", 99);
    SaveManager::SaveField("VARI_REREDARTILE_UPGRADE_TIER_0", -3);
    SaveManager::SaveField("VARI_REREDAR0_TCTII", "PIZZA");
    Restart();
    EXPECT_EQ(Place(0)._pLevel(), 474);
    EXPECT_EQ(Place(0)._pTableNumber(), 0);
    EXPECT_THAT(ModelsShown(Place(0)), testing::IsSupersetOf({"table-basic", "chair-basic", "decor-4"}));
    // Only the four numbers are reported as out of range; the style is a text and does not count
    // among them.
    EXPECT_EQ(game->log.Count(Log::Level::WARNING, "out of range"), 4);
}

}  // namespace
