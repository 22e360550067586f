/*
 * Runs the café as a player would and checks what survives leaving, quitting and pausing, and how
 * decor, table order, camera, upgrades and offline earnings behave. Tests change the café through
 * its controllers and then look at materials, screens, saved fields or a text that sums up what
 * was built. Those about time move the device's clock while no game runs and start a new game on
 * the same device, so what they find afterwards has passed through the save.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <set>
#include <string>
#include <vector>

#include "cafe/ObjectPoolCleanup.h"
#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/areas/Management.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/people/Waiter.h"
#include "cafe/tables/Table.h"
#include "core/pools/ObjectPoolProject.h"
#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "persistence/SaveManager.h"
#include "platform/frame/Tween.h"
#include "platform/services/LocalNotifications.h"
#include "platform/ui/UiRect.h"
#include "platform/world/ModelRenderer.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/hud/panels/ScreenOverlayLockedArea.h"
#include "screens/overlays/cafe/ScreenOverlayAnnouncement.h"
#include "screens/overlays/cafe/ScreenOverlayOfflineEarnings.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tests/support/OpenCafeTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using Track = GameDefines::EAreaUpgradeType;
using GameDefines::EInventoryItem;

constexpr double HOUR = 3600;

class CafeControllerTest : public OpenCafeTest {
protected:
    // Tells a surface's look as a word, so that tests can compare it: "hidden" if the renderer is
    // not active, "its own" if it has no material set, and otherwise the material's name.
    static std::string MaterialAt(std::string_view path) {
        const Ref<ModelRenderer> renderer = Find(path).Get<ModelRenderer>();
        if (!renderer->IsActiveAndEnabled()) return "hidden";
        return renderer->GetMaterial() ? renderer->GetMaterial()->Name() : "its own";
    }

    /// All that the player has built, as a text.
    static std::string Description() {
        // One text holds levels, bills, chairs, models, staff, decor and money, so a single
        // comparison catches a loss in any of them and a failure prints both sides. The tiles come
        // from the sorted list, which keeps the lines in a comparable order.
        std::string text;
        for (const Ref<Tile>& tile : Cafe().SortedTileList()) {
            text += fmt::format("{} at {}: level {}/{}, bill {}, {} chairs, {}\n", tile->_pName(),
                                tile->Object().Path(), tile->_pLevel(), tile->_pMegaUpgradeLevel(), tile->_pIncome(),
                                tile->_pTable()->_pSeats().size(), tile->_pTable()->Get<ModelRenderer>()->ModelName());
        }
        return text + fmt::format("{} places, {} waiters, {} chefs, kitchen {}, {} {} {}, money {}",
                                  Cafe()._pTiles().size(), ObjectRegistry::FindAll<Waiter>().size(),
                                  CafeController::_pChefs().size(), Kitchen::_pInstance()->_pLevel(),
                                  MaterialAt("Building/Dining floor"), MaterialAt("Building/Wallpaper/Bar"),
                                  MaterialAt("Zones/Left/Carpet"), CurrencyController::_pInstance()->_pMoney());
    }

    /// A bare screen, where the scene has none of the kind.
    template <class Screen>
    static Screen& MakeScreen() {
        // An instance that exists already is reused. A new one goes under the canvas and is
        // switched off, so it begins closed.
        if (!Screen::_pInstance()) {
            SceneObject& object = SceneObject::Make("Screen", ObjectRegistry::FindObject("Interface/Canvas").Get());
            UiRect::Of(object);
            object.Add<Screen>();
            object.SetActive(false);
        }
        return *Screen::_pInstance();
    }
};

TEST_F(CafeControllerTest, LeavingOrQuittingAndComingBackGivesTheSameCafe) {
    // The remainder starts at 0, so the seat counts run from 1 to MOST_SEATS and then begin again
    // at 1.
    for (int i = 0; i < 7; ++i) CafeSetUp::BuyTable(1 + i % CafeSetUp::MOST_SEATS);
    for (int i = 0; i < 30; ++i) Place(6).LevelUp();
    Place(2).UpgradeAreaItem(Track::PLANTS);
    Place(3).AssignTablePrefab(EInventoryItem::TABLE_FRUITY);
    Management::_pInstance()->UpgradeAreaItem(Track::EXTRA_STAFF);
    Kitchen::_pInstance()->UpgradeAreaItem(Track::EXTRA_STAFF);
    Cafe().BoostAllAreasToNextMegaUpgrade();
    Cafe().ApplyFloor(EInventoryItem::FLOOR_WOOD);
    Cafe().ApplyWallPaper(EInventoryItem::WALLPAPER_RED);
    Cafe().ApplyCarpetToTableZones(EInventoryItem::CARPET_BLUE);
    CurrencyController::_pInstance()->AddMoney(1234, GameDefines::EAddCurrencyReason::REWARD);
    const std::string built = Description();
    // Makes sure that the changes above took effect. Two equal descriptions of an untouched café
    // would prove nothing.
    ASSERT_THAT(built, HasSubstr("10 places, 2 waiters, 2 chefs, kitchen 24, floor-wood wallpaper-red carpet-blue"));

    LeaveAndComeBack();
    EXPECT_EQ(Description(), built);
    Restart();
    EXPECT_EQ(Description(), built);
}

TEST_F(CafeControllerTest, DecorChangesOnlyForItemsOfItsKind) {
    EXPECT_EQ(MaterialAt("Building/Wallpaper/Bar"), "hidden");
    Cafe().ApplyWallPaper(EInventoryItem::WALLPAPER_BLUE);
    // A floor is not a wallpaper, so this call must leave the blue one in place.
    Cafe().ApplyWallPaper(EInventoryItem::FLOOR_WOOD);
    EXPECT_EQ(MaterialAt("Building/Wallpaper/Bar"), "wallpaper-blue");
    Cafe().CycleWallPaper();  // to the only one that is owned
    EXPECT_EQ(MaterialAt("Building/Wallpaper/Bar"), "hidden");

    // The carpet is chosen while the zone is still locked, so nothing shows yet. Unlocking must
    // then lay the carpet chosen earlier, and only in the left zone.
    Cafe().ApplyCarpetToTableZones(EInventoryItem::CARPET_GREEN);
    EXPECT_EQ(MaterialAt("Zones/Left/Carpet"), "hidden");
    Cafe().UnlockTableZoneFromBundle();
    EXPECT_EQ(MaterialAt("Zones/Left/Carpet"), "carpet-green");
    EXPECT_EQ(MaterialAt("Zones/Right/Carpet"), "hidden");

    // A saved name that matches no carpet must load as the basic one.
    SaveManager::SaveField("VARI_REREDARCCL", "LINOLEUM");
    Restart();
    EXPECT_EQ(Cafe()._pCarpetItem(), EInventoryItem::CARPET_BASIC);
}

TEST_F(CafeControllerTest, ABoughtFloorHidesTheJointsOfTheCafesOwn) {
    // The old game has to go first. Assigning alone would build the new one while the old one was
    // still running on the same device.
    game.reset();
    game = std::make_unique<GameRun>(device, Vec2(540, 960), GameRun::StartingIn(GameDefines::ECafe::MEXICAN));
    game->GoToCafe();
    EXPECT_EQ(MaterialAt("Building/Floor joints"), "its own");
    Cafe().ApplyFloor(EInventoryItem::FLOOR_WOOD);
    EXPECT_EQ(MaterialAt("Building/Floor joints"), "hidden");
    Cafe().ApplyFloor(EInventoryItem::FLOOR_BASIC);
    EXPECT_EQ(MaterialAt("Building/Floor joints"), "its own");
}

TEST_F(CafeControllerTest, AMotifComesAndGoesWithItsItem) {
    // A set counts repeated models once and sorts them, which ElementsAre relies on because it
    // compares in order.
    const auto modelsOf = [](std::string_view surface) {
        std::set<std::string> models;
        for (const Ref<ModelRenderer>& one : Find(surface).GetAllBelow<ModelRenderer>())
            models.insert(one->ModelName());
        return models;
    };
    Cafe().ApplyWallPaper(EInventoryItem::WALLPAPER_LEMON);
    EXPECT_THAT(modelsOf("Building/Wallpaper/Bar"), ElementsAre("motifs/lemon", "wallpaper"));
    Cafe().ApplyWallPaper(EInventoryItem::WALLPAPER_BLUE);
    // The empty name shows that a renderer without a model stays behind when the motif goes.
    EXPECT_THAT(modelsOf("Building/Wallpaper/Bar"), ElementsAre("", "wallpaper"));

    Cafe().ApplyCarpetToTableZones(EInventoryItem::CARPET_HEART);
    Cafe().UnlockTableZoneFromBundle();
    EXPECT_THAT(modelsOf("Zones/Left/Carpet"), ElementsAre("carpet", "motifs/heart"));
}

TEST_F(CafeControllerTest, ThePanelStepsThroughTablesByPurchaseButGuestsFillThemByPlace) {
    game->GoToCafe();
    MakeScreen<ScreenOverlayAreas>();
    for (const int place : {4, 1, 3}) Place(place).LevelUp();
    Cafe().SetCurrentCafeArea(Place(1));
    EXPECT_TRUE(ScreenOverlayAreas::_pInstance()->_pIsShowing());

    std::vector<CafeAreaBase*> visited;
    // Two steps forward from place 1 and two back must lead over 3 and 4 and return to the start.
    for (const bool isNext : {true, true, false, false}) {
        isNext ? Cafe().SetNextTable() : Cafe().SetPreviousTable();
        visited.push_back(Cafe()._pCurrentCafeArea().Get());
    }
    EXPECT_THAT(visited, ElementsAre(&Place(3), &Place(4), &Place(3), &Place(1)));

    std::shared_ptr<Seat> seat;
    Ref<Tile> tile;
    // Place 4 was levelled up first, but the guest is sent to place 1, the lowest one.
    ASSERT_TRUE(Cafe().TryGetFreeSeat(seat, tile));
    EXPECT_EQ(tile.Get(), &Place(1));
}

TEST_F(CafeControllerTest, TheCameraStaysOnALockedBuildingUntilItsScreenCloses) {
    game->GoToCafe();
    auto& screen = MakeScreen<ScreenOverlayLockedArea>();
    Find("Party room").Get<CafeAreaBase>()->OnPressed();
    game->app.RunFor(0.4);
    // The press does not open the screen at once: it is still closed after 0.4 s and open 5 s
    // later, with the camera focused.
    EXPECT_FALSE(screen._pIsShowing());
    game->app.RunFor(5);
    EXPECT_TRUE(screen._pIsShowing() && CameraController::_pIsFocused());
    // Closing the screen is what has to release the camera, as nothing else in this test does.
    screen.EndFlow();
    game->app.RunFor(2);
    EXPECT_FALSE(CameraController::_pIsFocused());
}

TEST_F(CafeControllerTest, ATrackEndsWhereItsPricesDo) {
    Kitchen& kitchen = *Kitchen::_pInstance();
    int level = 0, highest = 0;
    kitchen.GetAreaUpgradeLevels(Track::EXTRA_STAFF, level, highest);
    EXPECT_EQ(highest, 3);
    // Six upgrades are asked for but there are only three levels, so the last three must change
    // nothing. The kitchen ends with its first chef and one for each level, 1 + 3 = 4, and the
    // saved level stops at 3.
    for (int i = 0; i < 6; ++i) kitchen.UpgradeAreaItem(Track::EXTRA_STAFF);
    EXPECT_EQ(CafeController::_pChefs().size(), 4u);
    EXPECT_EQ(SaveManager::LoadField<int>("AREA_ITEM_LEVEL_VARI_REREDARKITCHENEXTRA_STAFF"), 3);
}

TEST_F(CafeControllerTest, OfflineEarningsAreKeptUntilTheyAreClaimed) {
    CafeSetUp::BuyTable(2);
    Restart(HOUR);
    const double forAnHour = Cafe()._pOfflineEarnings();
    // The later checks are relative to this amount. If it were zero, most of them would hold
    // without showing anything.
    ASSERT_GT(forAnHour, 100);

    game->app.SetPaused(true);
    std::vector<double> reminders;
    // Fire times are turned into seconds from now, so that the check is about the delay after the
    // pause and not about a date.
    for (const LocalNotification& reminder : LocalNotifications::Current().All())
        reminders.push_back((reminder.fireTime - DateTime::Now()).TotalSeconds());
    EXPECT_THAT(reminders, testing::Contains(2 * HOUR)) << "then the earnings are full";
    game->app.SetPaused(false);
    // A short absence must neither add to the unclaimed amount nor reset it, hence the exact
    // comparison.
    game->StayAway(5);
    EXPECT_EQ(Cafe()._pOfflineEarnings(), forAnHour);
    OnApplicationPauseManager::SaveNow();
    Restart(HOUR);
    // The second hour is added to the unclaimed first one. The tolerance of one percent covers the
    // little time that passes while the game runs and restarts.
    EXPECT_NEAR(Cafe()._pOfflineEarnings(), 2 * forAnHour, forAnHour / 100);

    Cafe().OnOfflineEarningsClaimed();
    Restart();
    // A claimed amount must not return. Only what the restart itself earns may be left, less than
    // a hundredth of an hour's earnings.
    EXPECT_LT(Cafe()._pOfflineEarnings(), forAnHour / 100);
}

TEST_F(CafeControllerTest, QuittingWhileTheCafeLoadsCostsNoOfflineEarnings) {
    CafeSetUp::BuyTable(2);
    game.reset();
    device.now = device.now + TimeSpan::FromSeconds(HOUR);
    game = std::make_unique<GameRun>(device);
    // Stops as soon as the controller exists, which is before the café is initialised. The next
    // line confirms that the test really quits in that gap.
    ASSERT_TRUE(game->app.RunUntil(&CafeController::_pExists));
    ASSERT_FALSE(Cafe()._pIsInitialised());
    Restart();
    // If quitting during the load stored the present time as the last visit, the hour spent away
    // would be lost here.
    EXPECT_GT(Cafe()._pOfflineEarnings(), 100);
}

TEST_F(CafeControllerTest, OfflineEarningsWaitForTheSplashAndTheAnnouncement) {
    CafeSetUp::BuyTable(2);
    game.reset();
    device.now = device.now + TimeSpan::FromSeconds(HOUR);
    game = std::make_unique<GameRun>(device);
    ASSERT_TRUE(game->app.RunUntil(&CafeController::_pExists));
    // The request is made while the café is still loading, so that the announcement and the
    // earnings both wait to be shown when it is ready.
    GameController::_pShowAnnouncementScreenWhenPossible(true);
    ASSERT_TRUE(game->app.RunUntil([] { return Cafe()._pIsInitialised(); }));
    auto& announcement = *ScreenOverlayAnnouncement::_pInstance();
    const auto& earnings = *ScreenOverlayOfflineEarnings::_pInstance();

    // The order is checked in three steps: neither screen after one second, the announcement alone
    // after six, and the earnings within a second of the announcement's end. The request flag must
    // be cleared once the announcement shows, or it would be asked for again.
    game->app.RunFor(1);
    EXPECT_FALSE(announcement._pIsShowing() || earnings._pIsShowing());
    game->app.RunFor(5);
    EXPECT_TRUE(announcement._pIsShowing());
    EXPECT_FALSE(earnings._pIsShowing() || GameController::_pShowAnnouncementScreenWhenPossible());
    announcement.EndFlow();
    game->app.RunFor(1);
    EXPECT_TRUE(earnings._pIsShowing());
}

TEST_F(CafeControllerTest, LeavingStopsTweensAndGivesBackWhatWasLent) {
    CafeSetUp::BuyTable();
    // Without a running tween, the log line about killed ones would say nothing about the
    // clean-up.
    ASSERT_GT(Tween::CountRunning(), 0);
    SceneObject& lent = *ObjectPoolProject::GetObjectFromPool(ePooledObjects::TABLE_2);
    // Sets the component's field by its name, so that the clean-up knows which pool the object
    // goes back to. The object was borrowed by the test and belongs to no table.
    Field<ePooledObjects>(lent.Add<ObjectPoolCleanup>(), "_poolType") = ePooledObjects::TABLE_2;

    CafeController::ExitCafe();
    EXPECT_EQ(game->log.Count(Log::Level::INFO, "[CafeController]  Killed "), 1);
    EXPECT_EQ(ObjectPoolProject::GetActiveObjectCount(ePooledObjects::TABLE_1), 0);
    EXPECT_EQ(ObjectPoolProject::GetActiveObjectCount(ePooledObjects::TABLE_2), 0);
    EXPECT_EQ(SaveManager::LoadField<std::string>("CAFE_LAST_SESSION_"), "VARI_REREDAR");

    // The end of the seasonal event names another café to come back to.
    SaveManager::SaveField("CAFE_LAST_SESSION_", "MEXICAN");
    // Saving after the café has been left must not write that café's name over the one stored
    // since.
    OnApplicationPauseManager::SaveNow();
    EXPECT_EQ(SaveManager::LoadField<std::string>("CAFE_LAST_SESSION_"), "MEXICAN");
}

}  // namespace
