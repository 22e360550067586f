/*
 * Follows the player's progress through an ordered list of goals. Game events raise counters or
 * report levels, which are compared with the few active goals; a goal that is met moves to the
 * single claim slot, and the next open one takes its place. Claiming pays the reward and empties
 * the slot. Completed ids and counters go to the saved game, but a goal still waiting for its
 * claim is left out of what is written. Loading has to come before the active goals are filled and
 * before anything is saved. The count of watched adverts runs separately, up to a target of its
 * own.
 */
#include "economy/goals/GoalsController.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>
#include <utility>

#include "cafe/areas/AdGuy.h"
#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/tables/Tile.h"
#include "economy/goals/GoalTables.h"
#include "economy/goals/Reward.h"
#include "economy/inventory/InteriorDesignController.h"
#include "gamedata/GlobalDefines.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/io/Json.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"
#include "platform/object/Registration.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/overlays/progression/ScreenOverlayCompletedGoal.h"
#include "services/ads/ProjectAdFacade.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

REGISTER(GoalsController)

namespace {

constexpr char COMPLETED_GOALS_KEY[] = "_completedGoals";
/// In the order in which they are saved.
constexpr std::pair<const char*, int GoalsController::GoalData::*> GOAL_COUNTERS[] = {
    {"_attractCustomerCount", &GoalsController::GoalData::_attractCustomerCount},
    {"_researchCount", &GoalsController::GoalData::_researchCount},
    {"_speedUpCookingCount", &GoalsController::GoalData::_speedUpCookingCount},
    {"_numAdsWatched", &GoalsController::GoalData::_numAdsWatched},
};

/// Throws for a text that is no such record.
GoalsController::GoalData ReadGoalData(std::string_view text) {
    const Json json = Json::Parse(text);
    if (!json.IsObject()) throw JsonError("The record is no object");
    GoalsController::GoalData data;
    for (const Json& id : json[COMPLETED_GOALS_KEY].Elements()) data._completedGoals.push_back(id.AsText());
    // A negative count in the record is read as 0.
    for (const auto& [key, counter] : GOAL_COUNTERS) data.*counter = std::max(0, json[key].AsInt());
    return data;
}

/// What can still be made out in a record that does not parse. Otherwise one bad character would undo all goals.
GoalsController::GoalData SalvageGoalData(std::string_view text) {
    // Works on quotes alone. In {"_completedGoals":["A","B"],"_researchCount":3} the pieces A and
    // B are followed by no colon and are taken as ids, while _researchCount is followed by :3} and
    // gives 3. The list's own key has a colon too, but matches no counter and is passed over. A
    // name cut off before its closing quote is dropped.
    GoalsController::GoalData data;
    // Every second piece is a quoted name, and the next one is what follows it.
    const std::vector<std::string_view> pieces = Text::Split(text, '"');
    for (std::size_t i = 1; i + 1 < pieces.size(); i += 2) {
        const std::string_view name = pieces[i], rest = pieces[i + 1];
        if (!rest.starts_with(':')) {
            data._completedGoals.emplace_back(name);
            continue;
        }
        const int count = NumberText::ToInt(rest.substr(1, rest.find_first_of(",}") - 1)).value_or(0);
        for (const auto& [key, counter] : GOAL_COUNTERS) {
            if (name == key) data.*counter = std::max(0, count);
        }
    }
    return data;
}

std::string WriteGoalData(const GoalsController::GoalData& data) {
    Json ids = Json::Array();
    for (const std::string& id : data._completedGoals) ids.Add(id);
    Json json = Json::Object();
    json.Set(COMPLETED_GOALS_KEY, ids);
    for (const auto& [key, counter] : GOAL_COUNTERS) json.Set(key, data.*counter);
    return json.ToJson();
}

/// As goals count it: the plain table is level 1.
int ShownInteriorDesignLevel() { return InteriorDesignController::_pLevel() + 1; }

}  // namespace

void GoalsController::RunStartUpJob() {
    CafeAreaUpgrade::_OnAreaUpgrade->Add<&GoalsController::OnAreaUpgrade>(*this);
    Tile::_OnTilePressed->Add<&GoalsController::OnTilePressed>(*this);
    AdGuy::_OnAttractCustomer->Add<&GoalsController::OnAttractCustomer>(*this);
    ProjectAdFacade::_OnInterstitialFinished->Add<&GoalsController::OnAdWatched>(*this);
    ProjectAdFacade::_OnRewardVideoFinished->Add<&GoalsController::OnRewardVideoFinished>(*this);
    OnApplicationPauseManager::RegisterOnPauseCallBack<&GoalsController::Save>(*this);
    OnApplicationPauseManager::RegisterOnSaveCallBack<&GoalsController::Save>(*this);
    SaveManager::_OnDeleteSave->Add<&GoalsController::OnDeleteSave>(*this);

    // The order matters: filling skips completed goals, and these are known only after the load.
    Load();
    FillActiveGoals();
}

