#pragma once

#include "actors/blueprints/DataBlueprint.h"
#include "toolbox/reflection/ReflectedValue.h"

/// Blueprints applied to whatever lists its members with FIELDS, RECORD or PROPERTY. A property matches the member
/// that it names when that has exactly its type; an array matches lists and arrays of that type.
namespace DataBlueprints::BlueprintExtensions {

inline constexpr char NO_BLUEPRINT[] = "Blueprint is null!";

bool HasDataBlueprintProperty(const ReflectedValue& target, const DataBlueprintProperty& property, bool ignoreType);
/// Fills the members that match, and passes over the other properties in silence.
void SetValuesFromBlueprint(const ReflectedValue& target, Ref<DataBlueprint> blueprint);
bool HasAllPropertiesOfBlueprint(const ReflectedValue& target, Ref<DataBlueprint> blueprint);
DataBlueprint::Properties GetPropertiesThatMatchBlueprint(const ReflectedValue& target, Ref<DataBlueprint> blueprint);
bool HasPropertiesThatMatchBlueprint(const ReflectedValue& target, Ref<DataBlueprint> blueprint);

}  // namespace DataBlueprints::BlueprintExtensions
