#pragma once

#include "platform/base/Enum.h"
#include "platform/ui/UiPart.h"

/// Keeps its rectangle's width and height in one proportion.
class AspectFitter final : public UiPart {
public:
    void OnEnable() override;
    void OnSizeChanged() override { Fit(); }
    void OnFieldsChanged() override { Fit(); }

private:
    void Fit();

    /// INSIDE: as large as the parent holds; AROUND: as small as covers the parent.
    MEMBER_ENUM(Way, WIDTH_DECIDES, HEIGHT_DECIDES, INSIDE, AROUND)
    Way _way = Way::WIDTH_DECIDES;
    /// Width by height.
    float _aspect = 1;

    FIELDS(UiPart, _way, _aspect)
};
