#include "services/device/LowFidelityMaterialSwap.h"

#include "platform/object/Registration.h"
#include "platform/world/ModelRenderer.h"
#include "services/device/LowFidelityMaterialLookUp.h"

REGISTER(LowFidelityMaterialSwap)

void LowFidelityMaterialSwap::OnLowFidelity() {
    Object().Visit([this](const SceneObject& object) {
        if (const auto renderer = object.Get<ModelRenderer>()) Swap(*renderer);
        return _affectChildren;
    });
}

void LowFidelityMaterialSwap::Swap(ModelRenderer& renderer) const {
    const Ref<Material> normal = renderer.GetMaterial();
    if (!normal || (_specificNormalMaterial && normal != _specificNormalMaterial)) return;
    renderer.SetMaterial(_lowFiMaterial ? _lowFiMaterial
                                        : LowFidelityMaterialLookUp::_pInstance()->GetLowFidelityMaterial(normal));
}
