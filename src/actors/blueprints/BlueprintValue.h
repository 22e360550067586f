#pragma once

#include <string>
#include <variant>

#include "platform/object/ClassRegistry.h"
#include "platform/object/Ref.h"
#include "platform/ui/Sprite.h"

class SceneObject;

namespace DataBlueprints {

/// A sound of the library. It has a type of its own, so that a member says whether it wants a sound or a text.
struct SoundClip {
    /// Empty for none.
    std::string name;

    bool operator==(const SoundClip&) const = default;

    RECORD(name)
};

/// One value of a property, or none. A resource that is missing is an empty one of its type.
using BlueprintValue = std::variant<std::monostate, std::string, int, float, bool, Ref<SceneObject>, Sprite, SoundClip>;

}  // namespace DataBlueprints
