#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/base/Colour.h"
#include "platform/base/Maths.h"

class Painter;
struct Picture;
class ValueType;
template <class T>
const ValueType& ValueTypeOf();

/// A picture for images: an icon, or shapes that stretch with the rectangle, such as a button's face. A small value to
/// keep, copy and compare; an empty one is no picture.
///
/// In files its name, from "look/sprites.json" or else an icon's, or shapes on the spot: {"radius": 48, "fill":
/// "#FFFDF8"}. The head of sprites.json tells what shapes may have.
class Sprite {
public:
    /// How much of it is seen.
    enum class Way { WHOLE, RIGHT, LEFT, UP, DOWN, ROUND };
    struct Look {
        Colour tint{};
        float grey = 0, mask = 0;
        /// How far its control is pressed.
        float press = 0;
        bool keepsAspect = true;
        Way way = Way::WHOLE;
        float share = 1;
    };

    Sprite() = default;
    /// A missing one is reported once; a red box with a question mark stands in for it.
    static Sprite Named(std::string_view name);
    /// A picture from outside, such as one that was downloaded. It is kept for the rest of the run.
    static Sprite Of(std::shared_ptr<const Picture> picture);

    explicit operator bool() const { return _data != nullptr; }
    bool operator==(const Sprite&) const = default;
    /// Empty for shapes written on the spot.
    const std::string& Name() const;

    void Draw(Painter& painter, Vec2 size, const Look& look) const;
    /// Where its uppermost shape lies: a button's face, without the lip.
    Rect Face(Vec2 size, float press = 0) const;
    /// Of its round corners.
    float Radius() const;

private:
    friend class SpriteValue;
    struct Data;
    struct Catalogue;
    static Catalogue& GetCatalogue();
    explicit Sprite(const Data* data) : _data(data) {}

    const Data* _data = nullptr;
};

template <>
const ValueType& ValueTypeOf<Sprite>();
