#pragma once

#include "platform/ui/UiPart.h"

class Toggle;

/// Of the toggles that name it, at most one is on.
class ToggleGroup final : public UiPart {
public:
    /// None when all are off.
    Ref<Toggle> Chosen() const { return _chosen; }
    /// Whether a press on the chosen one switches it off.
    bool AllowsNone() const { return _allowsNone; }

private:
    friend class Toggle;

    bool _allowsNone = false;
    Ref<Toggle> _chosen;

    FIELDS(UiPart, _allowsNone)
};
