/*
 * Holds blueprints, finds them by name and reads them from JSON. Reading creates one blueprint for
 * each member of an object; OnBlueprintManagerInitialise must then link them before parents can be
 * found. A bad entry is reported to the reader and left out, so that it does not cost the rest of
 * the list.
 */
#include "actors/blueprints/DataBlueprintList.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <string>
#include <utility>

#include "platform/base/Log.h"
#include "platform/object/ValueType.h"

namespace DataBlueprints {

void DataBlueprintList::Add(std::shared_ptr<DataBlueprint> blueprint) {
    // Taken before the move below, which empties the pointer. This vector only refers to the
    // blueprints, while _owned keeps them alive.
    _listInternal.push_back(blueprint.get());
    _owned.push_back(std::move(blueprint));
}

void DataBlueprintList::OnBlueprintManagerInitialise() {
    for (const Ref<DataBlueprint>& blueprint : *this) blueprint->OnBlueprintManagerInitialise(*this);
    // A second pass, because a chain of parents can be followed only when each blueprint in it has
    // its list.
    for (const Ref<DataBlueprint>& blueprint : *this) {
        const Ref<DataBlueprint> parent = blueprint->GetParent();
        // The parent counts as its own ancestor, so a blueprint that names itself as parent is
        // caught too. Only members of the circle are logged: with A under B, B under C and C under
        // B, that is B and C, but not A.
        if (parent && parent->HasBlueprintAsAncestor(blueprint))
            Log::Error(fmt::format("{}A blueprint inherits from itself", LOG_TAG), blueprint->_pName());
    }
}

Ref<DataBlueprint> DataBlueprintList::GetBlueprint(std::string_view name) const {
    // An unknown name passes -1 to the index operator, which therefore has to accept it.
    return name.empty() ? nullptr : (*this)[IndexOf(name)];
}

int DataBlueprintList::IndexOf(std::string_view name) const {
    return IndexOf([name](const DataBlueprint& each) { return each._pName() == name; });
}

int DataBlueprintList::IndexOf(Ref<DataBlueprint> blueprint) const {
    // Compares addresses, so another blueprint of the same name is not a match, and null gives -1.
    return IndexOf([wanted = blueprint.Get()](const DataBlueprint& each) { return &each == wanted; });
}

int DataBlueprintList::IndexOf(const std::function<bool(const DataBlueprint&)>& match) const {
    const auto found =
        std::ranges::find_if(_listInternal, [&](const Ref<DataBlueprint>& each) { return match(*each); });
    return found == end() ? -1 : static_cast<int>(found - begin());
}

void DataBlueprintList::CopyTo(std::vector<Ref<DataBlueprint>>& array, int arrayIndex) const {
    // The array is not enlarged. With 5 places and an arrayIndex of 3, two blueprints fit and
    // three throw.
    if (arrayIndex < 0 || std::ssize(array) - arrayIndex < Count())
        throw std::out_of_range("the blueprints do not fit into the array");
    std::ranges::copy(_listInternal, array.begin() + arrayIndex);
}

namespace {
/// Leaves out what is written wrongly, with one line for each mistake.
std::shared_ptr<DataBlueprint> ReadBlueprint(const std::string& name, const Json& json, FieldReader& reader) {
    std::string parent;
    std::vector<DataBlueprintProperty> properties;
    for (const auto& [key, value] : json.Members()) {
        // A known key whose value is of the wrong kind falls through to the last branch, so a
        // parentBlueprint that is a number is reported just like an unknown key.
        if (key == DataBlueprint::KEY_PARENT_BLUEPRINT && value.IsText()) {
            parent = value.AsText();
        } else if (key == DataBlueprint::KEY_PROPERTIES && value.IsArray()) {
            for (const Json& property : value.Elements()) {
                try {
                    properties.push_back(DataBlueprintProperty::FromJson(property));
                } catch (const std::runtime_error& problem) {
                    const std::string propertyName = property[DataBlueprintProperty::KEY_NAME].AsText();
                    reader.Problem(fmt::format("{}.{}: {}", name, propertyName, problem.what()));
                }
            }
        } else {
            reader.Problem(fmt::format("{}: a blueprint has no {} like {}", name, key, value.ToJson()));
        }
    }
    return std::make_shared<DataBlueprint>(name, std::move(parent), std::move(properties));
}

class BlueprintListValue final : public detail::TypedValue<DataBlueprintList> {
    std::string Name() const override { return "an object with blueprints by name"; }
    void ReadAs(DataBlueprintList& list, const Json& json, FieldReader& reader) const override {
        if (!json.IsObject()) detail::Refuse(*this, json);
        // Reading replaces the earlier blueprints instead of adding to them.
        list = {};
        for (const auto& [name, blueprint] : json.Members()) {
            if (blueprint.IsObject()) {
                list.Add(ReadBlueprint(name, blueprint, reader));
            } else {
                reader.Problem(fmt::format("{}: an object is wanted, not {}", name, blueprint.ToJson()));
            }
        }
    }
    std::string TextAs(const DataBlueprintList& list) const override {
        return fmt::format("{} blueprints", list.Count());
    }
};
}  // namespace

}  // namespace DataBlueprints

template <>
const ValueType& ValueTypeOf<DataBlueprints::DataBlueprintList>() {
    // Static, so that the returned reference stays valid after the call.
    static const DataBlueprints::BlueprintListValue type;
    return type;
}
