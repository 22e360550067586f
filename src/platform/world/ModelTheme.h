#pragma once

#include <set>
#include <string>

#include "platform/base/PerRun.h"
#include "platform/object/Component.h"

/// Gives a scene its own look for models that it shares with others. While it is on, every renderer shows the recipe
/// of its model's name in the theme's folder, if there is one. The theme that was switched on last counts.
class ModelTheme final : public Component {
public:
    /// The recipe that is shown for this model now.
    static std::string Resolve(const std::string& model);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    static inline PerRun<Ref<ModelTheme>> _inUse;

    /// Below data/models.
    std::string _folder;

    std::set<std::string> _models;

    FIELDS(Component, _folder)
};
