#pragma once

#include "services/device/LowFidelityComponent.h"

class Material;
class ModelRenderer;

/// Gives renderers a cheaper material.
class LowFidelityMaterialSwap final : public LowFidelityComponent {
protected:
    void OnLowFidelity() override;

private:
    void Swap(ModelRenderer& renderer) const;

    /// None: the one that LowFidelityMaterialLookUp names for each material.
    Ref<Material> _lowFiMaterial;
    /// The only one to replace; none: all of them.
    Ref<Material> _specificNormalMaterial;
    bool _affectChildren = false;

    FIELDS(LowFidelityComponent, _lowFiMaterial, _specificNormalMaterial, _affectChildren)
};
