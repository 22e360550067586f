#pragma once

#include "platform/object/Component.h"

class CanvasGroup;

/// Fades its object's CanvasGroup out while a lesson runs, and lets taps through it. For offers that come by
/// themselves, and could cover what the hand points at.
class HiddenDuringLessons final : public Component {
public:
    void OnCreate() override;
    void OnUpdate() override;

private:
    static constexpr float FADE_SECONDS = 0.25f;

    Ref<CanvasGroup> _group;

    FIELDS(Component)
};
