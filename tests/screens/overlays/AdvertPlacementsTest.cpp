/*
 * Plays each way to a rewarded advert through a series of video outcomes and checks that the
 * player gains exactly what the offer promised, or nothing. A placement supplies functions that
 * lead to the offer and measure what is owned; the fixture runs them, scripts the outcome, taps
 * the button and compares. Watch notes the promise and the starting amount and Collect measures
 * against them, so Watch has to come first. At the end the game is killed after a video, and again
 * after collecting, to see that the reward is neither lost nor paid twice.
 */
#include <functional>
#include <regex>

#include "economy/inventory/InteriorDesignController.h"
#include "economy/inventory/InventoryController.h"
#include "economy/inventory/ResearchController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "gamedata/GameData.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/world/Camera.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/overlays/adverts/ScreenOverlayMrToast.h"
#include "screens/overlays/cafe/CustomiseSlot.h"
#include "screens/overlays/cafe/ScreenOverlayCustomise.h"
#include "services/ads/AdFacade.h"
#include "tests/screens/overlays/OverlayTest.h"

namespace advert_placements {

using GameDefines::EBoostType;

/// What the player finds after the touches that lead to a placement.
struct Offer {
    Ref<UiRect> watchButton;
    /// By how much the video is said to raise what the player has.
    double promised = 0;
};

struct Placement {
    // Becomes the suffix of the test's name through PrintTo, so it has to be unique and made of
    // letters, digits and underscores only.
    std::string name;
    /// From the café with nothing open. It also undoes what would keep the offer from being made again.
    std::function<Offer(GameRun&)> reach;
    // Read just before the video and again after collecting; only the difference counts. It has to
    // grow with the reward, which is why a remaining waiting time is given as a negative number.
    std::function<double()> owned;
    /// Where the reward is handed over, unless that happens by itself.
    std::string collectButton = {};
    /// Countdowns run on while they are measured.
    double tolerance = 0.01;
};
void PrintTo(const Placement& placement, std::ostream* out) { *out << placement.name; }

// In seconds. A boost's countdown shrinks during the waits in Watch and Collect, so the measured
// gain falls a little short of the promise.
constexpr double COUNTDOWN_TOLERANCE = 25;
const std::string HUD = "ScreenLayerMainHUD/Safe/", TEST_KITCHEN = "ScreenOverlayResearch/Rise/Counter/Stand/";
const std::string TABLE_PAGE = "ScreenOverlayAreas/Safe/Slide/Root/Column/Pages/Table/Bought/";

/// An amount such as "1,200", or the seconds of a time such as "2m 00s".
double NumberAt(const std::string& path) {
    // Drops rich text tags, thousands separators and dollar signs: "<b>$1,200</b>" becomes "1200".
    const std::string text = std::regex_replace(GameRun::TextAt(path), std::regex("<[^>]*>|[,$]"), "");
    const std::size_t minutes = text.find("m ");
    // std::stod stops at the first character that is not part of a number. "2m 00s" gives 2 * 60
    // plus the 0 read from "00s", so 120; "45s" has no "m " and gives 45. A text that doesn't
    // begin with a number throws.
    return minutes == std::string::npos ? std::stod(text) : std::stod(text) * 60 + std::stod(text.substr(minutes + 2));
}
double Money() { return CurrencyController::_pInstance()->_pMoney(); }
double Gold() { return CurrencyController::_pInstance()->_pGold(); }
std::function<double()> SecondsOf(const std::string& countdown) {
    // The floor keeps a countdown that is below zero from counting as a loss. The name is captured
    // by value because the function is called long after SecondsOf has returned.
    return [countdown] { return std::max(0.0f, TimedEventController::GetTimedEventNormalised(countdown, 1)); };
}
template <class Value, class Holder>
Value& FieldOf(Holder& holder, std::string_view name) {
    // The field is looked up by name at run time and the cast is unchecked, so Value has to be the
    // exact type of the field. The result refers into the holder itself: writing to it changes the
    // live object.
    return *static_cast<Value*>(ClassInfo::Of(holder)->Field(name)->address(&holder));
}
ResearchController& Research() { return *ResearchController::_pInstance(); }
Tile& Table() { return *CafeController::_pInstance()->_pTiles().front(); }

void TapInCafe(GameRun& game, Vec3 point) {
    // The camera has to arrive before the point is turned into a screen position; converted
    // earlier, the touch would land where the point was in the old view.
    CameraController::_pInstance()->AutoMoveCamera(point);
    game.app.RunFor(1.1);
    game.TapAt(Camera::Main()->ToScreen(point));
    game.app.RunFor(1);
}

// ---- the ways there

Placement OnTab(EBoostType type, const std::string& popup, std::function<double()> owned, std::string countdown = {}) {
    const std::string board = "ScreenOverlayAdPlacement" + popup + "/Window/Board/";
    // Captures copies, since it runs when the test plays and the arguments of OnTab are gone by
    // then.
    const auto reach = [=](GameRun& game) {
        TimedEventController::RemoveEventTimer(countdown);
        CafeSetUp::BringAdvertTab(type);
        game.app.RunFor(0.8);
        game.Tap(HUD + "Advert tabs/" + EnumText(type));
        return Offer{GameRun::Find(board + "Main/Watch"), NumberAt(board + "Picture/Tag/Amount")};
    };
    // Without a countdown the reward is an amount that stands still, so the narrow tolerance will
    // do.
    return {popup, reach, std::move(owned), board + "Watched/Collect", countdown.empty() ? 0.01 : COUNTDOWN_TOLERANCE};
}
Placement BoostOnTab(EBoostType type, const std::string& popup, const std::string& countdown) {
    return OnTab(type, popup, SecondsOf(countdown), countdown);
}

Offer ReachAutoQueue(GameRun& game) {
    // The same game comes here once for each outcome, so the cooldown and the countdown left by an
    // earlier reward are cleared before the sign is tapped again.
    FieldOf<float>(*GameController::_pGameData(), "_billboardCooldownTime") = 0;
    TimedEventController::RemoveEventTimer("VARI_REREDARAUTO_QUEUE");
    TapInCafe(game, ObjectRegistry::FindObject("Cafe")->Find("Queue billboard/Sign")->Position());
    const std::string board = "ScreenOverlayAutoQueue/Window/Board/";
    return {GameRun::Find(board + "Main/Watch"), NumberAt(board + "Picture/Tag/Amount")};
}

Offer ReachCashBoost(GameRun& game) {
    game.Tap(HUD + "Column/Boost");
    // The promise is fixed here, not read from the screen. The running boost is not cleared
    // between videos, so a later video may start well above zero, and it is the increase that has
    // to come to 600 seconds.
    return {GameRun::Find("ScreenOverlayBoost/Window/Board/Watch"), 600};
}

Offer ShowMascotsOwnOffer(GameRun& game) {
    // Opened directly instead of by touches.
    TryShowOverlay<ScreenOverlayMrToast>();
    game.app.RunFor(0.1);
    const std::string board = "ScreenOverlayMrToast/Window/Board/";
    return {GameRun::Find(board + "Watch"), NumberAt(board + "Picture/Tag/Amount")};
}

Offer ReachOfflineEarnings(GameRun& game) {
    game.StayAway(1800);
    game.app.RunFor(1);
    const std::string main = "ScreenOverlayOfflineEarnings/Window/Board/Main/";
    // The video doubles the payout, and none of it has been handed over when the starting amount
    // is read. With 500 on the screen, a watched video has to bring 1000 in all.
    return {GameRun::Find(main + "Watch"), 2 * NumberAt(main + "Payout/Sum/Amount")};
}

Offer ReachRunningResearch(GameRun& game) {
    Ref<InventoryItemBase> item;
    // A paid video leaves a finished dish behind, which would keep the measured value at 1.
    // Collecting it first brings the value back to 0, and then new research can start for the next
    // video to finish.
    Research().TryCollectResearchedItem(item);
    Research().StartResearch();
    game.Tap(HUD + "Places/Research");
    return {GameRun::Find(TEST_KITCHEN + "Running/Watch"), 1};
}

/// Energy never runs out in the game as it is balanced.
Offer ReachTiredKitchen(GameRun& game) {
    FieldOf<int>(*GameController::_pGameData(), "_maxNumEnergy") = 0;
    // Ends any recharge left from an earlier visit before a new one of 1800 seconds is set, so
    // that each video shortens the same wait.
    Research().CompleteRecharge(0);
    TimedEventController::AddEventTimer("VARI_REREDARRESEARCH_COOLDOWN", 1800);
    game.Tap(HUD + "Places/Research");
    return {GameRun::Find(TEST_KITCHEN + "Tired/Watch"), GameController::_pGameData()->_pEnergyRechargeTimeSkipAd()};
}

Offer ReachStyle(GameRun& game) {
    constexpr auto ROW = GameDefines::EInventoryType::WALLPAPER;
    // The game has fewer of them than there are outcomes.
    using enum GameDefines::EInventoryItem;
    // A paid video uses up one style. WATCHED, REWARDED_LATE, CLOSE_LOST and the video before the
    // kill make four, so four wallpapers are turned into advert styles.
    for (const auto item : {WALLPAPER_RED, WALLPAPER_GREEN, WALLPAPER_YELLOW, WALLPAPER_LEMON}) {
        InventoryItemBase& style = *InventoryController::GetInventoryItemData(item, GameController::_pCurrentCafe());
        FieldOf<GameDefines::EUnlockType>(style, "_unlockType") = GameDefines::EUnlockType::AD;
    }
    game.Tap(HUD + "Places/Customise");
    game.app.RunFor(3);
    ScreenOverlayCustomise& screen = *ScreenOverlayCustomise::_pInstance();
    for (const Ref<CustomiseSlot>& slot : screen.GetRoot(ROW)->Object().GetAllBelow<CustomiseSlot>()) {
        SceneObject& watch = *slot->Object().Find("Watch");
        // Slots that are owned or unlocked in another way have this button too, but switched off.
        if (!watch.IsActiveInScene()) continue;
        // Scrolls the row so that the touches in Watch can reach the button.
        screen.SnapToSlot(*slot, ROW);
        return {UiRect::Of(watch), 1};
    }
    throw std::runtime_error("no style is offered for an advert");
}

Offer ReachPremiumTable(GameRun& game) {
    TapInCafe(game, Table()._pTapPosition());
    game.Tap(TABLE_PAGE + "Middle/Premium");
    return {GameRun::Find(TABLE_PAGE + "Middle/Card/Page/Premium/Advert"), 1};
}

/// These two are switched off in the templates.
void ReachTableBoosts(GameRun& game) {
    TapInCafe(game, Table()._pTapPosition());
    GameRun::Find(TABLE_PAGE + "Boosts").Object().SetActive(true);
    game.app.RunFor(0.1);
}
Offer ReachIncomeBoost(GameRun& game) {
    // What is measured is only whether the boost runs, 0 or 1. One still running from an earlier
    // video would hide the next reward, so its whole length is spent away from the game. Overlays
    // that greet the returning player are closed, as they would catch the tap on the table.
    if (Table().IsBoostIncomeEventTimerActive()) {
        game.StayAway(GameController::_pGameData()->_pTableBoostIncomeSecs());
        game.app.RunFor(1);
        ScreenBaseProject::CloseAllOverlayScreens();
        game.app.RunFor(1);
    }
    ReachTableBoosts(game);
    return {GameRun::Find(TABLE_PAGE + "Boosts/Income"), 1};
}
Offer ReachLevelBoost(GameRun& game) {
    ReachTableBoosts(game);
    game.Tap(TABLE_PAGE + "Boosts/Level");
    return {GameRun::Find("ScreenOverlayAreas/Boost/Window/Board/Watch"), 1};
}

// Evaluated while the tests are being registered, before a fixture has made a game. The entries
// may therefore hold functions and paths, but must not read a controller here. An entry without a
// collect path is paid by itself, and one without a tolerance gets 0.01.
std::vector<Placement> AllPlacements() {
    return {
        BoostOnTab(EBoostType::SPEED_BOOST, "SpeedBoost", "VARI_REREDARMOD_MOVEMENT_SPEED_BOOST"),
        BoostOnTab(EBoostType::FOOD_FRENZY, "FoodFrenzy", "VARI_REREDARMOD_FEEDING_FRENZY"),
        OnTab(EBoostType::FREE_MONEY, "FreeMoney", Money),
        OnTab(EBoostType::FREE_GOLD, "FreeGold", Gold),
        {"AutoQueue", ReachAutoQueue, SecondsOf("VARI_REREDARAUTO_QUEUE"),
         "ScreenOverlayAutoQueue/Window/Board/Watched/Collect", COUNTDOWN_TOLERANCE},
        {"Boost", ReachCashBoost, SecondsOf("VARI_REREDARMOD_2X_CASH_BOOST"), {}, COUNTDOWN_TOLERANCE},
        {"MrToast", ShowMascotsOwnOffer, Money},
        {"OfflineEarnings", ReachOfflineEarnings, Money, "ScreenOverlayOfflineEarnings/Window/Board/Boosted/Collect",
         1},
        {"Research_Instant", ReachRunningResearch, [] { return Research()._pCurrentResearchedItem() ? 1 : 0; }},
        {"Research_Cooldown",
         ReachTiredKitchen,
         [] { return -Research().GetRemainingRechargeTime(); },
         {},
         COUNTDOWN_TOLERANCE},
        {"CustomiseSlot", ReachStyle, InventoryController::_pNumCurrentCafeInventoryItems},
        {"TablePremiumUpgrade", ReachPremiumTable, InteriorDesignController::_pLevel},
        {"TableIncomeBoost", ReachIncomeBoost, [] { return Table().IsBoostIncomeEventTimerActive(); }},
        {"TableUpgradeBoost", ReachLevelBoost, [] { return Table()._pMegaUpgradeLevel(); }},
    };
}

// ---- the play

class AdvertPlacementsTest : public OverlayTest, public testing::WithParamInterface<Placement> {
protected:
    AdvertPlacementsTest() : OverlayTest("") {
        // The table placements tap the first tile, so there has to be one.
        CafeSetUp::BuyTable(2);
        StopEarnings();
    }

