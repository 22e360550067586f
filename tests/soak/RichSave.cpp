/*
 * Makes a rich save by playing through the game's own controllers instead of writing the fields by
 * hand. MakeOn starts one run on the device and goes through the cafés in turn, building up each
 * one and walking two stages of its road. The first café also gets purchases, goals, decor and a
 * finished research. What stays behind on the device is the result, so the things that must remain
 * unclaimed are done last.
 */
#include "tests/soak/RichSave.h"

#include "cafe/CafeController.h"
#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/areas/FrontOfHouse.h"
#include "cafe/areas/Management.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/tables/TableZone.h"
#include "cafe/tables/Tile.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/goals/GoalsController.h"
#include "economy/happiness/HappinessController.h"
#include "economy/inventory/InteriorDesignController.h"
#include "economy/inventory/ResearchController.h"
#include "flow/GameController.h"
#include "flow/map/MapController.h"
#include "gamedata/GlobalDefines.h"
#include "online/TruskBuildInfo.h"
#include "screens/overlays/adverts/UncollectedReward.h"
#include "services/purchasing/PendingBundles.h"
#include "services/purchasing/ProjectPurchaseFacade.h"
#include "tests/soak/Trial.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/GameRun.h"

namespace {
using GameDefines::ECafe;
using Product = PurchaseFacadeBridge::EPurchaseItemId;

// The area gains a level first, and then each of its tracks goes up by one.
void BuyOneOfEach(CafeAreaBase& area) {
    area.LevelUp();
    for (const auto& track : area._pUpgrades()) area.UpgradeAreaItem(track->_pUpgradeType());
}

void BuildUp() {
    BuyOneOfEach(*CafeSetUp::BuyTable());
    const Ref<CafeAreaBase> areas[] = {Kitchen::_pInstance(), Bar::_pInstance(), Management::_pInstance(),
                                       FrontOfHouse::_pInstance()};
    for (const Ref<CafeAreaBase>& area : areas) BuyOneOfEach(*area);
    CurrencyController::_pInstance()->AddMoney(5000, GameDefines::EAddCurrencyReason::REWARD);
    CafeController::_pInstance()->SaveCafeName("Chez nous");
    ResearchController::_pInstance()->StartResearch();
}

// Stages count from 0 here, but the amount asked for is that of the next one: for stage 0 the road
// is filled up to stage 1, and then the reward of stage 0 is claimed with both values of the flag.
void WalkRoad(GameRun& game) {
    HappinessController& road = *HappinessController::_pInstance();
    for (int stage = 0; stage < 2; ++stage) {
        road._pDeltaHappiness(road.GetAmountToReachStage(stage + 1));
        road.AttemptRewardClaim(stage, true);
        road.AttemptRewardClaim(stage, false);
        game.app.RunFor(0.1);
    }
}

// Runs after BuildUp, on which it relies: the table bought there counts towards the six, and the
// research finished here was started there.
void EnrichFirstCafe(GameRun& game) {
    using enum GameDefines::EInventoryItem;
    while (CafeController::NumOfTablesPurchased() < 6) CafeSetUp::BuyTable();
    for (const Product product : {Product::COIN_BUNDLE_1, Product::EARNINGS_50, Product::OFFLINE_CAP_1,
                                  Product::HAPPINESS_VIP, Product::RENAME_CAFE}) {
        ProjectPurchaseFacade::MakePurchase(product, {});
        game.app.RunFor(2);
    }
    // The front of the list is read anew on each pass, and each goal is claimed before the next is
    // completed.
    for (int goal = 0; goal < 3; ++goal) {
        GoalsController::_pInstance()->CompleteGoal(GoalsController::_pActiveGoals().front());
        GoalsController::ClaimGoalReward(CafeController::_pInstance()->Object());
    }
    // The item has to be unlocked first, since the next line puts the current one on the tables.
    InteriorDesignController::UnlockNextItem();
    CafeController::_pInstance()->SetAllTablesTo(InteriorDesignController::_pCurrentItem());
    CafeController::_pInstance()->ApplyFloor(FLOOR_BASIC);
    ResearchController::_pInstance()->InstantResearch();
    BuffModifierController::AddToEventModifier(
        BuffModifierController::GetEventId(ECafe::VARI_REREDAR, GameDefines::EBuffModifierType::MOD_2X_CASH_BOOST),
        3000, 3000);
    UncollectedReward::Remember("FreeGold", 5);
}

// Does by hand what a trip over the map would do: unlocks the café, announces the exit from the
// present one, loads the new one and waits until it is ready.
void TravelTo(GameRun& game, ECafe cafe) {
    // Held to tell when the old café is gone. Without that test the wait below could end at once,
    // because the old café still counts as open.
    const Ref<CafeController> old = CafeController::_pInstance();
    GameController::UnlockCafe(cafe);
    CafeController::_OnExitCafe->Raise(GameController::_pCurrentCafe());
    MapController::LoadCafeDataAndScene(cafe);
    game.app.RunUntil([old] { return !old && Trial::IsCafeOpen(); });
    // Comes after the café has opened and before BuildUp starts to buy in it.
    CafeSetUp::SkipLessons();
}
}  // namespace

// Handed to GameRun as its options, which are applied before the first scene loads.
void RichSave::SetSeason() { TruskBuildInfo::Initialize("SEASON_END=2030-03-20 23:59"); }

void RichSave::MakeOn(TestDevice& device) {
    GameRun game(device, {540, 960}, &SetSeason);
    game.GoToCafe();
    for (const ECafe cafe : GlobalDefines::CAFES) {
        // GoToCafe has already opened the first café, so there is nowhere to travel to.
        if (cafe != ECafe::VARI_REREDAR) TravelTo(game, cafe);
        BuildUp();
        WalkRoad(game);
        if (cafe == ECafe::VARI_REREDAR) EnrichFirstCafe(game);
        game.app.RunFor(5);
    }
    // Its earnings stay unclaimed.
    game.StayAway(200);
    // Added as the last step, with no frame run after it in this function, so that the bundle is
    // still pending when the run ends.
    PendingBundles().Add({Product::COIN_BUNDLE_2, false});
}
