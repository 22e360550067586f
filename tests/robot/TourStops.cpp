/*
 * Lists the pictures of the tour and how to reach them, as legs of stops whose ways are functions
 * run on a Tourist. Building a list touches no game: the ways keep their arguments and look up
 * objects and screens when they are called. A stop starts from the café unless it goes on from the
 * last one. Money, tables and boosts given by one stop are still there for later ones of the same
 * leg, so order matters.
 */
#include "tests/robot/TourStops.h"

#include "cafe/CafeController.h"
#include "cafe/tables/Tile.h"
#include "core/singletons/Facades.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/goals/GoalsController.h"
#include "economy/happiness/HappinessController.h"
#include "economy/inventory/ResearchController.h"
#include "economy/offers/IAPBundleController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/IAPBundle.h"
#include "online/RemoteConfigFacade.h"
#include "online/TruskBuildInfo.h"
#include "persistence/SaveManager.h"
#include "platform/object/ObjectRegistry.h"
#include "screens/overlays/adverts/ToastManager.h"
#include "services/ads/ProjectAdFacade.h"
#include "tests/robot/Tourist.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/GameRun.h"
#include "tests/support/LessonFollower.h"
#include "ui/screens/ScreenFacade.h"
#include "ui/screens/ScreenHelper.h"

// Money, time and luck are given as a stop needs them. The screen itself is reached as a player reaches it.

