/*
 * Chooses the children that a layout works with, and turns the alignment into a share along one
 * axis.
 */
#include "platform/ui/LayoutGroup.h"

#include "platform/object/Registration.h"
#include "platform/ui/LayoutElement.h"

REGISTER(LayoutGroup)

const std::vector<UiRect*>& LayoutGroup::Children() const {
    // The list is reused: another call refills what earlier callers still hold by reference.
    _children.clear();
    for (const SceneObject* child : Object().ChildList()) {
        if (!child->IsActiveInScene() || child->IsMarkedForDestruction()) continue;
        UiRect* rect = UiRect::Find(*child);
        if (!rect) continue;
        const auto* element = rect->Part<LayoutElement>(Role::ELEMENT);
        if (!element || !element->IsIgnored()) _children.push_back(rect);
    }
    return _children;
}

float LayoutGroup::AlignedAt(int axis) const {
    const Vec2 share = ShareOf(_alignment);
    // Turned round for the height, as ShareOf counts from below.
    return axis == 0 ? share.x : 1 - share.y;
}
