#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "platform/render/Display.h"

/// The typefaces, and what is asked of them: shaping text and drawing single glyphs. Needs no display.
/// A face is opened when a text first needs it; a missing one is reported once and the others stand in.
class Fonts {
public:
    enum Face : std::uint8_t {
        LATIN,
        CYRILLIC,
        JAPANESE,
        KOREAN,
        CHINESE_SIMPLIFIED,
        CHINESE_TRADITIONAL,
        EMOJI,
        FACES
    };

    /// One glyph of a shaped text. Lengths are parts of the font size, y grows downwards.
    struct Glyph {
        Face face;
        std::uint32_t id;
        /// The first character that it shows.
        int character;
        float advance, x, y;
    };
    /// How much of each pixel a glyph covers, 0 to 255, top row first. Left and top are measured from the pen, which
    /// stands on the base line; top grows upwards.
    struct Mask {
        int width = 0, height = 0, left = 0, top = 0;
        std::vector<std::uint8_t> pixels;
    };

    /// "ja", "ko", "zh-Hans", "ZHHANT", ...: Chinese characters look different in each. Texts laid out before are
    /// laid out anew when they are next set.
    static void SetLanguage(std::string_view code);
    /// Changes with the language.
    static int Version();

    /// From left to right; a character that no face has becomes an empty box.
    static std::vector<Glyph> Shape(std::u32string_view text);
    /// The glyph of a single emoji; its id is 0 when there is none.
    static Glyph ShapeEmoji(std::string_view text);

    /// Whether its file is there.
    static bool Has(Face face);
    /// Whether the face may be drawn fat: the strokes of Chinese characters would clog.
    static bool CanBeFat(Face face) { return face == LATIN || face == CYRILLIC; }

    /// With an outline of the given width on each side, in pixels. The shift, 0 to 1 pixel, moves the glyph to the
    /// right.
    static Mask Draw(Face face, std::uint32_t id, float pixels, float outline, float shift);
    /// An emoji, EMOJI_WIDTH times EMOJI_HEIGHT of the font size, with colours multiplied by alpha. Empty when missing.
    static Picture DrawEmoji(std::uint32_t id, float pixels);
    static constexpr float EMOJI_WIDTH = 136 / 109.0f, EMOJI_HEIGHT = 128 / 109.0f;
    /// Where an emoji's picture begins above the base line.
    static constexpr float EMOJI_TOP = 101 / 109.0f;

    /// Every line is measured by the Latin face, so that a foreign word does not move its neighbours.
    static constexpr float ASCENT = 1.0f, DESCENT = 0.25f;
};
