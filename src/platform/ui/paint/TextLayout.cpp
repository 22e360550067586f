/*
 * Turns text with tags into letters, icons and link areas placed in a box. Set decides how much
 * has to be redone: Read parses the tags and shapes the characters into glyphs, Arrange asks Fit
 * for a font size and lines, then places everything. Glyph advances and line widths are in font
 * sizes until Arrange multiplies them, so one shaping serves each size that Fit tries. A glyph's
 * character is an index into _characters, _colourOf and _linkOf, which must keep the same length.
 */
#include "platform/ui/paint/TextLayout.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "platform/io/Text.h"
#include "platform/ui/paint/Icons.h"

namespace {
// Holds an icon's place in _characters. Read replaces the same character in the text itself by
// 0xFFFD, so each one left has an entry in _icons, which the calls of at() rely on.
constexpr char32_t ICON = 0xFFFC;
constexpr float NO_LIMIT = std::numeric_limits<float>::max();
// Parts of the style's size: the first limits a LABEL as a whole, the second one that would
// otherwise split a word.
constexpr float SMALLEST = 0.8f, SMALLEST_WORD = 0.55f;
/// Lengths that differ by less are the same; the text just fits.
constexpr float TOLERANCE = 0.001f;

// The no-break space 0xA0 is left out on purpose of CanBreakBefore, which forbids a break on
// either side of it.
bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == '\n' || c == 0x3000; }
bool IsDigit(char32_t c) { return c >= '0' && c <= '9'; }

/// Chinese and Japanese have no blanks: a line may end between any two of these.
bool IsIdeographic(char32_t c) {
    // Hangul syllables lie outside these ranges, so Korean breaks at its blanks. From 0x1F000 on
    // come emoji, which may part like ideographs.
    return (c >= 0x2E80 && c < 0xA000) || (c >= 0xF900 && c < 0xFB00) || (c >= 0xFF01 && c < 0xFF61) || c >= 0x1F000;
}
// Closing marks and small kana stay with what they follow, as do the skin tones from 0x1F3FB on,
// which change the emoji before them.
bool CannotBegin(char32_t c) {
    return Text::IsOneOf(c,
                         U"、。，．・：；？！゛゜ヽヾゝゞ々ー’”）〕］｝〉》」』】〙〗〟｠»"
                         U"ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ…‥‼⁇⁈⁉～〜–%％‰℃,.:;?!)]}") ||
           (c >= 0x1F3FB && c <= 0x1F3FF);
}
bool CannotEnd(char32_t c) { return Text::IsOneOf(c, U"‘“（〔［｛〈《「『【〘〖〝｟«([{¥￥$＄£€#＃№"); }

bool IsHiragana(char32_t c) { return c >= 0x3041 && c < 0x30A0; }
// The range takes in the long vowel mark ー, so a katakana word is not split at it.
bool IsKatakana(char32_t c) { return c >= 0x30A1 && c < 0x3100; }

bool Anywhere(char32_t, char32_t) { return true; }
bool BetweenClauses(char32_t previous, char32_t) { return Text::IsOneOf(previous, U"、。，：；？！"); }
/// A Japanese word begins in kanji or katakana, perhaps after a polite お or ご; its endings are hiragana.
bool BetweenWords(char32_t previous, char32_t next) {
    // を marks the object and ends its phrase: in ゲームを始める a line may end after を, but not before
    // it, as the next test refuses hiragana.
    if (BetweenClauses(previous, next) || previous == U'を') return true;
    if (IsHiragana(next) || Text::IsOneOf(previous, U"おご")) return false;
    if (IsHiragana(previous)) return true;
    return !IsDigit(previous) && !IsDigit(next) && IsKatakana(previous) != IsKatakana(next);
}

/// Puts each glyph in the middle of as many equal cells as it shows characters.
void PutIntoCells(std::vector<Fonts::Glyph>& glyphs, int characterCount) {
    constexpr float CELL_WIDTH = 0.64f;
    for (std::size_t i = 0; i < glyphs.size(); ++i) {
        Fonts::Glyph& glyph = glyphs[i];
        // Needs the glyphs in the order of their characters. A ligature of two characters gets
        // 1.28, so the columns after it still line up.
        const int end = i + 1 < glyphs.size() ? glyphs[i + 1].character : characterCount;
        const float width = CELL_WIDTH * static_cast<float>(end - glyph.character);
        glyph.x += (width - glyph.advance) / 2;
        glyph.advance = width;
    }
}
}  // namespace

