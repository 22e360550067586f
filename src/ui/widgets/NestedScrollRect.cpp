#include "ui/widgets/NestedScrollRect.h"

#include <utility>

#include "platform/object/PointerEvent.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(NestedScrollRect)

Ref<ScrollView> NestedScrollRect::GetScrollParent(const SceneObject& object) {
    for (Ref<SceneObject> above = object.Parent(); above; above = above->Parent()) {
        if (const Ref<ScrollView> view = above->Get<ScrollView>()) return view;
    }
    return {};
}

bool NestedScrollRect::IsPotentialParentDrag(Vec2 delta) const {
    if (!_parentScroll) return false;
    if (_parentScroll->IsHorizontal() == _parentScroll->IsVertical()) return true;
    const Vec2 way = glm::abs(delta);
    return _parentScroll->IsHorizontal() ? way.x > way.y : way.x < way.y;
}

void NestedScrollRect::OnCreate() {
    ScrollView::OnCreate();
    _parentScroll = GetScrollParent(Object());
}

/// Switched off under the finger, it hears of no end, and the parent would be dragged for ever.
void NestedScrollRect::OnDisable() {
    EndParentDrag({});
    ScrollView::OnDisable();
}

void NestedScrollRect::OnDragReady(const PointerEvent& event) {
    ScrollView::OnDragReady(event);
    if (_parentScroll) _parentScroll->OnDragReady(event);
}

void NestedScrollRect::OnDragStart(const PointerEvent& event) {
    _draggingParent = IsPotentialParentDrag(event.position - event.pressPosition);
    if (_draggingParent) {
        _parentScroll->OnDragStart(event);
    } else {
        ScrollView::OnDragStart(event);
    }
}

void NestedScrollRect::OnDrag(const PointerEvent& event) {
    if (_draggingParent && _parentScroll) {
        _parentScroll->OnDrag(event);
    } else {
        ScrollView::OnDrag(event);
    }
}

void NestedScrollRect::OnDragEnd(const PointerEvent& event) {
    ScrollView::OnDragEnd(event);
    EndParentDrag(event);
}

void NestedScrollRect::EndParentDrag(const PointerEvent& event) {
    if (std::exchange(_draggingParent, false) && _parentScroll) _parentScroll->OnDragEnd(event);
}