namespace {

using Way = TourStop::Way;
using Stops = std::vector<TourStop>;
using TourArea = GameDefines::EAreaType;
using TourBoost = GameDefines::EBoostType;
using TourOffer = PurchaseFacadeBridge::EPurchaseItemId;

constexpr auto GO_ON = TourStop::From::LAST_STOP;

// Strings of one file are built in the order they are declared, so HUD has to stand above
// ADVERT_GOAL and TRAY, which are made from it.
const std::string HUD = "ScreenLayerMainHUD/Safe/", TOP_BAR = "ScreenLayerTopMain/Safe/Column/";
const std::string ADVERT_GOAL = HUD + "Column/Offers/Advert goal", TRAY = HUD + "Column/Offers/Standing/";
const std::string TABLE = "ScreenOverlayAreas/Safe/Slide/Root/Column/Pages/Table/Bought/";
const std::string RESEARCH = "ScreenOverlayResearch/Rise/Counter/Stand/";
const std::string SHOP = "ScreenOverlayPremiumShop/Safe/Slide/View/List/", MAP = "ScreenMap/Safe/";

// ---- ways

Way Taps(std::vector<std::string> paths) {
    return [paths](Tourist& tourist) {
        for (const std::string& path : paths) tourist.Tap({path});
    };
}

Way InTurn(std::vector<Way> ways) {
    // A sequence is a way itself, so sequences nest, and plain functions such as EnterCafe can
    // stand in the list as steps.
    return [ways](Tourist& tourist) {
        for (const Way& way : ways) way(tourist);
    };
}

Way Waiting(double seconds) {
    return [seconds](Tourist& tourist) { tourist.Wait(seconds); };
}

Way Owning(double money, double gold) {
    // Sets the purse to these amounts by adding the difference, which is negative when it holds
    // more: Owning(0, 0) with 18,400 in the purse adds -18,400. The balance is read when the way
    // runs, so earlier earnings do not add to the amounts.
    return [money, gold](Tourist&) {
        CurrencyController& purse = *CurrencyController::_pInstance();
        purse.AddMoney(money - purse._pMoney(), GameDefines::EAddCurrencyReason::REWARD, false);
        purse.AddGold(gold - purse._pGold(), GameDefines::EAddCurrencyReason::FREE_GOLD, false);
    };
}

Way ToArea(TourArea type) {
    return [type](Tourist& tourist) { tourist.TapArea(type); };
}

Way ToObject(std::string path) {
    return [path](Tourist& tourist) { tourist.TapInWorld(*ObjectRegistry::FindObject("Cafe")->Find(path)); };
}

/// For the screens that nothing in the game leads to, or only a server does.
Way PutUp(std::string screen) {
    return [screen](Tourist&) {
        ScreenFacade& screens = *Facades<ScreenFacade>::Instance();
        screens.ShowPopupOverlay(screens.FindScreen(screen));
    };
}

void EnterCafe(Tourist& tourist) { tourist.game.GoToCafe(); }

// ---- the first minutes

Way ByLessonsTo(std::string screen) {
    return [screen](Tourist& tourist) { tourist.FollowLessonsTo(screen); };
}

void FollowHandOnce(Tourist& tourist) { LessonFollower::Step(tourist.game); }

// The lessons form one unbroken chain: each stop goes on from the last, so no return to the café
// comes between them. The loading screen is pictured after 0.8 seconds instead of the usual 3.
Stops FirstMinutes() {
    return {
        {"ScreenLoadingInitial", Waiting(0), GO_ON, 0.8},
        {"ScreenOverlayManager", InTurn({EnterCafe, ByLessonsTo("ScreenOverlayManager")}), GO_ON},
        {"ScreenOverlayFtue", ByLessonsTo("ScreenOverlayFtue"), GO_ON},
        {"ScreenOverlayAreas-free", FollowHandOnce, GO_ON},
    };
}

// ---- a café that has grown

void BuildUpCafe(Tourist& tourist) {
    for (int table = 0; table < 3; ++table) CafeSetUp::BuyTable(2);
    // CounterStops sets the purse after this way, so what these thirty seconds earn does not add
    // to the amounts given there.
    tourist.Wait(30);
}

void OfferExpansion(Tourist&) {
    IAPBundleController::_pInstance()->TryShowBundleOffer(TourOffer::BUNDLE_CAFE_EXPANSION);
}

/// Goals that are reached already come up over the list first.
void ClaimGoals(Tourist& tourist) {
    // The top screen is checked before every tap: with two reached goals it claims twice, and the
    // third check ends the loop. The five seconds let the next goal come up before that check.
    for (int goal = 0; goal < 10 && tourist.TopScreen() == "ScreenOverlayCompletedGoal"; ++goal) {
        tourist.Tap({"ScreenOverlayCompletedGoal/Window/Board/Claim"});
        tourist.Wait(5);
    }
}

void EarnRoadReward(Tourist& tourist) {
    HappinessController& happiness = *HappinessController::_pInstance();
    happiness._pDeltaHappiness(happiness.GetAmountToReachStage(happiness._pCurrentHappinessStage()));
    tourist.Wait(2);
}

// The Goals button first brings up a completed goal, which ClaimGoals then clears to reach the
// list, so those two stops belong together in this order. EarnRoadReward likewise runs before the
// stop that opens the reward road.
Stops CounterStops() {
    const std::string settings = HUD + "Column/Settings";
    return {
        {"ScreenOverlayExpansionBundle", InTurn({EnterCafe, Waiting(3), OfferExpansion}), GO_ON},
        {"ScreenCafeRoot", InTurn({BuildUpCafe, Owning(18'400, 120)})},
        {"ScreenOverlaySettings", Taps({settings})},
        {"ScreenOverlaySettings-languages", Taps({"ScreenOverlaySettings/Window/Board/Settings/Buttons/Language"}),
         GO_ON},
        {"ScreenOverlayCafeMenu", Taps({HUD + "Places/Menu"})},
        {"ScreenOverlayCustomise", Taps({HUD + "Places/Customise"})},
        {"ScreenOverlayCompletedGoal", Taps({HUD + "Places/Goals"})},
        {"ScreenOverlayGoals", ClaimGoals, GO_ON},
        {"ScreenLayerTopMain", EarnRoadReward},
        {"ScreenOverlayHappinessRewardRoad", Taps({TOP_BAR + "Happiness/Visuals"})},
        {"ScreenOverlayOfflineEarnings", [](Tourist& tourist) { tourist.game.StayAway(3600); }},
    };
}

void FinishResearch(Tourist& tourist) {
    ResearchController::_pInstance()->InstantResearch();
    tourist.Wait(0.5);
}

// One research is followed from start to dish, so the order is fixed. After Start, a return to the
// café and a second visit show it running, with 120 seconds gone by; FinishResearch then ends it
// so that Collect can be tapped.
Stops ResearchStops() {
    return {
        {"ScreenOverlayResearch", Taps({HUD + "Places/Research"})},
        {"ScreenOverlayLocalNotifications", Taps({RESEARCH + "Ready/Start"}), GO_ON},
        {"ScreenOverlayResearch-running", Taps({HUD + "Places/Research"}), TourStop::From::CAFE, 120},
        {"ScreenOverlayResearch-done", FinishResearch, GO_ON},
        {"ScreenOverlayNewMenuItem-hidden", Taps({RESEARCH + "Done/Collect"}), GO_ON},
        {"ScreenOverlayNewMenuItem", Taps({"ScreenOverlayNewMenuItem/Stage/Place"}), GO_ON, 0.5},
    };
}

void ToFreePlace(Tourist& tourist) {
    // Taps the first place that is not bought and stops there; if none is left, nothing is tapped
    // and the café stays as it is.
    for (const Ref<Tile>& place : ObjectRegistry::FindAll<Tile>()) {
        if (!place->IsBought()) return tourist.TapInWorld(place->Object());
    }
}

void ToLockedZone(Tourist& tourist) { tourist.TapInWorld(*ObjectRegistry::FindObject("Zones")->Find("Left/Tap area")); }

Stops PanelStops() {
    // The finger stays down after this way and is lifted by the return to the café, so the stop
    // that follows it must not go on from here.
    const Way hold = [](Tourist& tourist) { tourist.Hold(TABLE + "Top/Card/Upgrade"); };
    // The first four stops share one open panel. Emptying the purse shows it too dear 0.2 seconds
    // later, then 18,400 money and 500 gold are given for the premium page.
    return {
        {"ScreenOverlayAreas", InTurn({Owning(18'400, 120), ToArea(TourArea::TABLE)})},
        {"ScreenOverlayAreas-too-dear", Owning(0, 0), GO_ON, 0.2},
        {"ScreenOverlayAreas-premium", InTurn({Owning(18'400, 500), Taps({TABLE + "Middle/Premium"})}), GO_ON},
        {"ScreenOverlayInventoryReward", Taps({TABLE + "Middle/Card/Page/Premium/Gold"}), GO_ON},
        {"ScreenOverlayAssignTable", InTurn({ToArea(TourArea::TABLE), Taps({TABLE + "Top/Card/Style"})})},
        {"ScreenOverlayAreas-held", InTurn({ToArea(TourArea::TABLE), Taps({TABLE + "Middle/Seats"}), hold}),
         TourStop::From::CAFE, 0.7},
        {"ScreenOverlayAreas-for-sale", ToFreePlace},
        {"ScreenOverlayAreas-kitchen", ToArea(TourArea::KITCHEN)},
        {"ScreenOverlayAreas-bar", ToArea(TourArea::BAR)},
        {"ScreenOverlayAreas-management", ToArea(TourArea::MANAGEMENT)},
        {"ScreenOverlayAreas-front-of-house", ToArea(TourArea::FRONT_OF_HOUSE)},
        {"ScreenCafeRoot-zone", ToLockedZone},
        {"ScreenOverlayLockedArea", ToArea(TourArea::TAKE_AWAY)},
    };
}

void BuyEverything(Tourist& tourist) {
    // Remembers where a bought table stands, since buying everything moves the camera away.
    const Vec3 view = CafeSetUp::BuyTable()->Position();
    CafeSetUp::BuyEverything();
    for (const Ref<Tile>& table : CafeController::_pInstance()->_pTiles()) {
        while (table->_pLevel() < GlobalDefines::MAX_TABLE_LEVEL - 1) table->LevelUp();
    }
    tourist.Wait(20);
    // The camera has gone to the zone that was opened last.
    CameraController::_pInstance()->AutoMoveCamera(view);
    tourist.Wait(2);
}

void StartBoosts(Tourist& tourist) {
    using enum GameDefines::EBuffModifierType;
    constexpr float SECONDS = 300;
    for (const auto boost : {MOD_MOVEMENT_SPEED_BOOST, MOD_2X_CASH_BOOST}) {
        const std::string countdown = BuffModifierController::GetEventId(GameController::_pCurrentCafe(), boost);
        BuffModifierController::AddToEventModifier(countdown, SECONDS, SECONDS);
    }
    tourist.Wait(0.5);
}

// Buys out the café, so it is a leg of its own: ToFreePlace in PanelStops needs a place that is
// still for sale.
Stops MaxedStops() {
    return {
        {"ScreenLayerMainHUD", InTurn({EnterCafe, BuyEverything, StartBoosts, Taps({HUD + "Left edge/Cash boost"})}),
         GO_ON, 1},
        {"ScreenOverlayAreas-maxed", ToArea(TourArea::TABLE)},
        {"ScreenOverlayAreas-kitchen-maxed", ToArea(TourArea::KITCHEN)},
    };
}

// ---- adverts

/// Without the minutes that its schedule would take.
Way BringTab(TourBoost type) {
    return [type](Tourist& tourist) {
        CafeSetUp::BringAdvertTab(type);
        tourist.Wait(1);
    };
}

// The last part of the path is the enum's text, so the tab's object has to be named like its
// boost. BringTab comes first and gives the tab a second to appear.
Way ByAdvertTab(TourBoost type) { return InTurn({BringTab(type), Taps({HUD + "Advert tabs/" + EnumText(type)})}); }

void BringMascot(Tourist& tourist) {
    ObjectRegistry::Find<ToastManager>()->ShowMrToast();
    tourist.Wait(2);
}

// Reports finished videos without playing one until the goal can be claimed. The loop has no other
// end, so the reports have to count towards the goal.
void WatchAdvertsForGoal(Tourist&) {
    while (!GoalsController::_pIsWatchAdGoalClaimable()) ProjectAdFacade::_OnRewardVideoFinished->Raise(true);
}

Stops AdvertStops() {
    return {
        {"ScreenOverlayBoost", Taps({HUD + "Column/Boost"})},
        {"ScreenOverlayAdPlacementSpeedBoost", ToObject("Speed billboard")},
        {"ScreenOverlayAutoQueue", ToObject("Queue billboard")},
        {"ScreenCafeRoot-adverts", InTurn({BringMascot, BringTab(TourBoost::SPEED_BOOST)})},
        {"ScreenOverlayMrToast", PutUp("ScreenOverlayMrToast")},
        {"ScreenOverlayAdPlacementFoodFrenzy", ByAdvertTab(TourBoost::FOOD_FRENZY)},
        {"ScreenOverlayAdPlacementFreeMoney", ByAdvertTab(TourBoost::FREE_MONEY)},
        {"ScreenOverlayAdPlacementFreeGold", ByAdvertTab(TourBoost::FREE_GOLD)},
        {"ScreenOverlayAdPlacementFreeGold-watched", Taps({"ScreenOverlayAdPlacementFreeGold/Window/Board/Main/Watch"}),
         GO_ON},
        {"ScreenOverlayAdWatchGoal", Taps({ADVERT_GOAL})},
        {"ScreenOverlayAdWatchGoal-dish",
         InTurn({WatchAdvertsForGoal, Taps({ADVERT_GOAL, "ScreenOverlayAdWatchGoal/Window/Board/Claim"})})},
    };
}

// ---- the shop

Way BySeasonalTab(TourOffer offer) {
    return [offer](Tourist& tourist) {
        IAPBundleController::_pInstance()->GetBundleByPurchaseId(offer)->SetExpiry("2030-03-06 23:59");
        tourist.Wait(0.1);
        tourist.Tap({HUD + "Left edge/Offers/" + EnumText(offer)});
    };
}

// Opens the tray itself, so it belongs to stops that start from the café. The earnings stop goes
// on from an open tray and therefore taps its entry alone.
Way FromTray(const std::string& offer) { return Taps({TRAY + "Open", TRAY + "Tray/" + offer}); }

Way InShop(std::string path) {
    return [path](Tourist& tourist) { tourist.TapInList(SHOP + path); };
}

Stops ShopStops() {
    return {
        {"ScreenCafeRoot-offers", Taps({TRAY + "Open"})},
        {"ScreenOverlayEarnings", Taps({TRAY + "Tray/EARNINGS"}), GO_ON},
        {"ScreenOverlayHireStaff", FromTray("HIRE_STAFF")},
        {"ScreenOverlayRemoveAds", FromTray("REMOVE_ADS")},
        {"ScreenOverlayPremiumShop", Taps({HUD + "Places/Shop"})},
        {"ScreenOverlayPremiumShop-gold", Taps({TOP_BAR + "Gold"})},
        {"ScreenOverlayPremiumShop-styles", FromTray("CUSTOMISE")},
        {"ScreenOverlayPremiumShop-bought", InShop("RENAME_CAFE/Buy"), GO_ON, 6},
        {"ScreenOverlayXmasBundle", BySeasonalTab(TourOffer::BUNDLE_XMAS)},
        {"ScreenOverlayBundleBlackFriday", BySeasonalTab(TourOffer::BUNDLE_BLACK_FRIDAY_OFFER)},
    };
}

// ---- the globe

Way ToMarker(GameDefines::ECafe cafe) {
    return [cafe](Tourist& tourist) { tourist.TapMarker(cafe); };
}

Stops GlobeStops() {
    using enum GameDefines::ECafe;
    const Way toOrbit = InTurn({Taps({MAP + "Top/Back"}), Waiting(3)});
    // Works on the board that the for-sale stop has opened, so it must follow that stop directly.
    // The pauses give the purchase and the loading time before the next step.
    const Way buyAndEnter = InTurn({Taps({MAP + "For sale/Rise/Board/Gold"}), Waiting(5),
                                    Taps({MAP + "Open/Rise/Board/Enter"}), Waiting(3), EnterCafe});
    return {
        {"ScreenMap", InTurn({EnterCafe, Owning(1'840'000, 600), Taps({TOP_BAR + "Map"})}), GO_ON},
        {"ScreenMap-open", ToMarker(VARI_REREDAR), GO_ON},
        {"ScreenMap-to-be-won", InTurn({toOrbit, ToMarker(MEXICAN)}), GO_ON},
        {"ScreenMap-for-sale", InTurn({toOrbit, ToMarker(GOLDEN_DRAGON)}), GO_ON},
        {"ScreenOverlayWelcomeBonus", buyAndEnter, GO_ON},
    };
}

// ---- what a server or the season brings

void BeginSeason() {
    TruskBuildInfo::Initialize("SEASON_END=2030-03-20 23:59");
    // Adds to the saved modules instead of replacing them: "A~B" becomes "A~B~LAPLAND". That
    // module then counts as completed before the game starts.
    const auto lessons = SaveManager::LoadField<std::string>(GlobalDefines::SK_COMPLETED_FTUE_MODULES);
    SaveManager::SaveField(GlobalDefines::SK_COMPLETED_FTUE_MODULES, lessons + "~LAPLAND");
}

void ComeWithApologyAndNews(Tourist& tourist) {
    // Both screens are asked for once the café's controller exists but before GoToCafe, so that
    // they are pending on arrival.
    tourist.game.app.RunUntil(&CafeController::_pExists);
    GameController::_pInstance()->_pShowApologeticFreeGoldScreenWhenCan(true);
    GameController::_pShowAnnouncementScreenWhenPossible(true);
    Json news = TovixEngine::BaaS::RemoteConfigFacade::_pInstance()->GetConfigDataSection("Announcement");
    news[0].Set("Value", 50);
    tourist.game.GoToCafe();
}

void LoadBehindSpinner(Tourist& tourist) {
    ScreenHelper::ShowLoadingScreenAndLoadScene("Map");
    // The loading screen lasts no longer than the load, so this stops as soon as it shows, and the
    // stop takes its picture with no further delay.
    tourist.game.app.RunUntil([&] { return tourist.IsLookingAt("ScreenLoadingGeneric"); }, 5);
}

// Collecting the apology's gold brings up the announcement, so those two stay in order. The last
// stop goes on from the load that LoadBehindSpinner began and gives it three seconds first.
Stops RareStops() {
    return {
        {"ScreenOverlayApologeticFreeGold", ComeWithApologyAndNews, GO_ON},
        {"ScreenOverlayAnnouncement", Taps({"ScreenOverlayApologeticFreeGold/Window/Board/Watched/Collect"}), GO_ON},
        {"ScreenLayerLaplandTab", Waiting(0)},
        {"ScreenOverlayRateThisApp", PutUp("ScreenOverlayRateThisApp")},
        {"ScreenSettings", PutUp("ScreenSettings")},
        {"ScreenLoadingGeneric", LoadBehindSpinner, TourStop::From::CAFE, 0},
        {"ScreenForceUpdate", InTurn({Waiting(3), PutUp("ScreenForceUpdate")}), GO_ON},
    };
}

Stops Joined(std::initializer_list<Stops> parts) {
    Stops all;
    for (const Stops& part : parts) all.insert(all.end(), part.begin(), part.end());
    return all;
}

}  // namespace

// Members that are not named keep their defaults: no new player and no options to set. The second
// leg joins five lists in one run, so PanelStops finds the tables that BuildUpCafe bought in
// CounterStops.
std::vector<TourLeg> TourLegs() {
    return {
        {.isNewPlayer = true, .stops = FirstMinutes()},
        {.stops = Joined({CounterStops(), ResearchStops(), PanelStops(), AdvertStops(), ShopStops()})},
        {.stops = MaxedStops()},
        {.stops = GlobeStops()},
        {.setOptions = BeginSeason, .stops = RareStops()},
    };
}