void GoalsController::OnUpdate() {
    Component::OnUpdate();
    // Asked again on each update while a goal waits for its claim, so the overlay gets another
    // chance if the screens were not ready.
    if (_pCompletedGoal() && ScreenCafeRoot::_pInstance() && Facades<ScreenFacade>::Instance())
        TryShowOverlay<ScreenOverlayCompletedGoal>();
}

void GoalsController::OnDestroy() {
    Save();  // the next café's controller reads the record from the saved game
    OnApplicationPauseManager::UnRegisterOnPauseCallBack<&GoalsController::Save>(*this);
    OnApplicationPauseManager::UnRegisterOnSaveCallBack<&GoalsController::Save>(*this);
    WithInstance::OnDestroy();
}

// ---- loading and saving

Ref<GoalsController> GoalsController::Loaded() {
    // The static functions go through here, so a call that comes before the load, or without a
    // controller, changes nothing.
    return _pExists() && _pInstance()->_isLoaded ? _pInstance() : Ref<GoalsController>();
}

void GoalsController::Load() {
    _goalData = {};
    const auto saved = SaveManager::LoadField<std::string>(GlobalDefines::SK_GOAL_DATA);
    try {
        // A new player has no key. Parsing would then fail on a record that was never written, and
        // log an error for it.
        if (SaveManager::HasKey(GlobalDefines::SK_GOAL_DATA)) _goalData = ReadGoalData(saved);
    } catch (const std::exception& failure) {
        Log::Error(fmt::format("{} Load failed. {}", DEBUG_LOG_PREFIX, failure.what()));
        _goalData = SalvageGoalData(saved);
    }
    // The target may be lower than when the count was saved: 7 adverts against a target of 5
    // become 5.
    _goalData._numAdsWatched = std::min(_goalData._numAdsWatched, _adWatchTarget);
    // A goal that still waits from the last café is not in the saved list.
    if (_pCompletedGoal()) MarkCompleted(*_pCompletedGoal());
    // Set last, because it opens the way for Save and for the static functions.
    _isLoaded = true;
}

void GoalsController::Save() {
    // Saving before the load would replace the player's record with an empty one, and saving after
    // a deletion would bring the deleted record back.
    if (!_isLoaded || _wasSaveDeleted) return;
    // The claim slot ends with the run. Left out, its goal is active again at the next start, and gets paid then.
    GoalData paid = _goalData;
    if (_pCompletedGoal()) std::erase(paid._completedGoals, _pCompletedGoal()->Id());
    try {
        SaveManager::SaveField(GlobalDefines::SK_GOAL_DATA, WriteGoalData(paid));
    } catch (const std::exception& failure) {
        Log::Error(fmt::format("{} Save failed. {}", DEBUG_LOG_PREFIX, failure.what()));
    }
}

void GoalsController::OnDeleteSave() {
    _wasSaveDeleted = true;
    _activeGoals->clear();
    _reportedGoals->clear();
    _completedGoal = nullptr;
}

// ---- the goals

bool GoalsController::IsCompleted(const Goal& goal) const {
    // Goals are compared by id, so completing one also completes the others that share its id.
    return std::ranges::count(_goalData._completedGoals, goal.Id()) > 0;
}

void GoalsController::MarkCompleted(const Goal& goal) {
    if (!IsCompleted(goal)) _goalData._completedGoals.push_back(goal.Id());
}

Ref<Goal> GoalsController::GetNextGoal() const {
    // The order of the list is the order in which goals are offered. Active goals are skipped by
    // reference, completed ones by id.
    for (const Ref<Goal>& goal : _goals) {
        if (goal && !IsCompleted(*goal) && std::ranges::count(*_activeGoals, goal) == 0) return goal;
    }
    return {};
}

void GoalsController::FillActiveGoals() {
    // Tops up what is already there and stops early when no goal is left, so the list can be
    // shorter than NUM_ACTIVE_GOALS.
    while (std::ssize(*_activeGoals) < NUM_ACTIVE_GOALS) {
        const Ref<Goal> next = GetNextGoal();
        if (!next) return;
        _activeGoals->push_back(next);
    }
}

