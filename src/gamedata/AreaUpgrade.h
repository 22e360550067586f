#pragma once

#include <string_view>
#include <vector>

#include "platform/object/ClassRegistry.h"

class Json;

/// The prices of one upgrade track, by level. Level 0 is where it begins.
struct AreaUpgrade {
    static inline const std::vector<double> DEFAULT_DATA{1e4, 1e6, 1e8, 1e10};

    const std::vector<double>& _pValues() const { return _values.empty() ? DEFAULT_DATA : _values; }
    /// Takes a remote list of prices, and its length. An unsound price keeps the one that is there; where none is, the
    /// track ends. Answers whether anything changed.
    bool ProcessData(std::string_view label, const Json& costs);

    std::vector<double> _values;

    RECORD(_values)
};
