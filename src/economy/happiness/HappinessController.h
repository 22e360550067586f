#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "core/startup/InstantJob.h"
#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class Customer;
class HappinessCafeData;
class Tile;

/// Counts happy and unhappy guests, and keeps every café's place on its road of rewards.
///
/// Happiness fills one stage at a time. A full stage is "ready": nothing more is counted until its free reward has been
/// claimed. The last stage is played again and again. Indexes of stages count from 0, their numbers from 1.
class HappinessController final : public WithInstance<HappinessController>, public InstantJob {
    using ECafe = GameDefines::ECafe;
    using EInventoryItem = GameDefines::EInventoryItem;
    using Customers = std::vector<Ref<Customer>>;

public:
    static constexpr float TIME_TILL_UNHAPPY_DEFAULT = 10;
    static constexpr float TIME_TILL_FRUSTRATED_DEFAULT = -1;

    /// Seconds that a guest waits. GameData sets them from the remote configuration.
    struct Patience {
        float _timeAngry = TIME_TILL_UNHAPPY_DEFAULT;
        float _timeFrustrated = TIME_TILL_FRUSTRATED_DEFAULT;
    };

    /// One stage of a road.
    struct LevelData {
        static constexpr int NO_ITEM = -1;

        /// Gathered within this stage, not since the start.
        int64_t _amountToNextLevel = 0;
        GameDefines::EHappinessReward _rewardType{};
        /// Gold, or minutes of idle income.
        int _amountFree = 0, _amountVip = 0;
        /// An item that VIPs get in place of the amount.
        int _itemVipId = 0;
        /// The item or the café that the stage gives.
        int _subId = 0;

        // NULL_ where the stage gives none.
        EInventoryItem Item() const;
        ECafe Cafe() const;
        EInventoryItem VipItem() const { return static_cast<EInventoryItem>(_itemVipId); }
    };
    using Road = std::vector<LevelData>;

    static inline PerRun<Patience> _patience;
    /// The value or the stage has changed.
    static inline PerRun<Event<>> _OnHappinesssValueUpdated;

    // ---- guests and their happiness (HappinessController.cpp)

    /// Guests count only while the player looks at the café, and no reward waits.
    static bool _pShouldRunSystem();
    static bool IsCustomerUnhappy(int customerId);

    bool _pReadyForLevelUp() const;
    /// These two go on counting past the road's end.
    int _pCurrentHappinessIndex() const;
    int _pCurrentHappinessStage() const;
    int64_t _pCurrentHappinessValue() const;
    float _pLevelProgressNormalised() const;
    void _pDeltaHappiness(int64_t change);
    void CheckForLevelUp();
    void TriggerLevelUp();

    // ---- the road (HappinessControllerRoad.cpp)

    /// Empty before a café has been entered.
    const Road& _pLevelData() const;
    int _pMaxHappinesStage() const { return static_cast<int>(_pLevelData().size()); }
    /// Past the end, the last stage.
    LevelData GetDataFromLevelIndex(int index) const;
    int64_t GetAmountToReachStage(int stageNumber) const;
    /// Never so for the last stage.
    bool HasClaimedReward(int index, bool isVip) const;
    bool IsRewardAvailableToClaim(int index, bool isVip) const;
    /// Only records it: the caller pays, and tests for the VIP pass. A free claim moves on to the next stage.
    bool AttemptRewardClaim(int index, bool isVip);

    /// Whether some café's road gives it.
    static bool IsRewardItem(EInventoryItem item);
    static bool IsRewardItem(ECafe cafe);
    /// The free ones of the current café.
    static std::vector<EInventoryItem> _pInventoryItemRewards();
    /// Won on the road, and still to be unlocked on the world map.
    static ECafe _pCafeAwaitingUnlock() { return _won->_cafeAwaitingUnlock; }
    static void _pCafeAwaitingUnlock(ECafe cafe);
    static bool _pIsCafeAwaitingUnlock() { return _pCafeAwaitingUnlock() != ECafe::NULL_; }

    void ProcessRemoteConfigData();
    void ResetAllData();

    // ---- start and saving (HappinessController.cpp)

    void Initialise();
    void Load();
    void Save();

    void OnUpdate() override;
    void OnDestroy() override;

private:
    /// A guest who has begun to order. The times are those of the game's clock.
    struct CustomerToPlease {
        bool _forceHappy = false;
        double _timeOfAngerTimerStart = 0;
        double _timeOfOrderFinished = -1;
        float _timeTillAngry = 0;

        bool _pHasFinishedOrdering() const { return _timeOfOrderFinished >= 0; }
        bool _pIsHappy() const;
    };
    struct WonCafe {
        ECafe _cafeAwaitingUnlock = ECafe::NULL_;
    };

    static constexpr std::string_view DEBUG_LOG_PREFIX = "[HappinessController] - ";
    static const Road LEVEL_DATA_DEFAULT;

    void RunStartUpJob() override { Initialise(); }
    void ListenToTables();
    void OnEnterCafe(ECafe cafe);
    static void SaveCafeAwaitingUnlock();
    void OnDeleteSave();
    std::shared_ptr<HappinessCafeData> FindCafeData(ECafe cafe) const;
    void UnlockWonCafes() const;

    void OnCustomerOrderingStarted(Tile& tile, Customer& customer);
    void OnTileFinishedOrdering(Tile& tile, const Customers& customers);
    void OnTileFinishedPaying(Tile& tile, const Customers& customers);
    void OnUserInteractWithProgressPopup(Tile& tile, const Customers& customers);
    void ResetUnhappyTimers(Tile& tile, const Customers& customers);
    void OnPayingCustomersCleared(Tile& tile, const Customers& customers);
    template <class Action>
    void ForEachWatched(const Customers& customers, Action action);
    void Score(const Customer& customer, bool isHappy);
    int64_t CurrentTarget() const;
    void CheckForCompletion();

    static inline PerRun<WonCafe> _won;

    bool _shouldRunSystem = false;
    int64_t _multiplier = 1;
    std::unordered_map<int, CustomerToPlease> _customersToPlease;
    std::vector<std::shared_ptr<HappinessCafeData>> _happinessCafeData;
    std::shared_ptr<HappinessCafeData> _currentHappinessCafeData;
    bool _wasSaveDeleted = false;

    FIELDS(Component)
};
