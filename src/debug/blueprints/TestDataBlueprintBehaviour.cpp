/*
 * Logs a set of blueprint look-ups when it is created, and copies five properties into members by
 * hand when the rig calls SetValues. The copying goes by name and exact type.
 */
#include "debug/blueprints/TestDataBlueprintBehaviour.h"

#include "actors/blueprints/BlueprintExtensions.h"
#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"

REGISTER(TestDataBlueprintBehaviour)

namespace {
template <class T>
void CopyIfNamed(const DataBlueprints::DataBlueprintProperty& property, std::string_view name, T& member) {
    // A member keeps its value if the name differs or the value holds another type. Nothing is
    // converted: an int property does not fill a float member.
    if (property._pName() != name) return;
    const DataBlueprints::BlueprintValue value = property._pValue();
    if (const T* fitting = std::get_if<T>(&value)) member = *fitting;
}
}  // namespace

// Instead of the base's, so that nothing is filled before the rig measures it.
void TestDataBlueprintBehaviour::OnCreate() {
    const Ref<DataBlueprint> blueprint = _pBlueprint();
    if (!blueprint) return Log::Error(DataBlueprints::BlueprintExtensions::NO_BLUEPRINT, Description());
    Log::Error(NumberText::Of(blueprint->GetInt("asd")));
    // The same names are asked for as different types, so that the log shows how each getter
    // answers.
    Log::Error(NumberText::Of(blueprint->GetFloat("Int")));
    Log::Error(NumberText::Of(blueprint->GetInt("Int")));
    Log::Error(NumberText::Of(blueprint->GetFloat("Float")));
    Log::Error(blueprint->GetString("Float"));
    Log::Error(blueprint->GetString("String"));
    Log::Error(blueprint->GetBool("Bool") ? "True" : "False");
    std::string text;
    Log::Error(blueprint->TryGetString("String", text) ? text : "none");
}

void TestDataBlueprintBehaviour::SetValues(Ref<DataBlueprint> blueprint) {
    if (!blueprint) return;
    // Each property is compared with all five names; should a name occur twice with a fitting
    // type, the later one wins.
    for (const DataBlueprints::DataBlueprintProperty* property : blueprint->GetAllProperties(false)) {
        CopyIfNamed(*property, "Float1", _float1);
        CopyIfNamed(*property, "_float2", _float2);
        CopyIfNamed(*property, "_int1", _int1);
        CopyIfNamed(*property, "_string1", _string1);
        CopyIfNamed(*property, "_bool1", _bool1);
    }
}
