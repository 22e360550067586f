#pragma once

#include "platform/ui/UiPart.h"

/// As wide as the window, so long as that is upright. In a wide one, only as wide as the column that a page consists
/// of: what lies behind stays in sight on both sides. Its anchors reach across its parent.
class PageWidth final : public UiPart {
public:
    void OnEnable() override;
    void OnSizeChanged() override { Fit(); }

private:
    void Fit();

    /// On both sides. In an upright window it lies outside.
    float _margin = 40;

    FIELDS(UiPart, _margin)
};
