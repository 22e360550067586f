#pragma once

#include "platform/object/Component.h"

class CanvasGroup;

/// Buttons and offers at the window's sides. Their CanvasGroup fades out, and lets taps through, while a page leaves
/// them in sight but not in reach: beside it, in a wide window.
class HudSide final : public Component {
public:
    void OnCreate() override;
    void OnUpdate() override;

private:
    static constexpr float FADE_SECONDS = 0.25f;

    static bool IsBesidePage();

    /// For offers that come by themselves, and could cover what the hand points at.
    bool _isHiddenDuringLessons = false;
    Ref<CanvasGroup> _group;

    FIELDS(Component, _isHiddenDuringLessons)
};
