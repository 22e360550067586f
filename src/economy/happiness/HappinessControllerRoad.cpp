/*
 * Answers what each stage of a happiness road asks and gives, and records the claims made on it.
 * Each record holds one café's road, stage index and claims. Questions about stages and claims go
 * to the current record, while remote data, prize lookups and the reset work across all records. A
 * claim is tested by IsRewardAvailableToClaim, recorded, followed by a level-up or a flag change,
 * and then a save is requested. Stage indexes start at 0, stage numbers at 1.
 */
#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "economy/happiness/HappinessCafeData.h"
#include "economy/happiness/HappinessController.h"
#include "economy/happiness/RemoteRoad.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "gamedata/FeatureController.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/base/Log.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

namespace {

// A row holds the target, reward kind, free amount, VIP amount, VIP item and sub id. So {20,
// MINS_CASH, 5, 15, ...} asks for 20 happiness and pays 5 minutes of income free, 15 to VIP.
HappinessController::Road MakeDefaultRoad() {
    using enum GameDefines::EHappinessReward;
    constexpr int NO_ITEM = HappinessController::LevelData::NO_ITEM;
    constexpr int OCTOPUS_TABLE = static_cast<int>(GameDefines::EInventoryItem::TABLE_OCTO);
    constexpr int MEXICAN_CAFE = static_cast<int>(GameDefines::ECafe::MEXICAN);
    return {
        {1, GOLD_COIN, 5, 15, NO_ITEM, 0},
        {20, MINS_CASH, 5, 15, NO_ITEM, 0},
        {50, GOLD_COIN, 5, 15, NO_ITEM, 0},
        {100, MINS_CASH, 5, 15, NO_ITEM, 0},
        {150, INVENTORY_ITEM, 1, 1, NO_ITEM, OCTOPUS_TABLE},
        {200, GOLD_COIN, 5, 15, NO_ITEM, 0},
        {300, MINS_CASH, 5, 15, NO_ITEM, 0},
        {400, GOLD_COIN, 5, 15, NO_ITEM, 0},
        {500, MINS_CASH, 5, 15, NO_ITEM, 0},
        {600, CAFE, 1, 1, NO_ITEM, MEXICAN_CAFE},
        {700, MINS_CASH, 5, 15, NO_ITEM, 0},
    };
}

}  // namespace

const HappinessController::Road HappinessController::LEVEL_DATA_DEFAULT = MakeDefaultRoad();

GameDefines::EInventoryItem HappinessController::LevelData::Item() const {
    // Items and cafés share _subId, so the kind has to be checked first. Otherwise the number of a
    // café prize would be read as an item.
    const bool givesItem = _rewardType == GameDefines::EHappinessReward::INVENTORY_ITEM;
    return givesItem ? static_cast<EInventoryItem>(_subId) : EInventoryItem::NULL_;
}

GameDefines::ECafe HappinessController::LevelData::Cafe() const {
    return _rewardType == GameDefines::EHappinessReward::CAFE ? static_cast<ECafe>(_subId) : ECafe::NULL_;
}

// ---- stages

void HappinessController::ProcessRemoteConfigData() {
    Log::Info(fmt::format("{}looking up data from remote config.", DEBUG_LOG_PREFIX));
    for (const auto& record : _happinessCafeData) {
        // Without a usable remote road the record keeps the one it has. The lists are rebuilt in
        // both cases, and only after the swap, so that they follow the road in use.
        if (auto road = RemoteRoad::Read(record->_pCafe())) {
            record->_pLevelData(std::move(*road));
            CheckForLevelUp();
        }
        if (FeatureController::IsFeatureHappiness()) record->RebuildRewardLists();
    }
}

const HappinessController::Road& HappinessController::_pLevelData() const {
    // Static, because the returned reference must stay valid after the call when no café is
    // current.
    static const Road NO_ROAD;
    return _currentHappinessCafeData ? _currentHappinessCafeData->_pLevelData() : NO_ROAD;
}

HappinessController::LevelData HappinessController::GetDataFromLevelIndex(int index) const {
    const Road& road = _pLevelData();
    if (road.empty() || index < 0) return {};
    // Past the end the last stage repeats: with 11 stages, index 14 gives the data of index 10.
    // The check for an empty road keeps size() - 1 from wrapping round.
    return road[std::min(static_cast<std::size_t>(index), road.size() - 1)];
}

int64_t HappinessController::GetAmountToReachStage(int stageNumber) const {
    return stageNumber < 1 ? 0 : GetDataFromLevelIndex(stageNumber - 1)._amountToNextLevel;
}

// ---- claims

