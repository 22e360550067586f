#pragma once

#include "platform/ui/UiPart.h"

/// Keeps its rectangle inside the part of the screen that no notch or round corner hides. Its parent fills the screen.
class SafeArea final : public UiPart {
public:
    void OnEnable() override;
    void OnUpdate() override;

private:
    int _screenSeen = 0;

    FIELDS(UiPart)
};
