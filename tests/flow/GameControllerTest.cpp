/*
 * Covers the game-wide state that outlives a single café: unlocked cafés, purchase counters, the
 * update announcement, the pool of food objects and the navigation rescan. Much of it is reached
 * through static calls, while a controller has to be added after each restart to load the saved
 * part. The later tests run the whole game, to see which café the front end picks and how the
 * player gets from there to the seasonal one.
 */
#include "flow/GameController.h"

#include <gmock/gmock.h>

#include "cafe/CafeController.h"
#include "core/jobs/CorountineHelper.h"
#include "economy/happiness/HappinessController.h"
#include "flow/map/MapController.h"
#include "gamedata/FeatureController.h"
#include "gamedata/GameData.h"
#include "online/TruskBuildInfo.h"
#include "persistence/SaveManager.h"
#include "platform/scene/Scenes.h"
#include "tests/support/BareRun.h"
#include "tests/support/GameRun.h"

using GameDefines::ECafe;
using testing::ElementsAre;

namespace {

using GameControllerTest = BareRun;

TEST_F(GameControllerTest, ProgressLastsUntilTheGameIsReset) {
    // MOON is no café and MEXICAN stands there twice; both are cleaned out on loading.
    SaveManager::SaveField("UNLOCK_CAFES_", "MEXICAN~MOON~MEXICAN");
    Add<GameController>();
    GameController::UnlockCafe(ECafe::GOLDEN_DRAGON);
    GameController::SetHasBoostedCash();
    GameController::_pTotalNumTablesPurchased(7);
    CafeController::_OnExitCafe->Raise(ECafe::MEXICAN);
    // The game gets no orderly end here, so whatever is read back below had already been saved.
    Crash();

    GameController& game = Add<GameController>();
    EXPECT_THAT(GameController::_pUnlockedCafes(), ElementsAre(ECafe::MEXICAN, ECafe::GOLDEN_DRAGON));
    // The first café counts as unlocked without being in the list, so two entries make three, and
    // a reset leaves one.
    EXPECT_EQ(GameController::_pNumOfCafesUnlocked(), 3);
    EXPECT_TRUE(GameController::_pHasBoostedCash());
    EXPECT_EQ(GameController::_pTotalNumTablesPurchased(), 7);

    game.ResetGame();
    Restart();
    Add<GameController>();
    EXPECT_EQ(GameController::_pNumOfCafesUnlocked(), 1);
    EXPECT_EQ(GameController::_pTotalNumTablesPurchased(), 0);
}

TEST_F(GameControllerTest, AnUpdateIsAnnouncedUntilThePlayerHasAnswered) {
    const auto isAnnounced = [](std::string version) {
        // The version has to be known before the controller is added, since the controller
        // compares it with the saved one.
        TruskBuildInfo::Initialize("BUNDLE_VERSION=" + version);
        Add<GameController>();
        return GameController::_pShowAnnouncementScreenWhenPossible();
    };
    EXPECT_FALSE(isAnnounced("1.0"));
    // Turns the new player into one who has played before. The same version still gives no
    // announcement.
    SaveManager::SaveField("NUM_SESSIONS", 1, true);
    Crash();
    EXPECT_FALSE(isAnnounced("1.0"));
    Restart();
    EXPECT_TRUE(isAnnounced("1.1"));
    Restart();
    // Having been shown is not enough; the announcement returns at each start until it is
    // answered.
    EXPECT_TRUE(isAnnounced("1.1"));
    GameController::OnAnnouncementAnswered();
    Restart();
    EXPECT_FALSE(isAnnounced("1.1"));
    Restart();
    // A player with earlier sessions but no saved version is taken to come from an older one.
    // Without sessions, as at the top, the same gap means a new player.
    SaveManager::DeleteKey("BV");
    EXPECT_TRUE(isAnnounced("1.1"));
}

TEST_F(GameControllerTest, TheFoodPoolLendsTheOldestThatStillExists) {
    SceneObject& gone = SceneObject::Make("gone");
    SceneObject& first = SceneObject::Make("first");
    SceneObject& second = SceneObject::Make("second");
    // Food may come back shrunk to nothing. The pool has to restore its size before lending it
    // again, or it would be invisible.
    first.SetLocalScale(Vec3(0));
    for (SceneObject* food : {&gone, &first, &second}) GameController::ReturnFoodObjToPool("soup", *food);
    SceneObject::Destroy(gone);
    // Destroying takes effect with the frame. The pool still holds its entry for the lost object
    // and must pass over it.
    app->Frame(0.1);

    EXPECT_EQ(GameController::GetFoodObjFromPool("soup").Get(), &first);
    EXPECT_EQ(first.LocalScale(), Vec3(1));
    EXPECT_EQ(GameController::GetFoodObjFromPool("soup").Get(), &second);
    EXPECT_FALSE(GameController::GetFoodObjFromPool("soup"));
}

TEST_F(GameControllerTest, OneRescanRunsAtATimeAndNoneOutlivesItsCafe) {
    CorountineHelper& runner = Add<CorountineHelper>();
    int finished = 0;
    GameController::_OnNavScanFinish->Add(runner, [&] { ++finished; });
    GameController::ScanNavWithDelay(1.5f);
    // Asked for while the first rescan is still waiting, so it is not carried out as well. One
    // finish is counted in all.
    GameController::ScanNavWithBounds(Vec3(0), Vec3(1));
    Play(1);
    EXPECT_TRUE(GameController::_pIsScanningNav());
    Play(1);
    EXPECT_FALSE(GameController::_pIsScanningNav());
    EXPECT_EQ(finished, 1);

    GameController::ScanNavWithDelay(5);
    // The rescan runs on this object and ends with it, long before its 5 seconds are over. The
    // scanning flag has to be cleared all the same.
    SceneObject::Destroy(runner.Object());
    Play(1);
    EXPECT_FALSE(GameController::_pIsScanningNav()) << "nobody would be seated in the next café";
}

/// Only the asset can set this switch.
void ForceFirstCafe(bool isForced) {
    GameData& data = *GameController::_pGameData();
    // The field is found by its name at run time, so renaming it in the class breaks this line
    // without a compile error.
    const FieldInfo& field = *ClassInfo::Of(data)->Field("_forceDedoDuzizir");
    *static_cast<bool*>(field.address(static_cast<Referable*>(&data))) = isForced;
}

TEST(FrontEndTest, OpensTheCafeLastPlayed) {
    // An apology is due only when forcing takes the player away from another café, so not when the
    // first one was saved anyway. NUM_CAFES is a name in the enum but no café, and leads to the
    // first one.
    const struct {
        const char* saved;
        bool isFirstCafeForced;
        ECafe expected;
        bool isApologyDue;
    } cases[] = {
        {nullptr, false, ECafe::VARI_REREDAR, false},     {"MEXICAN", false, ECafe::MEXICAN, false},
        {"MEXICAN", true, ECafe::VARI_REREDAR, true},     {"VARI_REREDAR", true, ECafe::VARI_REREDAR, false},
        {"NUM_CAFES", false, ECafe::VARI_REREDAR, false},
    };
    for (const auto& c : cases) {
        TestDevice device;
        GameRun game(device);
        // Has to be in place before the front end opens, which is where the café is chosen.
        if (c.saved) SaveManager::SaveField("CAFE_LAST_SESSION_", c.saved);
        ForceFirstCafe(c.isFirstCafeForced);
        ASSERT_TRUE(game.app.RunUntil([] { return Scenes::Active() == "FrontEnd"; }));
        EXPECT_EQ(GameController::_pCurrentCafe(), c.expected);
        EXPECT_EQ(GameController::_pInstance()->_pShowApologeticFreeGoldScreenWhenCan(), c.isApologyDue);
    }
}

TEST(FrontEndTest, StartsConfiguredAndCanGoStraightToTheSeasonalCafe) {
    TestDevice device;
    GameRun game(device, {540, 960}, [] { TruskBuildInfo::Initialize("SEASON_END=2030-03-20 23:59"); });
    game.GoToCafe();
    EXPECT_TRUE(FeatureController::IsFeatureHappiness());
    // Differs only if the configuration was applied. One that set the default time would fail here
    // too.
    EXPECT_NE(HappinessController::_patience->_timeAngry, HappinessController::TIME_TILL_UNHAPPY_DEFAULT);
    EXPECT_FALSE(GameController::_pShowAnnouncementScreenWhenPossible());

    // This reference becomes empty when the café is destroyed. Waiting for that keeps GoToCafe
    // from being content with the old café, which is still there for a moment after ExitCafe.
    const Ref<CafeController> first = CafeController::_pInstance();
    MapController::_pForceLoadLaplandCafe(true);
    CafeController::ExitCafe();
    ASSERT_TRUE(game.app.RunUntil([&] { return !first; }));
    game.GoToCafe();
    EXPECT_EQ(GameController::_pCurrentCafe(), ECafe::LAPLAND);
    // The wish is used up by the trip, or each later start would lead to the same café.
    EXPECT_FALSE(MapController::_pForceLoadLaplandCafe());
}

}  // namespace
