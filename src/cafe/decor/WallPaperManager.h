#pragma once

#include <vector>

#include "platform/object/Component.h"

class ModelRenderer;
class WallPaperItem;

/// Hangs the wallpaper that the player has chosen: panels in front of the café's own walls.
class WallPaperManager final : public Component {
public:
    /// An item that is no wallpaper changes nothing.
    void ApplyWallPaperMaterial();
    void SetWallsActive(bool isActive);

    void OnCreate() override;

private:
    std::vector<Ref<SceneObject>> _wallObjs;
    std::vector<Ref<ModelRenderer>> _wallRenderers;
    Ref<WallPaperItem> _inventoryItem;

    FIELDS(Component, _wallObjs, _wallRenderers)
};
