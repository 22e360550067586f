/*
 * Builds an object's path by climbing its parents, and finds or adds components. The overloads for
 * components work on the object they belong to.
 */
#pragma once

#include <functional>
#include <string>

#include "platform/object/SceneObject.h"

namespace Extensions {

/// "/Kitchen/Stove/Lamp"
inline std::string GetFullName(const SceneObject& gob, char separator = '/') {
    // The object without a parent ends the recursion; its empty prefix puts a separator before the
    // first name too.
    return (gob.Parent() ? GetFullName(*gob.Parent(), separator) : std::string()) + separator + gob.Name();
}

inline std::string GetFullName(const Component& bhv, char separator = '/') {
    return GetFullName(bhv.Object(), separator);
}

/// The object's component; one that had to be added goes to the callback first.
template <class T>
T& EnsureComponent(SceneObject& obj, const std::function<void(T&)>& onNewComponent = {}) {
    // The callback is skipped here, so it suits the set-up of new components.
    if (const Ref<T> found = obj.Get<T>()) return *found;
    T& added = obj.Add<T>();
    if (onNewComponent) onNewComponent(added);
    return added;
}
template <class T>
T& EnsureComponent(const Component& bhv, const std::function<void(T&)>& onNewComponent = {}) {
    return EnsureComponent<T>(bhv.Object(), onNewComponent);
}

}  // namespace Extensions
