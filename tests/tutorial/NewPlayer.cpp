/*
 * Plays the game through its lessons as a first-time player would, one small step at a time.
 * PlayUntil repeats Step until its condition holds or patience runs out. Step makes the tap that a
 * running lesson asks for; when none is asked for, it clears the topmost overlay or buys tables
 * and seats, so that the next lesson falls due. The mishaps disturb or destroy the running game,
 * and Start builds a new one on the same device, so that progress has to come from what was saved
 * there. ExpectNothingLeftOver belongs at the end, as it pauses the lessons and empties the purse.
 */
#include "tests/tutorial/NewPlayer.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <utility>

#include "cafe/CafeController.h"
#include "cafe/areas/Management.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/kitchen/StoreRoomController.h"
#include "cafe/tables/Tile.h"
#include "economy/currency/CurrencyController.h"
#include "flow/camera/CameraController.h"
#include "flow/map/MapController.h"
#include "platform/base/Random.h"
#include "platform/input/Pointers.h"
#include "platform/input/Screen.h"
#include "platform/scene/Resources.h"
#include "platform/ui/Button.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "screens/hud/panels/AreaPanelTable.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/hud/panels/UpgradeSlot.h"
#include "screens/overlays/cafe/ScreenOverlayManager.h"
#include "tests/support/LessonFollower.h"
#include "tutorial/FtueController.h"
#include "tutorial/ScreenOverlayFtue.h"

namespace {
using Track = GameDefines::EAreaUpgradeType;
using AreaType = GameDefines::EAreaType;

// Game time that each call of PlayUntil may take, counted from its own start and not from the
// first.
constexpr double PATIENCE_SECONDS = 1200;
// Where BuildUp stops buying.
constexpr int TABLES_WANTED = 5, SEAT_LEVEL_WANTED = 3;

// The controller exists before it is initialised, so both are asked, and in this order.
bool IsCafeOpen() { return CafeController::_pExists() && CafeController::_pInstance()->_pIsInitialised(); }

/// The food store's lesson is never marked when its gift was taken and the game ended before the lesson did.
bool IsOver(NewPlayer::Lesson lesson) {
    // Without an open café there is no store room to ask below. A lesson that still runs is not
    // over either, even if it is already marked complete.
    if (!IsCafeOpen() || FtueController::IsModuleRunning(lesson)) return false;
    const StoreRoomController& stores = *StoreRoomController::_pInstance();
    return FtueController::IsFtueModuleComplete(lesson) || (lesson == NewPlayer::Lesson::UPGRADE_FOOD_STORE &&
                                                            stores._pFoodStoreLevel() + stores._pDrinkStoreLevel() > 0);
}

// In screen coordinates, as TapAt takes them: a button at (100, 200) of size 80 by 40 gives (140,
// 220).
Vec2 MiddleOf(Button& button) {
    const Rect place = button.Rectangle().ScreenRect();
    return {place.x + place.width / 2, place.y + place.height / 2};
}
}  // namespace

// PlayAllLessons waits for exactly these, so a lesson that is missing here is neither waited for
// nor named by Situation.
const std::vector<NewPlayer::Lesson> NewPlayer::LESSONS = {
    Lesson::PURCHASE_TABLE,     Lesson::GAME_LOOP,   Lesson::UPGRADE_SEATING,
    Lesson::UPGRADE_STAFF,      Lesson::UPGRADE_BAR, Lesson::UPGRADE_KITCHEN,
    Lesson::UPGRADE_FOOD_STORE, Lesson::HAPPINESS_1, Lesson::HAPPINESS_2};

NewPlayer::NewPlayer(Vec2 window, Lesson switchedOff, std::vector<std::string> switches)
    : _window(window), _switchedOff(switchedOff), _switches(std::move(switches)) {
    // Set before Start, which hands the device to the first game. Later starts leave it alone, so
    // that a returning player keeps the device as it is.
    device.isNewPlayer = true;
    Start();
}

