/*
 * Picks one skin at random, switches the others off, and hands out its renderer with the shared
 * animator.
 */
#include "cafe/people/CitizenGroup.h"

#include "core/collections/CollectionExtensions.h"
#include "platform/animation/Animator.h"
#include "platform/object/Registration.h"
#include "platform/world/ModelRenderer.h"

REGISTER(CitizenGroup)

void CitizenGroup::Initialise(Ref<ModelRenderer>& renderer, Ref<Animator>& animator) {
    // Cleared first, so that no earlier look survives when there is no skin.
    renderer = {};
    animator = {};
    const Ref<SceneObject> chosen = CollectionExtensions::GetRandom(_skins);
    if (!chosen) return;
    for (const Ref<SceneObject>& skin : _skins) {
        if (skin) skin->SetActive(skin == chosen);
    }
    renderer = chosen->Get<ModelRenderer>();
    animator = _animator;
}
