#include "platform/ui/Sprite.h"

#include <algorithm>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/io/Json.h"
#include "platform/object/ValueType.h"
#include "platform/render/Display.h"
#include "platform/ui/SpriteNames.h"
#include "platform/ui/paint/LookFile.h"
#include "platform/ui/paint/Painter.h"

namespace {
const std::string FILE_NAME = "look/sprites.json";

using Mistake = LookFile::Mistake;
using Values = LookFile::Values;

/// From the edges of the rectangle inwards.
struct Inset {
    float left = 0, top = 0, right = 0, bottom = 0;
};
Inset Blend(const Inset& a, const Inset& b, float share) {
    const auto part = [&](float from, float to) { return from + (to - from) * share; };
    return {part(a.left, b.left), part(a.top, b.top), part(a.right, b.right), part(a.bottom, b.bottom)};
}

struct Layer {
    Inset inset, pressed;
    /// Drawn into the inset rectangle.
    Shape shape;
    /// Above 0: a ring of this thickness, in the first colour of the shape.
    float ring = 0;
    const Icon* icon = nullptr;

    Rect RectIn(Vec2 size, float press) const {
        const Inset now = Blend(inset, pressed, press);
        return {now.left, now.top, size.x - now.left - now.right, size.y - now.top - now.bottom};
    }
};

float Number(const Json& node) { return LookFile::Number(node); }
}  // namespace

struct Sprite::Data {
    std::string name;
    std::vector<Layer> layers;
    /// Drawn as an icon: it keeps its form.
    const Icon* icon = nullptr;
    std::unique_ptr<const Icon> photo;
};

struct Sprite::Catalogue {
    const LookFile file{FILE_NAME};
    const Json sprites = file["sprites"];
    std::map<std::string, std::unique_ptr<Data>, std::less<>> made;
    std::map<const Picture*, std::unique_ptr<Data>> photos;

    static Inset ReadInset(const Json& node) {
        if (!node.IsArray()) return {Number(node), Number(node), Number(node), Number(node)};
        return {Number(node[0]), Number(node[1]), Number(node[2]), Number(node[3])};
    }

    static Layer ReadLayer(const Json& node, const Values& values) {
        static const std::vector<std::string_view> KNOWN{"inset",    "pressed", "radius", "fill", "outline",
                                                         "crescent", "shadow",  "turn",   "ring", "icon"};
        for (const Json::Member& member : node.Members()) {
            if (std::find(KNOWN.begin(), KNOWN.end(), member.key) == KNOWN.end())
                throw Mistake(fmt::format("it cannot have \"{}\"", member.key));
        }
        Layer layer;
        if (const Json inset = node["inset"]) layer.inset = ReadInset(inset);
        layer.pressed = node["pressed"] ? ReadInset(node["pressed"]) : layer.inset;
        LookFile::ReadShape(node, values, layer.shape);
        layer.ring = node["ring"].AsFloat();
        if (const Json icon = node["icon"]) layer.icon = &Icons::Find(icon.AsText());
        return layer;
    }

    std::vector<Layer> ReadLayers(const Json& node) const {
        Json drawing = node;
        Values values;
        if (node.IsArray() && node[0].IsText()) {
            drawing = file.KindOf(node, values);
        }
        std::vector<Layer> layers;
        if (drawing.IsObject()) {
            layers.push_back(ReadLayer(drawing, values));
        } else if (drawing.IsArray()) {
            for (const Json& layer : drawing.Elements()) layers.push_back(ReadLayer(layer, values));
        } else {
            throw Mistake("it has no shapes");
        }
        return layers;
    }

    /// Shapes that are written in several places alike are the same sprite.
    const Data* OnTheSpot(const Json& node) {
        std::unique_ptr<Data>& data = made[node.ToJson()];
        if (!data) data = std::make_unique<Data>(Data{{}, ReadLayers(node)});
        return data.get();
    }

    const Data* Named(std::string_view name) {
        if (const auto found = made.find(name); found != made.end()) return found->second.get();
        auto data = std::make_unique<Data>(Data{std::string(name)});
        if (const Json node = sprites[name]) {
            try {
                data->layers = ReadLayers(node);
            } catch (const Mistake& mistake) {
                Log::Error(fmt::format("A mistake in the sprite \"{}\": {}", name, mistake.what()), FILE_NAME);
            }
        }
        if (data->layers.empty())
            data->icon = file.IsFine() || Icons::Has(name) ? &Icons::Find(name) : &Icons::StandIn();
        return made.emplace(name, std::move(data)).first->second.get();
    }
};

Sprite::Catalogue& Sprite::GetCatalogue() {
    static PerRun<Catalogue> catalogue;
    return catalogue;
}

Sprite Sprite::Named(std::string_view name) { return name.empty() ? Sprite() : Sprite(GetCatalogue().Named(name)); }

