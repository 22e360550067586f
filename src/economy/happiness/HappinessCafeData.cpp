/*
 * Keeps one café's progress and claims, and moves them to and from the saved game under keys that
 * begin with the café's name. The older keys without a name go through the same Load with an empty
 * prefix, and are then written again in the newer form. Claims are added through RecordClaim, so
 * loading the same game twice leaves no duplicates.
 */
#include "economy/happiness/HappinessCafeData.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <array>
#include <string_view>

#include "gamedata/GlobalDefines.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"

namespace {

constexpr std::string_view CLAIM_SEPARATOR = "|";
/// More than anybody plays, and far from overflowing.
constexpr int HIGHEST_SAVED_STAGE = 1'000'000'000;
// LoadSingleCafeKeys looks for these bare keys and deletes them. Save writes the same five with a
// prefix.
constexpr std::array HAPPINESS_KEYS{GlobalDefines::SK_HAPPINESS_STAGE, GlobalDefines::SK_HAPPINESS_VALUE,
                                    GlobalDefines::SK_HAPPINESS_VIP_FINAL_REWARD, GlobalDefines::SK_HAPPINESS_CLAIMED,
                                    GlobalDefines::SK_HAPPINESS_CLAIMED_VIP};

/// The count stays as it is when the key is missing, or cannot be right.
template <class Count, class Reader>
void LoadCount(const std::string& key, Count& count, Count highest, Reader read) {
    // It lies below the accepted range, so a reader that falls back on it fails the test below and
    // the count is kept.
    constexpr int UNREADABLE = -1;
    if (!SaveManager::HasKey(key)) return;
    const Count saved = read(key, UNREADABLE);
    if (saved >= 0 && saved <= highest) {
        count = saved;
    } else {
        Log::Warning(fmt::format("The saved {} is no count", key));
    }
}

// The indexes 0, 2 and 5 are saved as "0|2|5", and an empty list as empty text.
void SaveClaims(const std::string& key, const std::vector<int>& indexes) {
    SaveManager::SaveField(key, fmt::format("{}", fmt::join(indexes, CLAIM_SEPARATOR)));
}

}  // namespace

void HappinessCafeData::RebuildRewardLists() {
    using GameDefines::EHappinessReward, GameDefines::EInventoryItem;
    // Emptied first, so that a rebuild after a change of road does not add to the old prizes. One
    // stage can stand in a free list and in the VIP list.
    _inventoryItemRewards.clear();
    _cafeRewards.clear();
    _inventoryVipRewards.clear();
    for (const HappinessController::LevelData& stage : _levelData) {
        if (stage._rewardType == EHappinessReward::INVENTORY_ITEM) _inventoryItemRewards.push_back(stage.Item());
        if (stage._rewardType == EHappinessReward::CAFE) _cafeRewards.push_back(stage.Cafe());
        if (stage.VipItem() != EInventoryItem::NULL_) _inventoryVipRewards.push_back(stage.VipItem());
    }
}

bool HappinessCafeData::IsClaimRecorded(int index, bool isVip) const {
    return std::ranges::count(isVip ? _rewardsClaimedVip : _rewardsClaimed, index) > 0;
}

void HappinessCafeData::RecordClaim(int index, bool isVip) {
    if (!IsClaimRecorded(index, isVip)) (isVip ? _rewardsClaimedVip : _rewardsClaimed).push_back(index);
}

void HappinessCafeData::Load(const std::string& keyPrefix) {
    using TovixEngine::SaveData::SaveDataFacade;
    LoadCount(keyPrefix + GlobalDefines::SK_HAPPINESS_STAGE, _happinessStage, HIGHEST_SAVED_STAGE,
              &SaveDataFacade::GetInt);
    // With this upper limit, only negative values are refused.
    LoadCount(keyPrefix + GlobalDefines::SK_HAPPINESS_VALUE, _happinessValue, INT64_MAX, &SaveDataFacade::GetLong);
    const std::string finalVipKey = keyPrefix + GlobalDefines::SK_HAPPINESS_VIP_FINAL_REWARD;
    if (SaveManager::HasKey(finalVipKey)) _hasFinalVipRewardToClaim = SaveManager::LoadField<bool>(finalVipKey);
    LoadClaims(keyPrefix + GlobalDefines::SK_HAPPINESS_CLAIMED, false);
    LoadClaims(keyPrefix + GlobalDefines::SK_HAPPINESS_CLAIMED_VIP, true);
}

void HappinessCafeData::LoadClaims(const std::string& key, bool isVip) {
    if (!SaveManager::HasKey(key)) return;
    const auto text = SaveManager::LoadField<std::string>(key);
    for (const std::string_view piece : Text::Split(text, CLAIM_SEPARATOR.front())) {
        // A piece that is not a number is passed over without a warning: "0|x|5" records 0 and 5.
        if (const auto index = NumberText::ToInt(piece)) RecordClaim(*index, isVip);
    }
}

void HappinessCafeData::LoadSingleCafeKeys() {
    // One old key is enough to go on, as Load skips those that are missing.
    if (std::ranges::none_of(HAPPINESS_KEYS, &SaveManager::HasKey)) return;
    Load("");
    Save();  // so that the file is never without both forms
    for (const char* key : HAPPINESS_KEYS) SaveManager::DeleteKey(key);
}

// The index on the road and the readiness are not written. HappinessController::CheckForLevelUp
// works them out again from the stage and the value.
void HappinessCafeData::Save() const {
    const std::string prefix = EnumText(_cafe);
    SaveManager::SaveField(prefix + GlobalDefines::SK_HAPPINESS_STAGE, _happinessStage);
    SaveManager::SaveField(prefix + GlobalDefines::SK_HAPPINESS_VALUE, _happinessValue);
    SaveManager::SaveField(prefix + GlobalDefines::SK_HAPPINESS_VIP_FINAL_REWARD, _hasFinalVipRewardToClaim);
    SaveClaims(prefix + GlobalDefines::SK_HAPPINESS_CLAIMED, _rewardsClaimed);
    SaveClaims(prefix + GlobalDefines::SK_HAPPINESS_CLAIMED_VIP, _rewardsClaimedVip);
}
