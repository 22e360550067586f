/*
 * Gives the renderer on the same object random materials, once at creation.
 */
#include "cafe/people/CustomerMaterialManager.h"

#include "core/collections/CollectionExtensions.h"
#include "platform/object/Registration.h"
#include "platform/world/Material.h"
#include "platform/world/ModelRenderer.h"

REGISTER(CustomerMaterialManager)

void CustomerMaterialManager::OnCreate() {
    Component::OnCreate();
    const Ref<ModelRenderer> renderer = Get<ModelRenderer>();
    if (!renderer || _materials.empty()) return;
    // Each slot draws on its own, so two slots may get the same material.
    for (int slot = 0; slot < ModelRenderer::MATERIAL_SLOTS; ++slot)
        renderer->SetSlotMaterial(slot, CollectionExtensions::GetRandom(_materials));
}
