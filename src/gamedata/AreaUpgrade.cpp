/*
 * Merges a remote price list into an upgrade track, level by level, and replaces the track when
 * the outcome differs.
 */
#include "gamedata/AreaUpgrade.h"

#include <fmt/format.h>

#include <utility>

#include "gamedata/RemoteField.h"
#include "platform/base/Log.h"
#include "platform/io/Json.h"

bool AreaUpgrade::ProcessData(std::string_view label, const Json& costs) {
    if (!costs.IsArray()) {
        Log::Error("[AreaUpgrade] ProcessData: Unexpected costData type: " + EnumText(costs.Kind()));
        return false;
    }
    constexpr double NO_PRICE = -1;
    std::vector<double> values;
    for (int i = 0; i < costs.Size(); ++i) {
        // Starts from the present price, which an unsound one leaves in place. With {100, 200}
        // held, the list {150, unsound, 300, unsound} gives {150, 200, 300}.
        double price = i < std::ssize(_values) ? _values[i] : NO_PRICE;
        SetRemoteNumber(fmt::format("{}.Cost[{}]", label, i), price, costs[i], RemoteRanges::AMOUNT);
        if (price == NO_PRICE) break;
        values.push_back(price);
    }
    // A list that yields no price leaves the old track standing.
    if (values.empty() || values == _values) return false;
    _values = std::move(values);
    return true;
}
