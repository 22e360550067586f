#pragma once

#include <string_view>
#include <vector>

#include "platform/object/Ref.h"

namespace DataBlueprints {

class DataBlueprint;

class IDataBlueprintListReadOnly {
public:
    virtual ~IDataBlueprintListReadOnly() = default;
    /// By its exact name; none when there is no such one.
    virtual Ref<DataBlueprint> GetBlueprint(std::string_view name) const = 0;
};

/// Blueprints by name and in the order of their file.
class IDataBlueprintList : public IDataBlueprintListReadOnly {
public:
    using Iterator = std::vector<Ref<DataBlueprint>>::const_iterator;

    virtual Iterator begin() const = 0;
    virtual Iterator end() const = 0;
    int Count() const { return static_cast<int>(end() - begin()); }
    /// None outside the list.
    Ref<DataBlueprint> operator[](int index) const { return index >= 0 && index < Count() ? begin()[index] : nullptr; }
};

}  // namespace DataBlueprints
