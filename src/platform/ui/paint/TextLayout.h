#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Colour.h"
#include "platform/ui/paint/Atlas.h"
#include "platform/ui/paint/Fonts.h"

struct TextStyle {
    float size = 40;
    Colour colour{0, 0, 0, 1};
    /// Thicker letters, for titles, numbers, names and buttons. Chinese, Japanese and Korean stay as they are.
    bool isFat = false;
    /// An edge around the letters, this wide on each side.
    float outline = 0;
    Colour outlineColour{0, 0, 0, 1};
    /// From one base line to the next, in font sizes.
    float lineHeight = 1.15f;

    bool operator==(const TextStyle&) const = default;
};

enum class TextFit {
    /// One line, unless the text has line ends of its own; may stick out.
    LINE,
    /// As many lines as the width asks for; may stick out at the bottom.
    WRAP,
    /// Shrinks to 80%, then takes one line more than it should when the height allows, then ends in "…". Only a single
    /// word that is wider than the box shrinks further.
    LABEL,
    /// One line that shrinks until it fits: half a number would be a wrong one.
    AMOUNT,
};

/// Where a text may go. A width or height of 0 sets no limit, and the text stands to the right of, or below, its place.
struct TextBox {
    enum class Align { START, MIDDLE, END };

    float width = 0, height = 0;
    TextFit fit = TextFit::LINE;
    Align horizontal = Align::START, vertical = Align::START;
    /// How many lines a LABEL should have; 0: as many as the height holds.
    int lines = 1;

    bool operator==(const TextBox&) const = default;
};

/// A text with its letters in their places. Keep one for each text on screen: setting what is set already costs a
/// comparison, a new colour or place in the world costs nothing more.
///
/// Tags: "<#RRGGBB>", "<#RRGGBBAA>" or "<color=#RRGGBB>" colours up to "</color>" or the end, "<sprite=0>" or "<sprite
/// coin>" puts an icon into the line, "<link=id>…</link>" marks what can be pressed. Anything else in brackets is text.
class TextLayout {
public:
    struct Letter {
        Fonts::Face face;
        std::uint32_t id;
        /// The pen on the base line, from the box's top left corner.
        Vec2 pen;
        /// Which of Colours; -1 for the style's.
        int colour;
    };
    struct Sprite {
        std::string icon;
        Rect rect;
    };

    TextLayout() = default;
    TextLayout(std::string_view text, const TextStyle& style, const TextBox& box = {}) { Set(text, style, box); }

    void Set(std::string_view text, const TextStyle& style, const TextBox& box = {});

    const std::string& Text() const { return _text; }
    const TextStyle& Style() const { return _style; }
    const TextBox& Box() const { return _box; }

    /// The size in use, after shrinking.
    float FontSize() const { return _fontSize; }
    int Lines() const { return _lineCount; }
    bool IsCut() const { return _isCut; }
    /// What the lines cover, from the box's top left corner.
    Rect Bounds() const { return _bounds; }
    /// The text's own size in full: in one line, or wrapped to a width.
    Vec2 PreferredSize(float width = 0) const;

    /// Which link is at a place, measured from the box's top left corner; -1 for none.
    int LinkAt(Vec2 place) const;
    /// Empty when there is no such link.
    std::string LinkId(int index) const;

    const std::vector<Letter>& Letters() const { return _letters; }
    const std::vector<Sprite>& Sprites() const { return _sprites; }
    const std::vector<Colour>& Colours() const { return _colours; }

private:
    friend class Painter;

    struct Line {
        std::size_t begin, end;
        /// In font sizes, without blanks at the end.
        float width;
        bool isCut = false;
    };
    struct LinkArea {
        int link;
        Rect rect;
    };
    /// Where the painter found the letters last time.
    struct Drawn {
        std::uint64_t key = 0;
        std::vector<Atlas::Place> letters, outlines;
        std::uint32_t letterLayers = 0, pictureLayers = 0;
    };

    /// Whether a line of Chinese or Japanese may end between these two characters.
    using BreakRule = bool (*)(char32_t previous, char32_t next);

    void Read();
    bool CanBreakBefore(std::size_t glyph, BreakRule rule) const;
    std::vector<Line> BreakBy(BreakRule rule, float width) const;
    std::vector<Line> Break(float width) const;
    std::vector<Line> Fit();
    void Cut(std::vector<Line>& lines, std::size_t count, float width) const;
    void Arrange();

    std::string _text;
    TextStyle _style;
    TextBox _box;
    int _fontsVersion = 0;

    // The text as read: one entry for each character.
    std::u32string _characters;
    std::vector<int> _colourOf, _linkOf;
    /// By the place of their character.
    std::map<int, std::string> _icons;
    std::vector<std::string> _links;
    std::vector<Colour> _colours;
    std::vector<Fonts::Glyph> _glyphs;

    // The text in its box.
    float _fontSize = 0;
    int _lineCount = 0;
    bool _isCut = false;
    Rect _bounds;
    std::vector<Letter> _letters;
    std::vector<Sprite> _sprites;
    std::vector<LinkArea> _linkAreas;
    mutable Drawn _drawn;
};
