#pragma once

#include <vector>

#include "platform/object/Component.h"

class Material;

/// Dyes a model at random when it is made: each of its material slots gets one of these.
class CustomerMaterialManager final : public Component {
public:
    void OnCreate() override;

private:
    std::vector<Ref<Material>> _materials;

    FIELDS(Component, _materials)
};
