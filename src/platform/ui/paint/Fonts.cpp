/*
 * Turns text into glyphs with HarfBuzz and glyphs into pixels with FreeType. Shape splits a text
 * into runs of one face, with Choose picking the face for each character, and ShapeRun turns each
 * run into glyph ids and advances in parts of the font size. Draw and DrawEmoji later take such an
 * id together with its face and a size in pixels. All of them reach the fonts through Get, which
 * opens a face on first use and keeps it. The faces, the shaping buffer and the stroker are shared
 * statics without a lock, so calls must not overlap between threads.
 */
#include "platform/ui/paint/Fonts.h"

#include <hb-ot.h>
#include <hb.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <set>
#include <string>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/io/Files.h"
#include "platform/io/Text.h"

namespace {
// The advance, in parts of the font size, of a character whose face could not be opened. The box
// from MissingLetter is 0.5 wide, which leaves a gap before the next.
constexpr float MISSING_WIDTH = 0.6f;
/// Left to itself, the Cyrillic font draws a г that looks like a mirrored s.
constexpr hb_feature_t USUAL_CYRILLIC{HB_TAG('s', 's', '0', '1'), 1, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
constexpr char32_t EMOJI_STYLE = 0xFE0F, TEXT_STYLE = 0xFE0E, JOINER = 0x200D;

struct Source {
    const char* file;
    const char* package;
    const char* family;  // of a file that holds several
};
constexpr const char* CJK = "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc";
constexpr std::array<Source, Fonts::FACES> SOURCES{{
    {"/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf", "fonts-quicksand", nullptr},
    {"/usr/share/fonts/truetype/comfortaa/Comfortaa-Bold.ttf", "fonts-comfortaa", nullptr},
    {CJK, "fonts-noto-cjk", "Noto Sans CJK JP"},
    {CJK, "fonts-noto-cjk", "Noto Sans CJK KR"},
    {CJK, "fonts-noto-cjk", "Noto Sans CJK SC"},
    {CJK, "fonts-noto-cjk", "Noto Sans CJK TC"},
    {"/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf", "fonts-noto-color-emoji", nullptr},
}};

// One face opened twice, for FreeType and for HarfBuzz, from the same file and index; this is why
// a glyph id found by shaping can be drawn. Both pointers are null when the face could not be
// opened.
struct OpenFace {
    FT_Face drawing = nullptr;
    hb_font_t* shaping = nullptr;
    float unitsPerEm = 1;

    bool Has(char32_t character) const {
        hb_codepoint_t id = 0;
        return shaping && hb_font_get_nominal_glyph(shaping, character, &id);
    }
};

FT_Library Library() {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

OpenFace Open(const Source& source) {
    OpenFace face;
    // The number of faces in a file is known only once one of them is open, so the loop starts
    // with a count of 1 and corrects it. A face of another family is closed and set to null, so a
    // null after the loop means that no name matched. After a match, index still names the face,
    // and HarfBuzz is given the same one.
    FT_Long index = 0;
    FT_Long count = 1;
    for (; index < count; ++index) {
        if (FT_New_Face(Library(), source.file, index, &face.drawing) != 0) {
            // The four CJK sources share one file, so the report is kept by file and not by face.
            // The views stay valid because the paths are string literals.
            static std::set<std::string_view> reported;  // a file may hold several faces
            if (reported.insert(source.file).second)
                Log::Error(std::string("A font is missing: install the package ") + source.package, source.file);
            return {};
        }
        count = face.drawing->num_faces;
        if (!source.family || std::strcmp(face.drawing->family_name, source.family) == 0) break;
        FT_Done_Face(face.drawing);
        face.drawing = nullptr;
    }
    if (!face.drawing) {
        Log::Warning(std::string("A font file lacks the face ") + source.family, source.file);
        return {};
    }
    hb_blob_t* blob = hb_blob_create_from_file(source.file);
    hb_face_t* shaped = hb_face_create(blob, static_cast<unsigned>(index));
    face.shaping = hb_font_create(shaped);
    face.unitsPerEm = static_cast<float>(hb_face_get_upem(shaped));
    // The font keeps its own reference to the face, and the face to the blob, so only the
    // references held here are given up.
    hb_face_destroy(shaped);
    hb_blob_destroy(blob);
    return face;
}

/// Font files do not change, so they stay open from one run of the app to the next.
const OpenFace& Get(Fonts::Face face) {
    // Never closed: what goes at the very end may still need them.
    static std::array<const OpenFace*, Fonts::FACES> faces{};
    // A face that failed to open is kept as well, with null pointers, so its file is not tried
    // again.
    if (!faces[face]) faces[face] = new OpenFace(Open(SOURCES[face]));
    return *faces[face];
}

struct Language {
    Fonts::Face face = Fonts::JAPANESE;
    int version = 1;
};
PerRun<Language> language;

/// Shown as a picture unless the text asks for a letter.
bool IsPicture(char32_t c) {
    // Below 0x1F000 only the listed characters count. The range check runs from the first to the
    // last of them and spares ordinary letters the search through the list.
    if (c >= 0x1F000) return c < 0x20000;
    return c >= 0x231A && c <= 0x2B55 &&
           Text::IsOneOf(c, U"⌚⌛⏩⏪⏫⏬⏰⏳◽◾☔☕♈♉♊♋♌♍♎♏♐♑♒♓♿⚓⚡⚪⚫⚽⚾⛄⛅⛎⛔⛪⛲⛳⛵⛺⛽✅✊✋✨❌❎❓❔❕❗➕➖➗➰➿⬛⬜⭐⭕");
}
/// Changes or joins the characters before it.
bool IsPartOfPrevious(char32_t c) {
    // Shape does not begin a new run at these, so a letter with its accent, or an emoji with its
    // modifiers, reaches HarfBuzz in one piece.
    return c == EMOJI_STYLE || c == TEXT_STYLE || c == JOINER || c == 0x20E3 || (c >= 0x300 && c < 0x370) ||
           (c >= 0x1F3FB && c <= 0x1F3FF) || (c >= 0xE0020 && c <= 0xE007F);
}

// The emoji face comes first if the next character asks for it or the character is a picture by
// itself, unless TEXT_STYLE follows. Otherwise the first face in the list that has the character
// wins. The language's face stands before the other CJK ones, so characters they share take the
// form of that language. The emoji face is also last, for pictures asked for as text that no other
// face has.
Fonts::Face Choose(char32_t c, char32_t next) {
    if (next != TEXT_STYLE && (next == EMOJI_STYLE || IsPicture(c)) && Get(Fonts::EMOJI).Has(c)) return Fonts::EMOJI;
    for (const Fonts::Face face : {Fonts::LATIN, Fonts::CYRILLIC, language->face, Fonts::JAPANESE, Fonts::KOREAN,
                                   Fonts::CHINESE_SIMPLIFIED, Fonts::EMOJI}) {
        if (Get(face).Has(c)) return face;
    }
    return Fonts::LATIN;
}

void ShapeRun(std::u32string_view text, std::size_t begin, std::size_t end, Fonts::Face face,
              std::vector<Fonts::Glyph>& glyphs) {
    const OpenFace& open = Get(face);
    if (!open.shaping) {
        // Without a font each character still gives a glyph, with id 0, so the text keeps its
        // length and its character indices.
        for (std::size_t i = begin; i < end; ++i) glyphs.push_back({face, 0, static_cast<int>(i), MISSING_WIDTH, 0, 0});
        return;
    }
    static hb_buffer_t* const buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    // HarfBuzz gets the whole text and the range to shape, not just a piece of it. It can then see
    // the neighbours of the run, and the clusters it returns are indices into the whole text, as
    // Glyph::character needs.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(text.data()), static_cast<int>(text.size()),
                        static_cast<unsigned>(begin), static_cast<int>(end - begin));
    hb_buffer_guess_segment_properties(buffer);
    // Guessing fills in script and language but would also set the direction, so the direction is
    // fixed afterwards. The glyphs then come out from left to right whatever the script.
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_shape(open.shaping, buffer, &USUAL_CYRILLIC, face == Fonts::CYRILLIC ? 1 : 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
    // The positions are in font units, since the font's scale was left at its default, the units
    // per em. An advance of 600 in a font of 1000 units becomes 0.6. HarfBuzz's y grows upwards,
    // hence the minus for y_offset.
    const float unit = 1 / open.unitsPerEm;
    for (unsigned i = 0; i < count; ++i) {
        glyphs.push_back({face, infos[i].codepoint, static_cast<int>(infos[i].cluster),
                          static_cast<float>(places[i].x_advance) * unit, static_cast<float>(places[i].x_offset) * unit,
                          static_cast<float>(-places[i].y_offset) * unit});
    }
}

// Draws the outline into a bitmap of its own and merges that into the mask. Left and bottom, in
// 64ths of a pixel, are where the mask's lower left corner lies relative to the pen.
void Add(Fonts::Mask& mask, const FT_Outline& outline, FT_Pos left, FT_Pos bottom) {
    std::vector<std::uint8_t> pixels(mask.pixels.size());
    FT_Bitmap bitmap{};
    bitmap.rows = static_cast<unsigned>(mask.height);
    bitmap.width = static_cast<unsigned>(mask.width);
    bitmap.pitch = mask.width;
    bitmap.buffer = pixels.data();
    bitmap.num_grays = 256;
    bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
    // This copies only the struct; the points are still those of the given outline. The shift must
    // therefore be undone after drawing.
    FT_Outline copy = outline;
    FT_Outline_Translate(&copy, -left, -bottom);
    FT_Outline_Get_Bitmap(Library(), &copy, &bitmap);
    FT_Outline_Translate(&copy, left, bottom);
    for (std::size_t i = 0; i < pixels.size(); ++i) {
        const int below = mask.pixels[i], above = pixels[i];
        // Joins the two coverages as if they were independent: 128 and 128 give 256 - 64 = 192.
        // The result stays within 255, and a full pixel stays full.
        mask.pixels[i] = static_cast<std::uint8_t>(below + above - (below * above + 127) / 255);
    }
}

/// An empty box, for letters without a font.
Fonts::Mask MissingLetter(float pixels) {
    // At 30 pixels the box is 15 by 21 with edges 2 thick. The minimum of 3 by 3 leaves a hole of
    // one pixel even at tiny sizes.
    const int edge = std::max(1, static_cast<int>(pixels * 0.07f));
    Fonts::Mask mask{.width = std::max(3, static_cast<int>(pixels * 0.5f)),
                     .height = std::max(3, static_cast<int>(pixels * 0.7f))};
    mask.top = mask.height;
    for (int y = 0; y < mask.height; ++y) {
        for (int x = 0; x < mask.width; ++x) {
            const bool isEdge = std::min(std::min(x, mask.width - 1 - x), std::min(y, mask.height - 1 - y)) < edge;
            mask.pixels.push_back(isEdge ? 255 : 0);
        }
    }
    return mask;
}
}  // namespace

// The code is compared in lower case and by parts, so "ZHHANT", "zh-TW" and "zh-HK" all give
// traditional Chinese, and any other code that starts with "zh" gives simplified. What is neither
// Korean nor Chinese gets the Japanese face.
void Fonts::SetLanguage(std::string_view code) {
    std::string tag(code);
    for (char& c : tag) c = c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c;
    const auto has = [&](std::string_view part) { return tag.find(part) != std::string::npos; };
    Face face = JAPANESE;
    if (tag.starts_with("ko")) face = KOREAN;
    if (tag.starts_with("zh")) face = has("hant") || has("tw") || has("hk") ? CHINESE_TRADITIONAL : CHINESE_SIMPLIFIED;
    // Switching between two languages that share a face leaves the version alone, so texts already
    // laid out remain valid.
    if (face == language->face) return;
    language->face = face;
    ++language->version;
}

bool Fonts::Has(Face face) { return Get(face).drawing != nullptr; }

int Fonts::Version() { return language->version; }

std::vector<Fonts::Glyph> Fonts::Shape(std::u32string_view text) {
    std::vector<Glyph> glyphs;
    std::size_t begin = 0;
    Face face = LATIN;
    // A run is closed when the chosen face changes. If "ab" is in the Latin face and "漢" in the
    // Japanese one, "ab漢" gives the runs 0 to 2 and 2 to 3. A text that starts in another face
    // closes no empty Latin run, because i is not above begin.
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (i > 0 && (IsPartOfPrevious(text[i]) || text[i - 1] == JOINER)) continue;
        const Face chosen = Choose(text[i], i + 1 < text.size() ? text[i + 1] : 0);
        if (chosen == face) continue;
        if (i > begin) ShapeRun(text, begin, i, face, glyphs);
        begin = i;
        face = chosen;
    }
    if (begin < text.size()) ShapeRun(text, begin, text.size(), face, glyphs);
    return glyphs;
}

// Skips Choose and shapes everything with the emoji face, so a joined sequence can become one
// glyph. Only the first glyph is returned, even if the text gives more.
Fonts::Glyph Fonts::ShapeEmoji(std::string_view text) {
    std::u32string characters;
    for (std::size_t at = 0; at < text.size();) characters += Text::Next(text, at);
    std::vector<Glyph> glyphs;
    ShapeRun(characters, 0, characters.size(), EMOJI, glyphs);
    if (glyphs.empty()) return {EMOJI, 0, 0, EMOJI_WIDTH, 0, 0};
    return glyphs.front();
}

Fonts::Mask Fonts::Draw(Face face, std::uint32_t id, float pixels, float outline, float shift) {
    const FT_Face drawing = Get(face).drawing;
    if (!drawing) return MissingLetter(pixels);
    // FreeType counts in 64ths of a point, and at 72 dpi a point is a pixel: 12.5 pixels become
    // 800. A glyph without points, such as a space, gives an empty mask.
    if (FT_Set_Char_Size(drawing, 0, std::lround(pixels * 64), 72, 72) != 0 ||
        FT_Load_Glyph(drawing, id, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 ||
        drawing->glyph->format != FT_GLYPH_FORMAT_OUTLINE || drawing->glyph->outline.n_points == 0) {
        return {};
    }
    // The shift comes before the stroke is made from this glyph, so the letter and its outline
    // move together. A shift of 0.25 is 16 units.
    FT_Outline_Translate(&drawing->glyph->outline, std::lround(shift * 64), 0);

    FT_Glyph stroke = nullptr;
    if (outline > 0) {
        static const FT_Stroker stroker = [] {
            FT_Stroker made = nullptr;
            FT_Stroker_New(Library(), &made);
            return made;
        }();
        FT_Stroker_Set(stroker, std::lround(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Get_Glyph(drawing->glyph, &stroke);
        // The last argument has FreeType free the unstroked copy, so one FT_Done_Glyph at the end
        // is enough.
        FT_Glyph_Stroke(&stroke, stroker, true);
    }
    const FT_Outline& widest = stroke ? reinterpret_cast<FT_OutlineGlyph>(stroke)->outline : drawing->glyph->outline;
    FT_BBox box;
    FT_Outline_Get_CBox(&widest, &box);
    // The box is widened to whole pixels, and the shift by 6 bits rounds down for negative values
    // too. With xMin -70 and xMax 130, left is -2, the right edge is 3 and the width is 5.
    const auto down = [](FT_Pos value) { return value >> 6; };
    const auto up = [](FT_Pos value) { return (value + 63) >> 6; };
    Mask mask;
    mask.left = static_cast<int>(down(box.xMin));
    mask.top = static_cast<int>(up(box.yMax));
    mask.width = static_cast<int>(up(box.xMax)) - mask.left;
    mask.height = mask.top - static_cast<int>(down(box.yMin));
    mask.pixels.resize(static_cast<std::size_t>(mask.width) * static_cast<std::size_t>(mask.height));
    const FT_Pos left = static_cast<FT_Pos>(mask.left) * 64, bottom = static_cast<FT_Pos>(mask.top - mask.height) * 64;
    Add(mask, drawing->glyph->outline, left, bottom);
    if (stroke) {
        // The stroke is a band along both sides of the contour, so the filled letter under it is
        // needed to close the middle. The stroke may be freed only now, as widest refers to its
        // outline.
        Add(mask, widest, left, bottom);
        FT_Done_Glyph(stroke);
    }
    return mask;
}

Picture Fonts::DrawEmoji(std::uint32_t id, float pixels) {
    const FT_Face drawing = Get(EMOJI).drawing;
    // The emoji are bitmaps of fixed sizes, so the first size is selected and the picture scaled
    // at the end. Glyph 0 stands for a missing emoji and is not drawn.
    if (!drawing || id == 0 || FT_Select_Size(drawing, 0) != 0 ||
        FT_Load_Glyph(drawing, id, FT_LOAD_COLOR | FT_LOAD_RENDER) != 0 ||
        drawing->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA || drawing->glyph->bitmap.width == 0) {
        return {};
    }
    const FT_Bitmap& bitmap = drawing->glyph->bitmap;
    const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
    Picture picture{width, height, {}};
    for (int y = 0; y < height; ++y) {
        // Rows are found by the pitch, which may exceed the width or be negative; hence the signed
        // offset.
        const std::uint8_t* pixel = bitmap.buffer + static_cast<std::ptrdiff_t>(y) * bitmap.pitch;
        // The font gives blue first.
        for (int x = 0; x < width; ++x, pixel += 4)
            picture.pixels.insert(picture.pixels.end(), {pixel[2], pixel[1], pixel[0], pixel[3]});
    }
    // At a font size of 20 the picture becomes 25 by 23 pixels. Neither side falls below 1.
    return picture.Scaled(std::max(1, static_cast<int>(std::lround(pixels * EMOJI_WIDTH))),
                          std::max(1, static_cast<int>(std::lround(pixels * EMOJI_HEIGHT))));
}
