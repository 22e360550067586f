#pragma once

#include <string_view>
#include <vector>

#include "platform/object/ClassRegistry.h"

class Json;

/// A list of prices whose length remote data cannot change.
struct TableUpgradeCosts {
    const std::vector<double>& _pCosts() const { return _costs; }
    /// Answers whether a price changed.
    bool ProcessCostData(std::string_view label, const Json& costs);

    std::vector<double> _costs;

    RECORD(_costs)
};
