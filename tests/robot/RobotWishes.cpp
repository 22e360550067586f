/*
 * Answers yes-or-no questions about what is worth doing in the open café, from goals, happiness,
 * gold, research and adverts. It keeps no state: the controllers are read afresh on each call, so
 * an answer holds only for the moment it was given. The questions about gold build on each other,
 * as a wanted interior design holds gold back from research.
 */
#include "tests/robot/RobotWishes.h"

#include <algorithm>

#include "cafe/CafeController.h"
#include "cafe/tables/Tile.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/currency/OfflineEarningsController.h"
#include "economy/goals/GoalsController.h"
#include "economy/happiness/HappinessController.h"
#include "economy/inventory/InteriorDesignController.h"
#include "economy/inventory/ResearchController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "services/ads/AdFacade.h"

namespace {
using Research = ResearchController::EResearchState;

constexpr double WORTHWHILE_SHARE_OF_BILL = 0.1;
constexpr float BOOST_RESERVE_SECONDS = 20;
constexpr double LONG_ABSENCE_SECONDS = 1800;

double Gold() { return CurrencyController::_pInstance()->_pGold(); }
Research ResearchState() { return ResearchController::_pInstance()->_pResearchState(); }
}  // namespace

// ---- rewards

bool RobotWishes::IsGoalOpen(Goal::EGoalType type) {
    // A goal that is achieved but still in the active list no longer counts as open.
    // IsAnyGoalAchieved picks it up instead.
    return std::ranges::any_of(GoalsController::_pActiveGoals(), [type](const Ref<Goal>& goal) {
        return goal->_pType() == type && !GoalsController::IsGoalAchieved(*goal);
    });
}

bool RobotWishes::IsAnyGoalAchieved() {
    return std::ranges::any_of(GoalsController::_pActiveGoals(),
                               [](const Ref<Goal>& goal) { return GoalsController::IsGoalAchieved(*goal); });
}

bool RobotWishes::IsRoadRewardWaiting() { return HappinessController::_pInstance()->_pReadyForLevelUp(); }

bool RobotWishes::IsRoadWorthStaying() {
    using enum GameDefines::EHappinessReward;
    const auto prize = GameController::_pCurrentCafe() == GameDefines::ECafe::LAPLAND ? INVENTORY_ITEM : CAFE;
    const HappinessController& happiness = *HappinessController::_pInstance();
    // Starts at the current stage and leaves out the maximum: at stage 3 of 5, the rewards of 3
    // and 4 are looked at.
    for (int stage = happiness._pCurrentHappinessIndex(); stage < happiness._pMaxHappinesStage(); ++stage) {
        if (happiness.GetDataFromLevelIndex(stage)._rewardType == prize) return true;
    }
    return false;
}

// ---- gold, and the adverts that stand in for it

bool RobotWishes::WantsInteriorDesign() {
    const std::vector<Ref<Tile>> tables = CafeController::_pInstance()->SortedTileList();
    // The check for no tables has to come first, since front() below needs at least one.
    if (tables.empty() || InteriorDesignController::_pNextItem() == GameDefines::EInventoryItem::NULL_) return false;
    const double boost = GameController::_pCurrentCafeData()->GetPremiumTableIncomeBoost();
    // With a first table that earns 500, a boost of 50 is enough. An open goal decides by itself,
    // however small the boost.
    return IsGoalOpen(Goal::EGoalType::UPGRADE_INTERIOR_DESIGN) ||
           boost >= WORTHWHILE_SHARE_OF_BILL * tables.front()->_pIncome();
}

bool RobotWishes::CanBuyInteriorDesign() {
    // Enough gold is no reason by itself: the next item must also be wanted.
    return Gold() >= GameController::_pCurrentCafeData()->GetPremiumTableGoldCost() && WantsInteriorDesign();
}

bool RobotWishes::IsResearchRunning() { return ResearchState() == Research::RESEARCHING; }

bool RobotWishes::IsResearchDone() { return ResearchState() == Research::COMPLETE; }

bool RobotWishes::CanStartResearch() {
    // Neither a running research nor one that is COMPLETE passes. The state has to be WAITING
    // again first.
    return ResearchState() == Research::WAITING && ResearchController::_pInstance()->_pCurrentNumResearches() > 0 &&
           !ResearchController::_pIsAllResearchComplete();
}

bool RobotWishes::WantsToPayForResearch() {
    // All gold is held back while an interior design is wanted, not just the part that it costs.
    // The last check is narrower than the one for starting: once the menu's research is complete,
    // other research may still be started, but it is not hurried with gold.
    return IsResearchRunning() && Gold() >= GameController::_pGameData()->_pResearchInstantFinishGold() &&
           !WantsInteriorDesign() && !ResearchController::IsAllMenuResearchComplete();
}

// ---- other adverts

bool RobotWishes::IsAdvertReady() {
    const auto adverts = TovixEngine::Ads::AdFacade::_pInstance();
    // No advert service counts as no advert ready.
    return adverts && adverts->_pRewardVideoReady();
}

bool RobotWishes::IsCashBoostRunningOut() {
    const std::string countdown = BuffModifierController::GetEventId(GameController::_pCurrentCafe(),
                                                                     GameDefines::EBuffModifierType::MOD_2X_CASH_BOOST);
    float seconds = 0;
    // A failed lookup counts as run out, so the answer is yes without a boost too. With time left,
    // 19 seconds gives yes and 20 gives no.
    return !BuffModifierController::TryGetEventModifierRemainingTime(countdown, seconds) ||
           seconds < BOOST_RESERVE_SECONDS;
}

bool RobotWishes::IsAbsenceWorthDoubling() {
    // Exactly half an hour is already enough.
    return OfflineEarningsController::_pInstance()->_pTotalSecondsPassed() >= LONG_ABSENCE_SECONDS;
}
