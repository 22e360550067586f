#include "gamedata/TableUpgradeCosts.h"

#include <fmt/format.h>

#include <algorithm>

#include "gamedata/RemoteField.h"
#include "platform/base/Log.h"
#include "platform/io/Json.h"

bool TableUpgradeCosts::ProcessCostData(std::string_view label, const Json& costs) {
    constexpr std::string_view PREFIX = "[TableUpgradeCosts] ProcessCostData: ";
    if (!costs.IsArray()) {
        Log::Error(fmt::format("{}Unexpected costData type: {}", PREFIX, EnumText(costs.Kind())));
        return false;
    }
    const int count = costs.Size();
    const int length = static_cast<int>(_costs.size());
    bool hasChanged = false;
    for (int i = 0; i < std::min(count, length); ++i)
        hasChanged |= SetRemoteNumber(fmt::format("{}.Cost[{}]", label, i), _costs[i], costs[i], RemoteRanges::AMOUNT);
    if (count > length) Log::Error(fmt::format("{}More data that supported: {} > {}", PREFIX, count, length));
    if (count < length) Log::Warning(fmt::format("{}Less data than expected: {} < {}", PREFIX, count, length));
    return hasChanged;
}
