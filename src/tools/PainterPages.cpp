// Paints pages of controls and icons and lays them beside the pictures that they should look like:
//     painter-pages OUT [GOALS]
// writes OUT/<page>.png and, where GOALS has a picture of that name, OUT/<page>-difference.png with a line of figures.

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <chrono>
#include <cstdio>
#include <ctime>
#include <functional>
#include <map>

#include "platform/io/Files.h"
#include "platform/render/Display.h"
#include "platform/ui/paint/Painter.h"

namespace {
// The display and the painter get this same size, so all numbers in the paint functions are pixels
// of the finished picture, counted from the top left.
constexpr int WIDTH = 1080, HEIGHT = 1920;

Colour C(unsigned rgb, float alpha = 1) { return Colour::Hex(rgb, alpha); }
const Colour INK = C(0x3E2217), INK_2 = C(0x765340), SHADOW = C(0x3E2217, 0.28f), WHITE = C(0xFFFFFF);
const Fill WOOD{C(0xA5643A), C(0x7E4728)}, CHALK{C(0x5A3423), C(0x432517)};

// The colours of one kind of button. The face runs from top to bottom, the lip is the edge that
// shows below it, text is for the word, and tag is the darker fill for a chip that lies on the
// button.
struct Macaron {
    Colour top, bottom, lip, text, tag;
};
const Macaron PISTACHIO{C(0xB6EB82), C(0x85D253), C(0x4F9A2E), C(0x1F3D10), C(0x24502A)};
const Macaron HONEY{C(0xFFE180), C(0xFFC538), C(0xD18E12), C(0x4A2A06), C(0x6B3D0A)};
const Macaron LAVENDER{C(0xD0BDFF), C(0xAE92F7), C(0x7758C8), C(0x2C1763), C(0x432B8C)};
const Macaron SKY{C(0xC2E9FF), C(0x93D2F7), C(0x4C98C9), C(0x0E3A57), C(0x15507A)};
const Macaron MILK{C(0xFFFFFF), C(0xFFF2DC), C(0xDDBF98), C(0x3E2217), C(0x5A3524)};
const Macaron OAT{C(0xE6DCCE), C(0xDACEBF), C(0xBBAB98), C(0x5F4B3F), C(0x5F5147)};
const Macaron BERRY{C(0xF2647A), C(0xD2304B), C(0x99182F), C(0xFFFFFF), C(0x7B1024)};

/// Something that has a size and can be drawn at a place.
struct Item {
    // Row, Column and Centre place an item by this size alone, and draw then gets the top left
    // corner. An item may paint beyond its size without moving its neighbours.
    Vec2 size{0};
    std::function<void(Vec2)> draw;
};
using Items = std::vector<Item>;

// The height is fixed and does not follow the words; left and right are the spaces at the two
// ends, gap the one between icon and words.
struct ChipLook {
    float size = 50, height = 76, left = 16, right = 30, gap = 14;
    Fill fill = CHALK;
};
struct ButtonLook {
    // A radius below 0 lets Button choose one from the height. The spaces left and right narrow
    // the box in which the content is centred, so a right of 6 moves it 3 to the left.
    float radius = -1, wordSize = 36, gap = 8, left = 0, right = 0;
    bool isPressed = false;
};

// Paints the pieces that the pages share. Methods that answer an Item paint nothing yet: they
// measure now, and paint when draw is called. Such items may hold a pointer to the page, so it
// must outlive them and must not be moved.
class Page {
public:
    explicit Page(Painter& to) : painter(to) {}
    Painter& painter;

    void Box(float x, float y, float w, float h, Corners corners, Fill fill, std::function<void(Shape&)> more = {}) {
        Shape shape{.rect = {x, y, w, h}, .corners = corners, .fill = fill};
        // Runs after the rectangle, corners and fill are set, so it can change these too. Shadow,
        // outline, crescent and turn come in this way and need no parameters of their own.
        if (more) more(shape);
        painter.Draw(shape);
    }
    // Answers a change for Box. It can be passed on as it is, or called inside a larger change,
    // since Box takes only one.
    static auto Shadow(float down, float blur, Colour colour = SHADOW) {
        return [=](Shape& shape) {
            shape.shadowOffset = {0, down};
            shape.shadowBlur = blur;
            shape.shadowColour = colour;
        };
    }

    const Icon& EmojiIcon(const std::string& emoji) {
        // A new emoji gets an empty icon here, and having no parts shows that it must still be
        // shaped. A std::map leaves its elements in place, so the reference stays good while
        // others are added.
        Icon& icon = _emoji[emoji];
        if (icon.parts.empty()) {
            icon.size = {Fonts::EMOJI_WIDTH, Fonts::EMOJI_HEIGHT};
            icon.parts = {Icon::Emoji{.glyph = Fonts::ShapeEmoji(emoji).id, .centre = icon.size / 2.0f}};
        }
        return icon;
    }
    Item Emoji(const std::string& emoji, float s, IconLook look = {}) {
        // The box is a quarter wider than high, in whole pixels: a size of 70 gives 88 by 70.
        const Vec2 size{std::round(s * 1.25f), s};
        return {size, [=, this](Vec2 at) {
                    // The picture has the proportions of the font's emoji, not those of the box.
                    // It is centred on the box and may be larger, in which case the corner lies
                    // outside.
                    const Vec2 picture = Vec2(Fonts::EMOJI_WIDTH, Fonts::EMOJI_HEIGHT) * s,
                               corner = at + (size - picture) / 2.0f;
                    painter.Draw(EmojiIcon(emoji), {corner.x, corner.y, picture.x, picture.y}, look);
                }};
    }
    Item Named(const std::string& name, Vec2 size, IconLook look = {}) {
        return {size, [=, this](Vec2 at) { painter.Draw(Icons::Find(name), {at.x, at.y, size.x, size.y}, look); }};
    }
    Item Note(float s) { return Named("money", {1.4f * s, 0.94f * s}); }
    Item Coin(float s) { return Named("coin", {1.16f * s, 1.16f * s}); }

    Item Words(const std::string& text, float size, Colour colour, bool isFat = true, float lineHeight = 1.2f) {
        const TextStyle style{.size = size, .colour = colour, .isFat = isFat, .lineHeight = lineHeight};
        // Laid out here only to learn the size. The item copies text and style and asks Keep again
        // when it paints, because the entry may have been set to another colour in between.
        const auto& layout = Keep(text, style, {});
        return {layout.PreferredSize(), [=, this](Vec2 at) { painter.Draw(Keep(text, style, {}), at); }};
    }
    void Text(float x, float y, float w, float size, const std::string& text, Colour colour, bool isFat,
              TextBox::Align align, float lineHeight) {
        // A width of 0 gives a single line; a positive width wraps the text and gives the
        // alignment a box to work in.
        painter.Draw(Keep(text, {.size = size, .colour = colour, .isFat = isFat, .lineHeight = lineHeight},
                          {.width = w, .fit = w > 0 ? TextFit::WRAP : TextFit::LINE, .horizontal = align}),
                     {x, y});
    }

