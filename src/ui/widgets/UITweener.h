#pragma once

#include "platform/base/Enum.h"
#include "platform/object/Component.h"

class CanvasGroup;

/// Fades a piece of the interface in or out, when it is created or each time it is switched on.
class UITweener final : public Component {
public:
    MEMBER_ENUM(EStart, ENABLE, AWAKE)
    MEMBER_ENUM(ETween, FADE_IN, FADE_OUT)

    void OnCreate() override;
    void OnEnable() override;

private:
    void Fade();

    EStart _start = EStart::ENABLE;
    ETween _tween = ETween::FADE_IN;
    float _duration = 0;
    Ref<CanvasGroup> _canvasGroup;

    FIELDS(Component, _start, _tween, _duration, _canvasGroup)
};
