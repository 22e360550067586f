#pragma once

#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class UiRect;

/// Slides a panel in from an edge of the screen, at once when it is switched on, or out again.
class ScreenAnimation final : public Component {
public:
    MEMBER_ENUM(EAnimationType, SLIDE_IN_LEFT = 0, SLIDE_IN_RIGHT = 1, SLIDE_IN_BOTTOM = 2, SLIDE_OUT_LEFT = 3,
                SLIDE_OUT_RIGHT = 4, SLIDE_OUT_BOTTOM = 5)
    static constexpr float ANIMATION_DURATION = 0.5f;

    /// Of any slide.
    static inline PerRun<Event<>> _OnStart, _OnFinish;

    void DoAnimation(EAnimationType type, Callback<> onComplete = {});

    void OnCreate() override;
    void OnEnable() override;

private:
    EAnimationType _type = EAnimationType::SLIDE_IN_LEFT;
    Ref<UiRect> _rect;

    FIELDS(Component, _type)
};
