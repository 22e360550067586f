/*
 * Brings about things that take time in the game by calling its controllers or moving its clock,
 * and works the map and the shop through the robot's hand. BringAny and BringAdvertTab do nothing
 * unless an open café shows its root screen and no lesson is active. Travel and BuyInShop press
 * their way through screens and so depend on where the game is. Choices are drawn from the dice of
 * the caller, which lets a seeded trial repeat them.
 */
#include "tests/soak/Temptations.h"

#include <algorithm>
#include <vector>

#include "cafe/areas/CafeAreaBase.h"
#include "economy/happiness/HappinessController.h"
#include "economy/inventory/ResearchController.h"
#include "economy/offers/LaplandCafeController.h"
#include "flow/GameController.h"
#include "gamedata/BoostData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/services/PlayerScript.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "screens/overlays/adverts/BoostTabController.h"
#include "tests/robot/RobotDiary.h"
#include "tests/robot/RobotHand.h"
#include "tests/robot/RobotTraveller.h"
#include "tests/soak/CarelessHand.h"
#include "tests/soak/Trial.h"
#include "tests/support/GameRun.h"
#include "tutorial/FtueController.h"

namespace {
constexpr double LONGEST_ABSENCE_SECONDS = 2 * 3600;
constexpr AdvertOutcome ODD_ENDINGS[] = {AdvertOutcome::CLOSED_EARLY, AdvertOutcome::REWARDED_LATE,
                                         AdvertOutcome::CLOSE_LOST, AdvertOutcome::SHOW_FAILED, AdvertOutcome::NO_FILL};

bool IsOpenToTemptation() {
    return Trial::IsCafeOpen() && IsScreenShowing<ScreenCafeRoot>() && !FtueController::_pIsFtueModuleActive();
}

// Adds just the amount that is missing, and nothing when a stage is already waiting. The reward is
// left for the player to claim.
void FillRoadStage() {
    HappinessController& road = *HappinessController::_pInstance();
    if (!road._pReadyForLevelUp()) road._pDeltaHappiness(road.GetAmountToReachStage(road._pCurrentHappinessStage()));
}

// In any other state there is nothing to finish, so the call has no effect.
void FinishResearch() {
    ResearchController& research = *ResearchController::_pInstance();
    if (research._pResearchState() == ResearchController::EResearchState::RESEARCHING) research.InstantResearch();
}

// Starts at a random area and goes round until a tap lands. With 5 areas and a first of 3, the
// order is 3, 4, 0, 1, 2. Open popups are cleared away first, and if that fails nothing is tapped.
void OpenAnyArea(GameRun& game, RandomGenerator& dice) {
    if (!CarelessHand(game, dice()).CalmDown()) return;
    const std::vector<Ref<CafeAreaBase>> areas = ObjectRegistry::FindAll<CafeAreaBase>();
    const int first = dice.Below(static_cast<int>(areas.size()));
    for (std::size_t i = 0; i < areas.size(); ++i) {
        const Ref<CafeAreaBase> area = areas[(first + i) % areas.size()];
        if (area->_pAreaType() != GameDefines::EAreaType::AD_GUY && RobotHand(game).TapInWorld(area->Object()))
            return game.app.RunFor(0.5);
    }
}
}  // namespace

void Temptations::BringAdvertTab(GameRun& game) {
    if (!IsOpenToTemptation()) return;
    // No tab comes within the first pause of a run.
    const double pause = GameController::_pBoostData()->_pTimeBetweenTabsAppearing();
    // Passes only the rest of the pause: with a pause of 90 seconds and 30 already gone, 60 more
    // go by. Once the pause is over the result is 0, never a step back.
    game.app.PassRealTime(std::max(0.0, pause - Clock::RealTime()));
    BoostTabController::_pInstance()->InitialiseTabs();
    BoostTabController::_pInstance()->TryShowBoostTab();
}

// Of nine equal chances, 0 to 4 have one temptation each and 5 to 8 share the default, so an area
// is opened in four cases of nine.
void Temptations::BringAny(GameRun& game, RandomGenerator& dice) {
    if (!IsOpenToTemptation()) return;
    switch (dice.Below(9)) {
        case 0:
            return BringAdvertTab(game);
        case 1:
            return FillRoadStage();
        case 2:
            return FinishResearch();
        case 3:
            return game.StayAway(dice.Fraction() * LONGEST_ABSENCE_SECONDS);
        case 4:
            // Nothing is seen at once; the ending is put into the script for an advert that comes
            // later.
            return PlayerScript::Next(ODD_ENDINGS[dice.Below(std::size(ODD_ENDINGS))]);
        default:
            return OpenAnyArea(game, dice);
    }
}

// Picks among the cafés that can be entered now and lets the traveller walk there. The present
// café can be drawn as well.
void Temptations::Travel(GameRun& game, RandomGenerator& dice) {
    constexpr int MOST_STEPS = 100;
    std::vector<GameDefines::ECafe> cafes;
    for (const GameDefines::ECafe cafe : GlobalDefines::CAFES) {
        // These two need no unlocking, but they must still pass the test for being closed.
        const bool isFree = cafe == GameDefines::ECafe::VARI_REREDAR || cafe == GameDefines::ECafe::LAPLAND;
        if ((isFree || GameController::IsCafeUnlocked(cafe)) && !LaplandCafeController::IsClosed(cafe))
            cafes.push_back(cafe);
    }
    RobotHand hand(game);
    const RobotDiary diary;
    RobotTraveller traveller(hand, diary);
    traveller.SetOutFor(cafes[dice.Below(static_cast<int>(cafes.size()))]);
    // Gives the map time to come up. If it is not there afterwards, the loop below does not start.
    game.app.RunFor(3);
    // Ends as soon as the map is left, and gives up after 100 steps, so a trip that gets nowhere
    // cannot hold up the trial.
    for (int step = 0; step < MOST_STEPS && game.Location().ends_with("ScreenMap"); ++step) {
        traveller.StepOnMap();
        hand.Rest();
    }
}

// False means that nothing was pressed to buy: the café's root was not showing, the shop button
// could not be pressed, or the shop did not open. True says that an offer was pressed, not that
// the store sold it.
bool Temptations::BuyInShop(GameRun& game, RandomGenerator& dice, const std::function<void()>& beforeBuying) {
    RobotHand hand(game);
    if (!IsScreenShowing<ScreenCafeRoot>() || !hand.Press("ScreenLayerMainHUD/Safe/Places/Shop")) return false;
    game.app.RunFor(1);
    if (!IsScreenShowing<ScreenOverlayPremiumShop>()) return false;

    ScreenOverlayPremiumShop& shop = *ScreenOverlayPremiumShop::_pInstance();
    // Takes every button below the shop and keeps those that are named "Buy" and can be pressed.
    // At least one must remain for the draw.
    std::vector<Ref<Button>> offers = shop.Object().GetAllBelow<Button>();
    std::erase_if(offers,
                  [](const Ref<Button>& button) { return button->Name() != "Buy" || !button->IsInteractable(); });
    const Ref<Button> offer = offers.at(dice.Below(static_cast<int>(offers.size())));
    // The offer may lie outside the visible part of the list, so it is moved into view and left to
    // settle before the press.
    shop.SnapTo(offer->Rectangle());
    hand.Rest();
    if (beforeBuying) beforeBuying();
    hand.Press(offer);
    // If the purchase pauses the app, the caller gets it back running.
    game.app.RunUntil([&] { return !game.app.IsPaused(); });
    return true;
}
