#pragma once

#include <string>

#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/SceneEvent.h"

class Button;
class ClipPlayer;

/// A press that acts when its animation is over. Of all such buttons only one is pressed at a time.
class ButtonPress final : public Component {
public:
    SceneEvent<> _action, _instantAction;

    void OnPress();

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    static inline PerRun<double> _startAnyButtonPressTime;
    static inline PerRun<bool> _isAnyButtonPressed;

    bool _resetButtonScale = true;
    Ref<ClipPlayer> _animation;
    Ref<Button> _button;
    std::string _soundGroup;
    /// With an animation, its length.
    float _actionDelayTime = 0;

    Vec3 _initScale{1};
    float _timer = 0;
    bool _isPressed = false;

    FIELDS(Component, _resetButtonScale, _animation, _button, _soundGroup, _action, _instantAction, _actionDelayTime)
    HANDLERS(OnPress)
};
