#pragma once

#include <string>

#include "gamedata/InventoryItemBase.h"
#include "platform/base/Maths.h"

class Material;
class ModelRenderer;

/// Something to collect that covers a surface of the café.
class SurfaceItem : public InventoryItemBase {
public:
    Ref<Material> _pMaterial() const { return _material; }
    Vec2 _pTiling() const { return _tiling; }
    /// Gives the renderer the material, the tiling and the motif. Other users of the material keep theirs.
    void ApplyTo(ModelRenderer& renderer) const;
    /// Every renderer below a surface is a place for its motif. An item without one leaves them empty.
    void ShowMotifOn(ModelRenderer& surface) const;

private:
    Ref<Material> _material;
    Vec2 _tiling{1};
    /// The name of a flat model.
    std::string _motif;

    FIELDS(InventoryItemBase, _material, _tiling, _motif)
};