    static Item Row(Items items, float gap) {
        Item row;
        for (const Item& item : items) row.size = {row.size.x + item.size.x, std::max(row.size.y, item.size.y)};
        // Gaps stand only between items: three items of 50 with a gap of 10 are 170 wide. For an
        // empty list the least count of 1 keeps the subtraction from wrapping round.
        row.size.x += gap * static_cast<float>(std::max<std::size_t>(items.size(), 1) - 1);
        // Holds its own copy of the items, as the caller's list may be gone by the time of
        // painting. The height is taken as a plain number, because the function is stored in the
        // row itself.
        row.draw = [=, height = row.size.y](Vec2 at) {
            for (const Item& item : items) {
                // Lower items are centred: one of 40 in a row of 60 starts 10 further down.
                item.draw({at.x, at.y + (height - item.size.y) / 2});
                at.x += item.size.x + gap;
            }
        };
        return row;
    }
    // Row with the axes exchanged: heights and gaps add up, and narrower items are centred
    // sideways.
    static Item Column(Items items, float gap) {
        Item column;
        for (const Item& item : items)
            column.size = {std::max(column.size.x, item.size.x), column.size.y + item.size.y};
        column.size.y += gap * static_cast<float>(std::max<std::size_t>(items.size(), 1) - 1);
        column.draw = [=, width = column.size.x](Vec2 at) {
            for (const Item& item : items) {
                item.draw({at.x + (width - item.size.x) / 2, at.y});
                at.y += item.size.y + gap;
            }
        };
        return column;
    }
    static void Centre(Rect rect, const Item& item) {
        // An item larger than the rectangle gets a negative offset and sticks out equally on both
        // sides. One of size 0 is given the middle itself, which Cross and Chevron count on.
        item.draw({rect.x + (rect.width - item.size.x) / 2, rect.y + (rect.height - item.size.y) / 2});
    }

    Item Chip(std::optional<Item> icon, const std::string& text, ChipLook look) {
        Items items;
        if (icon) items.push_back(*icon);
        items.push_back(Words(text, look.size, WHITE, true, 1));
        const Item row = Row(items, look.gap);
        // The width follows the content: a row of 100 with the usual 16 and 30 makes a chip of
        // 146. The row is built once and copied into the item.
        return {{row.size.x + look.left + look.right, look.height}, [=, this](Vec2 at) {
                    Box(at.x, at.y, row.size.x + look.left + look.right, look.height, look.height / 2, look.fill);
                    row.draw({at.x + look.left, at.y + (look.height - row.size.y) / 2});
                }};
    }

    void Button(const Macaron& colour, Rect rect, const std::string& word, Items body, ButtonLook look = {}) {
        // Half the height of the face, but at most 48: a height of 156 gives 72, cut to 48, and
        // one of 96 gives 42.
        const float r = look.radius >= 0 ? look.radius : std::min(48.0f, (rect.height - 12) / 2);
        // The top edge sinks by 8 while the bottom stays. With 156 the rest is 148, of which the
        // face takes all but 4, so it is 144 high, just as at rest, where the lip takes 12.
        if (look.isPressed) rect = {rect.x, rect.y + 8, rect.width, rect.height - 8};
        // The lip is painted over the whole rectangle, and the face then covers all but the strip
        // at the bottom.
        Box(rect.x, rect.y, rect.width, rect.height, r, colour.lip, look.isPressed ? Shadow(3, 6) : Shadow(8, 16));
        const Rect face{rect.x, rect.y, rect.width, rect.height - (look.isPressed ? 4 : 12)};
        // From here on the face, the word and the body come out slightly darker. The lip is
        // already painted and keeps its colour.
        if (look.isPressed) painter.SetTint({0.96f, 0.96f, 0.96f, 1});
        Box(face.x, face.y, face.width, face.height, r, {colour.top, colour.bottom}, [](Shape& shape) {
            shape.crescent = 5;
            shape.crescentColour = C(0xFFFFFF, 0.5f);
        });
        // The word becomes the top item of the column. The body was passed by value, so the
        // caller's list stays as it was.
        if (!word.empty()) body.insert(body.begin(), Words(word, look.wordSize, colour.text, true, 1.1f));
        Centre({face.x + look.left, face.y, face.width - look.left - look.right, face.height}, Column(body, look.gap));
        // Without this, a pressed button would darken all that is painted after it.
        painter.SetTint({});
    }
    Item Cross(float length, float thickness, Colour colour, float degrees) {
        // Has size 0 and paints round the point it is given. The second bar stands at a right
        // angle to the first: 45 degrees make a cross for closing, 0 degrees a plus.
        return {Vec2(0), [=, this](Vec2 at) {
                    for (const float turn : {degrees, degrees + 90}) {
                        Box(at.x - length / 2, at.y - thickness / 2, length, thickness, thickness, colour,
                            [=](Shape& bar) { bar.degrees = turn; });
                    }
                }};
    }
    Item Chevron(float length, float thickness, Colour colour, float direction) {
        return {Vec2(0), [=, this](Vec2 at) {
                    // Two bars, 0.32 of the length above and below the middle, are turned in
                    // opposite ways. With a direction of 1 the upper one turns by -45 and the
                    // lower one by 45 degrees; a direction of -1 swaps them and points the other
                    // way.
                    for (const float side : {-1.0f, 1.0f}) {
                        Box(at.x - length / 2, at.y - thickness / 2 + side * length * 0.32f, length, thickness,
                            thickness, colour, [=](Shape& bar) { bar.degrees = direction * side * 45; });
                    }
                }};
    }

