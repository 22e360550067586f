#pragma once

#include "platform/ui/UiPart.h"

/// Switched off, it lets every press through its object and all below; the picture stays. Without one, presses are
/// taken.
class PressReceiver final : public UiPart {
public:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    FIELDS(UiPart)
};
