/*
 * Climbs from an object's rectangle through its parents and answers no at the first group that is
 * switched off.
 */
#include "platform/ui/CanvasGroup.h"

#include "platform/object/Registration.h"

REGISTER(CanvasGroup)

bool CanvasGroup::AreInteractable(const SceneObject& object) {
    for (const UiRect* rect = UiRect::Find(object); rect; rect = rect->Parent()) {
        const auto* group = rect->Part<CanvasGroup>(Role::GROUP);
        if (group && !group->_isInteractable) return false;
    }
    return true;
}