    void Awning(float x, float y, float w, float h, int count) {
        // A width of 1170 in 13 stripes makes each one 90 wide, with a half circle of 45 at the
        // end.
        const float k = w / static_cast<float>(count);
        // All shadows come before the first stripe. Painted together with its stripe, each shadow
        // would fall on the stripe to its left.
        for (int i = 0; i < count; ++i)
            Box(x + static_cast<float>(i) * k, y, k, h, k / 2, Fill(), Shadow(10, 12, C(0x3E2217, 0.2f)));
        for (int i = 0; i < count; ++i) {
            const Fill fill = i % 2 ? Fill(C(0xFFFAF0), C(0xF2E0C4), 0.4f) : Fill(C(0xEE5B48), C(0xD63F32), 0.4f);
            // Half a pixel more on each side makes neighbours overlap by one, so that no seam
            // shows between them.
            Box(x + static_cast<float>(i) * k - 0.5f, y, k + 1, h, k / 2, fill);
        }
    }
    void Badge(float x, float y, const std::string& number) {
        const Item words = Words(number, 36, WHITE, true, 1);
        // Never narrower than it is high, so a single digit sits in a circle. Once the words are
        // wider than 30 it grows into a pill.
        const float width = std::max(60.0f, words.size.x + 30);
        Box(x, y, width, 60, 30, C(0xD2304B), [](Shape& s) { s.outline = 5, s.outlineColour = WHITE; });
        Centre({x, y, width, 60}, words);
    }
    void Bar(float x, float y, float w, float h, float share, Fill fill = {C(0xFFE07A), C(0xFFB62E)}) {
        const auto crescent = [](Colour colour) {
            return [=](Shape& s) { s.crescent = 4, s.crescentColour = colour; };
        };
        Box(x, y, w, h, h / 2, C(0xEBD6B6), crescent(C(0x3E2217, 0.12f)));
        // A filled part narrower than the bar's height could not keep its round ends. A share of
        // 0.02 of 480 would be 10 wide and is painted 40 wide where the bar is 40 high; a share of
        // 0 paints nothing.
        if (share > 0) Box(x, y, std::max(h, std::round(w * share)), h, h / 2, fill, crescent(C(0xFFFFFF, 0.45f)));
    }
    void Counter(float y) {
        // Reaches from y + 20 to 1980 and 20 beyond both sides, so the page cuts off all edges but
        // the top one, and the board painted next covers that.
        Box(-20, y + 20, 1120, 1960 - y, 0, {C(0xFFF6E6), C(0xF8E6CB)});
        Box(-12, y, 1104, 40, 20, WOOD, [](Shape& s) {
            Shadow(10, 14, C(0x3E2217, 0.22f))(s);
            s.crescent = 6, s.crescentColour = C(0xFFFFFF, 0.28f);
        });
    }
    void Dome(float cx, float y, float r) {
        // The knob comes first, so that the dome hides its foot. With a radius of 70 the knob lies
        // between 86.8 and 67.2 above y, and the dome reaches up to 70.
        Box(cx - r * 0.14f, y - r * 1.24f, r * 0.28f, r * 0.28f, r, {C(0xFFE180), C(0xE9A21E)});
        Box(cx - r, y - r, 2 * r, 2 * r, r, {C(0xFFFFFF), C(0xB4C4D1), 0, 0.52f},
            Shadow(r * 0.04f, r * 0.12f, C(0x3E2217, 0.3f)));
        Box(cx - r * 0.72f, y - r * 0.78f, r * 0.17f, r * 0.46f, r, C(0xFFFFFF, 0.85f),
            [](Shape& s) { s.degrees = 36; });
        Text(cx - r * 0.4f, y - r * 0.86f, r * 0.8f, r * 0.72f, "?", C(0x43586A), true, TextBox::Align::MIDDLE, 1);
    }
    void Timer(float x, float y, float s, float ringSize, float thickness, const Item& picture, float share,
               Colour colour) {
        Box(x, y, s, s, s / 2, C(0xFFFDF8), Shadow(8, 16));
        const Vec2 centre{x + s / 2, y + s / 2};
        // The whole ring is the empty track, and the second one covers its share of it. ringSize
        // is a diameter, hence the half; s is the diameter of the white disc below.
        painter.Draw(Ring{.centre = centre, .radius = ringSize / 2, .thickness = thickness, .colour = C(0xEBD6B6)});
        painter.Draw(
            Ring{.centre = centre, .radius = ringSize / 2, .thickness = thickness, .colour = colour, .share = share});
        Centre({x, y, s, s}, picture);
    }
    void Dish(float x, float y, Fill field, const Item& picture, bool isOnPlate, const std::string& name,
              const std::string& bonus, float k) {
        // The factor k scales all measures of the card, even shadows and letters. At 0.83 a card
        // is 249 wide and about 335 high.
        const float w = 300 * k, h = 404 * k;
        Box(x, y, w, h, 44 * k, C(0xFFFDF8), Shadow(8 * k, 18 * k, C(0x3E2217, 0.22f)));
        const Rect upper{x + 12 * k, y + 12 * k, w - 24 * k, 228 * k};
        Box(upper.x, upper.y, upper.width, upper.height, 34 * k, field);
        // With a plate the picture is centred on the plate, which sits in the coloured field;
        // without one it is centred on the field itself.
        if (isOnPlate) {
            const Rect plate{x + w / 2 - 94 * k, y + 32 * k, 188 * k, 188 * k};
            painter.Draw(Icons::Find("plate"), plate);
            Centre(plate, picture);
        } else {
            Centre(upper, picture);
        }
        // An unnamed dish shows a question mark instead, and its bonus is not looked at.
        if (name.empty()) {
            Centre({x, y + 262 * k, w, 100 * k}, Words("?", 64 * k, C(0x8A6A4C)));
            return;
        }
        Centre({x + 10 * k, y + 252 * k, w - 20 * k, 62 * k}, Words(name, 38 * k, INK, true, 1));
        Box(x + 24 * k, y + 322 * k, w - 48 * k, 58 * k, 29 * k, {C(0xDDF5C0), C(0xBFE99A)});
        Centre({x + 24 * k, y + 322 * k, w - 48 * k, 58 * k}, Words(bonus, 34 * k, C(0x1F3D10)));
    }
    /// "+480" flying over the world.
    void Earned(float x, float y, float height, float size, float note) {
        const TextStyle style{
            .size = size, .colour = WHITE, .outline = 6, .outlineColour = C(0x24502A), .lineHeight = 1.2f};
        const Item picture = Note(note);
        // The note and the text are each centred in the given height, so they share a middle line
        // although their sizes differ.
        picture.draw({x, y + (height - picture.size.y) / 2});
        const TextLayout& text = Keep("+480", style, {});
        painter.Draw(text, {x + picture.size.x + 12, y + (height - text.Bounds().height) / 2});
    }

    static std::string Money(const std::string& text) {
        // Walks back over the capital letters at the end. "1.84M" splits into "1.84" and "M", and
        // a colour tag goes in between; it stays open, since nothing follows. "25,000" has no such
        // letters and comes back unchanged.
        std::size_t end = text.size();
        while (end > 0 && text[end - 1] >= 'A' && text[end - 1] <= 'Z') --end;
        return end == text.size() ? text : text.substr(0, end) + "<#F3D069>" + text.substr(end);
    }

