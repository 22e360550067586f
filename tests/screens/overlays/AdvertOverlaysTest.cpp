/*
 * Tests what the player gets for watching adverts: boosts, gold, money and a goal's rewards,
 * offered by popups, HUD tabs, billboards and a mascot. Each fixture gives OverlayTest a root
 * path, and Tap, Text and IsSeen work below it, while game->Tap takes a full path. Tests of
 * schedules write short times into the game's data, restart the controller where it needs it, and
 * measure how long the game runs until something changes. A lesson that blocks adverts is started
 * in several tests to see what pauses and how it resumes.
 */
#include <gmock/gmock.h>

#include <regex>
#include <set>

#include "cafe/areas/AdGuy.h"
#include "economy/buffs/Billboard.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/goals/GoalsController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "gamedata/BoostData.h"
#include "gamedata/GameData.h"
#include "platform/frame/Clock.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/world/Camera.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/overlays/adverts/BoostTabController.h"
#include "screens/overlays/adverts/BoostTabUI.h"
#include "screens/overlays/adverts/ScreenOverlayAdPlacementBase.h"
#include "screens/overlays/adverts/ScreenOverlayApologeticFreeGold.h"
#include "screens/overlays/adverts/ScreenOverlayAutoQueue.h"
#include "screens/overlays/adverts/ScreenOverlayBoost.h"
#include "screens/overlays/adverts/ToastManager.h"
#include "services/ads/InterstitialAdController.h"
#include "services/ads/ProjectAdFacade.h"
#include "tests/screens/overlays/OverlayTest.h"
#include "tutorial/FtueController.h"
#include "ui/widgets/AdButton.h"

namespace {

// A boost that does not run counts as 0 seconds, so it can be compared like one that does.
float SecondsOfBoost(const std::string& eventId) {
    float seconds = 0;
    return BuffModifierController::TryGetEventModifierRemainingTime(eventId, seconds) ? seconds : 0;
}

class CashBoostOverlayTest : public OverlayTest {
protected:
    // The popup is open when a test begins.
    CashBoostOverlayTest() : OverlayTest("ScreenOverlayBoost/Window") { Open(); }

