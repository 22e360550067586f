/*
 * Holds a text with its look, and hands both to _layout, from which painting, measuring and the
 * search for links all read. Layout() passes on the current values at every call, so the setters
 * need not touch _layout. They only ask for a new arrangement of the elements, and only if the
 * value differs.
 */
#include "platform/ui/RichText.h"

#include "platform/object/Registration.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/paint/Painter.h"

REGISTER(RichText)

RichText::RichText() {
    _takesPresses = false;
    _colour = {0, 0, 0, 1};
}

void RichText::SetText(std::string_view text) {
    if (_text == text) return;
    _text = text;
    Rectangle().AskForLayout();
}

void RichText::SetTextAndRebuildParentLayout(std::string_view text) {
    SetText(text);
    // Goes ahead even if the text is the same, and does not wait for the frame's layout as SetText
    // alone does.
    if (UiRect* parent = Rectangle().Parent()) parent->RebuildLayout();
}

void RichText::SetMaterial(const TextMaterial& material) {
    if (_material == material) return;
    _material = material;
    Rectangle().AskForLayout();
}

void RichText::SetFit(Fit fit) {
    if (_fit == fit) return;
    _fit = fit;
    Rectangle().AskForLayout();
}

const TextLayout& RichText::Layout() const {
    const Vec2 size = Rectangle().Size();
    const auto align = [](float share) {
        // Only exactly 0 and 1 mean an edge; whatever lies between is the middle.
        return share == 0 ? TextBox::Align::START : share == 1 ? TextBox::Align::END : TextBox::Align::MIDDLE;
    };
    // Its y is 1 at the upper edge, hence 1 - y for a box that starts at the top.
    const Vec2 share = ShareOf(_alignment);
    _layout.Set(_text,
                {.size = _fontSize,
                 .colour = _colour,
                 .isFat = _material.isFat,
                 .outline = _material.outline,
                 .outlineColour = _material.outlineColour,
                 .lineHeight = _lineHeight},
                {.width = size.x,
                 .height = size.y,
                 .fit = static_cast<TextFit>(_fit),
                 .horizontal = align(share.x),
                 .vertical = align(1 - share.y),
                 .lines = _lines});
    return _layout;
}

Vec2 RichText::PreferredSize(float width) const { return Layout().PreferredSize(width); }

int RichText::LinkAt(Vec2 pixels) const {
    const Ref<Canvas> canvas = Rectangle().FindCanvas();
    const auto place = canvas ? canvas->ToWorld(pixels) : std::nullopt;
    // Without a canvas, or a place on it under the point, there is no link: -1.
    if (!place) return -1;
    const Vec3 local = Object().ToLocal(*place);
    const Rect rect = Rectangle().LocalRect();
    // Measured from the upper left corner: with the rectangle from -20 to 20, a local y of 15 lies
    // 5 below the top.
    return Layout().LinkAt({local.x - rect.x, rect.y + rect.height - local.y});
}

std::string RichText::LinkId(int index) const { return Layout().LinkId(index); }

void RichText::Measure(int axis, LayoutWish& wish) const {
    // A wrapped text takes the width that it is given, and is as high as that makes it.
    const bool isWrapped = _fit == Fit::WRAP;
    // The engine arranges widths before it measures heights, so Width() is already the new one
    // here.
    const float length = PreferredSize(isWrapped && axis == 1 ? Rectangle().Width() : 0)[axis];
    wish.wished = glm::max(wish.wished, length);
    // Those that shrink when there is no room need none in the first place.
    if (_fit == Fit::LINE || axis == 1) wish.least = glm::max(wish.least, length);
}

void RichText::Paint(const PaintContext& context) {
    if (!_text.empty()) context.painter.Draw(Layout());
}
