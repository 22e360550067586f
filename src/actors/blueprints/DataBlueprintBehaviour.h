#pragma once

#include <string>

#include "core/startup/InitialisationState.h"
#include "platform/object/Component.h"

namespace DataBlueprints {

class DataBlueprint;

/// The base of a component whose fields are filled from a blueprint: when it is created, before its first frame, or,
/// unless the scene says otherwise, when somebody asks.
class DataBlueprintBehaviour : public Component {
public:
    Ref<DataBlueprint> _pBlueprint() const;
    void _pBlueprint(Ref<DataBlueprint> blueprint);
    const std::string& _pBlueprintName() const { return _blueprintName; }
    /// Fills the fields at once. A name that no blueprint has is an error line, and the old one stays.
    void _pBlueprintName(const std::string& name);
    bool _pHasBlueprintBehaviourInitialised() const { return _hasInitialised; }

    /// Does nothing without a blueprint.
    virtual void InitialiseBlueprintBehaviour();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    TovixEngine::EInitializeType _initialisationType = TovixEngine::EInitializeType::MANUAL;
    std::string _blueprintName;
    bool _hasInitialised = false;

    FIELDS(Component, _initialisationType, _blueprintName)
};

}  // namespace DataBlueprints