// A new text or font version needs Read and Arrange, a new box or look only Arrange, and new
// colours neither, since letters refer to colours by index.
void TextLayout::Set(std::string_view text, const TextStyle& style, const TextBox& box) {
    const bool isOther = text != _text || _fontsVersion != Fonts::Version();
    const auto withoutColours = [](TextStyle look) {
        look.colour = look.outlineColour = {};
        return look;
    };
    // Must be worked out before _style and _box are overwritten below.
    const bool isMoved = isOther || !(box == _box) || !(withoutColours(style) == withoutColours(_style));
    _style = style;
    if (!isMoved) return;
    _box = box;
    if (isOther) {
        _text = text;
        _fontsVersion = Fonts::Version();
        Read();
    }
    Arrange();
    // Back to its initial value, because the places kept there belong to letters that Arrange has
    // just replaced.
    _drawn.key = 0;
}

void TextLayout::Read() {
    _characters.clear();
    _colourOf.clear();
    _linkOf.clear();
    _icons.clear();
    _links.clear();
    _colours.clear();
    // A stack of indices into _colours. In "<#FF0000>a<#00FF00>b</color>c" the letters get 0, 1
    // and 0 again.
    std::vector<int> colours;
    int link = -1;
    bool isMonospaced = false;
    const std::string_view text = _text;
    const auto add = [&](char32_t character) {
        _characters += character;
        _colourOf.push_back(colours.empty() ? -1 : colours.back());
        _linkOf.push_back(link);
    };
    /// Answers whether the brackets hold a tag.
    const auto readTag = [&](std::string_view tag) {
        if (tag.starts_with("color=#")) tag.remove_prefix(tag.find('#'));
        if (tag.starts_with('#')) {
            // A colour that cannot be read makes the whole bracket ordinary text.
            const auto colour = Colour::FromText(tag);
            if (!colour) return false;
            colours.push_back(static_cast<int>(_colours.size()));
            _colours.push_back(*colour);
        } else if (tag == "/color") {
            if (!colours.empty()) colours.pop_back();
        } else if (tag.starts_with("sprite=") || tag.starts_with("sprite ")) {
            // Both spellings are seven characters long. What follows may still carry name= and
            // quotes: sprite name="coin" gives coin.
            std::string_view icon = tag.substr(7);
            if (icon.starts_with("name=")) icon.remove_prefix(5);
            if (icon.size() > 1 && icon.front() == '"' && icon.back() == '"') icon = icon.substr(1, icon.size() - 2);
            // The key is the index that the icon is about to get, so this has to come before add.
            _icons[static_cast<int>(_characters.size())] = Icons::NameInText(icon);
            add(ICON);
        } else if (tag.starts_with("link=")) {
            std::string_view id = tag.substr(5);
            if (id.size() > 1 && id.front() == '"' && id.back() == '"') id = id.substr(1, id.size() - 2);
            // Links do not nest: a new one replaces the open one. Each tag gets its own index,
            // even if its id occurred before.
            link = static_cast<int>(_links.size());
            _links.emplace_back(id);
        } else if (tag == "/link") {
            link = -1;
        } else if (tag == "mono") {
            // One such tag puts the whole text into cells, wherever it stands.
            isMonospaced = true;
        } else {
            return false;
        }
        return true;
    };
    for (std::size_t at = 0; at < text.size();) {
        if (text[at] == '<') {
            // Without a closing bracket or a known tag, the '<' falls through and is added like
            // any other character.
            const std::size_t end = text.find('>', at);
            if (end != std::string_view::npos && readTag(text.substr(at + 1, end - at - 1))) {
                at = end + 1;
                continue;
            }
        }
        const char32_t character = Text::Next(text, at);
        // Dropping '\r' makes "\r\n" a single line end.
        if (character != '\r') add(character == ICON ? 0xFFFD : character);
    }

    // Replaces one for one, never removing a character, so that the glyphs' indices also hold for
    // _characters.
    std::u32string shaped = _characters;
    for (char32_t& c : shaped) {
        if (c == '\n' || c == '\t' || c == ICON) c = ' ';
    }
    _glyphs = Fonts::Shape(shaped);
    // Accents and joiners after an icon count as its character, and have nothing to sit on.
    const auto isSameIcon = [this](const Fonts::Glyph& a, const Fonts::Glyph& b) {
        return a.character == b.character && _icons.contains(a.character);
    };
    _glyphs.erase(std::unique(_glyphs.begin(), _glyphs.end(), isSameIcon), _glyphs.end());
    for (Fonts::Glyph& glyph : _glyphs) {
        if (_characters[static_cast<std::size_t>(glyph.character)] != ICON) continue;
        // Icons of any shape look equally large beside the letters.
        const Vec2 size = Icons::Find(_icons.at(glyph.character)).size;
        // Width times height is the same for all icons, about 1.19: a square one is 1.09 by 1.09,
        // one four times as wide as high is 2.18 by 0.545.
        glyph.advance = 1.09f * std::sqrt(size.x / size.y);
    }
    // Comes after the icons have their advance, so that they are put into cells too.
    if (isMonospaced) PutIntoCells(_glyphs, static_cast<int>(_characters.size()));
}