    // Finds or makes the layout of a text and brings it up to date. The key leaves out colour,
    // line height and alignment, so texts that differ only in these share one entry and set it in
    // turn. Use the reference at once, before the next call can change what it shows.
    const TextLayout& Keep(const std::string& text, const TextStyle& style, const TextBox& box) {
        TextLayout& layout =
            _texts[fmt::format("{}|{}|{}|{}|{}", text, style.size, style.isFat, style.outline, box.width)];
        layout.Set(text, style, box);
        return layout;
    }

private:
    std::map<std::string, Icon> _emoji;
    // Nothing is taken out again, so from the second frame on the layouts of a page are found
    // here.
    std::map<std::string, TextLayout> _texts;
};

// Shows the controls in their various states, one group below the other. The order of the calls is
// the order of painting, so a background must come before what lies on it.
void PaintKit(Page& p) {
    p.Box(0, 0, WIDTH, HEIGHT, 0, {C(0xFFF6E6), C(0xF8E6CB)});
    p.Awning(-45, -70, 1170, 128, 13);
    // An icon brings some room of its own, so a chip with one gets 14 and 22 at its ends. Without
    // an icon both ends get 28, which leaves the words in the middle.
    const auto chip = [&](std::optional<Item> icon, const std::string& text, Colour tag) {
        return p.Chip(icon, text,
                      {.size = 42,
                       .height = 70,
                       .left = icon ? 14.0f : 28.0f,
                       .right = icon ? 22.0f : 28.0f,
                       .gap = 10,
                       .fill = tag});
    };
    const ButtonLook small{.wordSize = 36, .gap = 5}, pressed{.wordSize = 36, .gap = 5, .isPressed = true};
    // Paints the same four buttons twice, at rest and 176 lower as pressed, so that the two states
    // can be compared.
    for (const bool isPressed : {false, true}) {
        const float y = isPressed ? 262 : 86;
        const auto& look = isPressed ? pressed : small;
        p.Button(PISTACHIO, {28, y, 244, 156}, "Upgrade", {chip(p.Note(40), "25,000", PISTACHIO.tag)}, look);
        p.Button(HONEY, {288, y, 244, 156}, "Upgrade", {chip(p.Coin(42), "20", HONEY.tag)}, look);
        p.Button(LAVENDER, {548, y, 244, 156}, "Upgrade", {chip(p.Emoji("🎬", 44), "Free", LAVENDER.tag)}, look);
        p.Button(SKY, {808, y, 244, 156}, "Upgrade", {chip({}, "€ 4.99", SKY.tag)}, look);
    }
    p.Button(OAT, {28, 438, 244, 156}, "Upgrade", {chip(p.Note(40), "9.50M", OAT.tag)}, small);
    p.Button(PISTACHIO, {288, 438, 244, 156}, "Upgrade", {chip(p.Emoji("🎁", 42), "Free", PISTACHIO.tag)}, small);
    p.Box(548, 438, 244, 150, 48, C(0xEEF9DC), [](Shape& s) { s.outline = 6, s.outlineColour = C(0x8CD35C); });
    p.Centre({548, 438, 244, 150}, Page::Row({p.Emoji("🏆", 56), p.Words("Max", 38, C(0x2B5E17))}, 6));
    p.Button(MILK, {808, 438, 244, 156}, "", {p.Words("Terms", 44, INK)});
    const auto label = [&](float x, float y, const std::string& text) {
        // The width of 0 keeps a label on one line, however long it is.
        p.Text(x, y, 0, 26, text, INK_2, false, TextBox::Align::START, 1.2f);
    };
    label(28, 600, "rest, pressed, then: too dear, free, maxed, plain");

    // The radius of 62 is half the width of 124, which makes these four buttons round.
    p.Button(BERRY, {28, 652, 124, 132}, "", {p.Cross(124 * 0.46f, 124 * 0.13f, WHITE, 45)}, {.radius = 62});
    p.Button(MILK, {176, 652, 124, 132}, "", {p.Chevron(42, 15, INK, 1)}, {.radius = 62, .right = 6});
    p.Button(MILK, {324, 652, 124, 132}, "", {p.Emoji("⚙️", 74)}, {.radius = 62});
    p.Button(PISTACHIO, {472, 652, 124, 132}, "", {p.Cross(54, 16, PISTACHIO.text, 0)}, {.radius = 62});
    p.Badge(630, 690, "3");
    p.Chip(p.Note(46), Page::Money("4.82M"), {.size = 52, .height = 84}).draw({716, 664});
    p.Chip(p.Emoji("⏱️", 38), "0:42", {.size = 38, .height = 60, .left = 10, .right = 24, .fill = C(0x432B8C)})
        .draw({716, 758});

    p.Bar(28, 836, 480, 40, 0.6f);
    p.Bar(28, 894, 480, 40, 0.35f, {C(0xB6EB82), C(0x85D253)});
    p.Bar(28, 952, 480, 40, 0.02f);
    for (const bool isOn : {true, false}) {
        const float x = isOn ? 560 : 760;
        p.Box(x, 852, 172, 92, 46, isOn ? Fill(C(0x74C443), C(0x97DB69)) : Fill(C(0xCDB693), C(0xDFCBAA)),
              [&](Shape& s) {
                  s.crescent = 5;
                  s.crescentColour = isOn ? C(0x1F3D10, 0.2f) : C(0x3E2217, 0.15f);
              });
        // The knob of 80 keeps 6 from the edge of its track of 172 by 92: switched on it starts at
        // 560 + 172 - 80 - 6 = 646, switched off at 760 + 6 = 766.
        p.Box(isOn ? 646 : 766, 858, 80, 80, 40, {C(0xFFFFFF), C(0xFFF2DC)}, Page::Shadow(4, 8));
    }

    const auto timer = [&](float x, const Item& picture, float share, unsigned colour, const std::string& name) {
        p.Timer(x, 1022, 152, 138, 17, picture, share, C(colour));
        // The disc ends at 1022 + 152 = 1174, so the label begins 8 below it.
        label(x, 1182, name);
    };
    timer(28, p.Emoji("🍔", 70), 0.2f, 0x5CBF45, "order");
    timer(206, p.Emoji("🍜", 70), 0.65f, 0x5CBF45, "order");
    timer(384, p.Note(54), 0.5f, 0xFFB62E, "pay");
    timer(562, p.Emoji("🍳", 70), 0.8f, 0x4BA3DC, "cook, pour");
    timer(740, p.Emoji("💼", 70), 0.4f, 0x9C7DF0, "manager");
    p.Box(930, 1022, 130, 130, 56, WHITE, Page::Shadow(8, 16));
    p.Centre({930, 1022, 130, 130}, p.Emoji("😠", 86));
    label(930, 1182, "mood");

    // Cards of 249 in steps of 264 leave 15 between them, and the fourth ends at 820 + 249 = 1069,
    // still on the page of 1080.
    constexpr float K = 0.83f;
    p.Dish(28, 1232, {C(0xFFC3A0), C(0xF2755E)}, p.Emoji("🍔", 100 * K), true, "Burger", "+25%", K);
    p.Dish(292, 1232, {C(0xBFE9DF), C(0x5DBDAE)}, p.Emoji("🍵", 100 * K), true, "Green tea", "+10%", K);
    p.Dish(556, 1232, {C(0xDDCCFF), C(0xA384F0)}, p.Named("TABLE_ROYAL", Vec2(160)), false, "Royal table", "Table", K);
    p.Dish(820, 1232, {C(0xEBD6B6), C(0xD6B98C)}, p.Emoji("🍕", 118 * K, {.mask = 1}), false, "", "", K);

    const Item speech = p.Words("Smells great!", 40, INK);
    // The words are measured first, because the bubble's width follows them, with 32 to spare on
    // each side.
    p.Box(28, 1604, speech.size.x + 64, 84, 42, WHITE, Page::Shadow(6, 12));
    p.Centre({28, 1604, speech.size.x + 64, 84}, speech);
    Items stars;
    // Three stars keep their own look; the last two are fully masked with a faint black.
    for (int i = 0; i < 5; ++i)
        stars.push_back(p.Emoji("⭐", 70, {.mask = i < 3 ? 0.0f : 1.0f, .maskColour = {0, 0, 0, 0.18f}}));
    const Item row = Page::Row(stars, 0);
    row.draw({28, 1712 + (90 - row.size.y) / 2});
    p.Earned(400, 1596, 100, 56, 48);
    p.painter.Draw(Icons::Find("spinner"), {722, 1622, 136, 136});
    p.painter.Draw(Icons::Find("mascot"), {911, 1594, 130, 244});
    // The counter is painted after the dome and covers what reaches below its top edge. The plate
    // comes last, so that it lies on the counter.
    p.Dome(620, 1850, 70);
    p.Counter(1840);
    p.Box(536, 1836, 170, 18, 9, {C(0xFFFFFF), C(0xCBD6DE)}, Page::Shadow(4, 6, C(0x321006, 0.35f)));
}

/// All icons that a test of their names lets through, eight in a row.
void PaintIcons(Page& p, const std::function<bool(std::string_view)>& isWanted, float side, float top, float step,
                float height, float size) {
    p.Box(0, 0, WIDTH, HEIGHT, 0, C(0xFDEFD9));
    int i = 0;
    for (const std::string& name : Icons::Names()) {
        if (!isWanted(name)) continue;
        // Only wanted icons are counted, so the others leave no holes. Eight cells of 131 from 16
        // on leave 16 at the right as well, and the ninth icon, with i = 8, begins the second row.
        const float x = 16 + static_cast<float>(i % 8) * 131, y = top + static_cast<float>(i / 8) * step;
        ++i;
        // The square is centred in its cell: a side of 100 in 131 by 108 starts 15.5 from the left
        // and 4 from the top.
        p.painter.Draw(Icons::Find(name), {x + (131 - side) / 2, y + (height - side) / 2, side, side});
        std::string shown = name;
        // Takes away one kind at most: "TABLE_ROYAL" is shown as "royal".
        for (const std::string_view kind : {"MEX_", "TABLE_", "FLOOR_", "WALLPAPER_", "CARPET_", "LAPLAND_"}) {
            if (shown.starts_with(kind)) {
                shown.erase(0, kind.size());
                break;
            }
        }
        // The spaces that replace the underscores are also the places where the text can wrap.
        for (char& c : shown) c = c == '_' ? ' ' : static_cast<char>(std::tolower(c));
        // A long word sticks out on both sides.
        float width = 127;
        // Finds the widest single word, so that wrapping breaks only between words. For the last
        // word find answers npos, which min turns into the end of the text, and the next step then
        // leaves the loop.
        for (std::size_t begin = 0; begin < shown.size();) {
            const std::size_t end = std::min(shown.find(' ', begin), shown.size());
            width = std::max(width, TextLayout(shown.substr(begin, end - begin), {.size = size}).PreferredSize().x + 1);
            begin = end + 1;
        }
        // 65.5 is half a cell, so the text stays centred under its icon whatever its width.
        // Letters of size 22 get 2 more above them.
        p.Text(x + 65.5f - width / 2, y + height + (size == 22 ? 2 : 0), width, size, shown, INK, false,
               TextBox::Align::MIDDLE, 1);
    }
}

// Has no box that fills the whole page, so what is already in the window shows through between the
// controls.
void PaintHud(Page& p) {
    const Colour green = C(0x5CBF45), gold = C(0xFFB62E), cream = C(0xFFF6E6);
    // Joins a shadow and an outline into the one change that Box takes.
    const auto edge = [&](float width, Colour colour) {
        return [=](Shape& s) {
            Page::Shadow(8, 16)(s);
            s.outline = width;
            s.outlineColour = colour;
        };
    };
    // Darkens from nothing to 0.72 further down. Its hard lower end at 1750 disappears under the
    // board of the counter, which begins at 1738.
    p.Box(0, 1470, 1080, 280, 0, {C(0x3E2217, 0), C(0x32160C, 0.72f)});

    // Here x and y are the middle of the disc of 140, not its corner as in PaintKit. The count
    // lies over its lower right part and is as wide as its words and 44 more.
    const auto timer = [&](float x, float y, const Item& picture, float share, Colour colour,
                           const std::string& count) {
        p.Timer(x - 70, y - 70, 140, 126, 16, picture, share, colour);
        const Item words = p.Words(count, 38, WHITE, true, 1);
        const Rect tag{x + 14, y + 30, words.size.x + 44, 58};
        p.Box(tag.x, tag.y, tag.width, tag.height, 30, C(0x432517),
              [&](Shape& s) { s.outline = 4, s.outlineColour = cream; });
        Page::Centre(tag, words);
    };
    timer(538, 950, p.Emoji("🍔", 64), 0.7f, green, "x2");
    // The middle of this disc of 72 lies 50 to the left of the timer's and 48 above it, so it
    // covers the upper left edge.
    p.Box(538 - 86, 950 - 84, 72, 72, 36, WHITE, Page::Shadow(4, 8));
    Page::Centre({538 - 86, 950 - 84, 72, 72}, p.Emoji("😊", 53));
    timer(290, 1024, p.Emoji("☕", 64), 0.35f, green, "x1");
    timer(787, 1024, p.Note(54), 0.85f, gold, "x3");

    // A button with a pointer towards x and y. The square has its middle 28 above y and stands on
    // its corner, which therefore reaches about 9 below y. The button ends at y - 24 and is
    // painted over the square, so only the lower corner shows.
    const auto tag = [&](float x, float y, const std::string& price, const std::string& word, const Macaron& colour) {
        p.Box(x - 26, y - 54, 52, 52, 12, colour.lip, [](Shape& s) { s.degrees = 45; });
        p.Button(colour, {x - 132, y - 180, 264, 156}, word,
                 {p.Chip(p.Note(40), Page::Money(price),
                         {.size = 44, .height = 68, .left = 14, .right = 24, .fill = colour.tag})},
                 {.wordSize = 36, .gap = 5});
    };
    tag(773, 832, "25,000", "Table 4", PISTACHIO);
    tag(330, 510, "1.20M", "Table 5", OAT);
    p.Box(481 - 22, 1262 - 44, 44, 44, 10, WHITE, [](Shape& s) { s.degrees = 45; });
    p.Box(481 - 64, 1262 - 148, 128, 128, 52, WHITE, Page::Shadow(8, 16));
    Page::Centre({481 - 64, 1262 - 148, 128, 128}, p.Emoji("😠", 80));
    p.Earned(222, 536, 57.6f, 48, 42);

    p.Box(0, 0, 1080, 360, 0, {C(0x3E2217, 0.34f), C(0x3E2217, 0)});
    p.Awning(-45, -70, 1170, 128, 13);
    // The caller chooses the width, and nothing here fits the text to it. The row begins 20 from
    // the left, so a longer amount needs a wider pill.
    const auto pill = [&](float x, float width, const Item& icon, const std::string& text) {
        p.Box(x, 84, width, 96, 48, CHALK, edge(5, cream));
        const Item row = Page::Row({icon, p.Words(text, 52, WHITE)}, 16);
        row.draw({x + 20, 84 + (96 - row.size.y) / 2});
    };
    pill(28, 404, p.Note(50), Page::Money("1.84M"));
    pill(448, 380, p.Coin(54), "126");
    p.Button(PISTACHIO, {740, 86, 92, 96}, "", {p.Cross(44, 13, PISTACHIO.text, 0)}, {.radius = 46});
    const Item name = p.Words("Sunny Bun", 40, WHITE);
    // The width follows the name: 102 on the left leave room for the round picture, which ends at
    // 124, and 22 remain on the right.
    p.Box(28, 202, name.size.x + 124, 92, 30, WOOD, [](Shape& s) {
        Page::Shadow(8, 16)(s);
        s.crescent = 5, s.crescentColour = C(0xFFFFFF, 0.28f);
    });
    name.draw({28 + 102, 202 + (92 - name.size.y) / 2});
    p.Box(20, 196, 104, 104, 52, {C(0xFFE9A8), C(0xFFC95A)}, [&](Shape& s) {
        Page::Shadow(6, 12)(s);
        s.outline = 6, s.outlineColour = cream;
    });
    Page::Centre({20, 196, 104, 104}, p.Emoji("🍔", 66));
    p.Box(490, 218, 330, 60, 30, C(0x432517), edge(5, cream));
    // The track is 330 wide; 10 free at each end leave 310, of which a share of 0.62 makes 192.
    p.Box(500, 228, std::round(310 * 0.62f), 40, 20, {C(0xFFE07A), C(0xFFB62E)},
          [](Shape& s) { s.crescent = 4, s.crescentColour = C(0xFFFFFF, 0.5f); });
    Page::Centre({444, 196, 104, 104}, p.Emoji("😊", 84));
    Page::Centre({756, 196, 96, 104}, p.Emoji("🎁", 80));
    Item globe = p.Emoji("🌍", 112);
    // The item claims 4 less in height and paints 4 higher. The bottom of the picture stays at the
    // end of its place in the column, and its top reaches 4 above it.
    globe.size.y -= 4;
    // The old function is copied out first, because the new one calls it and takes its place in
    // the same item.
    const auto draw = globe.draw;
    globe.draw = [draw](Vec2 at) { draw(at - Vec2(0, 4)); };
    p.Button(MILK, {860, 84, 192, 212}, "", {globe, p.Words("Map", 38, INK)}, {.radius = 48, .gap = 6});

    p.Button(MILK, {908, 324, 144, 148}, "", {p.Emoji("⚙️", 84)}, {.radius = 68});
    p.Box(-40, 330, 204, 120, 60, CHALK, edge(5, cream));
    Page::Centre({-5, 335, 164, 110}, Page::Row({p.Emoji("👟", 50), p.Words("x2", 46, WHITE)}, 10));
    // Begins 36 to the left of the page. The 30 on the left move the content by 15, to 83, near
    // the middle of the part that can be seen, which is at 86.
    p.Button(MILK, {-36, 478, 208, 172}, "", {p.Emoji("🎀", 84), p.Words("2d 4h", 36, INK)},
             {.radius = 48, .gap = 2, .left = 30});
    Item shoe = p.Emoji("👟", 116);
    // The opposite of the globe: 4 more in height and painted 4 lower, which adds free space above
    // the shoe.
    shoe.size.y += 4;
    const auto drawShoe = shoe.draw;
    shoe.draw = [drawShoe](Vec2 at) { drawShoe(at + Vec2(0, 4)); };
    // Runs 36 beyond the right side of the page, so the 34 on the right move the content by 17,
    // back to about the middle of the visible part.
    p.Button(LAVENDER, {880, 1296, 236, 232}, "",
             {shoe, p.Chip({}, "0:42", {.size = 42, .height = 62, .left = 24, .right = 24, .fill = LAVENDER.tag})},
             {.radius = 56, .gap = 2, .right = 34});
    // Painted after the button, because it lies on its upper left corner.
    p.Box(856, 1268, 92, 92, 46, WHITE, Page::Shadow(6, 12));
    Page::Centre({856, 1268, 92, 92}, p.Emoji("🎬", 58));

    p.Dome(328, 1744, 76);
    p.Counter(1738);
    // An empty emoji marks the place where the dome stands, and an empty badge means none. The
    // last number moves a picture down, to even out how the pictures sit.
    struct Place {
        const char *emoji, *name, *badge;
        float lower;
    };
    int i = 0;
    for (const Place& place : {Place{"📖", "Menu", "", 20}, Place{"", "Recipes", "1", 0}, Place{"🎯", "Goals", "3", 4},
                               Place{"🎨", "Style", "", 4}, Place{"🛍️", "Shop", "", 0}}) {
        // Five places of 212 from 10 on take up 1060 of the 1080.
        const float x = 10 + static_cast<float>(i++) * 212;
        if (*place.emoji) {
            p.Box(x + 44, 1742, 124, 18, 9, C(0x321006, 0.38f));
            const Item picture = p.Emoji(place.emoji, 138);
            // 16 and half of 180 make 106, the middle of the place, whatever the width of the
            // picture.
            picture.draw({x + 16 + (180 - picture.size.x) / 2, 1594 + place.lower});
        } else {
            // The dome was painted before the counter and only its plate is missing. 328 is the
            // middle of the second place: 10 + 212 + 106.
            p.Box(328 - 92, 1732, 184, 20, 10, {C(0xFFFFFF), C(0xCBD6DE)}, Page::Shadow(4, 6, C(0x321006, 0.35f)));
        }
        Page::Centre({x, 1800, 212, 50}, p.Words(place.name, 38, INK));
        if (*place.badge) p.Badge(*place.emoji ? x + 138 : 360, 1578, place.badge);
    }
}

/// A title, a button and a sentence in every language, the long ones fitted, and all that a text can hold.
void PaintTexts(Page& p) {
    struct Sample {
        const char *language, *title, *word, *sentence;
    };
    const Sample samples[] = {
        {"en", "Welcome back!", "Collect", "Your café earned <#1A639C>1.84M</color> while you were away."},
        {"fr", "Bon retour !", "Récupérer", "Votre café a gagné <#1A639C>1,84 M</color> pendant votre absence."},
        {"de", "Willkommen zurück!", "Einsammeln",
         "Dein Café hat in deiner Abwesenheit <#1A639C>1,84 Mio.</color> verdient."},
        {"es", "¡Bienvenido de nuevo!", "Recoger", "¡Tu cafetería ha ganado <#1A639C>1,84 M</color> en tu ausencia!"},
        {"it", "Bentornato!", "Riscuoti", "Il tuo caffè ha guadagnato <#1A639C>1,84 M</color> mentre eri via."},
        {"pt", "Bem-vindo de volta!", "Recolher", "A sua cafeteria ganhou <#1A639C>1,84 M</color> na sua ausência."},
        {"pl", "Witaj ponownie!", "Odbierz",
         "Podczas twojej nieobecności kawiarnia zarobiła <#1A639C>1,84 mln</color>."},
        {"tr", "Tekrar hoş geldin!", "Topla", "Sen yokken kafen <#1A639C>1,84 Mn</color> kazandı. Şimdi büyüt!"},
        {"ru", "С возвращением!", "Забрать", "Пока вас не было, кафе заработало <#1A639C>1,84 млн</color>."},
        {"ja", "おかえりなさい！", "受け取る",
         "お留守の間に、カフェは<#1A639C>184万</color>を稼ぎました。次は新しいテーブルを置きましょう。"},
        {"ko", "다시 오신 것을 환영합니다!", "받기", "자리를 비운 동안 카페가 <#1A639C>184만</color>을 벌었습니다."},
        {"zh-Hans", "欢迎回来！", "领取", "您离开期间，咖啡馆赚了<#1A639C>184万</color>。快来添置新桌子吧！"},
        {"zh-Hant", "歡迎回來！", "領取", "您離開期間，咖啡館賺了<#1A639C>184萬</color>。快來添置新桌子吧！"},
    };
    p.Box(0, 0, WIDTH, HEIGHT, 0, C(0xFDEFD9));
    int i = 0;
    // Paints the next card and answers its corner. Two columns stand 520 apart; thirteen samples
    // and one extra card make seven rows, and the last ends at 1670.
    const auto card = [&] {
        const float x = 24 + static_cast<float>(i % 2) * 520, y = 16 + static_cast<float>(i / 2) * 238;
        ++i;
        p.Box(x, y, 512, 226, 44, C(0xFFFDF8), Page::Shadow(6, 14, C(0x3E2217, 0.14f)));
        return Vec2(x, y);
    };
    for (const Sample& sample : samples) {
        const Vec2 at = card();
        // Must come before the layouts are made. The samples are laid out directly and not through
        // Keep, whose key does not tell languages apart.
        Fonts::SetLanguage(sample.language);
        TextBox box{.width = 456, .height = 60, .fit = TextFit::LABEL, .vertical = TextBox::Align::MIDDLE};
        p.painter.Draw(TextLayout(sample.title, {.size = 46, .colour = INK, .isFat = true}, box), at + Vec2(28, 14));
        box = {.width = 270, .height = 132, .fit = TextFit::LABEL, .vertical = TextBox::Align::MIDDLE, .lines = 0};
        p.painter.Draw(TextLayout(sample.sentence, {.size = 30, .colour = INK_2, .lineHeight = 1.2f}, box),
                       at + Vec2(28, 78));
        // Painted without a word, because Button does not fit words to a width. The word follows
        // in a box of its own, 12 in from each side and 104 high, which is the face: 116 less the
        // 12 of the lip.
        p.Button(PISTACHIO, {at.x + 312, at.y + 86, 176, 116}, "", {});
        box = {.width = 152,
               .height = 104,
               .fit = TextFit::LABEL,
               .horizontal = TextBox::Align::MIDDLE,
               .vertical = TextBox::Align::MIDDLE};
        p.painter.Draw(TextLayout(sample.word, {.size = 36, .colour = PISTACHIO.text, .isFat = true}, box),
                       at + Vec2(324, 86));
    }
    const Vec2 at = card();
    // One wrapped text mixes sprites by number, an emoji, Greek letters, a link round a coloured
    // part, a sprite called "none" and a Thai letter.
    p.painter.Draw(TextLayout("Pay <sprite=0> 25,000 or <sprite=1> 20 🍔 Ελλάδα <link=terms><#1A639C>the "
                              "terms</color></link> <sprite=none> \u0E01",
                              {.size = 36, .colour = INK}, {.width = 456, .fit = TextFit::WRAP}),
                   at + Vec2(28, 20));
    p.painter.Draw(TextLayout("+480 木曜日", {.size = 48, .colour = WHITE, .outline = 6, .outlineColour = C(0x24502A)}),
                   at + Vec2(28, 156));
    // The language holds for all texts, so it has to go back before anything else is painted.
    Fonts::SetLanguage("en");
}

/// Fills the window with a picture file.
void PaintBackground(const std::string& file) {
    const auto picture = Picture::ReadPng(file);
    // Without the picture the window keeps the colour it was cleared with.
    if (!picture) return;
    unsigned texture = 0, source = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, picture->width, picture->height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 picture->pixels.data());
    glGenFramebuffers(1, &source);
    // Only the reading side is bound, so the blit still writes to the framebuffer that is being
    // painted.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
    // The target runs from HEIGHT up to 0, which turns the picture over, as OpenGL counts rows
    // from the bottom. A picture of another size is stretched to fill the window.
    glBlitFramebuffer(0, 0, picture->width, picture->height, 0, HEIGHT, WIDTH, 0, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    glDeleteFramebuffers(1, &source);
    glDeleteTextures(1, &texture);
}

/// Grey where both agree, brighter the more they differ.
void Compare(const Picture& made, const Picture& goal, const std::string& name, const std::string& file) {
    // Pixels can be paired only at the same size; otherwise there is neither a line nor a file.
    if (made.width != goal.width || made.height != goal.height) return;
    // Begins with 255 everywhere, and the loop writes only the three colours, so the picture stays
    // opaque.
    Picture difference{made.width, made.height, std::vector<std::uint8_t>(made.pixels.size(), 255)};
    double sum = 0;
    std::size_t far = 0;
    for (std::size_t i = 0; i < made.pixels.size(); i += 4) {
        int most = 0;
        for (std::size_t part = 0; part < 3; ++part) {
            // The bytes become int before the subtraction, so a darker pixel gives a negative
            // number and does not wrap round.
            const int d = std::abs(made.pixels[i + part] - goal.pixels[i + part]);
            most = std::max(most, d);
            sum += d;
            // Four times as strong, so that small differences can be seen: 0 stays 0, 10 becomes
            // 40, and from 64 on it is 255.
            difference.pixels[i + part] = static_cast<std::uint8_t>(std::min(255, d * 4));
        }
        // Counts a pixel once if a single colour is off by more than 40; three colours that are
        // each off by 30 do not count.
        far += most > 40;
    }
    const double pixels = static_cast<double>(made.pixels.size()) / 4;
    // The sum runs over three colours of each pixel, hence the 3: one pixel that is off by 10, 20
    // and 30 has a mean of 20.
    fmt::print("{:12} mean difference {:.2f} of 255, {:.2f}% of the pixels differ clearly\n", name, sum / pixels / 3,
               100 * static_cast<double>(far) / pixels);
    difference.WritePng(file);
}
}  // namespace

