#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "economy/happiness/HappinessController.h"
#include "gamedata/GameDefines.h"

/// One café's road, and how far the café has come on it.
class HappinessCafeData {
    using ECafe = GameDefines::ECafe;
    using Items = std::vector<GameDefines::EInventoryItem>;
    using Road = HappinessController::Road;

public:
    HappinessCafeData(ECafe cafe, Road road) : _cafe(cafe), _levelData(std::move(road)) {}

    ECafe _pCafe() const { return _cafe; }

    // ---- the road, and the prizes on it

    const Road& _pLevelData() const { return _levelData; }
    void _pLevelData(Road road) { _levelData = std::move(road); }
    int LastIndex() const { return static_cast<int>(_levelData.size()) - 1; }
    Items& _pInventoryItemRewards() { return _inventoryItemRewards; }
    Items& _pInventoryVipRewards() { return _inventoryVipRewards; }
    std::vector<ECafe>& _pCafeRewards() { return _cafeRewards; }
    void RebuildRewardLists();

    // ---- progress

    /// From 0. It goes on counting past the road's end, where _pIndexLevel stays on the last stage.
    int _pHappinessStage() const { return _happinessStage; }
    void _pHappinessStage(int stage) { _happinessStage = stage; }
    int _pIndexLevel() const { return _indexLevel; }
    void _pIndexLevel(int index) { _indexLevel = index; }
    int64_t _pHappinessValue() const { return _happinessValue; }
    void _pHappinessValue(int64_t value) { _happinessValue = value; }
    bool _pReadyForLevelUp() const { return _readyForLevelUp; }
    void _pReadyForLevelUp(bool isReady) { _readyForLevelUp = isReady; }

    // ---- claims, by the index of their stage

    std::vector<int>& _pRewardsClaimed() { return _rewardsClaimed; }
    std::vector<int>& _pRewardsClaimedVip() { return _rewardsClaimedVip; }
    bool IsClaimRecorded(int index, bool isVip) const;
    void RecordClaim(int index, bool isVip);
    bool _pHasFinalVipRewardToClaim() const { return _hasFinalVipRewardToClaim; }
    void _pHasFinalVipRewardToClaim(bool isWaiting) { _hasFinalVipRewardToClaim = isWaiting; }

    // ---- saving

    /// Takes whichever of the keys are there. Claims are added to those held.
    void Load(const std::string& keyPrefix);
    /// Old saved games hold one café, under keys without its name. They are deleted.
    void LoadSingleCafeKeys();
    void Save() const;

private:
    void LoadClaims(const std::string& key, bool isVip);

    ECafe _cafe;
    Road _levelData;
    std::vector<int> _rewardsClaimed, _rewardsClaimedVip;
    Items _inventoryItemRewards;
    std::vector<ECafe> _cafeRewards;
    bool _readyForLevelUp = false;
    int _indexLevel = 0;
    int _happinessStage = 0;
    int64_t _happinessValue = 0;
    bool _hasFinalVipRewardToClaim = false;
    Items _inventoryVipRewards;
};
