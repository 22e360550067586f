#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "gamedata/GameDefines.h"

/// Reads the sections of the remote configuration that list items by their numbers: [{"ItemId": 62}, ...].
class RemoteItemList {
public:
    static constexpr std::string_view JSON_NODE_ITEM_ID = "ItemId";

    /// No list when the section is missing or is no array. Elements that name no item are left out.
    static std::optional<std::vector<GameDefines::EInventoryItem>> Read(std::string_view sectionName);
    /// Whether some item has this number.
    static bool IsItemNumber(int number);
};
