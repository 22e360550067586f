#pragma once

#include <array>
#include <vector>

#include "platform/object/Component.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Anchors.h"

class Canvas;
class UiPart;
class UiRect;

/// How long an element would like to be, in one direction.
struct LayoutWish {
    float least = 0, wished = 0;
    /// Its share of the room that is left over.
    float greed = 0;
};

/// What files may write instead of position and size: [x, y, width, height] of the rectangle, from the upper left
/// corner of its anchors, y down. Where it grows with its parent, the length is what is added to that. After "_pivot",
/// if there is one.
struct WrittenFrame {
    UiRect* rect;
};
template <>
const ValueType& ValueTypeOf<WrittenFrame>();

/// Where an element of the interface lies. Every element has one; its place in the world follows from it.
///
/// Lengths are canvas units, x to the right, y up. The object's own position is that of the pivot: whoever moves the
/// object (a tween, a clip, SetPosition) moves the rectangle. Sizes and places that follow from anchors are right at
/// once, those that layout groups and fitters give after the frame's layout, or after RebuildLayout.
class UiRect final : public Component {
public:
    /// Its tweens are those of its object.
    static constexpr bool IS_TRANSFORM = true;

    /// The object's rectangle; it gets one when it has none.
    static UiRect& Of(SceneObject& object);
    /// Null when it has none.
    static UiRect* Find(const SceneObject& object);
    /// Of the parent object; null when there is none.
    UiRect* Parent() const;

    Vec2 AnchorMin() const { return _anchors.min; }
    Vec2 AnchorMax() const { return _anchors.max; }
    /// Anchored position and size delta keep their numbers, so the rectangle moves.
    void SetAnchors(Vec2 min, Vec2 max);
    Vec2 Pivot() const { return _pivot; }
    void SetPivot(Vec2 pivot);

    /// From the anchors to the pivot.
    Vec2 AnchoredPosition() const;
    void SetAnchoredPosition(Vec2 position);
    /// The size, less what the anchors span.
    Vec2 SizeDelta() const { return _size; }
    void SetSizeDelta(Vec2 size);

    Vec2 Size() const;
    float Width() const { return Size().x; }
    float Height() const { return Size().y; }
    /// Whatever the anchors are; the pivot stays.
    void SetSize(Vec2 size);
    void SetWidth(float width) { SetSize({width, Height()}); }
    void SetHeight(float height) { SetSize({Width(), height}); }

    /// From the lower anchor to the lower left corner, and from the upper anchor to the upper right one.
    Vec2 OffsetMin() const { return AnchoredPosition() - _size * _pivot; }
    Vec2 OffsetMax() const { return AnchoredPosition() + _size * (Vec2(1) - _pivot); }
    void SetOffsets(Vec2 min, Vec2 max);
    enum class Edge { LEFT, RIGHT, TOP, BOTTOM };
    /// Anchors it to one edge of its parent: so far inside, and so long in that direction.
    void SetInsetAndSize(Edge edge, float inset, float size);
    /// Fills its parent but for a margin.
    void Fill(float margin = 0);

    /// About the pivot.
    Rect LocalRect() const;
    /// Lower left, upper left, upper right, lower right.
    std::array<Vec3, 4> WorldCorners() const;
    /// The upright box round it, in the space of another object.
    Rect BoundsIn(const SceneObject& space) const;
    /// The upright box round it, in pixels from the window's lower left corner.
    Rect ScreenRect() const;
    /// The nearest canvas at or above it.
    Ref<Canvas> FindCanvas() const;

    /// Does the layout of this element and all below it now, not in the frame's layout. Nothing on an inactive object.
    void RebuildLayout();
    /// Something that its layout depends on has changed.
    void AskForLayout();
    /// What its content, or its layout element, asked for in the last layout.
    const LayoutWish& Wish(int axis) const { return _wishes[static_cast<std::size_t>(axis)]; }

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFieldsChanged() override;

private:
    friend class Canvas;
    friend class CanvasGroup;
    friend class Interface;
    friend class LayoutEngine;
    friend class LayoutGroup;
    friend class PressReceiver;
    friend class UiPart;

    /// Parts that others ask for by what they do; one of each counts.
    enum class Role { GRAPHIC, CANVAS, GROUP, MASK, CONTROL, LAYOUT, ELEMENT, FITTER, OTHER };
    template <class T>
    T* Part(Role role) const {
        return static_cast<T*>(_byRole[static_cast<std::size_t>(role)]);
    }
    void Join(UiPart& part);
    void Leave(UiPart& part);

    void TakeMove() const;
    void Place();
    Vec2 AnchorPoint(Vec2 parentSize, Vec2 parentPivot) const;
    void SetAlong(int axis, float from, float length);

    Anchors _anchors;
    Vec2 _pivot{0.5f};
    mutable Vec2 _position{0};
    Vec2 _size{100};
    WrittenFrame _frame{this};
    /// The object's own position as this last set it; another one means that somebody moved the object.
    mutable Vec2 _placedAt{0};
    mutable std::uint32_t _positionWritesSeen = 0;

    // How things were when this and its children were last placed.
    const UiRect* _placedIn = nullptr;
    Vec2 _placedSize{-1};
    Vec2 _placedPivot{0.5f};

    // What is switched on, on the same object.
    std::vector<UiPart*> _parts;
    std::array<UiPart*, 8> _byRole{};
    bool _isHidden = false;
    bool _isDeafToPresses = false;

    std::array<LayoutWish, 2> _wishes;
    std::uint64_t _childrenSeen = 0;
    bool _isLayoutWanted = false;

    FIELDS(Component, _anchors, _pivot, _position, _size, _frame, _placedAt)
};
