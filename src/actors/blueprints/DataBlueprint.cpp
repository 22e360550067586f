/*
 * Answers questions about one named set of properties and the chain of parents behind it. A parent
 * is stored by name and looked up in the list at each call, so OnBlueprintManagerInitialise has to
 * come first; before it, a blueprint sees only its own properties. Searches start at the blueprint
 * itself and go outward, so the nearest declaration wins. The typed getters end in TryGet, which
 * checks the declared type before it reads.
 */
#include "actors/blueprints/DataBlueprint.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "actors/blueprints/BlueprintManager.h"
#include "core/helpers/InvalidValues.h"

namespace DataBlueprints {

DataBlueprint::DataBlueprint(std::string name, std::string parentBlueprintName,
                             std::vector<DataBlueprintProperty> properties)
    : _name(std::move(name)),
      _parentBlueprintName(std::move(parentBlueprintName)),
      _properties(std::move(properties)) {}

void DataBlueprint::OnBlueprintManagerInitialise(const IDataBlueprintList& blueprintList) {
    // A bare pointer, so the list must outlive the lookups made through it. Copies of a list share
    // their blueprints, which search the list that initialised them last.
    _blueprintList = &blueprintList;
    for (DataBlueprintProperty& property : _properties) property.OnBlueprintManagerInitialise(*this);
}

// ---- family

Ref<DataBlueprint> DataBlueprint::GetParent() const {
    return _blueprintList ? _blueprintList->GetBlueprint(_parentBlueprintName) : nullptr;
}

std::vector<DataBlueprint*> DataBlueprint::Ancestors() const {
    std::vector<DataBlueprint*> ancestors;
    for (DataBlueprint* next = GetParent().Get(); next; next = next->GetParent().Get()) {
        // Parent names can form a circle. With A under B, B under C and C under B, the ancestors
        // of A are B and C, and the walk ends when B comes again.
        if (next == this || std::ranges::count(ancestors, next) > 0) break;
        ancestors.push_back(next);
    }
    return ancestors;
}

bool DataBlueprint::HasBlueprintAsAncestor(Ref<DataBlueprint> blueprint) const {
    // Ancestors() leaves out the blueprint itself, hence the separate test. Null gives false.
    return blueprint.Get() == this || std::ranges::count(Ancestors(), blueprint.Get()) > 0;
}

Ref<DataBlueprint> DataBlueprint::GetRootPropertyOwner(std::string_view propertyName) {
    DataBlueprint* owner = this;
    // Goes through the whole chain without stopping, so a match further up replaces a nearer one:
    // when parent and grandparent both declare the property, the grandparent is returned.
    for (DataBlueprint* ancestor : Ancestors()) {
        if (ancestor->GetProperty(propertyName, false)) owner = ancestor;
    }
    return owner;
}

// ---- properties

const DataBlueprintProperty* DataBlueprint::FindProperty(TextOfProperty key, std::string_view text,
                                                         bool includeAncestors) const {
    // The key is a pointer to a getter and serves as the projection, so one search works for names
    // and for member names. If two properties of one blueprint share the text, the first wins.
    const auto own = std::ranges::find(_properties, text, key);
    if (own != _properties.end()) return &*own;
    if (!includeAncestors) return nullptr;
    // Ancestors() is already the whole chain, so each ancestor is asked only for its own
    // properties.
    for (const DataBlueprint* ancestor : Ancestors()) {
        if (const DataBlueprintProperty* inherited = ancestor->FindProperty(key, text, false)) return inherited;
    }
    return nullptr;
}

const DataBlueprintProperty* DataBlueprint::GetProperty(std::string_view name, bool includeAncestors) const {
    return FindProperty(&DataBlueprintProperty::_pName, name, includeAncestors);
}

const DataBlueprintProperty* DataBlueprint::GetPropertyByObjectMemberName(std::string_view objectMemberName,
                                                                          bool includeAncestors) const {
    // A property without a member name holds an empty text, so an empty search would wrongly find
    // the first of those.
    if (objectMemberName.empty()) return nullptr;
    return FindProperty(&DataBlueprintProperty::_pObjectMemberName, objectMemberName, includeAncestors);
}

DataBlueprint::Properties DataBlueprint::GetAllProperties(bool includeInheritedDuplicates) const {
    Properties all;
    const auto addOwnOf = [&](const DataBlueprint& blueprint) {
        // If a parent has Speed and Health and the child declares Speed again, the parent's Speed
        // is erased here, and the result is Health followed by the child's Speed.
        if (!includeInheritedDuplicates)
            std::erase_if(all,
                          [&](const auto* inherited) { return blueprint.GetProperty(inherited->_pName(), false); });
        for (const DataBlueprintProperty& property : blueprint._properties) all.push_back(&property);
    };
    const std::vector<DataBlueprint*> ancestors = Ancestors();
    // Ancestors() begins with the nearest parent. Reversed, the nearer blueprint comes later and
    // can remove what it overrides.
    for (const DataBlueprint* ancestor : std::views::reverse(ancestors)) addOwnOf(*ancestor);
    addOwnOf(*this);
    return all;
}

// ---- values

template <class T>
bool DataBlueprint::TryGet(std::string_view name, DataBlueprintProperty::ValueType type, T& value, T invalid) const {
    // Set before the checks, because ValueOrInvalid ignores the result and relies on finding the
    // invalid value here.
    value = std::move(invalid);
    const DataBlueprintProperty* property = GetProperty(name, true);
    // The declared type decides, not the kind of value held: a String and a Blueprint are both
    // stored as text, yet one must not be read as the other.
    if (!property || property->_pValueType() != type) return false;
    const BlueprintValue read = property->_pValue();
    if (const T* found = std::get_if<T>(&read)) {
        value = *found;
        return true;
    }
    // An array has no single value. A text can say so by being empty, a number cannot.
    constexpr bool isText = std::is_same_v<T, std::string>;
    if (isText) value = T();
    return isText;
}

bool DataBlueprint::TryGetInt(std::string_view name, int& value) const {
    return TryGet(name, DataBlueprintProperty::ValueType::Int, value, InvalidValues::INVALID_INT);
}

bool DataBlueprint::TryGetFloat(std::string_view name, float& value) const {
    return TryGet(name, DataBlueprintProperty::ValueType::Float, value, InvalidValues::INVALID_FLOAT);
}

bool DataBlueprint::TryGetString(std::string_view name, std::string& value) const {
    return TryGet<std::string>(name, DataBlueprintProperty::ValueType::String, value, InvalidValues::INVALID_STRING);
}

bool DataBlueprint::TryGetBool(std::string_view name, bool& value) const {
    return TryGet(name, DataBlueprintProperty::ValueType::Bool, value, false);
}

bool DataBlueprint::TryGetBlueprint(std::string_view name, Ref<DataBlueprint>& value) const {
    std::string blueprintName;
    // An array property counts as found with an empty name, which ends in true and null. The name
    // is looked up in the manager's list, not in _blueprintList, where parents are found.
    const bool isFound = TryGet(name, DataBlueprintProperty::ValueType::Blueprint, blueprintName, {});
    value = isFound ? BlueprintManager::GetBlueprint(blueprintName) : nullptr;
    return isFound;
}

template <class T>
T DataBlueprint::ValueOrInvalid(bool (DataBlueprint::*tryGet)(std::string_view, T&) const,
                                std::string_view name) const {
    T value{};
    (this->*tryGet)(name, value);
    return value;
}

int DataBlueprint::GetInt(std::string_view name) const { return ValueOrInvalid(&DataBlueprint::TryGetInt, name); }

float DataBlueprint::GetFloat(std::string_view name) const { return ValueOrInvalid(&DataBlueprint::TryGetFloat, name); }

std::string DataBlueprint::GetString(std::string_view name) const {
    return ValueOrInvalid(&DataBlueprint::TryGetString, name);
}

bool DataBlueprint::GetBool(std::string_view name) const { return ValueOrInvalid(&DataBlueprint::TryGetBool, name); }

Ref<DataBlueprint> DataBlueprint::GetBlueprint(std::string_view name) const {
    return ValueOrInvalid(&DataBlueprint::TryGetBlueprint, name);
}

}  // namespace DataBlueprints
