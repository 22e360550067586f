/*
 * Reads icons from a JSON file into lists of parts, and finds them by name. Icons::Find asks the
 * catalogue, whose Get reads an icon on first use: Read takes the size and has ReadPart add the
 * parts, which calls Get again for an icon inside an icon. Results stay in the map made, so one
 * reading serves all later calls. A Mistake thrown anywhere on this way is caught in Get, which
 * logs it and puts the question mark box in the icon's place.
 */
#include "platform/ui/paint/Icons.h"

#include <fmt/format.h>

#include <charconv>
#include <map>
#include <set>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/io/Json.h"
#include "platform/ui/paint/Fonts.h"
#include "platform/ui/paint/LookFile.h"
#include "platform/ui/paint/TextLayout.h"

namespace {
const std::string FILE_NAME = "look/icons.json";

using Mistake = LookFile::Mistake;
using Values = LookFile::Values;

float Number(const Json& node) { return LookFile::Number(node); }
Vec2 Point(const Json& node) { return {Number(node[0]), Number(node[1])}; }

/// Moves a part of one icon into another: turned about the icon's middle, scaled, then shifted.
struct Mover {
    Vec2 shift, middle;
    float scale, degrees;

    // With middle (0.5, 0.5), 90 degrees, scale 0.5 and shift (0.25, 0.25), the place (1, 0.5)
    // turns to (0.5, 1) and ends at (0.5, 0.75).
    Vec2 operator()(Vec2 place) const {
        const float angle = glm::radians(degrees), c = std::cos(angle), s = std::sin(angle);
        const Vec2 from = place - middle;
        return (middle + Vec2(c * from.x - s * from.y, s * from.x + c * from.y)) * scale + shift;
    }
    void operator()(Icon::Part& part) const {
        if (auto* shape = std::get_if<Shape>(&part)) {
            Rect& rect = shape->rect;
            // The rectangle itself stays upright, and its turn is kept in degrees. So only its
            // centre goes through the full movement, and the sides are just scaled around it.
            const Vec2 centre = (*this)({rect.x + rect.width / 2, rect.y + rect.height / 2});
            rect = {centre.x - rect.width * scale / 2, centre.y - rect.height * scale / 2, rect.width * scale,
                    rect.height * scale};
            Corners& corners = shape->corners;
            for (float* length :
                 {&corners.topLeft, &corners.topRight, &corners.bottomRight, &corners.bottomLeft, &shape->outline,
                  &shape->crescent, &shape->shadowOffset.x, &shape->shadowOffset.y, &shape->shadowBlur}) {
                *length *= scale;
            }
            shape->degrees += degrees;
        } else if (auto* ring = std::get_if<Ring>(&part)) {
            ring->centre = (*this)(ring->centre);
            ring->radius *= scale;
            ring->thickness *= scale;
            ring->degrees += degrees;
        } else if (auto* emoji = std::get_if<Icon::Emoji>(&part)) {
            emoji->centre = (*this)(emoji->centre);
            emoji->size *= scale;
            emoji->degrees += degrees;
        } else if (auto* letters = std::get_if<Icon::Letters>(&part)) {
            // Letters have no angle of their own: they move and scale with the icon but stay
            // upright.
            letters->centre = (*this)(letters->centre);
            letters->scale *= scale;
        }
    }
};

Icon OfEmoji(std::uint32_t glyph) {
    // An emoji of font size 1 in the middle of an icon of just its size, about 1.25 by 1.17.
    const Vec2 size{Fonts::EMOJI_WIDTH, Fonts::EMOJI_HEIGHT};
    return {size, {Icon::Emoji{.glyph = glyph, .centre = size / 2.0f}}};
}
}  // namespace

struct Icons::Catalogue {
    // The order matters: members are initialised as declared, and icons is taken from file.
    const LookFile file{FILE_NAME};
    const Json icons = file["icons"];
    std::vector<std::string> sprites;
    // A map, because its entries do not move when others are added. The pointers from Get and the
    // references from Find rely on that.
    std::map<std::string, Icon, std::less<>> made;
    std::set<std::string, std::less<>> inProgress;