GoalsController::Goals GoalsController::OpenGoalsOfType(Goal::EGoalType type) const {
    // A copy, because callers complete goals while they loop over it, and CompleteGoal replaces or
    // erases entries of the active list.
    Goals goals = *_activeGoals;
    // An active goal can already count as completed when another goal with the same id was
    // completed first.
    std::erase_if(goals, [&](const Ref<Goal>& goal) { return goal->_pType() != type || IsCompleted(*goal); });
    return goals;
}

bool GoalsController::IsGoalTypeActive(Goal::EGoalType type, double targetValue) {
    return std::ranges::any_of(*_activeGoals, [&](const Ref<Goal>& goal) {
        return goal->_pType() == type && goal->_pTargetValue() == targetValue;
    });
}

int GoalsController::GetGoalIndex(const Goal& goal) {
    if (!_pExists()) return 0;
    const Goals& goals = _pInstance()->_goals;
    // Looks for this very object, not for an equal id. A goal that is not in the list gets 0, the
    // same as the first one.
    const auto found = std::ranges::find_if(goals, [&](const Ref<Goal>& other) { return other && &*other == &goal; });
    return found == goals.end() ? 0 : static_cast<int>(found - goals.begin());
}

bool GoalsController::IsGoalAchieved(const Goal& goal) {
    using enum Goal::EGoalType;
    if (!Loaded()) return false;
    const GoalData& data = Loaded()->_goalData;
    const double target = goal._pTargetValue();
    switch (goal._pType()) {
        case UPGRADE_SEATING:
        case UPGRADE_DECOR:
        case UPGRADE_CUTLERY:
        case UPGRADE_LIGHTING: {
            const Ref<Tile> table = GoalTables::FindTableOf(goal);
            // A table that has not been bought is not found, so its upgrade goals are not
            // achieved.
            return table && GoalTables::HasReachedTarget(goal, *table);
        }
        case UPGRADE_INTERIOR_DESIGN:
            return target <= ShownInteriorDesignLevel();
        case ATTRACT:
            return target <= data._pAttractCustomerCount();
        case SPEED_UP_COOKING:
            return target <= data._pSpeedUpCookingCount();
        case RESEARCH:
            return target <= data._pResearchCount();
        case PURCHASE_TABLE:
            return static_cast<bool>(GoalTables::FindTableOf(goal));
        case UNLOCK_FOOD_ITEM:
        case UPGRADE_PLANTS:
            break;
    }
    return false;
}

void GoalsController::CompleteGoal(Ref<Goal> goal) {
    // A goal that is not active is ignored, so completing the same one twice in a row has no
    // further effect.
    const auto slot = std::ranges::find(*_activeGoals, goal);
    if (slot == _activeGoals->end()) return;

    // One that is pushed out of the claim slot unpaid comes round again.
    if (_pCompletedGoal()) std::erase(_goalData._completedGoals, _pCompletedGoal()->Id());
    _completedGoal = goal;
    // Has to come before the search for the next goal, which could otherwise pick another goal
    // with the same id.
    MarkCompleted(*goal);
    // The new goal takes the same position, so the others keep theirs. If A waits unpaid and B is
    // completed, A has just lost its mark: when A comes first in the list, it goes into B's place.
    if (const Ref<Goal> next = GetNextGoal()) {
        *slot = next;
    } else {
        _activeGoals->erase(slot);
    }
    // Raised once the slot and the active list are up to date, so listeners see the new state.
    _OnGoalComplete->Raise(*goal);
    // insert tells whether the id is new. A goal that comes round again after losing the claim
    // slot is therefore not reported a second time.
    if (_reportedGoals->insert(goal->Id()).second) ProjectAnalyticsFacade::OnGoalCompleted(&*goal);
}

void GoalsController::ClaimGoalReward(const SceneObject& claimTransform) {
    const Ref<Goal> goal = _pCompletedGoal();
    if (!goal) return;
    if (!goal->_pReward()) {
        Log::Error(fmt::format("{} Completed goal has no reward!", DEBUG_LOG_PREFIX));
        return;
    }
    // Listeners hear of the claim before the reward is paid, while the goal still holds the claim
    // slot.
    _OnGoalClaimed->Raise(*goal);
    goal->_pReward()->Pay(claimTransform.Position());
    ProjectAnalyticsFacade::OnGoalClaimed(&*goal);
    // Has to be empty before the save is requested: Save leaves out the goal in the slot, and the
    // paid goal would be active again at the next start.
    _completedGoal = nullptr;
    OnApplicationPauseManager::RequestSave();
}