bool HasSprite(std::string_view name) {
    struct Names {
        const Json sprites = LookFile(FILE_NAME)["sprites"];
    };
    static PerRun<Names> names;
    return names->sprites[name] || Icons::Has(name);
}

Sprite Sprite::Of(std::shared_ptr<const Picture> picture) {
    if (!picture || picture->width <= 0 || picture->height <= 0) return {};
    std::unique_ptr<Data>& data = GetCatalogue().photos[picture.get()];
    if (!data) {
        const Vec2 size(picture->width, picture->height);
        data = std::make_unique<Data>();
        data->photo =
            std::make_unique<const Icon>(Icon{size, {Icon::Photo{std::move(picture), {0, 0, size.x, size.y}}}});
        data->icon = data->photo.get();
    }
    return Sprite(data.get());
}

const std::string& Sprite::Name() const {
    static const std::string NONE;
    return _data ? _data->name : NONE;
}

float Sprite::Radius() const {
    return _data && !_data->layers.empty() ? _data->layers.front().shape.corners.topLeft : 0;
}

Rect Sprite::Face(Vec2 size, float press) const {
    return _data && !_data->layers.empty() ? _data->layers.back().RectIn(size, press) : Rect{0, 0, size.x, size.y};
}

namespace {
/// What is left of a shape that is filled so far. It stays as long as it is high, so that its ends stay round.
Rect Filled(Rect rect, Sprite::Way way, float share) {
    const bool isUpright = way == Sprite::Way::UP || way == Sprite::Way::DOWN;
    float& length = isUpright ? rect.height : rect.width;
    const float all = length;
    length = std::max(all * share, std::min(rect.width, rect.height));
    if (way == Sprite::Way::LEFT) rect.x += all - length;
    if (way == Sprite::Way::UP) rect.y += all - length;
    return rect;
}

/// The part of an icon that is seen; the rest is cut off.
Rect Seen(Rect rect, Sprite::Way way, float share) {
    if (way == Sprite::Way::LEFT) rect.x += rect.width * (1 - share);
    if (way == Sprite::Way::UP) rect.y += rect.height * (1 - share);
    (way == Sprite::Way::UP || way == Sprite::Way::DOWN ? rect.height : rect.width) *= share;
    return rect;
}
}  // namespace

void Sprite::Draw(Painter& painter, Vec2 size, const Look& look) const {
    const float share = look.way == Way::WHOLE ? 1 : look.share;
    if (!_data || share <= 0) return;
    painter.SetGrey(look.grey);
    const auto drawIcon = [&](const Icon& icon, Rect rect) {
        const bool isCut = share < 1 && look.way != Way::ROUND;
        if (isCut) painter.PushClip(Seen(rect, look.way, share));
        painter.SetTint(look.tint);
        painter.Draw(icon, rect, {.mask = look.mask, .keepsAspect = look.keepsAspect});
        if (isCut) painter.PopClip();
    };
    if (_data->icon) return drawIcon(*_data->icon, {0, 0, size.x, size.y});

    for (const Layer& layer : _data->layers) {
        const Rect rect = layer.RectIn(size, look.press);
        if (rect.width <= 0 || rect.height <= 0) continue;
        if (layer.icon) {
            drawIcon(*layer.icon, rect);
            continue;
        }
        painter.SetTint(::Blend(look.tint, Colour{0, 0, 0, 0.3f * look.tint.a}, look.mask));
        const bool isPart = look.way == Way::ROUND && share < 1;
        if (layer.ring > 0 || isPart) {
            const float radius = std::min(rect.width, rect.height) / 2;
            painter.Draw(Ring{.centre = {rect.x + rect.width / 2, rect.y + rect.height / 2},
                              .radius = radius,
                              .thickness = layer.ring > 0 ? layer.ring : radius,
                              .colour = layer.shape.fill.first,
                              .share = share});
            continue;
        }
        Shape shape = layer.shape;
        shape.rect = share < 1 ? Filled(rect, look.way, share) : rect;
        // Nearer to the ground.
        const float height = 1 - 0.625f * look.press;
        shape.shadowOffset *= height;
        shape.shadowBlur *= height;
        painter.Draw(shape);
    }
}

// ---- as a field

class SpriteValue final : public detail::TypedValue<Sprite> {
    std::string Name() const override { return "a sprite's name, or shapes"; }
    void ReadAs(Sprite& value, const Json& json, FieldReader&) const override {
        if (json.IsText()) {
            value = Sprite::Named(json.AsText());
        } else {
            value = json.IsNull() ? Sprite() : Sprite(Sprite::GetCatalogue().OnTheSpot(json));
        }
    }
    std::string TextAs(const Sprite& value) const override {
        return !value ? "none" : value.Name().empty() ? "shapes" : value.Name();
    }
};

template <>
const ValueType& ValueTypeOf<Sprite>() {
    static const SpriteValue type;
    return type;
}