    Catalogue() {
        for (const Json& name : file["sprites"].Elements()) sprites.push_back(name.AsText());
    }

    static std::uint32_t ReadEmoji(const std::string& text) {
        const Fonts::Glyph glyph = Fonts::ShapeEmoji(text);
        if (!Fonts::Has(Fonts::EMOJI)) throw Mistake("");  // said by the fonts
        if (glyph.id == 0) throw Mistake(fmt::format("there is no picture for \"{}\"", text));
        return glyph.id;
    }

    static Shape ReadShape(const Json& node, const Values& values) {
        Shape shape;
        if (const Json box = node["box"]) {
            shape.rect = {Number(box[0]), Number(box[1]), Number(box[2]), Number(box[3])};
        } else if (const Json disc = node["disc"]) {
            shape = Shape::Disc(Point(disc), Number(disc[2]), {});
        } else if (const Json line = node["line"]) {
            shape = Shape::Line(Point(line), {Number(line[2]), Number(line[3])}, Number(line[4]), {});
        } else {
            throw Mistake("a part is none of box, disc, line, ring, emoji, text and icon");
        }
        // The remaining properties are read last, because Disc and Line above replace the whole
        // shape and would wipe them out.
        LookFile::ReadShape(node, values, shape);
        return shape;
    }

    void ReadPart(const Json& node, const Values& values, Icon& icon) {
        // A part whose needed word is absent is left out without an error. The same goes for an
        // icon, emoji or text below whose own word is absent.
        if (const Json needed = node["needs"]; needed && !LookFile::Word(needed, values)) return;
        if (const Json name = node["icon"]) {
            const auto word = LookFile::Word(name, values);
            if (!word) return;
            const Icon* inner = Get(*word);
            if (!inner) throw Mistake(fmt::format("there is no icon \"{}\" to put into it", *word));
            const Vec2 at = Point(node["at"]);
            const float scale = node["scale"].AsFloat(1);
            // The turn is about the inner icon's middle, but scaling starts from its corner.
            // Unturned, that corner lands on "at": with "at" (0.5, 0.5) and scale 0.5, an icon of
            // size 1 covers 0.5 to 1 both ways.
            const Mover move{at, inner->size / 2.0f, scale, node["turn"].AsFloat()};
            // Each part is copied before it is moved, since the inner icon is the stored one that
            // others use too.
            for (Icon::Part part : inner->parts) {
                move(part);
                icon.parts.push_back(std::move(part));
            }
        } else if (const Json emoji = node["emoji"]) {
            const auto word = LookFile::Word(emoji, values);
            if (!word) return;
            icon.parts.push_back(
                Icon::Emoji{ReadEmoji(*word), Point(node["at"]), Number(node["size"]), node["turn"].AsFloat()});
        } else if (const Json text = node["text"]) {
            const auto word = LookFile::Word(text, values);
            if (!word) return;
            const TextStyle style{.size = Number(node["size"]),
                                  .colour = LookFile::ReadColour(node["fill"], values),
                                  .isFat = node["fat"].AsBool()};
            // The layout is shared: when this icon is put into another, only the part with its
            // centre and scale is copied.
            icon.parts.push_back(Icon::Letters{std::make_shared<TextLayout>(*word, style), Point(node["at"])});
        } else if (const Json ring = node["ring"]) {
            icon.parts.push_back(Ring{.centre = Point(ring),
                                      .radius = Number(ring[2]),
                                      .thickness = Number(ring[3]),
                                      .colour = LookFile::ReadColour(node["fill"], values),
                                      .share = node["share"].AsFloat(1),
                                      .degrees = node["turn"].AsFloat(),
                                      .hasRoundEnds = node["round"].AsBool()});
        } else {
            icon.parts.push_back(ReadShape(node, values));
        }
    }

