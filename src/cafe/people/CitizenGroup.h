#pragma once

#include <vector>

#include "platform/object/Component.h"

class Animator;
class ModelRenderer;

/// Looks of a customer that share one animator.
class CitizenGroup final : public Component {
public:
    /// Shows one skin, chosen at random. Without skins both answers are none.
    void Initialise(Ref<ModelRenderer>& renderer, Ref<Animator>& animator);

private:
    Ref<Animator> _animator;
    std::vector<Ref<SceneObject>> _skins;

    FIELDS(Component, _animator, _skins)
};
