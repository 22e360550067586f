#pragma once

#include "platform/ui/ScrollView.h"

/// A scroll view inside another one, which gets the drags that go its way.
class NestedScrollRect final : public ScrollView {
public:
    /// The nearest one above the object.
    static Ref<ScrollView> GetScrollParent(const SceneObject& object);
    bool IsPotentialParentDrag(Vec2 delta) const;

    void OnCreate() override;
    void OnDisable() override;
    void OnDragReady(const PointerEvent& event) override;
    void OnDragStart(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;

private:
    void EndParentDrag(const PointerEvent& event);

    Ref<ScrollView> _parentScroll;
    bool _draggingParent = false;

    FIELDS(ScrollView)
};