    Icon Read(const Json& node) {
        // Plain text is an emoji.
        if (node.IsText()) return OfEmoji(ReadEmoji(node.AsText()));
        Json drawing = node;
        Values values;
        if (node.IsArray()) {
            drawing = file.KindOf(node, values);
        }
        Icon icon;
        if (const Json size = drawing["size"]) icon.size = Point(size);
        // Written as a negated test so that a size that is not a number is refused too. Without
        // "size" the icon keeps its default of 1 by 1.
        if (!(icon.size.x > 0 && icon.size.y > 0)) throw Mistake("its size is not above 0");
        for (const Json& part : drawing["parts"].Elements()) ReadPart(part, values, icon);
        return icon;
    }

    /// Icons are read when they are first needed.
    const Icon* Get(std::string_view name) {
        if (const auto found = made.find(name); found != made.end()) return &found->second;
        const Json node = icons[name];
        if (!node) return nullptr;
        if (!inProgress.emplace(name).second) throw Mistake("it contains itself");
        Icon icon;
        try {
            icon = Read(node);
        } catch (const Mistake& mistake) {
            if (*mistake.what())
                Log::Error(fmt::format("A mistake in the icon \"{}\": {}", name, mistake.what()), FILE_NAME);
            icon = StandIn();
        }
        inProgress.erase(inProgress.find(name));
        return &made.emplace(name, std::move(icon)).first->second;
    }

    // Made entirely in code, so it does not depend on the icon file being readable.
    static Icon StandIn() {
        const TextStyle style{.size = 0.8f, .colour = Colour::Hex(0xFFFFFF), .isFat = true};
        return {Vec2(1),
                {Shape{.rect = {0.05f, 0.05f, 0.9f, 0.9f},
                       .corners = 0.2f,
                       .fill = Colour::Hex(0xD2304B),
                       .outline = 0.06f,
                       .outlineColour = {}},
                 Icon::Letters{std::make_shared<TextLayout>("?", style), Vec2(0.5f)}}};
    }
};

Icons::Catalogue& Icons::GetCatalogue() {
    static PerRun<Catalogue> catalogue;
    return catalogue;
}

const Icon& Icons::Find(std::string_view name) {
    Catalogue& catalogue = GetCatalogue();
    if (const Icon* icon = catalogue.Get(name)) return *icon;
    // When the file itself has a problem, the single missing icons are not reported on top of it.
    if (catalogue.file.IsFine()) Log::Error(fmt::format("There is no icon \"{}\"", name), FILE_NAME);
    // Stored under the name asked for. Get looks into made before the file, so the next call finds
    // it there and logs nothing.
    return catalogue.made.emplace(name, Catalogue::StandIn()).first->second;
}

const Icon& Icons::StandIn() {
    static PerRun<Icon> icon;
    // An icon without parts has not been filled yet, so the first call builds it and later ones
    // return the same object.
    if (icon->parts.empty()) *icon = Catalogue::StandIn();
    return *icon;
}

bool Icons::Has(std::string_view name) { return static_cast<bool>(GetCatalogue().icons[name]); }

std::vector<std::string> Icons::Names() {
    std::vector<std::string> names;
    for (const Json::Member& icon : GetCatalogue().icons.Members()) names.push_back(icon.key);
    return names;
}

std::string Icons::NameInText(std::string_view nameOrNumber) {
    std::size_t number = 0;
    const char* end = nameOrNumber.data() + nameOrNumber.size();
    const auto [stop, error] = std::from_chars(nameOrNumber.data(), end, number);
    const auto& sprites = GetCatalogue().sprites;
    // A number counts only if it takes up the whole text and lies within the list, which starts at
    // 0. "12" gives sprites[12] if there are at least 13; "12a", "-1" and numbers too large are
    // returned unchanged, as names.
    return error == std::errc() && stop == end && number < sprites.size() ? sprites[number] : std::string(nameOrNumber);
}
