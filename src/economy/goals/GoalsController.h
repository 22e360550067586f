#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "core/startup/InstantJob.h"
#include "economy/goals/Goal.h"
#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class CafeAreaBase;
class Tile;

/// The three tasks that the player has at a time, taken in order from one list for the whole game. It also counts the
/// adverts that were watched towards their reward.
///
/// One completed goal waits to be claimed. A goal that was never paid does not count as done: it comes round again.
class GoalsController final : public WithInstance<GoalsController>, public InstantJob {
public:
    using Goals = std::vector<Ref<Goal>>;

    /// What is saved.
    struct GoalData {
        std::vector<std::string> _completedGoals;
        int _attractCustomerCount = 0;
        int _researchCount = 0;
        int _speedUpCookingCount = 0;
        int _numAdsWatched = 0;

        int _pAttractCustomerCount() const { return _attractCustomerCount; }
        void _pAttractCustomerCount(int count) { _attractCustomerCount = count; }
        int _pResearchCount() const { return _researchCount; }
        void _pResearchCount(int count) { _researchCount = count; }
        int _pSpeedUpCookingCount() const { return _speedUpCookingCount; }
        void _pSpeedUpCookingCount(int count) { _speedUpCookingCount = count; }
        int _pNumAdsWatched() const { return _numAdsWatched; }
        void _pNumAdsWatched(int count) { _numAdsWatched = count; }
    };

    static constexpr int NUM_ACTIVE_GOALS = 3;

    /// The next goal has taken its place by then.
    static inline PerRun<Event<Goal&>> _OnGoalComplete;
    /// Before the reward is paid.
    static inline PerRun<Event<Goal&>> _OnGoalClaimed;

    // ---- the goals

    static const Goals& _pActiveGoals() { return *_activeGoals; }
    /// It waits to be claimed.
    static Ref<Goal> _pCompletedGoal() { return _completedGoal; }
    static bool _pIsAllGoalsComplete() { return _activeGoals->empty(); }
    static bool IsGoalTypeActive(Goal::EGoalType type, double targetValue);
    /// Whether what it asks for is so already.
    static bool IsGoalAchieved(const Goal& goal);
    /// Its place in the list of all goals; 0 when it is not there.
    static int GetGoalIndex(const Goal& goal);

    /// Only an active goal can be completed.
    void CompleteGoal(Ref<Goal> goal);
    static void ClaimGoalReward(const SceneObject& claimTransform);
    /// Takes the player to where the goal can be worked on (GoalsControllerShortcuts.cpp).
    static void OnGoalPanelPressed(Ref<Goal> goal);
    /// Whether there is such a place. The text of a goal without one says what to tap in the café.
    static bool HasShortcut(const Goal& goal);

    // ---- what the player has done

    static void OnTablePurchase(Tile& tile);
    static void OnSpeedUpCooking();
    static void OnResearchedItemCollected();
    static void InteriorDesignController_OnUnlockedItem();

    // ---- the reward for watching adverts

    static bool _pIsWatchAdGoalClaimable();
    static int _pAdWatchTarget();
    static int _pNumOfAdsWatched();
    static void ResetWatchAdProgress();

    void OnUpdate() override;
    void OnDestroy() override;

private:
    static constexpr std::string_view DEBUG_LOG_PREFIX = "[GoalsController] ";

    /// The controller, once it has its record.
    static Ref<GoalsController> Loaded();

    void RunStartUpJob() override;
    void Load();
    void Save();
    void OnDeleteSave();

    bool IsCompleted(const Goal& goal) const;
    void MarkCompleted(const Goal& goal);
    Ref<Goal> GetNextGoal() const;
    void FillActiveGoals();
    /// A copy, in slot order, of those that are still to do.
    Goals OpenGoalsOfType(Goal::EGoalType type) const;
    void CheckTarget(Goal::EGoalType type, double value);
    void Count(int& counter, Goal::EGoalType type);

    void OnAreaUpgrade(GameDefines::EAreaUpgradeType upgradeType, CafeAreaBase& area);
    void OnTilePressed(Tile& tile);
    void OnAttractCustomer();
    void OnAdWatched();
    void OnRewardVideoFinished(bool success);

    static inline PerRun<Goals> _activeGoals;
    static inline PerRun<Ref<Goal>> _completedGoal;
    /// Their ids. A goal that comes round again is not reported as reached a second time.
    static inline PerRun<std::set<std::string>> _reportedGoals;

    Goals _goals;
    int _adWatchTarget = 0;
    GoalData _goalData;
    Ref<Tile> _currentSelectedTile;
    bool _isLoaded = false;
    bool _wasSaveDeleted = false;

    FIELDS(Component, _goals, _adWatchTarget)
};