// The order of the tests matters: blanks win over the marks that cannot begin or end a line, and
// those win over the rule. The glyph must not be the first, as the one before it is read.
bool TextLayout::CanBreakBefore(std::size_t glyph, BreakRule rule) const {
    const int at = _glyphs[glyph].character;
    // Several glyphs of one character, such as a letter and its accent, stay together.
    if (at == 0 || _glyphs[glyph - 1].character == at) return false;
    const char32_t previous = _characters[static_cast<std::size_t>(at - 1)],
                   next = _characters[static_cast<std::size_t>(at)];
    // Blanks stay at the end of the line before; the break comes after the last of them.
    if (IsBlank(next)) return false;
    if (IsBlank(previous) || previous == 0x200B) return true;
    if (previous == 0xA0 || next == 0xA0 || CannotBegin(next) || CannotEnd(previous)) return false;
    if (IsIdeographic(previous) || IsIdeographic(next)) return rule(previous, next);
    // Breaks "well-known" after the hyphen, but not "1-2", nor a hyphen that begins the text or
    // follows a blank, as in " -x".
    return (previous == '-' || previous == 0x2013) && !IsDigit(next) && at > 1 &&
           !IsBlank(_characters[static_cast<std::size_t>(at - 2)]);
}

std::vector<TextLayout::Line> TextLayout::Break(float width) const {
    // Breaking anywhere gives the number of lines that the stricter rules have to match.
    const std::vector<Line> fewest = BreakBy(Anywhere, width);
    if (fewest.size() == 1 || std::ranges::none_of(_characters, IsIdeographic)) return fewest;
    // Whole clauses read best, then whole words, but neither is worth another line.
    for (const BreakRule rule : {BetweenClauses, BetweenWords}) {
        const std::vector<Line> lines = BreakBy(rule, width);
        // A stricter rule may have to cut a long run at the edge of the box, which is worse than
        // breaking by a looser one.
        if (lines.size() == fewest.size() && std::ranges::none_of(lines, &Line::isCut)) return lines;
    }
    return fewest;
}

// Fills each line as far as it goes and returns at least one, even for an empty text. With a width
// of 5 and advances of 1, "aaa bbb" overflows at the second b: the first line gets width 3, and
// pen goes from 6 to 2 by taking off wordPen, 4.
std::vector<TextLayout::Line> TextLayout::BreakBy(BreakRule rule, float width) const {
    std::vector<Line> lines;
    Line line{0, 0, 0};
    float pen = 0;
    std::size_t wordBegin = 0;  // where the line could have ended
    float wordPen = 0;          // where the next line begins then
    float widthBeforeWord = 0;
    const float limit = width + TOLERANCE;
    for (std::size_t i = 0; i < _glyphs.size(); ++i) {
        const char32_t character = _characters[static_cast<std::size_t>(_glyphs[i].character)];
        if (character == '\n') {
            line.end = i;
            lines.push_back(line);
            // The line end itself belongs to neither line.
            line = {i + 1, i + 1, 0};
            pen = wordPen = widthBeforeWord = 0;
            wordBegin = i + 1;
            continue;
        }
        if (i > line.begin && CanBreakBefore(i, rule)) {
            wordBegin = i;
            wordPen = pen;
            // Differs from wordPen by the blanks before the word, which do not count for the line
            // that ends here.
            widthBeforeWord = line.width;
        }
        pen += _glyphs[i].advance;
        // Blanks move the pen but neither overflow nor widen a line, so those at its end may hang
        // over the edge.
        if (IsBlank(character)) continue;
        if (pen > limit && i > line.begin) {
            if (wordBegin > line.begin) {
                lines.push_back({line.begin, wordBegin, widthBeforeWord});
                pen -= wordPen;
                line.begin = wordBegin;
            } else if (_glyphs[i].character != _glyphs[i - 1].character) {
                // A word wider than the box.
                lines.push_back({line.begin, i, line.width, true});
                pen = _glyphs[i].advance;
                line.begin = i;
            }
            // No place to break is known yet in the new line.
            wordBegin = line.begin;
            wordPen = widthBeforeWord = 0;
        }
        line.width = pen;
    }
    line.end = _glyphs.size();
    lines.push_back(line);
    return lines;
}