void NewPlayer::Start() {
    game = std::make_unique<GameRun>(device, _window, [this] {
        // With nothing to switch, the game runs on the shipped configuration and no copy is
        // written.
        if (_switchedOff == Lesson::INVALID && _switches.empty()) return;
        std::string config = *Files::Read("data/texts/config/balancing.json");
        // Puts the entry right behind the opening bracket of the section. The section must occur
        // in the file exactly as spelled here, blanks included, since the result of find is used
        // unchecked.
        const auto addTo = [&](const std::string& section, const std::string& entry) {
            config.insert(config.find(section) + section.size(), entry);
        };
        // No comma follows the entry, so the file stays valid JSON only while the "FTUE" list is
        // otherwise empty.
        if (_switchedOff != Lesson::INVALID)
            addTo(R"("FTUE": [)", fmt::format(R"({{"Key": "FTUE_DM", "Value": "{}"}})", EnumText(_switchedOff)));
        // Here each entry ends in a comma, so "GameData" must already hold at least one entry to
        // follow it.
        for (const std::string& key : _switches)
            addTo(R"("GameData": [)", fmt::format(R"({{"Key": "{}", "Value": true}},)", key));
        // The changed text goes to the device's folder, which is then added as a source of
        // resources; the file that was read stays as it is.
        Files::Write(device.folder / "data/texts/config/balancing.json", config);
        Resources::AddFolder(device.folder / "data");
    });
    EXPECT_TRUE(game->app.RunUntil(IsCafeOpen));
}

// BeAway moves the starting point along with the clock, which keeps absences out of this.
double NewPlayer::Seconds() const { return (DateTime::UtcNow() - _startedAt).TotalSeconds(); }

// Reads like "after 75 s at ScreenCafeRoot, to come: HAPPINESS_1 (running) HAPPINESS_2". While no
// café is open, all lessons are listed, because IsOver then answers false.
std::string NewPlayer::Situation() const {
    std::string open;
    for (const Lesson lesson : LESSONS) {
        if (!IsOver(lesson))
            open += " " + EnumText(lesson) + (FtueController::IsModuleRunning(lesson) ? " (running)" : "");
    }
    return fmt::format("after {:.0f} s at {}, to come:{}", Seconds(), game->Location(), open);
}

// ---- playing

bool NewPlayer::PlayUntil(const std::function<bool()>& isDone) {
    // The condition is asked before the first step and again after each one, so a state that
    // already holds costs no game time and success on the last step still counts.
    for (const double end = Seconds() + PATIENCE_SECONDS; !isDone(); Step()) {
        // A failed ASSERT leaves only the function it stands in, so the loop has to look for it
        // here or it would play on after the failure.
        if (Seconds() > end || testing::Test::HasFatalFailure()) return false;
    }
    return true;
}

bool NewPlayer::PlayThrough(Lesson lesson) {
    return PlayUntil([lesson] { return IsOver(lesson); });
}

bool NewPlayer::PlayAllLessons() {
    return PlayUntil([] { return std::ranges::all_of(LESSONS, IsOver); });
}

// One decision per call: a tap that a lesson wants goes before everything else, and an open
// overlay goes before building up. FollowLesson returns early because LessonFollower::Step stands
// in for the waiting at the end.
void NewPlayer::Step() {
    // Repeated at each step, since the café may earn in between.
    if (isBroke) CurrencyController::_pInstance()->_pMoney(0);
    if (LessonFollower::IsLessonRunning() && LessonFollower::NextTap()) return FollowLesson();
    if (isImpatient) Fidget();
    if (!CloseTopOverlay() && !LessonFollower::IsLessonRunning()) BuildUp();
    game->app.RunFor(LessonFollower::STEP_SECONDS);
}

