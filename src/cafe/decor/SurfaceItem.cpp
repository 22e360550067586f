/*
 * Puts an item's look on a surface: material and tiling on the renderer itself, the motif model on
 * the renderers below it.
 */
#include "cafe/decor/SurfaceItem.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/world/Material.h"
#include "platform/world/ModelRenderer.h"

REGISTER(SurfaceItem)

void SurfaceItem::ApplyTo(ModelRenderer& renderer) const {
    renderer.SetMaterial(_material);
    renderer.SetTiling(_tiling);
    ShowMotifOn(renderer);
}

void SurfaceItem::ShowMotifOn(ModelRenderer& surface) const {
    for (const Ref<ModelRenderer>& place : surface.Object().GetAllBelow<ModelRenderer>(SceneObject::Which::ALL)) {
        // The surface must keep its own model, so it is passed over if the search returns it.
        if (&*place != &surface) place->SetModel(_motif);
    }
}
