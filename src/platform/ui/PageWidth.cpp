#include "platform/ui/PageWidth.h"

#include "platform/object/Registration.h"
#include "platform/ui/Canvas.h"

REGISTER(PageWidth)

void PageWidth::OnEnable() {
    UiPart::OnEnable();
    Fit();
}

void PageWidth::Fit() {
    UiRect& rect = Rectangle();
    const UiRect* parent = rect.Parent();
    const Ref<Canvas> canvas = rect.FindCanvas();
    if (!parent || !canvas) return;
    const Vec2 window = canvas->Root().Rectangle().Size();
    const bool isWide = window.x > window.y;
    const float width = (isWide ? Canvas::LEAST_SIZE.x : window.x) + 2 * _margin;
    // Not by SetWidth: its rounding errors would come back here as a new size, for ever.
    rect.SetSizeDelta({width - parent->Width(), rect.SizeDelta().y});
}
