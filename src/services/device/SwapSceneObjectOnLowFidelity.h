#pragma once

#include "services/device/LowFidelityComponent.h"

/// Shows a simpler object in place of another.
class SwapSceneObjectOnLowFidelity final : public LowFidelityComponent {
public:
    Ref<SceneObject> originalGO;
    Ref<SceneObject> lowFiGO;

protected:
    void OnLowFidelity() override;

    FIELDS(LowFidelityComponent, originalGO, lowFiGO)
};
