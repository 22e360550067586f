#pragma once

#include "platform/frame/Sequence.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"

class CanvasGroup;
class Image;

/// Fades a panel, and what darkens the screen behind it, in and out.
class ScreenInOutAnimation final : public Component {
public:
    void AnimateIn(Callback<> onComplete = {});
    void AnimateOut(Callback<> onComplete = {});

private:
    void Play(float panelAlpha, float backgroundAlpha, Callback<> onComplete);

    Ref<CanvasGroup> _canvasGroup;
    Ref<Image> _backgroundImage;
    float _duration = 0.25f;

    FIELDS(Component, _canvasGroup, _backgroundImage, _duration)
};
