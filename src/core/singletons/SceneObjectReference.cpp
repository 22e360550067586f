/*
 * Keeps a dictionary from names to references, which OnCreate fills and OnDestroy clears, so that
 * lookups work between those two hooks. The first holder of a name keeps it while it lives; a
 * later namesake is logged and left out.
 */
#include "core/singletons/SceneObjectReference.h"

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/object/Registration.h"

REGISTER(SceneObjectReference)

void SceneObjectReference::OnCreate() {
    Component::OnCreate();
    RegisterReference(*this);
}

void SceneObjectReference::OnDestroy() {
    UnregisterReference(*this);
    Component::OnDestroy();
}

const Referable& SceneObjectReference::Meant() const {
    if (_component) return *_component;
    return Object();
}

Ref<SceneObjectReference> SceneObjectReference::Find(std::string_view name) {
    const auto found = _sReferencesDict->find(name);
    // An empty name finds nothing, even if a reference was registered under it.
    return name.empty() || found == _sReferencesDict->end() ? Ref<SceneObjectReference>() : found->second;
}

Ref<SceneObject> SceneObjectReference::FindSceneObject(std::string_view name) {
    const Ref<SceneObjectReference> reference = Find(name);
    return reference ? Ref<SceneObject>(reference->Object()) : Ref<SceneObject>();
}

void SceneObjectReference::RegisterReference(SceneObjectReference& reference) {
    // The index operator creates an empty entry for a new name, so a new name and one whose holder
    // is destroyed are both free to take.
    Ref<SceneObjectReference>& held = (*_sReferencesDict)[reference._pName()];
    if (held) {
        Log::Error(fmt::format("{}Already registered reference named '{}'", LOG_TAG, reference._pName()));
    } else {
        held = reference;
    }
}

void SceneObjectReference::UnregisterReference(SceneObjectReference& reference) {
    // The name is worked out afresh, so it must still be the one used at registration for the
    // entry to be found.
    const auto found = _sReferencesDict->find(reference._pName());
    if (found == _sReferencesDict->end()) {
        Log::Warning(fmt::format("{}Reference named '{}' not registered", LOG_TAG, reference._pName()));
    } else if (found->second == Ref(reference)) {  // a namesake that came too late has no right to it
        _sReferencesDict->erase(found);
    }
}