bool HappinessController::HasClaimedReward(int index, bool isVip) const {
    const auto& record = _currentHappinessCafeData;
    // The last stage is never reported as claimed, because it can be earned again.
    return record && index < record->LastIndex() && record->IsClaimRecorded(index, isVip);
}

bool HappinessController::IsRewardAvailableToClaim(int index, bool isVip) const {
    if (!_currentHappinessCafeData || index < 0) return false;
    const HappinessCafeData& record = *_currentHappinessCafeData;
    if (index > record.LastIndex()) return record._pReadyForLevelUp();
    if (index > record._pIndexLevel()) return false;

    const bool isCurrent = index == record._pIndexLevel();
    if (!isVip) return isCurrent && record._pReadyForLevelUp();
    // From here on only the VIP side is left. With the current index at 3, an unclaimed VIP reward
    // at index 1 can still be collected, but a free one there cannot.
    if (HasClaimedReward(index, true)) return false;
    if (!isCurrent) return true;
    return index == record.LastIndex() ? record._pHasFinalVipRewardToClaim() : record._pReadyForLevelUp();
}

bool HappinessController::AttemptRewardClaim(int index, bool isVip) {
    if (!IsRewardAvailableToClaim(index, isVip)) return false;
    HappinessCafeData& record = *_currentHappinessCafeData;
    record.RecordClaim(index, isVip);
    if (!isVip) {
        // Only the free claim moves the player on. A VIP claim on the last stage clears its flag
        // instead, since HasClaimedReward would not stop a second payment there.
        TriggerLevelUp();
    } else if (index >= record.LastIndex()) {
        record._pHasFinalVipRewardToClaim(false);
    }
    OnApplicationPauseManager::RequestSave();
    return true;
}

// ---- prizes

bool HappinessController::IsRewardItem(EInventoryItem item) {
    if (!_pInstance() || !FeatureController::IsFeatureHappiness()) return false;
    return std::ranges::any_of(_pInstance()->_happinessCafeData, [item](const auto& record) {
        return std::ranges::count(record->_pInventoryItemRewards(), item) > 0 ||
               std::ranges::count(record->_pInventoryVipRewards(), item) > 0;
    });
}

bool HappinessController::IsRewardItem(ECafe cafe) {
    if (!_pInstance() || !FeatureController::IsFeatureHappiness()) return false;
    return std::ranges::any_of(_pInstance()->_happinessCafeData, [cafe](const auto& record) {
        return std::ranges::count(record->_pCafeRewards(), cafe) > 0;
    });
}

std::vector<GameDefines::EInventoryItem> HappinessController::_pInventoryItemRewards() {
    if (!_pInstance() || !_pInstance()->_currentHappinessCafeData) return {};
    return _pInstance()->_currentHappinessCafeData->_pInventoryItemRewards();
}

// For a player who quit between the claim and the world map.
void HappinessController::UnlockWonCafes() const {
    for (const auto& record : _happinessCafeData) {
        for (int index = 0; index <= record->LastIndex(); ++index) {
            const ECafe prize = record->_pLevelData()[static_cast<std::size_t>(index)].Cafe();
            // The records are asked directly, because HasClaimedReward looks at the current café
            // alone and leaves out the last stage. Cafés already unlocked are skipped, so this can
            // run repeatedly.
            const bool isWon = record->IsClaimRecorded(index, false) || record->IsClaimRecorded(index, true);
            if (prize == ECafe::NULL_ || !isWon || GameController::IsCafeUnlocked(prize)) continue;
            GameController::UnlockCafe(prize);
            if (!GameController::IsCafeUnlocked(prize))
                Log::Error(fmt::format("{} Cafe unlock attempt failed.", DEBUG_LOG_PREFIX));
        }
    }
}

void HappinessController::ResetAllData() {
    const ECafe currentCafe = GameController::_pCurrentCafe();
    for (const auto& record : _happinessCafeData) {
        record->_pHappinessStage(0);
        record->_pHappinessValue(0);
        record->_pHasFinalVipRewardToClaim(false);
        record->_pRewardsClaimed().clear();
        record->_pRewardsClaimedVip().clear();
        for (const ECafe cafe : record->_pCafeRewards()) GameController::LockCafe(cafe);
        for (const EInventoryItem prize : record->_pInventoryItemRewards()) {
            if (const auto item = InventoryController::GetInventoryItemData(prize, currentCafe))
                InventoryController::RemoveFromInventoryDebug(item, currentCafe);
        }
    }
    _pCafeAwaitingUnlock(ECafe::NULL_);
    CheckForLevelUp();
}
