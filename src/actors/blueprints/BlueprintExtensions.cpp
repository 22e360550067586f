/*
 * Copies the values of a blueprint into the members of a reflected object. The properties are
 * gathered with inherited ones included and overridden ones dropped, then kept only where the
 * target has a fitting member. Each one that is left is turned into a ReflectedValue and set; the
 * queries stop before that step and change nothing.
 */
#include "actors/blueprints/BlueprintExtensions.h"

#include <algorithm>

#include "platform/base/Log.h"
#include "toolbox/reflection/Reflection.h"

namespace DataBlueprints::BlueprintExtensions {

namespace {
/// Its value, or a list of the right type with all its values.
ReflectedValue ValueForMember(const DataBlueprintProperty& property) {
    // The argument only picks T. It comes from the transformed default, so a Bool property, which
    // is stored as an int, arrives here with T as bool, the type that std::get then asks for.
    const auto read = [&]<class T>(const T&) -> ReflectedValue {
        if constexpr (std::is_same_v<T, std::monostate>) {
            return {};
        } else {
            if (!property._pIsArray()) return std::get<T>(property._pValue());
            std::vector<T> list;
            for (const BlueprintValue& value : *property._pValues()) list.push_back(std::get<T>(value));
            return ReflectedValue(std::move(list));
        }
    };
    return std::visit(read, DataBlueprintProperty::GetDefaultValue(property._pValueType(), true));
}
}  // namespace

bool HasDataBlueprintProperty(const ReflectedValue& target, const DataBlueprintProperty& property, bool ignoreType) {
    const auto isMatch = [&](const auto& member) {
        return ignoreType || property.DoesMatchSystemType(ReflectedType(*member.type));
    };
    return Extensions::HasFieldOrProperty(target, property._pObjectMemberName(), isMatch, isMatch);
}

void SetValuesFromBlueprint(const ReflectedValue& target, Ref<DataBlueprint> blueprint) {
    if (!blueprint) return Log::Error(NO_BLUEPRINT);
    for (const DataBlueprintProperty* property : GetPropertiesThatMatchBlueprint(target, blueprint))
        Extensions::SetFieldOrProperty(target, property->_pObjectMemberName(), ValueForMember(*property));
}

bool HasAllPropertiesOfBlueprint(const ReflectedValue& target, Ref<DataBlueprint> blueprint) {
    if (!blueprint) {
        Log::Error(NO_BLUEPRINT);
        return false;
    }
    // True for a blueprint without properties, since there is nothing that the target could lack.
    return std::ranges::all_of(blueprint->GetAllProperties(false), [&](const auto* property) {
        return HasDataBlueprintProperty(target, *property, false);
    });
}

DataBlueprint::Properties GetPropertiesThatMatchBlueprint(const ReflectedValue& target, Ref<DataBlueprint> blueprint) {
    // A null blueprint gives an empty list without a log line, so HasPropertiesThatMatchBlueprint
    // quietly answers false for it.
    if (!blueprint) return {};
    DataBlueprint::Properties matching = blueprint->GetAllProperties(false);
    std::erase_if(matching, [&](const auto* property) { return !HasDataBlueprintProperty(target, *property, false); });
    return matching;
}

bool HasPropertiesThatMatchBlueprint(const ReflectedValue& target, Ref<DataBlueprint> blueprint) {
    return !GetPropertiesThatMatchBlueprint(target, blueprint).empty();
}

}  // namespace DataBlueprints::BlueprintExtensions
