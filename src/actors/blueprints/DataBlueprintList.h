#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "actors/blueprints/DataBlueprint.h"
#include "actors/blueprints/IDataBlueprintList.h"

namespace DataBlueprints {

/// Owns blueprints. As a field it is written the way README.md shows.
class DataBlueprintList final : public IDataBlueprintList {
public:
    static constexpr char LOG_TAG[] = "[DataBlueprintList] ";

    void Add(std::shared_ptr<DataBlueprint> blueprint);
    /// Ties the blueprints to this list, in which they find their parents.
    void OnBlueprintManagerInitialise();

    Ref<DataBlueprint> GetBlueprint(std::string_view name) const override;
    Iterator begin() const override { return _listInternal.begin(); }
    Iterator end() const override { return _listInternal.end(); }

    /// The first such; -1 when there is none.
    int IndexOf(std::string_view name) const;
    int IndexOf(Ref<DataBlueprint> blueprint) const;
    int IndexOf(const std::function<bool(const DataBlueprint&)>& match) const;
    bool Contains(std::string_view name) const { return IndexOf(name) >= 0; }
    bool Contains(Ref<DataBlueprint> blueprint) const { return IndexOf(blueprint) >= 0; }
    /// Throws when they do not fit.
    void CopyTo(std::vector<Ref<DataBlueprint>>& array, int arrayIndex) const;

private:
    std::vector<Ref<DataBlueprint>> _listInternal;
    /// They never change, so a copy of the list shares them.
    std::vector<std::shared_ptr<DataBlueprint>> _owned;
};

}  // namespace DataBlueprints

template <>
const ValueType& ValueTypeOf<DataBlueprints::DataBlueprintList>();
