#pragma once

#include "platform/base/Maths.h"
#include "platform/object/Component.h"

class UiRect;

/// The frame of one reward on the road. Its picture stands above its label; while it can be claimed, the two move up
/// side by side.
class HappinessRewardCard final : public Component {
public:
    void MakeRoomForButton(bool hasButton);

private:
    /// One of the two layouts that take the picture and the label.
    struct Arrangement {
        Ref<SceneObject> _holder;
        Vec2 _pictureSize{0}, _labelSize{0};
        RECORD(_holder, _pictureSize, _labelSize)
    };

    Ref<UiRect> _picture, _label;
    Arrangement _plain, _withButton;

    FIELDS(Component, _picture, _label, _plain, _withButton)
};