    void Open() {
        game->Tap("ScreenLayerMainHUD/Safe/Column/Boost");
        Wait(1);
    }
    // Rounded, so that the seconds spent on watching do not matter: 590 seconds are 9.83 minutes
    // and count as 10.
    static double MinutesLeft() { return std::round(SecondsOfBoost("VARI_REREDARMOD_2X_CASH_BOOST") / 60); }
};

TEST_F(CashBoostOverlayTest, EveryRewardAddsOneBoostUpToTheCap) {
    EXPECT_EQ(Text("Board/Title"), "x2 cash boost");
    // The cases build on one another: nothing for the video closed early, then 10 minutes, then 10
    // more on top of those still running.
    const std::pair<AdvertOutcome, double> cases[] = {
        {AdvertOutcome::CLOSED_EARLY, 0}, {AdvertOutcome::WATCHED, 10}, {AdvertOutcome::REWARDED_LATE, 20}};
    for (const auto& [outcome, minutes] : cases) {
        SCOPED_TRACE(EnumText(outcome));
        WatchAdvert("Board/Watch", outcome);
        EXPECT_EQ(MinutesLeft(), minutes);
        EXPECT_EQ(IsSeen("Board/Picture/Tag"), minutes > 0);
    }
    EXPECT_THAT(Text("Board/Offer"), testing::HasSubstr("for 10m 00s more"));
    // Five more boosts would make 70 minutes, but the time stops at 60.
    for (int i = 0; i < 5; ++i) ScreenOverlayBoost::_pInstance()->GiveReward(false);
    EXPECT_EQ(MinutesLeft(), 60);
    // After 95 seconds there is room for just 1m 35s below the cap, and the offer must promise
    // that and not the full 10 minutes.
    Wait(95);
    EXPECT_THAT(Text("Board/Offer"), testing::HasSubstr("for 1m 35s more"));
}

TEST_F(CashBoostOverlayTest, TheFreeButtonDoesNotSurviveAClosing) {
    // The free button takes the place of the video for one opening only; the next one must ask for
    // the advert again.
    ScreenOverlayBoost::_pInstance()->ToggleFreeButton(true);
    Tap("Board/Free");
    EXPECT_EQ(MinutesLeft(), 10);
    Tap("Rail/Close");
    Wait(1);
    ASSERT_FALSE(IsScreenShowing<ScreenOverlayBoost>());
    Open();
    EXPECT_FALSE(IsSeen("Board/Free"));
    EXPECT_TRUE(IsSeen("Board/Watch"));
}

class AutoQueueOverlayTest : public OverlayTest {
protected:
    AutoQueueOverlayTest() : OverlayTest("ScreenOverlayAutoQueue/Window/Board") {}
};

// Here a reward does not add up: the last case meets a boost that is already running and still
// expects one full duration.
TEST_F(AutoQueueOverlayTest, ARewardStartsTheCountdownAfresh) {
    const float full = GameController::_pGameData()->_pAutoQueueDuration();
    for (const auto outcome : {AdvertOutcome::CLOSED_EARLY, AdvertOutcome::REWARDED_LATE, AdvertOutcome::WATCHED}) {
        SCOPED_TRACE(EnumText(outcome));
        TryShowOverlay<ScreenOverlayAutoQueue>();
        Wait(1);
        WatchAdvert("Main/Watch", outcome);
        // Only a video watched in the normal way leaves a page to collect from. After the other
        // two outcomes the popup is expected to close by itself.
        if (outcome == AdvertOutcome::WATCHED) TapTwice("Watched/Collect");
        EXPECT_FALSE(IsScreenShowing<ScreenOverlayAutoQueue>());
        // The tolerance covers the seconds that pass between the reward and this check.
        EXPECT_NEAR(SecondsOfBoost("VARI_REREDARAUTO_QUEUE"), outcome == AdvertOutcome::CLOSED_EARLY ? 0 : full, 7);
    }
}

class ApologyOverlayTest : public OverlayTest {
protected:
    ApologyOverlayTest() : OverlayTest("ScreenOverlayApologeticFreeGold/Window") {}
};

TEST_F(ApologyOverlayTest, PaysWhatItShowsOnceAndOnlyWhenCollected) {
    SetGold(0);
    // Closing comes first, while the purse is empty, so gold paid without collecting would show.
    // Tapping twice in the second pass must still pay the amount once.
    for (const bool isCollected : {false, true}) {
        TryShowOverlay<ScreenOverlayApologeticFreeGold>();
        Wait(1);
        const double shown = std::stod(Text("Board/Picture/Tag/Amount"));
        TapTwice(isCollected ? "Board/Watched/Collect" : "Rail/Close");
        Wait(3);
        EXPECT_EQ(Purse()._pGold(), isCollected ? shown : 0);
        EXPECT_FALSE(IsScreenShowing<ScreenOverlayApologeticFreeGold>());
    }
}

using GameDefines::EBoostType;

/// The café, with the paths beginning at the HUD.
class AdvertOffersTest : public OverlayTest {
protected:
    static inline const std::string SPEED = "VARI_REREDARMOD_MOVEMENT_SPEED_BOOST";
    static inline const std::string FRENZY = "VARI_REREDARMOD_FEEDING_FRENZY";

    AdvertOffersTest() : OverlayTest("ScreenLayerMainHUD/Safe") {}

