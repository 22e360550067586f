#pragma once

#include <vector>

#include "services/device/LowFidelityComponent.h"

/// Switches the listed components off, or, without any, its own object.
class DeactivateOnLowFidelity final : public LowFidelityComponent {
protected:
    void OnLowFidelity() override;

private:
    /// A file names an object, and means its first component.
    std::vector<Ref<Component>> _components;

    FIELDS(LowFidelityComponent, _components)
};
