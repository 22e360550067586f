#include "cafe/SavedValues.h"

#include <fmt/format.h>

#include <algorithm>
#include <string>

#include "persistence/SaveManager.h"
#include "platform/base/Log.h"

int SavedValues::LoadNumber(std::string_view key, int fallback, int lowest, int highest) {
    if (!SaveManager::HasKey(key)) return fallback;
    const int saved = SaveManager::LoadField<int>(key);
    const int number = std::max(lowest, std::min(saved, highest));
    if (number != saved) Log::Warning(fmt::format("The saved {} is out of range: {} counts as {}", key, saved, number));
    return number;
}

GameDefines::EInventoryItem SavedValues::LoadItem(std::string_view key, GameDefines::EInventoryItem fallback) {
    if (!SaveManager::HasKey(key)) return fallback;
    const auto name = SaveManager::LoadField<std::string>(key);
    const auto item = EnumFromText<GameDefines::EInventoryItem>(name);
    if (!item) Log::Warning(fmt::format("The saved {} is no item: \"{}\"", key, name));
    return item.value_or(fallback);
}