// The count goes up after the hook, so beforeTap gets 0 for a lesson's first tap. The hook may
// call Quit or BeKilled, which replace the game; hence the lesson is kept in a local, and *game is
// read only afterwards.
void NewPlayer::FollowLesson() {
    const Lesson lesson = FtueController::_pActiveModule()->_pModuleType();
    SCOPED_TRACE(fmt::format("tap {} of {}", taps[lesson], EnumText(lesson)));
    ExpectReachable(*LessonFollower::NextTap());
    if (beforeTap) beforeTap(lesson, taps[lesson]);
    ++taps[lesson];
    LessonFollower::Step(*game);
}

// The point must lie strictly inside the window, and what is hit there must belong to a button or
// an area of the café. Anything of the main HUD counts as covering the target, even a button.
// Failing ends this check only; FollowLesson still taps, and PlayUntil stops after that step.
void NewPlayer::ExpectReachable(Vec2 point) {
    ASSERT_TRUE(point.x > 0 && point.y > 0 && point.x < Screen::Size().x && point.y < Screen::Size().y)
        << "out of view";
    const Ref<SceneObject> hit = Pointers::HitTest(point).object;
    ASSERT_TRUE(hit) << "nothing is there";
    const bool isOnHud = static_cast<bool>(hit->GetAbove<ScreenLayerMainHUD>());
    ASSERT_TRUE(!isOnHud && (hit->GetAbove<Button>() || hit->GetAbove<CafeAreaBase>())) << "under " << hit->Name();
}

/// By a button that closes or collects, which a lesson that needs the overlay has locked.
bool NewPlayer::CloseTopOverlay() {
    ScreenFacade& screens = *Facades<ScreenFacade>::Instance();
    const Ref<ScreenBase> top = screens._pCurrentScreen();
    // False means that nothing lies over the café, and lets Step go on to BuildUp.
    if (!screens._pMoreThanOneFlowActive()) return false;
    // These two belong to the lessons. They count as open, so nothing is bought meanwhile, but
    // they are left for the lesson to close.
    if (top.As<ScreenOverlayFtue>() || top.As<ScreenOverlayManager>()) return true;
    // This lesson pauses with its overlays open, and goes on in them.
    const bool isLed = FtueController::IsModuleRunning(Lesson::UPGRADE_SEATING) && taps[Lesson::UPGRADE_SEATING] > 0;
    if (isLed && top->Name() != "ScreenOverlayOfflineEarnings") return true;
    // The names are tried in order over the whole overlay, so a "Claim" is pressed before a
    // "Close" wherever the two stand.
    for (const std::string_view name : {"Claim", "Close", "Collect"}) {
        for (const Ref<Button>& button : top->Object().GetAllBelow<Button>()) {
            if (button->Name() != name || !button->IsResponsive()) continue;
            game->TapAt(MiddleOf(*button));
            return true;
        }
    }
    // Nothing could be pressed yet, but the overlay is still there: Step just lets time pass and
    // tries again.
    return true;
}

/// More guests than the staff can serve: that is what the late lessons wait for.
void NewPlayer::BuildUp() {
    // At most one table or seat is bought per call. Until the first lesson is over, buying is left
    // to that lesson.
    if (!IsOver(Lesson::PURCHASE_TABLE)) return;
    const std::vector<Ref<Tile>>& places = CafeController::_pInstance()->_pTiles();
    const int tables = CafeController::NumOfTablesPurchased();
    // With one table standing, the next two lessons must be over before more is bought. With none,
    // the code goes on, so that a first table is bought even if its lesson is over without one.
    if (tables > 0 && !(IsOver(Lesson::GAME_LOOP) && IsOver(Lesson::UPGRADE_SEATING))) return;
    // One waiter pleases too few guests for the first reward.
    Management& office = *Management::_pInstance();
    if (IsOver(Lesson::UPGRADE_STAFF) && office._pWaiterLevel() == 0 && tables > 1)
        office.UpgradeAreaItem(Track::EXTRA_STAFF);
    if (tables < TABLES_WANTED) {
        // The very first table has to be the one marked for the tutorial; after that any unbought
        // place will do.
        const auto isNext = [&](const Ref<Tile>& place) {
            return !place->IsBought() && (tables > 0 || place->_pIsFtueTile());
        };
        // The result is dereferenced unchecked, so the café must have a fitting place left while
        // fewer than TABLES_WANTED are bought.
        Tile& place = **std::ranges::find_if(places, isNext);
        if (TryPay(place.GetAreaUpgradeCost())) return place.LevelUp();
    }
    // Reached when there are enough tables or the next one is too dear. With 50 in the purse, a
    // seat for 80 is passed over and one for 30 at a later table is bought.
    for (const Ref<Tile>& table : places) {
        if (!table->IsBought() || table->_pSeatLevel() >= SEAT_LEVEL_WANTED) continue;
        if (TryPay(table->GetAreaItemUpgradeCostMoney(Track::SEAT))) return table->UpgradeAreaItem(Track::SEAT);
    }
}

