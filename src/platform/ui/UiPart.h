#pragma once

#include "platform/object/Component.h"
#include "platform/ui/UiRect.h"

class Painter;

/// What Paint gets. The painter draws from the rectangle's upper left corner, y down.
struct PaintContext {
    Painter& painter;
    Vec2 size;
    /// Of all groups above.
    float alpha;
    /// How far the control on this object is pressed, 0 to 1.
    float press;
};

/// The base of all components that do something with the rectangle of their object.
class UiPart : public Component {
public:
    UiRect& Rectangle() const;

    void OnEnable() override;
    void OnDisable() override;

    // ---- for the layout, the painting and the presses

    using Role = UiRect::Role;
    virtual Role GetRole() const { return Role::OTHER; }
    /// Raises the wish by what this needs. Axis 0 is across, 1 is down.
    virtual void Measure(int /*axis*/, LayoutWish& /*wish*/) const {}
    /// Sets the places of its children.
    virtual void Arrange(int /*axis*/) {}
    virtual void OnSizeChanged() {}
    virtual void Paint(const PaintContext&) {}
    enum class Presses { IGNORED, HEARD, TAKEN };
    /// A control that ignores them does so for all below it.
    virtual Presses GetPresses() const { return Presses::IGNORED; }

    FIELDS(Component)

private:
    mutable UiRect* _rectangle = nullptr;
};
