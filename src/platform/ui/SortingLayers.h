#pragma once

#include <string>
#include <vector>

#include "platform/object/DataAsset.h"

/// The names that canvases sort themselves by, lowest first: the asset "sorting-layers".
class SortingLayers final : public DataAsset {
public:
    /// "Default" is 0. An unknown name is reported once and counts as "Default".
    static int PlaceOf(const std::string& name);

private:
    std::vector<std::string> _names;

    FIELDS(DataAsset, _names)
};