// Takes the money itself, before the caller upgrades. A price equal to the balance can be paid and
// leaves 0.
bool NewPlayer::TryPay(double price) const {
    if (!paysItsWay) return true;
    CurrencyController& purse = *CurrencyController::_pInstance();
    if (purse._pMoney() < price) return false;
    purse._pMoney(purse._pMoney() - price);
    return true;
}

// ---- mishaps

void NewPlayer::Quit() {
    // The old game must be gone first. Start alone would construct the new one before the
    // assignment destroyed the old, and two games would share the device.
    game.reset();
    Start();
}

// Copies the folder while the game still runs and puts the copy back after the game was destroyed,
// so whatever it writes on its way out is lost, as in a real kill.
void NewPlayer::BeKilled() {
    const Files::Path onDisk = device.folder.string() + "-killed";
    std::filesystem::copy(device.folder, onDisk, std::filesystem::copy_options::recursive);
    game.reset();
    // A rename cannot replace a folder that has something in it. Moving the copy also frees its
    // name for the next call.
    std::filesystem::remove_all(device.folder);
    std::filesystem::rename(onDisk, device.folder);
    Start();
}

void NewPlayer::LeaveForMap() {
    // Taken before leaving, as the reference turns false once the controller is destroyed. Waiting
    // for that ensures that IsCafeOpen below can only mean the newly loaded café.
    const Ref<CafeController> left = CafeController::_pInstance();
    CafeController::ExitCafe();
    ASSERT_TRUE(game->app.RunUntil([left] { return !left; }));
    game->app.RunFor(2);
    MapController::LoadCafeDataAndScene(GameDefines::ECafe::VARI_REREDAR);
    ASSERT_TRUE(game->app.RunUntil(IsCafeOpen));
}

void NewPlayer::BeAway() {
    game->StayAway(3600);
    // After 100 s of play the clock stands 3700 s past the first start; moving the start by 3600 s
    // keeps Seconds at 100.
    _startedAt += TimeSpan::FromHours(1);
}

void NewPlayer::TapEverywhereElse() {
    constexpr int ACROSS = 5, DOWN = 14;
    // A lesson must be asking for a tap when this is called. The target is noted before the back
    // key, which may change what is on screen.
    const Ref<SceneObject> target = Pointers::HitTest(*LessonFollower::NextTap()).object;
    game->PressBack();
    for (int cell = 0; cell < ACROSS * DOWN && LessonFollower::IsLessonRunning(); ++cell) {
        // The middle of each cell, row by row: cell 7 is column 2 of row 1, which in a window of
        // 540 by 1170 is about (270, 125).
        const Vec2 point = Screen::Size() * (Vec2(cell % ACROSS, cell / ACROSS) + 0.5f) / Vec2(ACROSS, DOWN);
        // Looked up anew for each cell, since the taps before may have moved or covered things.
        if (Pointers::HitTest(point).object != target) TapUnlessOnMapButton(point);
    }
    // For half a second after a button was pressed, the café takes no taps.
    game->app.RunFor(0.6);
}

