#pragma once

#include <string>
#include <string_view>
#include <typeinfo>

#include "core/helpers/SceneObjectExtensions.h"
#include "platform/object/SceneObject.h"

namespace detail {
SceneObject& CopyToRoot(const SceneObject& prefab);
Ref<SceneObject> LoadPrefab(std::string_view name);
void LogMissingComponent(const SceneObject& copy, const std::type_info& type);
}  // namespace detail

namespace Extensions {

/// By name or path. A direct child comes first, then all that is below the first child, and so on.
Ref<SceneObject> FindChildDeep(const SceneObject& targ, std::string_view name);

// The object and all below it, inactive ones included.
void SetLayerRecursively(SceneObject& targ, int layer);
void SetTagRecursively(SceneObject& targ, const std::string& tag);

/// Destroys the object and empties the reference at once.
void hardDestroySceneObject(Ref<SceneObject>& objectToDestroy);

/// Copies the template into the scene and answers the copy's component. Without one that is an error line, and the copy
/// stays all the same.
template <class T>
Ref<T> Instantiate(const SceneObject& prefab) {
    const SceneObject& copy = detail::CopyToRoot(prefab);
    const Ref<T> component = copy.Get<T>();
    if (!component) detail::LogMissingComponent(copy, typeid(T));
    return component;
}
template <class T>
Ref<T> Instantiate(std::string_view prefabName) {
    const Ref<SceneObject> prefab = detail::LoadPrefab(prefabName);
    return prefab ? Instantiate<T>(*prefab) : Ref<T>();
}

}  // namespace Extensions
