/*
 * Turns a café's section of the remote config into a road, or returns nothing so that the caller
 * keeps the road it has. Read finds the section by café, reads its stages in order and checks each
 * one as it is added. A single unusable stage rejects the whole road, so a partly read one is
 * never returned.
 */
#include "economy/happiness/RemoteRoad.h"

#include <fmt/format.h>

#include <algorithm>
#include <string_view>
#include <utility>

#include "economy/inventory/RemoteItemList.h"
#include "gamedata/GlobalDefines.h"
#include "online/RemoteConfigFacade.h"
#include "platform/base/Log.h"

using TovixEngine::BaaS::RemoteConfigFacade;

namespace {

// A café without an entry here has no remote road, and Read returns before it touches the config.
constexpr std::pair<GameDefines::ECafe, std::string_view> REMOTE_CONFIG_LOOKUP_DICT[] = {
    {GameDefines::ECafe::VARI_REREDAR, "HappinessDedoDuzizir"},
    {GameDefines::ECafe::GOLDEN_DRAGON, "HappinessChinese"},
    {GameDefines::ECafe::MEXICAN, "HappinessMexican"},
    {GameDefines::ECafe::LAPLAND, "HappinessLapLand"},
};
constexpr char JSON_NODE_HAPPINESS[] = "Happiness";
constexpr char JSON_NODE_REWARD_ID[] = "RewardId";
constexpr char JSON_NODE_AMOUNT_FREE[] = "AmountFree";
constexpr char JSON_NODE_AMOUNT_VIP[] = "AmountVip";
constexpr char JSON_NODE_SUB_ID[] = "SubId";
constexpr char JSON_NODE_ITEM_VIP_ID[] = "ItemVipId";

/// A missing key leaves 0, which as a VIP item is a real one.
HappinessController::LevelData ReadStage(const Json& element, int index) {
    const auto has = [&](const char* key) { return static_cast<bool>(element[key]); };
    // The index keeps the ids of different stages apart: index 3 with SubId gives 3SubId.
    const auto idOf = [index](const char* key) { return fmt::format("{}{}", index, key); };
    const auto readInt = [&](const char* key) {
        // The helper is called only when the key is present, so a missing key gives a plain 0.
        int number = 0;
        if (has(key)) RemoteConfigFacade::SetIntHelper(idOf(key), number, element, key);
        return number;
    };
    long long target = 0;
    if (has(JSON_NODE_HAPPINESS))
        RemoteConfigFacade::SetLongHelper(idOf(JSON_NODE_HAPPINESS), target, element, JSON_NODE_HAPPINESS);
    return {._amountToNextLevel = target,
            ._rewardType = static_cast<GameDefines::EHappinessReward>(readInt(JSON_NODE_REWARD_ID)),
            ._amountFree = readInt(JSON_NODE_AMOUNT_FREE),
            ._amountVip = readInt(JSON_NODE_AMOUNT_VIP),
            ._itemVipId = readInt(JSON_NODE_ITEM_VIP_ID),
            ._subId = readInt(JSON_NODE_SUB_ID)};
}

// The kind was cast from a remote number and may match no enumerator. Such a value passes none of
// these tests and ends as false. Item and café ids are checked against the known ones.
bool HasKnownPrize(const HappinessController::LevelData& stage) {
    using enum GameDefines::EHappinessReward;
    if (stage._rewardType == INVENTORY_ITEM) return RemoteItemList::IsItemNumber(stage._subId);
    if (stage._rewardType == CAFE) return std::ranges::count(GlobalDefines::CAFES, stage.Cafe()) > 0;
    return stage._rewardType == GOLD_COIN || stage._rewardType == MINS_CASH;
}

bool CanBePlayed(const HappinessController::LevelData& stage, bool isLast) {
    // The last stage repeats: without a target it could be claimed without end.
    const int lowestTarget = isLast ? 1 : 0;
    // NO_ITEM has to be accepted separately, as it means that the VIP side gives an amount.
    const bool isVipItemKnown = stage._itemVipId == stage.NO_ITEM || RemoteItemList::IsItemNumber(stage._itemVipId);
    return stage._amountToNextLevel >= lowestTarget && stage._amountFree >= 0 && stage._amountVip >= 0 &&
           isVipItemKnown && HasKnownPrize(stage);
}

}  // namespace

std::optional<HappinessController::Road> RemoteRoad::Read(GameDefines::ECafe cafe) {
    const auto entry = std::ranges::find(REMOTE_CONFIG_LOOKUP_DICT, cafe, [](const auto& pair) { return pair.first; });
    if (entry == std::end(REMOTE_CONFIG_LOOKUP_DICT)) return std::nullopt;
    const Json section = RemoteConfigFacade::_pInstance()->GetConfigDataSection(entry->second);
    if (!section.IsArray()) return std::nullopt;

    HappinessController::Road road;
    for (int index = 0; index < section.Size(); ++index) {
        road.push_back(ReadStage(section[index], index));
        // Only the final element is held to the stricter target: in a section of 3 stages that is
        // index 2. A target of 0 is accepted at indexes 0 and 1.
        if (CanBePlayed(road.back(), index == section.Size() - 1)) continue;
        Log::Error(fmt::format("{}: stage {} cannot be played, so the road is not used", entry->second, index + 1));
        return std::nullopt;
    }
    return road;
}
