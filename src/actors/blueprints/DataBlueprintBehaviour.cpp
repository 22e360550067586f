/*
 * Fills a component's members from the blueprint whose name it stores. Creation and start each do
 * so only for their own initialisation type; otherwise the fill waits for a direct call or for a
 * new name. The blueprint is looked up by name at each use, and no reference to it is kept.
 */
#include "actors/blueprints/DataBlueprintBehaviour.h"

#include <fmt/format.h>

#include "actors/blueprints/BlueprintExtensions.h"
#include "actors/blueprints/BlueprintManager.h"
#include "platform/base/Log.h"
#include "platform/object/Registration.h"

namespace DataBlueprints {

REGISTER(DataBlueprintBehaviour)

void DataBlueprintBehaviour::OnCreate() {
    Component::OnCreate();
    if (_initialisationType == TovixEngine::EInitializeType::AWAKE) InitialiseBlueprintBehaviour();
}

void DataBlueprintBehaviour::OnStart() {
    Component::OnStart();
    if (_initialisationType == TovixEngine::EInitializeType::START) InitialiseBlueprintBehaviour();
}

Ref<DataBlueprint> DataBlueprintBehaviour::_pBlueprint() const {
    return BlueprintManager::GetBlueprint(_blueprintName);
}

void DataBlueprintBehaviour::_pBlueprint(Ref<DataBlueprint> blueprint) {
    _pBlueprintName(blueprint ? blueprint->_pName() : std::string());
}

void DataBlueprintBehaviour::_pBlueprintName(const std::string& name) {
    if (!name.empty() && !BlueprintManager::GetBlueprint(name))
        return Log::Error(fmt::format(R"(Blueprint "{0}" not found!)", name), Description());
    // Set first, because the fill looks the blueprint up by this name. An empty name is accepted
    // too, but the members and _hasInitialised then stay as they were.
    _blueprintName = name;
    InitialiseBlueprintBehaviour();
}

void DataBlueprintBehaviour::InitialiseBlueprintBehaviour() {
    const Ref<DataBlueprint> blueprint = _pBlueprint();
    if (!blueprint) return;
    BlueprintExtensions::SetValuesFromBlueprint(*this, blueprint);
    _hasInitialised = true;
}

}  // namespace DataBlueprints
