#pragma once

#include <initializer_list>

#include "platform/object/SceneObject.h"
#include "screens/Elements.h"

/// Shows or hides the objects that make up one page of a prompt.
inline void ShowPromptPage(std::initializer_list<Ref<SceneObject>> objects, bool isShown) {
    for (const Ref<SceneObject>& object : objects) Elements::SetActive(object, isShown);
}
