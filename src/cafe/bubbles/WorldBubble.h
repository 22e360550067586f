#pragma once

#include <string_view>

#include "platform/object/Callback.h"
#include "platform/object/Component.h"

class Button;
class Canvas;
class Tile;
class UiRect;

/// A bubble that can be tapped, and that the café's root screen keeps over a point of the world.
class WorldBubble : public Component {
public:
    Vec3 _pWorldPosition() const { return _worldPosition; }
    /// For a canvas over a point of the world: those further back draw behind those in front.
    static int SortOrderAt(Vec3 worldPosition);
    /// Where a lesson's hand points.
    Vec3 _pTapPosition() const;

protected:
    /// The offset orders those of one depth.
    void SetSortOrder(int offset);
    /// Whether a lesson or a moving camera forbids the tap. The table is the one that the bubble serves, if any.
    bool IsTapRefused(Ref<Tile> table) const;
    /// Runs the owner's action, with a sound and a vibration, and keeps the tap from reaching the café behind.
    void AcceptTap(std::string_view sound);
    /// It takes no more taps. Those that still come are kept from the café behind.
    void ShieldPlace() const;

    Ref<UiRect> _panel;
    Ref<Canvas> _canvas;
    Ref<Button> _button;
    Vec3 _worldPosition{0};
    Callback<> _OnButtonPressed;

private:
    static constexpr Vec3 TAP_POSITION_OFFSET{0, 0.1f, 0};

    FIELDS(Component, _panel, _canvas, _button)
};