    /// All money then comes from adverts.
    static void StopEarnings() {
        // Has to be repeated after a restart, because the areas switched off here belong to the
        // scene of the old game.
        CafeSetUp::SilenceGoals();
        for (const char* area : {"Front of house", "Kitchen", "Bar"})
            Cafe().Object().Parent()->Find(area)->SetActive(false);
    }

    /// Taps twice, as an eager player does. Ends when the network has said all that it has to say.
    void Watch(AdvertOutcome outcome) {
        // A failed ASSERT only leaves this function, so callers wrap it in ASSERT_NO_FATAL_FAILURE
        // to stop as well.
        const Offer offer = GetParam().reach(*game);
        ASSERT_TRUE(game->app.RunUntil([] { return TovixEngine::Ads::AdFacade::_pInstance()->_pRewardVideoReady(); }));
        Wait(0.1);
        ASSERT_TRUE(offer.watchButton->Object().IsActiveInScene()) << game->Location();
        // With a promise of 0, a paid video could not be told from an unpaid one.
        ASSERT_GT(promised = offer.promised, 0);
        // Read after the offer is reached, because getting there may itself change the value, as
        // when a countdown is removed.
        before = GetParam().owned();
        PlayerScript::Next(outcome);
        TapQuickly(*offer.watchButton);
        TapQuickly(*offer.watchButton);
        // Long enough for a reward that arrives after the video has closed.
        Wait(PlayerScript::Seconds() + 2.5);
        // The scripted outcome is used up by the video that plays it. If it can still be taken,
        // the taps led to no video.
        ASSERT_FALSE(PlayerScript::TakeIf(outcome)) << "no video was asked for";
    }
    bool IsCollectOffered() const {
        const std::string& path = GetParam().collectButton;
        return !path.empty() && GameRun::Find(path).Object().IsActiveInScene();
    }
    /// Answers what the last video has brought.
    double Collect() {
        // The button is looked up again before the second tap, which is skipped once the first has
        // put it away. If it is still there, the second tap must not pay again.
        for (int tap = 0; tap < 2 && IsCollectOffered(); ++tap) TapQuickly(GameRun::Find(GetParam().collectButton));
        Wait(3);
        return GetParam().owned() - before;
    }
    void ReturnToCafe() {
        // The areas panel is not left to the general sweep but closed through its own ClosePanel,
        // if it still shows after the others have gone.
        ScreenBaseProject::CloseAllOverlayScreens(ScreenOverlayAreas::_pInstance());
        Wait(0.6);
        if (IsScreenShowing<ScreenOverlayAreas>()) ScreenOverlayAreas::_pInstance()->ClosePanel();
        Wait(1.5);
    }
    /// Starts again from what is on the disk now.
    void Kill() {
        // The disk is copied before the game is destroyed and written back afterwards, so anything
        // saved during an orderly shutdown is undone, as if the process had simply stopped.
        const TestDevice::Disk disk = device.ReadDisk();
        game.reset();
        device.WriteDisk(disk);
        Restart();
        StopEarnings();
        game->GoToCafe();
        Wait(1);
    }

