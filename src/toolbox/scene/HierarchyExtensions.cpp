/*
 * Copies templates into the scene, searches and changes whole object trees, and destroys objects.
 * The functions in detail do the untemplated work of Instantiate: they load, copy and write the
 * error lines. Searching and setting go through Visit, whose callback answers true as long as it
 * wants more.
 */
#include "toolbox/scene/HierarchyExtensions.h"

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/scene/Resources.h"

namespace {
constexpr int HIGHEST_LAYER = 31;
}

SceneObject& detail::CopyToRoot(const SceneObject& prefab) {
    return SceneObject::Copy(prefab, prefab.Position(), prefab.Rotation());
}

Ref<SceneObject> detail::LoadPrefab(std::string_view name) {
    const Ref<SceneObject> prefab = Resources::Template(name);
    if (!prefab) Log::Error(fmt::format("Couldn't load prefab \"{0}\" from resources", name));
    return prefab;
}

void detail::LogMissingComponent(const SceneObject& copy, const std::type_info& type) {
    Log::Error(fmt::format("Object \"{0}\" does not have component \"{1}\" attached", copy.Name(), FullTypeName(type)));
}

Ref<SceneObject> Extensions::FindChildDeep(const SceneObject& targ, std::string_view name) {
    Ref<SceneObject> found;
    targ.Visit([&](const SceneObject& object) {
        // Keeps the first hit, even if Visit should call again after a false answer.
        if (!found) found = object.Find(name);
        return !found;
    });
    return found;
}

void Extensions::SetLayerRecursively(SceneObject& targ, int layer) {
    // Only logs: a layer of 32 is still handed to SetLayer below.
    if (layer < 0 || layer > HIGHEST_LAYER) Log::Info(fmt::format("Layer: {}", layer));
    targ.Visit([&](SceneObject& object) {
        object.SetLayer(layer);
        return true;
    });
}

void Extensions::SetTagRecursively(SceneObject& targ, const std::string& tag) {
    targ.Visit([&](SceneObject& object) {
        object.SetTag(tag);
        return true;
    });
}

void Extensions::hardDestroySceneObject(Ref<SceneObject>& objectToDestroy) {
    // An empty reference skips only this step; the rest still runs and leaves it null.
    if (objectToDestroy) SceneObject::Destroy(*objectToDestroy);
    // The reference passes through a fresh object, so that nothing of the old one is left in it.
    objectToDestroy = SceneObject::Make({});
    SceneObject::Destroy(*objectToDestroy);
    objectToDestroy = nullptr;
}