// The count must be at least 1. The last line is filled anew from its beginning, letter by letter,
// so it may now end within a word.
void TextLayout::Cut(std::vector<Line>& lines, std::size_t count, float width) const {
    lines.resize(count);
    Line& last = lines.back();
    const float dots = Fonts::Shape(U"…").front().advance;
    float pen = 0;
    last.end = last.begin;
    last.width = 0;
    last.isCut = true;
    for (std::size_t i = last.begin; i < _glyphs.size(); ++i) {
        const char32_t character = _characters[static_cast<std::size_t>(_glyphs[i].character)];
        pen += _glyphs[i].advance;
        if (character == '\n' || pen + dots > width + TOLERANCE) break;
        const bool isWhole = i + 1 == _glyphs.size() || _glyphs[i + 1].character != _glyphs[i].character;
        // Ends only after a whole character that is no blank, so the dots follow a letter
        // directly. If none fits, the dots stand alone.
        if (!isWhole || IsBlank(character)) continue;
        last.end = i + 1;
        last.width = pen;
    }
    last.width += dots;
}

// Sets _fontSize and _isCut as well; the widths of the lines returned count in that font size.
std::vector<TextLayout::Line> TextLayout::Fit() {
    _fontSize = _style.size;
    _isCut = false;
    const float width = _box.width > 0 ? _box.width : NO_LIMIT;
    if (_box.fit == TextFit::WRAP) return Break(width / _fontSize);
    std::vector<Line> lines = Break(NO_LIMIT);
    if (_box.fit == TextFit::LINE || _box.width <= 0) return lines;
    if (_box.fit == TextFit::AMOUNT) {
        float widest = 0;
        for (const Line& line : lines) widest = std::max(widest, line.width);
        // A widest line of 5 at size 40 takes 200; in a box of 150 the size becomes 30. There is
        // no lower limit.
        if (widest * _fontSize > width) _fontSize = width / widest;
        return lines;
    }

    const auto linesIn = [&](float size) {
        // At height 100, size 40 and line height 1.15, (2.5 - 1) / 1.15 is 1.3, which gives two
        // lines. The 0.02 forgives a line that misses by a hair.
        if (_box.height <= 0) return std::numeric_limits<int>::max();
        // The first line needs only the height of its letters.
        return 1 + std::max(0, static_cast<int>((_box.height / size - 1) / _style.lineHeight + 0.02f));
    };
    // Leaves its size and lines in place, so whichever try succeeds last is the result. Answers
    // whether all words stayed whole.
    const auto breakAt = [&](float scale) {
        _fontSize = _style.size * scale;
        lines = Break(width / _fontSize);
        return std::none_of(lines.begin(), lines.end(), [](const Line& line) { return line.isCut; });
    };
    const auto tryLines = [&](int count, float largest, float smallest) {
        // Goes from large to small, so the first hit is the largest size. The tolerance keeps
        // rounding from skipping the last step.
        for (float scale = largest; scale > smallest - TOLERANCE; scale -= 0.01f) {
            if (breakAt(scale) && static_cast<int>(lines.size()) <= std::min(count, linesIn(_fontSize))) return true;
        }
        return false;
    };
    const int wished = _box.lines <= 0 ? std::numeric_limits<int>::max() : _box.lines;
    const int allowed = _box.lines <= 0 ? wished : wished + 1;
    // Shrinking to 80% is tried in full before another line is granted, and then it starts again
    // from full size.
    if (tryLines(wished, 1, SMALLEST) || tryLines(allowed, 1, SMALLEST)) return lines;
    // A small word reads better than one in two halves.
    if (!breakAt(SMALLEST) && tryLines(allowed, SMALLEST, SMALLEST_WORD)) return lines;
    // The tries above have left other sizes and lines behind.
    breakAt(SMALLEST);
    const int most = std::min(linesIn(_fontSize), allowed);
    if (static_cast<int>(lines.size()) > most) {
        Cut(lines, static_cast<std::size_t>(most), width / _fontSize);
        _isCut = true;
    }
    return lines;
}

