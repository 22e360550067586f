#pragma once

#include "platform/object/Component.h"

class Image;
class Slider;

/// Lets a bar's fill follow the value of a slider softly. When it appears, it is there at once.
class GlidingFill final : public Component {
public:
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    Ref<Slider> _slider;
    Ref<Image> _fill;
    bool _hasAppeared = false;

    FIELDS(Component, _slider, _fill)
};