// ---- what the player has done

void GoalsController::CheckTarget(Goal::EGoalType type, double value) {
    for (const Ref<Goal>& goal : OpenGoalsOfType(type)) {
        // At most one goal is completed per call, the first in active order. With targets of 5 and
        // 10 and a value of 10, the second stays open until the next call.
        if (goal->_pTargetValue() <= value) return CompleteGoal(goal);
    }
}

void GoalsController::Count(int& counter, Goal::EGoalType type) {
    // Stops at the largest int, since going past it would be undefined behaviour. The target is
    // still checked then.
    if (counter < std::numeric_limits<int>::max()) ++counter;
    CheckTarget(type, counter);
}

void GoalsController::OnAttractCustomer() { Count(_goalData._attractCustomerCount, Goal::EGoalType::ATTRACT); }

void GoalsController::OnSpeedUpCooking() {
    if (const auto goals = Loaded())
        goals->Count(goals->_goalData._speedUpCookingCount, Goal::EGoalType::SPEED_UP_COOKING);
}

void GoalsController::OnResearchedItemCollected() {
    if (const auto goals = Loaded()) goals->Count(goals->_goalData._researchCount, Goal::EGoalType::RESEARCH);
}

void GoalsController::InteriorDesignController_OnUnlockedItem() {
    if (const auto goals = Loaded())
        goals->CheckTarget(Goal::EGoalType::UPGRADE_INTERIOR_DESIGN, ShownInteriorDesignLevel());
}

void GoalsController::OnTablePurchase(Tile& tile) {
    const auto goals = Loaded();
    if (!goals) return;
    for (const Ref<Goal>& goal : goals->OpenGoalsOfType(Goal::EGoalType::PURCHASE_TABLE)) {
        // The table number alone decides here; the goal's target value plays no part.
        if (GoalTables::IsTableOf(*goal, tile)) return goals->CompleteGoal(goal);
    }
}

// OnAreaUpgrade asks only whether a table has been pressed at all, not which one.
void GoalsController::OnTilePressed(Tile& tile) { _currentSelectedTile = tile; }

void GoalsController::OnAreaUpgrade(GameDefines::EAreaUpgradeType upgradeType, CafeAreaBase& area) {
    // The upgraded table counts, not the pressed one: the panel's arrows lead to other tables without a press.
    const auto* table = dynamic_cast<const Tile*>(&area);
    const auto type = GoalTables::GoalTypeOf(upgradeType);
    if (!table || !type || !_currentSelectedTile) return;
    for (const Ref<Goal>& goal : OpenGoalsOfType(*type)) {
        // The completion test is repeated because the loop runs over a copy: an earlier pass may
        // have completed a goal with the same id.
        if (!IsCompleted(*goal) && GoalTables::IsTableOf(*goal, *table) && GoalTables::HasReachedTarget(*goal, *table))
            CompleteGoal(goal);
    }
}

// ---- the reward for watching adverts

void GoalsController::OnAdWatched() {
    // Stays at the target once it is reached: with a target of 5, a sixth advert leaves 5. The
    // outer limit keeps the count from going below 0 if the target is negative.
    _goalData._pNumAdsWatched(std::max(0, std::min(_goalData._pNumAdsWatched() + 1, _adWatchTarget)));
}

void GoalsController::OnRewardVideoFinished(bool success) {
    if (success) OnAdWatched();
}

// The test for a loaded controller is needed: without a controller both numbers are 0, and 0 >= 0
// would make the reward claimable.
bool GoalsController::_pIsWatchAdGoalClaimable() { return Loaded() && _pNumOfAdsWatched() >= _pAdWatchTarget(); }

int GoalsController::_pAdWatchTarget() { return _pExists() ? _pInstance()->_adWatchTarget : 0; }

int GoalsController::_pNumOfAdsWatched() { return Loaded() ? Loaded()->_goalData._pNumAdsWatched() : 0; }

void GoalsController::ResetWatchAdProgress() {
    if (!Loaded()) return;
    Loaded()->_goalData._pNumAdsWatched(0);
    // Requested at once, so that the used-up count does not come back from an older save.
    OnApplicationPauseManager::RequestSave();
}
