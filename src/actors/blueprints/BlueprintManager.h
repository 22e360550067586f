/*
 * Gives static access to one shared list of blueprints, which callers see only through a const
 * interface. The blueprints are tied to the list in OnLoaded; before that, a blueprint can be
 * found by name, but it does not find its parent and so lacks the inherited properties.
 */
#pragma once

#include <string_view>

#include "actors/blueprints/DataBlueprintList.h"
#include "core/singletons/TovixScriptableSingleton.h"

namespace DataBlueprints {

/// The asset that holds all blueprints: the file "BlueprintManager".
class BlueprintManager final : public TovixScriptableSingleton<BlueprintManager> {
public:
    // For tools that edit blueprints.
    static constexpr char JSON_ASSET_RESOURCE_NAME[] = "DataBlueprints";
    static constexpr char DEFAULT_JSON_ASSET_RESOURCE_DIR[] = "Assets/DataBlueprints/Resources";
    static constexpr char NEW_BLUEPRINT_NAME[] = "New Blueprint";

    static const IDataBlueprintList& _pBlueprintsReadOnly() { return _pInstance()->_blueprintList; }
    static Ref<DataBlueprint> GetBlueprint(std::string_view name) { return _pBlueprintsReadOnly().GetBlueprint(name); }

    void OnLoaded() override;

private:
    DataBlueprintList _blueprintList;
    bool _setDirtyOnInitialise = false;

    FIELDS(TovixScriptableSingleton<BlueprintManager>, _blueprintList, _setDirtyOnInitialise)
};

}  // namespace DataBlueprints
