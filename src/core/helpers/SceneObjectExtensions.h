#pragma once

#include <string>

#include "platform/object/SceneObject.h"

namespace Extensions {

/// "/Kitchen/Stove/Lamp"
inline std::string GetFullName(const SceneObject& gob, char separator = '/') {
    return (gob.Parent() ? GetFullName(*gob.Parent(), separator) : std::string()) + separator + gob.Name();
}

}  // namespace Extensions
