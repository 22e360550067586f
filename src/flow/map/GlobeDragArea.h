#pragma once

#include "platform/base/Maths.h"
#include "platform/object/Component.h"

/// The part of the screen in which a finger turns the globe. Its Image must let presses through to the cafés.
class GlobeDragArea final : public Component {
public:
    /// With no panel over it. In pixels from the lower left corner.
    static bool IsUnder(Vec2 position);

    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;

private:
    FIELDS(Component)
};