void TextLayout::Arrange() {
    _letters.clear();
    _sprites.clear();
    _linkAreas.clear();
    // Must come first, as it sets the _fontSize used from here on.
    std::vector<Line> lines = Fit();
    _lineCount = static_cast<int>(lines.size());

    // The room is negative when the text is larger than its box; MIDDLE then sticks out equally on
    // both sides.
    const auto shift = [](TextBox::Align align, float room) {
        return align == TextBox::Align::START ? 0 : align == TextBox::Align::MIDDLE ? room / 2 : room;
    };
    const float lineHeight = _style.lineHeight * _fontSize;
    const float height = lineHeight * static_cast<float>(lines.size());
    const float top = _box.height > 0 ? shift(_box.vertical, _box.height - height) : 0;
    float left = NO_LIMIT, widest = 0;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const Line& line = lines[i];
        const float lineTop = top + lineHeight * static_cast<float>(i);
        // Leaves the same room above the ascent and below the descent.
        const float base = lineTop + (lineHeight + (Fonts::ASCENT - Fonts::DESCENT) * _fontSize) / 2;
        float pen = _box.width > 0 ? shift(_box.horizontal, _box.width - line.width * _fontSize) : 0;
        left = std::min(left, pen);
        widest = std::max(widest, line.width * _fontSize);
        for (std::size_t at = line.begin; at < line.end; ++at) {
            const Fonts::Glyph& glyph = _glyphs[at];
            const auto character = static_cast<std::size_t>(glyph.character);
            const float advance = glyph.advance * _fontSize;
            if (_characters[character] == ICON) {
                const std::string& icon = _icons.at(glyph.character);
                const Vec2 size = Icons::Find(icon).size;
                // Follows from the advance, so an icon keeps its shape in a cell too.
                const float iconHeight = advance * size.y / size.x;
                // The middle of the capitals.
                _sprites.push_back({icon, {pen, base - 0.35f * _fontSize - iconHeight / 2, advance, iconHeight}});
            } else if (!IsBlank(_characters[character])) {
                _letters.push_back({glyph.face,
                                    glyph.id,
                                    {pen + glyph.x * _fontSize, base + glyph.y * _fontSize},
                                    _colourOf[character]});
            }
            if (const int link = _linkOf[character]; link >= 0) {
                // A link that runs over several lines gets one area on each. Comparing the floats
                // exactly works, since y was copied from the same lineTop.
                if (_linkAreas.empty() || _linkAreas.back().link != link || _linkAreas.back().rect.y != lineTop) {
                    _linkAreas.push_back({link, {pen, lineTop, 0, lineHeight}});
                }
                _linkAreas.back().rect.width = pen + advance - _linkAreas.back().rect.x;
            }
            pen += advance;
        }
        if (_isCut && i + 1 == lines.size()) {
            // The dots take the colour of the last letter left, or the style's if there is none.
            const int colour =
                line.end > line.begin ? _colourOf[static_cast<std::size_t>(_glyphs[line.end - 1].character)] : -1;
            for (const Fonts::Glyph& dots : Fonts::Shape(U"…"))
                _letters.push_back({dots.face, dots.id, {pen, base}, colour});
        }
    }
    _bounds = {left, top, widest, height};
}

// Uses the style's size and ignores the box, so shrinking and cutting do not affect it. A widest
// line of 5 in two lines at size 40 and line height 1.15 gives 200 by 92.
Vec2 TextLayout::PreferredSize(float width) const {
    const std::vector<Line> lines = Break(width > 0 ? width / _style.size : NO_LIMIT);
    float widest = 0;
    for (const Line& line : lines) widest = std::max(widest, line.width);
    return Vec2(widest, static_cast<float>(lines.size()) * _style.lineHeight) * _style.size;
}

int TextLayout::LinkAt(Vec2 place) const {
    for (const LinkArea& area : _linkAreas) {
        if (area.rect.Contains(place)) return area.link;
    }
    return -1;
}

std::string TextLayout::LinkId(int index) const {
    // The range check also covers the -1 that LinkAt gives for no link.
    return index >= 0 && index < static_cast<int>(_links.size()) ? _links[static_cast<std::size_t>(index)]
                                                                 : std::string();
}