void NewPlayer::Fidget() {
    constexpr int TAPS = 6;
    // Asked before each tap, because one of them may end the lesson; between lessons nothing is
    // tapped.
    for (int tap = 0; tap < TAPS && LessonFollower::IsLessonRunning(); ++tap)
        TapUnlessOnMapButton(Screen::Size() * Vec2(Random::Range(0.0f, 1.0f), Random::Range(0.0f, 1.0f)));
    if (LessonFollower::IsLessonRunning() && Random::Range(0, 4) == 0) game->PressBack();
}

void NewPlayer::TapUnlessOnMapButton(Vec2 point) {
    const Ref<SceneObject> hit = Pointers::HitTest(point).object;
    // A point where nothing is hit is tapped as well.
    if (!hit || hit->GetAbove<Button>() != ScreenLayerTopMain::_pInstance()->_pMapButton()) game->TapAt(point);
}

// ---- afterwards

void NewPlayer::ExpectNothingLeftOver() {
    const auto isAtRest = [] {
        return !LessonFollower::IsLessonRunning() && !Facades<ScreenFacade>::Instance()->_pMoreThanOneFlowActive();
    };
    // Plays on rather than just waiting, as overlays need their buttons pressed to go away.
    ASSERT_TRUE(PlayUntil(isAtRest)) << Situation();
    FtueController::Pause();
    game->app.RunFor(1.5);  // the HUD fades in, and an offer may come that has waited for the lesson's end
    ASSERT_TRUE(PlayUntil(isAtRest)) << Situation();
    EXPECT_TRUE(CameraController::_pCanPanAndZoom()) << Situation();
    const ScreenLayerMainHUD& hud = *ScreenLayerMainHUD::_pInstance();
    for (const Ref<Button>& button : {hud._pMenuButton(), hud._pGoalsButton(), hud._pResearchButton()})
        EXPECT_TRUE(button->IsResponsive()) << button->Name();

    // Without money, pressing all that the lessons have made free must change nothing.
    ScreenOverlayAreas& panel = *ScreenOverlayAreas::_pInstance();
    // Selects the area, presses both of its upgrade buttons with an empty purse, and compares the
    // level and the next price of the track before and after. The price stands for the item's
    // level, which is not asked for directly.
    const auto expectPaid = [&](Ref<CafeAreaBase> area, Ref<Button> levels, Ref<Button> steps, Track track) {
        CafeController::_pInstance()->SetCurrentCafeArea(area);
        game->app.RunFor(0.7);
        EXPECT_TRUE(panel._pCloseButton()->IsResponsive());
        const auto state = [&] { return std::pair(area->_pLevel(), area->GetAreaItemUpgradeCostMoney(track)); };
        const auto before = state();
        for (const Ref<Button>& button : {levels, steps}) {
            // Emptied before each press, because the café may earn during the frames in between.
            CurrencyController::_pInstance()->_pMoney(0);
            button->Click();
            game->app.Frame(0.01);
        }
        EXPECT_EQ(state(), before) << area->Name();
        panel.ClosePanel();
        game->app.RunFor(0.7);
    };
    const auto slot = [&](Track track, AreaType area) { return panel.GetUpgradeSlot(track, area)->_pUpgradeButton(); };
    // The table's panel is set to decoration first, since the price compared for it is that of the
    // DECOR track.
    AreaPanelTable::ForceTabSelectionFromGoalScreen(Goal::EGoalType::UPGRADE_DECOR);
    expectPaid(CafeController::_pInstance()->SortedTileList().front(), panel._pTableUpgradeButton(),
               AreaPanelTable::GetUpgradeButton(), Track::DECOR);
    expectPaid(Kitchen::_pInstance(), panel._pKitchenUpgradeButton(), slot(Track::STORE_ROOM, AreaType::KITCHEN),
               Track::STORE_ROOM);
    expectPaid(Bar::_pInstance(), panel._pBarUpgradeButton(), slot(Track::STORE_ROOM, AreaType::BAR),
               Track::STORE_ROOM);
    expectPaid(Management::_pInstance(), panel._pManagerUpgradeButton(), slot(Track::EXTRA_STAFF, AreaType::MANAGEMENT),
               Track::EXTRA_STAFF);
}