    /// One that blocks adverts, and runs until the test ends it.
    void StartLesson() {
        struct Lesson final : FtueModuleBase {
            void Initialise() override { _blockAdsAndBoosts = true; }
            // True at the first call and false ever after, so the lesson does not start again once
            // a test has ended it.
            bool CanStart() override { return !std::exchange(hasStarted, true); }
            bool hasStarted = false;
        };
        FtueController::_pInstance()->TryInitializeAndAddModule(std::make_shared<Lesson>());
        ASSERT_TRUE(game->app.RunUntil(FtueController::_pIsFtueModuleActive));
    }
    template <class Condition>
    double SecondsUntil(Condition condition) {
        const double start = Clock::RealTime();
        EXPECT_TRUE(game->app.RunUntil(condition));
        return Clock::RealTime() - start;
    }
    // The popups lie outside the HUD, so the full path is needed here.
    void TapInOffer(const std::string& popup, const std::string& button) {
        game->Tap("ScreenOverlayAdPlacement" + popup + "/Window/" + button);
    }
    void WatchAndCollect(const std::string& popup) {
        TapInOffer(popup, "Board/Main/Watch");
        // The scripted length of the video, and a second for the popup to turn to its page with
        // "Collect".
        Wait(PlayerScript::Seconds() + 1);
        TapInOffer(popup, "Board/Watched/Collect");
    }
    // A tab counts as up as long as its object exists in the registry.
    static bool IsTabUp() { return static_cast<bool>(ObjectRegistry::Find<BoostTabUI>()); }
    static BoostTabController& Tabs() { return *BoostTabController::_pInstance(); }
    static Billboard& Sign(std::string_view name) { return *Find(name).Get<Billboard>(); }
    void TapSign(std::string_view name) {
        // A billboard stands in the world and not on the HUD, so the camera has to tell which
        // point of the screen to touch.
        game->TapAt(Camera::Main()->ToScreen(Find(name).Find("Sign")->Position()));
        Wait(0.6);
    }
};

TEST_F(AdvertOffersTest, GoldBuysAnOfferOnceAndOnlyWhenThereIsEnough) {
    CafeSetUp::BuyTable(2);
    // Taken out of play, because the free money is judged by the balance, which must stay equal
    // after a refused press.
    Find("Front of house").SetActive(false);
    CurrencyController::SetCafeIdleIncome(GameController::_pCurrentCafe());
    const struct {
        EBoostType type;
        std::string popup;
        double cost;
        std::function<double()> owned;
    } cases[] = {{EBoostType::SPEED_BOOST, "SpeedBoost", 5, [] { return SecondsOfBoost(SPEED); }},
                 {EBoostType::FOOD_FRENZY, "FoodFrenzy", 3, [] { return SecondsOfBoost(FRENZY); }},
                 {EBoostType::FREE_MONEY, "FreeMoney", 5, [] { return Purse()._pMoney(); }}};
    for (const auto& [type, popup, cost, owned] : cases) {
        SCOPED_TRACE(popup);
        const double before = owned();
        // One gold short, so the press must change nothing.
        SetGold(cost - 1);
        ASSERT_TRUE(ScreenOverlayAdPlacementBase::TryShowOffer(type));
        Wait(0.6);
        TapInOffer(popup, "Board/Main/Buy");
        EXPECT_EQ(owned(), before);

        // Enough for two, with two quick taps: from 10 gold, a boost for 5 must leave 5. Charging
        // both taps would leave nothing.
        SetGold(2 * cost);
        for (int tap = 0; tap < 2; ++tap)
            TapQuickly(GameRun::Find("ScreenOverlayAdPlacement" + popup + "/Window/Board/Main/Buy"));
        Wait(3);
        EXPECT_EQ(Purse()._pGold(), cost);
        EXPECT_GT(owned(), before);
        EXPECT_EQ(game->Location(), "ScreenCafeRoot");
    }
}

TEST_F(AdvertOffersTest, AFingerOnEachButtonDoesNotPayGoldForWhatTheVideoBrings) {
    SetGold(100);
    ScreenOverlayAdPlacementBase::TryShowOffer(EBoostType::SPEED_BOOST);
    Wait(2);
    SceneObject& popup = GameRun::Find("ScreenOverlayAdPlacementSpeedBoost").Object();
    // Both buttons are pressed with no frame between them, the video first. The purchase must then
    // be refused, or the player would pay gold for a boost the advert already brings.
    popup.GetBelow<AdButton>()->BtnOnPressed();
    popup.Find("Window/Board/Main/Buy")->Get<Button>()->Click();
    Wait(3);
    EXPECT_EQ(Purse()._pGold(), 100);
}

TEST_F(AdvertOffersTest, AnEarnedRewardSurvivesTheBackKeyAndBeingClosedFromOutside) {
    SetGold(0);
    ScreenOverlayAdPlacementBase::TryShowOffer(EBoostType::FREE_GOLD);
    Wait(0.6);
    TapInOffer("FreeGold", "Board/Main/Watch");
    Wait(PlayerScript::Seconds() + 1);
    // The video has been watched but its reward not collected, so the back key must not close the
    // popup.
    game->PressBack();
    EXPECT_EQ(game->Location(), "ScreenCafeRoot.ScreenOverlayAdPlacementFreeGold");

    ScreenBaseProject::CloseAllOverlayScreens();
    Wait(0.6);
    // Opened again after being closed from outside, the popup must show the page with "Collect"
    // straight away, with no second video.
    ScreenOverlayAdPlacementBase::TryShowOffer(EBoostType::FREE_GOLD);
    Wait(0.6);
    TapInOffer("FreeGold", "Board/Watched/Collect");
    Wait(3);
    EXPECT_EQ(Purse()._pGold(), 3);
}

TEST_F(AdvertOffersTest, TabsKeepTheirScheduleAndWaitForLessons) {
    BoostData& data = *GameController::_pBoostData();
    // The times have to be set before InitialiseTabs, which starts the schedule anew: the first
    // tab after 8 seconds, gone after 4, the next one 6 later.
    Field<float>(data, "_delayBeforeFirstTabAppears") = 8;
    Field<float>(data, "_timeBetweenTabsAppearing") = 6;
    Field<float>(data, "_tabIdleTimeOnScreen") = 4;
    Tabs().InitialiseTabs();
    EXPECT_NEAR(SecondsUntil(IsTabUp), 8, 0.4);
    EXPECT_NEAR(SecondsUntil(std::not_fn(IsTabUp)), 4, 0.4);
    EXPECT_NEAR(SecondsUntil(IsTabUp), 6, 0.4);

    Wait(1);
    const std::string tab = "Advert tabs/" + EnumText(ObjectRegistry::Find<BoostTabUI>()->_pType());
    StartLesson();
    // With the second before the lesson, the tab has been up longer than its 4 seconds. It stays
    // with its countdown at zero, and a tap on it opens nothing.
    Wait(5);
    Tap(tab);
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
    EXPECT_EQ(Text(tab + "/Slide/Button/Time/Text"), "00s");
    FtueController::_pInstance()->OnModuleFinish();
    EXPECT_FALSE(IsTabUp());
    // When the lesson ends, the old tab goes and the schedule begins from its start, so the next
    // one needs the first delay of 8 seconds and not the 6 between tabs.
    EXPECT_GE(SecondsUntil(IsTabUp), 8);
}

TEST_F(AdvertOffersTest, HidingATabThatIsNotThereMovesNoOther) {
    ScreenLayerMainHUD& hud = *ScreenLayerMainHUD::_pInstance();
    hud.ShowAdPlacementTab(EBoostType::FREE_GOLD);
    Wait(1);
    const UiRect& button = GameRun::Find(Path("Advert tabs/FREE_GOLD/Slide/Button"));
    const Vec3 place = button.Position();
    // Only the gold tab is up. Hiding another type must not shift it, not even slightly, hence the
    // exact comparison.
    hud.HideBoostTab(EBoostType::SPEED_BOOST);
    Wait(0.5);
    EXPECT_EQ(button.Position(), place);
}

TEST_F(AdvertOffersTest, NoTabOffersWhatRunsOrIsSwitchedOff) {
    // Gathered into a set, as the order of the tabs does not matter here.
    const auto offered = [] {
        std::set<EBoostType> types;
        for (const auto& tab : Tabs().GetListOfValidTabs()) types.insert(tab->_pType());
        return types;
    };
    TimedEventController::AddEventTimer(FRENZY, 60);
    EXPECT_EQ(offered(), (std::set{EBoostType::SPEED_BOOST, EBoostType::FREE_MONEY, EBoostType::FREE_GOLD}));
    TimedEventController::AddEventTimer(SPEED, 60);
    Field<bool>(*GameController::_pBoostData(), "_showFreeMoneyTab") = false;
    // Run again after the setting was changed. Speed and frenzy are running and the money is
    // switched off, so just the gold is left.
    Tabs().InitialiseTabs();
    EXPECT_EQ(offered(), std::set{EBoostType::FREE_GOLD});
}

TEST_F(AdvertOffersTest, TheMascotCrossesTheScreenOnHisScheduleAndRestsDuringLessons) {
    // Both times are set before Initialise, which starts the first delay.
    Field<float>(*GameController::_pGameData(), "_toastInitialDelay") = 3;
    Field<float>(*GameController::_pGameData(), "_toastCooldown") = 5;
    ObjectRegistry::Find<ToastManager>()->Initialise();
    const UiRect& mascot = GameRun::Find(Path("Sky/Mascot"));
    const auto isFlying = [&] { return mascot.Object().IsActive(); };
    EXPECT_NEAR(SecondsUntil(isFlying), 3, 0.2);
    EXPECT_GT(mascot.ScreenRect().x, Screen::Size().x);

    // He is in mid-flight when the lesson begins. He must ignore the tap, finish his flight and
    // leave at the left edge.
    Wait(8);
    StartLesson();
    Tap("Sky/Mascot");
    EXPECT_NEAR(SecondsUntil(std::not_fn(isFlying)), 7.3, 0.3) << "the tap is ignored";
    EXPECT_LT(mascot.ScreenRect().x + mascot.ScreenRect().width, 0);
    // Longer than the cooldown of 5 seconds, yet he stays away. The cooldown is counted in full
    // from the end of the lesson.
    Wait(6);
    FtueController::_pInstance()->OnModuleFinish();
    EXPECT_NEAR(SecondsUntil(isFlying), 5, 0.2);
}

TEST_F(AdvertOffersTest, OnlyWhatTheMascotBroughtIsReportedAsHis) {
    // The only offer he can bring, so the popup that his tap opens is known.
    Field<std::vector<EBoostType>>(*GameController::_pGameData(), "_toastAdPlacements") = {EBoostType::FREE_GOLD};
    const auto tapMascot = [&] {
        ObjectRegistry::Find<ToastManager>()->ShowMrToast();
        Wait(5);
        Tap("Sky/Mascot");
        EXPECT_FALSE(IsSeen("Sky/Mascot"));
    };
    // Counts how often the event's name stands in the log. A log that cannot be read counts as 0.
    const auto reports = [&] {
        const std::string events = Files::Read(device.folder / "events.jsonl").value_or("");
        const std::regex name("toastPressed");
        return std::distance(std::sregex_iterator(events.begin(), events.end(), name), std::sregex_iterator());
    };
    tapMascot();
    // What a single press writes, in occurrences of the name. The later numbers are multiples of
    // it, so the test need not know how many one event holds.
    const auto one = reports();
    ASSERT_GT(one, 0);
    TapInOffer("FreeGold", "Rail/Close");
    // Opened without him, so collecting its reward must not be reported as his.
    ScreenOverlayAdPlacementBase::TryShowOffer(EBoostType::FREE_GOLD);
    Wait(0.6);
    WatchAndCollect("FreeGold");
    EXPECT_EQ(reports(), one);
    tapMascot();
    WatchAndCollect("FreeGold");
    EXPECT_EQ(reports(), 3 * one) << "two presses and a claim";
}

TEST_F(AdvertOffersTest, ABillboardFollowsItsBoostAndThenRests) {
    using enum Billboard::EState;
    // Short, so that the rest after the boost can be measured.
    Field<float>(*GameController::_pGameData(), "_billboardCooldownTime") = 4;
    const Billboard& sign = Sign("Speed billboard");
    TapSign("Speed billboard");
    WatchAndCollect("SpeedBoost");
    EXPECT_EQ(sign._pState(), ACTIVE);
    TimedEventController::AddEventTimer(SPEED, 60);
    TapSign("Speed billboard");
    EXPECT_NEAR(Find("Speed billboard/Sign/Poster/Running/Fill").Get<Image>()->FillAmount(), 0.5, 0.01);

    // Ends the boost early. The sign must go to rest, and the tap on it must open nothing.
    TimedEventController::RemoveEventTimer(SPEED);
    TapSign("Speed billboard");
    EXPECT_EQ(sign._pState(), COOLDOWN);
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
    // TapSign has already waited 0.6 of the 4 seconds, which leaves 3.4.
    EXPECT_NEAR(SecondsUntil([&] { return sign._pState() == IDLE; }), 3.4, 0.2);
}

TEST_F(AdvertOffersTest, BillboardsTakeNoTapInALessonAndWakeWhenItIsCancelled) {
    StartLesson();
    TapSign("Queue billboard");
    EXPECT_EQ(Sign("Queue billboard")._pState(), Billboard::EState::DISABLED);
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
    // Cancelling a lesson must wake the sign just as finishing one would, so the same tap now
    // opens the popup.
    FtueController::_pInstance()->OnModuleCancel();
    TapSign("Queue billboard");
    EXPECT_TRUE(IsScreenShowing<ScreenOverlayAutoQueue>());
}

TEST_F(AdvertOffersTest, ADragThatEndsOnABillboardOpensNothing) {
    Vec2 finger = Camera::Main()->ToScreen(Find("Speed billboard/Sign").Position());
    const auto feed = [&](DisplayEvent::Kind kind) {
        // ToScreen and the input count the height from opposite edges, so it is turned round. The
        // wait gives each event frames of its own.
        Input::Feed({.kind = kind, .position = {finger.x, Screen::Size().y - finger.y}});
        Wait(0.03);
    };
    feed(DisplayEvent::Kind::POINTER_DOWN);
    // Twelve steps of 2 make 24 pixels, enough to count as a drag, so lifting the finger must not
    // count as a tap.
    for (int step = 0; step < 12; ++step) {
        finger.x += 2;
        feed(DisplayEvent::Kind::POINTER_MOVE);
    }
    feed(DisplayEvent::Kind::POINTER_UP);
    EXPECT_EQ(game->Location(), "ScreenCafeRoot");
}

TEST_F(AdvertOffersTest, TheAutoQueueFillsTheQueue) {
    AdGuy& promoter = *AdGuy::_pInstance();
    // Far longer than the test, so that the promoter's ordinary work does not fill the queue.
    promoter.SetAttractJobTime(1000);
    // Those who queue already are seated, and then nobody is.
    for (int table = 0; table < 2; ++table) CafeSetUp::BuyTable(CafeSetUp::MOST_SEATS);
    Wait(20);
    Find("Front of house").SetActive(false);
    // The same 20 seconds without and with the boost. There must still be space after the first
    // and none after the second.
    for (const bool isRunning : {false, true}) {
        if (isRunning) TimedEventController::AddEventTimer("VARI_REREDARAUTO_QUEUE", 60);
        Wait(20);
        EXPECT_NE(promoter._pIsAnySpaceInQueue(), isRunning);
    }
}

TEST_F(AdvertOffersTest, TheGoalOfAdvertsPaysADishAndThenGoldAndBeginsAgain) {
    const std::string button = "Column/Offers/Advert goal", board = "ScreenOverlayAdWatchGoal/Window/Board/";
    const auto watchThenClaim = [&](int videos) {
        // Raises the event that ends a rewarded video, so the goal advances without a video being
        // played.
        for (int i = 0; i < videos; ++i) ProjectAdFacade::_OnRewardVideoFinished->Raise(true);
        Wait(0.1);
        EXPECT_EQ(IsSeen(button + "/Badge"), GoalsController::_pNumOfAdsWatched() == 8);
        Tap(button);
        // Both taps are made even when the goal is not reached, where they must do nothing. When
        // it is, they must claim one reward only.
        for (int tap = 0; tap < 2; ++tap) TapQuickly(GameRun::Find(board + "Claim"));
        Wait(3);
    };
    CafeSetUp::SilenceGoals();
    SetGold(0);
    const int items = InventoryController::_pNumCurrentCafeInventoryItems();
    // One short of the goal: no badge, and the claim leaves the progress at 7/8.
    watchThenClaim(7);
    EXPECT_EQ(GameRun::TextAt(board + "Task"), "Watch <#1A639CFF>8</color> adverts");
    EXPECT_EQ(GameRun::TextAt(board + "Progress/Text"), "7/8");
    game->PressBack();

    // The eighth pays with an item for the café, and the count begins again at 0/8.
    watchThenClaim(1);
    EXPECT_EQ(InventoryController::_pNumCurrentCafeInventoryItems(), items + 1);
    EXPECT_EQ(GameRun::TextAt(board + "Progress/Text"), "0/8");
    ASSERT_TRUE(GameRun::Find("ScreenOverlayAdWatchGoal/Reveal").Object().IsActive()) << "the second tap is no Collect";
    game->Tap("ScreenOverlayAdWatchGoal/Reveal/Stage/Collect");
    game->PressBack();

    // With nothing left to unlock, the next full round must pay gold, a single piece.
    InventoryController::UnlockAll();
    watchThenClaim(8);
    EXPECT_EQ(Purse()._pGold(), 1);
}

TEST_F(AdvertOffersTest, WithoutAdvertsTheirGoalStaysForItsLastReward) {
    const std::string button = "Column/Offers/Advert goal";
    for (int i = 0; i < GoalsController::_pAdWatchTarget(); ++i) ProjectAdFacade::_OnRewardVideoFinished->Raise(true);
    // The goal was reached before the adverts were removed, so its button has to stay until that
    // reward is dealt with. Once the progress is reset there is nothing left to claim, and it
    // goes.
    InterstitialAdController::RemoveAds();
    Wait(0.1);
    EXPECT_TRUE(IsSeen(button));
    GoalsController::ResetWatchAdProgress();
    Wait(0.1);
    EXPECT_FALSE(IsSeen(button));
}

}  // namespace
