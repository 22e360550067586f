#pragma once

#include <optional>

#include "platform/object/SceneEvent.h"
#include "platform/ui/UiPart.h"

/// Moves its content behind a window; a Mask on the viewport cuts off the rest.
///
/// Positions are shares of the way: (0, 1) shows the upper left corner of the content, (1, 0) the lower right one. A
/// position that was set still holds after the next layout, so it can be set before the content is there.
class ScrollView : public UiPart {
public:
    /// (0, 1) where the content is no longer than the view.
    Vec2 NormalisedPosition() const;
    void SetNormalisedPosition(Vec2 position);
    float HorizontalPosition() const { return NormalisedPosition().x; }
    void SetHorizontalPosition(float position);
    float VerticalPosition() const { return NormalisedPosition().y; }
    void SetVerticalPosition(float position);
    /// The position that shows an element in the middle, as far as the content reaches.
    Vec2 PositionOf(const UiRect& element) const;
    /// Glides there; a touch stops it.
    void ScrollTo(const UiRect& element, float seconds = 0.3f);

    /// Which way the player may scroll. Code can always move it.
    bool IsHorizontal() const { return _isHorizontal; }
    void SetHorizontal(bool isHorizontal);
    bool IsVertical() const { return _isVertical; }
    void SetVertical(bool isVertical);
    void StopMoving();

    Ref<UiRect> Content() const { return _content; }
    void SetContent(const Ref<UiRect>& content) { _content = content; }
    /// Its own rectangle when none is set.
    UiRect& Viewport() const;
    void SetViewport(const Ref<UiRect>& viewport) { _viewport = viewport; }

    SceneEvent<> _onScrolled;

    // A drag along the way that this view does not scroll goes to the nearest view above that does.
    // An end without a start does nothing.
    void OnDragReady(const PointerEvent& event) override;
    void OnDragStart(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent& event) override;

    Presses GetPresses() const override { return Presses::TAKEN; }
    void OnEnable() override;
    void OnDisable() override;
    void OnLateUpdate() override;

    FIELDS(UiPart, _content, _viewport, _isHorizontal, _isVertical, _hasInertia, _snaps, _onScrolled)

private:
    friend class Interface;
    friend class LayoutEngine;

    /// How far the content has gone from showing its upper left corner; y down.
    Vec2 Scrolled() const;
    void SetScrolled(Vec2 scrolled);
    /// How much larger than the view the content is; below 0 when it is smaller.
    Vec2 Overhang() const;
    /// The nearest place without a gap beside the content.
    Vec2 Kept(Vec2 scrolled) const;
    Vec2 ToNormalised(Vec2 scrolled) const;
    Vec2 PlaceOf(const UiRect& element) const;
    /// Where it comes to rest when it would stop there.
    Vec2 RestingPlace(Vec2 scrolled) const;
    /// Where a point of the window is in the viewport, y down.
    Vec2 PointAt(Vec2 pixels) const;

    void Wish(int axis, float position);
    void ApplyWishes();
    void KeepWish();
    void TurnWheel(float notches);
    /// The nearest view above that the player may scroll that way.
    Ref<ScrollView> OuterView(bool isVertical) const;
    bool Scrolls(bool isVertical) const { return isVertical ? _isVertical : _isHorizontal; }

    Ref<UiRect> _content, _viewport;
    bool _isHorizontal = false, _isVertical = true;
    bool _hasInertia = true;
    /// Comes to rest with a child of the content in the middle.
    bool _snaps = false;

    /// Positions that were set and have yet to hold through a layout.
    std::optional<float> _wishes[2];
    struct Glide {
        Vec2 from, to;
        float passed, seconds;
    };
    std::optional<Glide> _glide;
    bool _isDragging = false;
    /// The outer view that has the present drag.
    Ref<ScrollView> _handedTo;
    Vec2 _dragFrom{0}, _scrolledFrom{0}, _scrolledBefore{0};
    Vec2 _speed{0};
};
