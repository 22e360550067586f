#pragma once

#include <vector>

#include "platform/object/Component.h"

class FloorItem;
class ModelRenderer;

/// Lays the floor that the player has chosen.
class FloorManager final : public Component {
public:
    /// An item that is no floor changes nothing.
    void ApplyFloorMaterial();

private:
    std::vector<Ref<ModelRenderer>> _floorRenderers;
    /// The joints and studs of a café's own floor, if it has any. A bought floor hides them.
    Ref<SceneObject> _basicFloorTrim;
    Ref<FloorItem> _inventoryItem;

    FIELDS(Component, _floorRenderers, _basicFloorTrim)
};
