#pragma once

#include <vector>

#include "platform/object/Component.h"

/// Brings out the models that belong to one look of an area. Looks only add to each other, so they share their models,
/// and a theme has to change each of them only once.
class AreaLook final : public Component {
public:
    void OnEnable() override;

private:
    std::vector<Ref<SceneObject>> _models;

    FIELDS(Component, _models)
};