int main(int count, char** words) {
    if (count < 2) {
        std::puts("painter-pages OUT [GOALS]");
        return 1;
    }
    const std::string out = words[1], goals = count > 2 ? words[2] : "";
    Files::MakeFolder(out);
    const auto display = Display::Open({.width = WIDTH, .height = HEIGHT, .isOffscreen = true});
    if (!display) return 1;
    // Declared after the display, so the page and the painter are gone before the display is.
    Painter painter;
    Page page(painter);

    const auto isDecoration = [](std::string_view name) {
        return name.starts_with("TABLE_") || name.starts_with("FLOOR_") || name.starts_with("WALLPAPER_") ||
               name.starts_with("CARPET_");
    };
    // The test for dishes has a memory: it lets nothing through until BEER comes up, and from then
    // on everything except decoration. It therefore depends on the order of Icons::Names and has
    // to be set back before each run.
    bool hasDishesBegun = false;
    const auto isDish = [&](std::string_view name) {
        hasDishesBegun = hasDishesBegun || name == "BEER";
        return hasDishesBegun && !isDecoration(name);
    };
    // The name serves as the file name of the picture, and as the name under which its goal is
    // looked up.
    const std::pair<const char*, std::function<void()>> pages[] = {
        {"13-kit", [&] { PaintKit(page); }},
        {"14-icons-menu",
         [&] {
             // The page is painted 30 times. Without this, the second frame would also let through
             // the names before BEER.
             hasDishesBegun = false;
             PaintIcons(page, isDish, 100, 14, 173, 108, 22);
         }},
        {"14-icons-decor", [&] { PaintIcons(page, isDecoration, 94, 10, 147, 100, 21); }},
        {"01-hud", [&] { PaintHud(page); }},
        {"texts", [&] { PaintTexts(page); }},
    };
    for (const auto& [name, paint] : pages) {
        using Clock = std::chrono::steady_clock;
        // The first frame is kept apart, as it fills the page's maps of icons and texts. The other
        // two begin very high, so that any real time replaces them.
        double first = 0, later = 1e9, work = 1e9;
        for (int frame = 0; frame < 30; ++frame) {
            glClearColor(0.5f, 0.5f, 0.5f, 1);
            glClear(GL_COLOR_BUFFER_BIT);
            // Only for the last frame, the one that is read and saved. It is loaded before the
            // clocks start, so it does not count in the times.
            if (std::string_view(name) == "01-hud" && frame == 29 && !goals.empty())
                PaintBackground(goals + "/world/cafe.png");
            // Waits until clearing and background are done, so that they do not run on into the
            // measured time.
            glFinish();
            const auto start = Clock::now();
            // Counts the processor time of the whole process, all threads together, so it can come
            // out higher than the time on the clock.
            const std::clock_t begun = std::clock();
            painter.Begin(WIDTH, HEIGHT);
            paint();
            painter.End();
            const double time = std::chrono::duration<double, std::milli>(Clock::now() - start).count();
            // Frame 0 sets the first time; the 29 after it leave the shortest of theirs.
            frame == 0 ? first = time : later = std::min(later, time);
            // The time on the clock was taken before this wait and the work is taken after it, so
            // the work also holds what the process still does until the picture is finished.
            glFinish();
            work = std::min(work, static_cast<double>(std::clock() - begun) * 1000 / CLOCKS_PER_SEC);
        }
        // The loop does not clear after painting, so the last frame is still there to be read.
        const Picture made = display->Read();
        made.WritePng(fmt::format("{}/{}.png", out, name));
        fmt::print(
            "{:12} {} elements, {} draw calls, {:.2f} ms the first time, {:.3f} ms then; {:.0f} ms of work on all "
            "cores\n",
            name, painter.LastFrame().elements, painter.LastFrame().drawCalls, first, later, work);
        if (const auto goal = Picture::ReadPng(fmt::format("{}/{}.png", goals, name)))
            Compare(made, *goal, name, fmt::format("{}/{}-difference.png", out, name));
    }
    return 0;
}
