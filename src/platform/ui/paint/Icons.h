#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "platform/ui/paint/Shape.h"

struct Picture;
class TextLayout;

/// A picture made of shapes, emoji and letters, each over the one before it.
struct Icon {
    struct Emoji {
        std::uint32_t glyph = 0;
        Vec2 centre{0};
        /// The font size; the picture is a quarter wider.
        float size = 1;
        float degrees = 0;
    };
    struct Letters {
        std::shared_ptr<const TextLayout> layout;
        Vec2 centre{0};
        float scale = 1;
    };
    /// A picture from outside, such as one that was downloaded.
    struct Photo {
        std::shared_ptr<const Picture> picture;
        Rect rect;
    };
    using Part = std::variant<Shape, Ring, Emoji, Letters, Photo>;

    /// The parts lie between 0 and this; a shadow may reach a quarter beyond.
    Vec2 size{1};
    std::vector<Part> parts;
};

/// How an icon is shown.
struct IconLook {
    Colour tint{};
    /// 1 takes all colour away, for what is locked.
    float grey = 0;
    /// From 0, the icon, to 1, nothing but its outline filled with the mask's colour: what is still to be discovered.
    float mask = 0;
    Colour maskColour{0, 0, 0, 0.3f};
    /// Lowers the icon's own flat shadow by so much; 0: no shadow.
    float shadow = 0;
    /// Off: the icon fills its rectangle, however distorted.
    bool keepsAspect = true;
};

/// The icons of "look/icons.json" in the data folder, which says how they are written.
class Icons {
public:
    /// Stays valid for the whole run. A missing icon is reported once, and a question mark in a box stands in for it.
    static const Icon& Find(std::string_view name);
    /// A question mark in a box.
    static const Icon& StandIn();
    static bool Has(std::string_view name);
    static std::vector<std::string> Names();
    /// The icon that a text means: by its name, or by its number in the file's list of "sprites".
    static std::string NameInText(std::string_view nameOrNumber);

private:
    struct Catalogue;
    static Catalogue& GetCatalogue();
};
