#pragma once

#include <string>
#include <string_view>

#include "platform/ui/Alignment.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/paint/TextLayout.h"

/// How letters are drawn, apart from size and colour. A value: each text has its own.
struct TextMaterial {
    /// Thicker letters, for titles, numbers, names and buttons.
    bool isFat = false;
    /// An edge round the letters.
    float outline = 0;
    Colour outlineColour{0, 0, 0, 1};

    bool operator==(const TextMaterial&) const = default;
    RECORD(isFat, outline, outlineColour)
};

/// A text: "<#F3D069>M</color>" colours, "<sprite=0>" or "<sprite coin>" puts an icon into the line,
/// "<link=terms>…</link>" can be pressed. It takes presses only when told to.
class RichText final : public Graphic {
public:
    RichText();

    const std::string& Text() const { return _text; }
    void SetText(std::string_view text);
    /// Also lays out the parent's rectangle at once, so that all in it has the right size in this frame.
    void SetTextAndRebuildParentLayout(std::string_view text);

    float FontSize() const { return _fontSize; }
    const TextMaterial& Material() const { return _material; }
    void SetMaterial(const TextMaterial& material);
    /// LINE sticks out, WRAP breaks, LABEL shrinks to 80%, takes one line more, then ends in "…", AMOUNT shrinks, never
    /// breaks.
    MEMBER_ENUM(Fit, LINE, WRAP, LABEL, AMOUNT)
    void SetFit(Fit fit);

    /// The text in its rectangle; made anew only when something has changed.
    const TextLayout& Layout() const;
    /// The size that the text would like to have: in one line, or broken to a width.
    Vec2 PreferredSize(float width = 0) const;
    /// The link at a point of the window, in pixels from the lower left corner; -1 for none.
    int LinkAt(Vec2 pixels) const;
    /// Empty when there is no such link.
    std::string LinkId(int index) const;

    void Measure(int axis, LayoutWish& wish) const override;
    void Paint(const PaintContext& context) override;
    void OnFieldsChanged() override { Rectangle().AskForLayout(); }

private:
    std::string _text;
    float _fontSize = 40;
    TextMaterial _material;
    Fit _fit = Fit::LABEL;
    /// How many lines a LABEL should have; 0: as many as its height holds.
    int _lines = 1;
    float _lineHeight = 1.15f;
    Alignment _alignment = Alignment::MIDDLE;
    mutable TextLayout _layout;

    FIELDS(Graphic, _text, _fontSize, _material, _fit, _lines, _lineHeight, _alignment)
};