    // Kept in the fixture and not in the game, so they outlive Kill and a gain can be measured
    // across restarts.
    double promised = 0, before = 0;
};

TEST_P(AdvertPlacementsTest, PaysWhatItSaysOnceForEveryVideoWatchedAndForNoOther) {
    using enum AdvertOutcome;
    // Paid and unpaid outcomes alternate within one game, so a reward that comes too late or twice
    // shows up as a gain in the unpaid round that follows.
    const std::pair<AdvertOutcome, bool> outcomes[] = {{CLOSED_EARLY, false}, {WATCHED, true},      {NO_FILL, false},
                                                       {REWARDED_LATE, true}, {SHOW_FAILED, false}, {CLOSE_LOST, true}};
    for (const auto& [outcome, isPaid] : outcomes) {
        SCOPED_TRACE(EnumText(outcome));
        ASSERT_NO_FATAL_FAILURE(Watch(outcome));
        EXPECT_NEAR(Collect(), isPaid ? promised : 0, GetParam().tolerance);
        ReturnToCafe();
    }

    SCOPED_TRACE("killed after the video");
    ASSERT_NO_FATAL_FAILURE(Watch(WATCHED));
    Kill();
    // The starting amount dates from before the kill. A placement that pays by itself must have
    // saved its reward; one with a collect button must offer it again.
    EXPECT_NEAR(Collect(), promised, GetParam().tolerance);
    if (GetParam().collectButton.empty()) return;
    SCOPED_TRACE("killed after collecting");
    Kill();
    EXPECT_FALSE(IsCollectOffered());
    // The collected reward has to be there exactly once: for a promise of 500 the gain is 500,
    // neither 0 nor 1000.
    EXPECT_NEAR(GetParam().owned() - before, promised, GetParam().tolerance);
}

INSTANTIATE_TEST_SUITE_P(All, AdvertPlacementsTest, testing::ValuesIn(AllPlacements()),
                         testing::PrintToStringParamName());

}  // namespace advert_placements
