#pragma once

#include <algorithm>
#include <limits>
#include <string_view>

#include "persistence/SaveManager.h"
#include "platform/base/Log.h"

/// A saved count, or 0. Whatever is stored, the answer is not negative and leaves room to count on.
inline int LoadSavedCount(std::string_view key) {
    const int stored = SaveManager::LoadField<int>(key);
    const int count = std::clamp(stored, 0, std::numeric_limits<int>::max() / 2);
    if (count != stored) Log::Warning("A saved count is out of range", key);
    return count;
}
