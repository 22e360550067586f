#pragma once

#include "platform/base/Maths.h"
#include "platform/object/Component.h"

class RichText;
class UiRect;

/// "2/4", floating up from where the player has tapped. Its object must be active in the template.
class FtueTapCount final : public Component {
public:
    /// A count that is still floating starts again from the new place.
    void Show(int tapCount, int maxTapCount, Vec3 worldPosition);

    void OnCreate() override;

private:
    void FloatAway();

    Ref<RichText> _txtTapCount;
    /// The part that moves and shrinks.
    Ref<UiRect> _contentRect;
    Ref<UiRect> _rect;

    FIELDS(Component, _txtTapCount, _contentRect)
};
