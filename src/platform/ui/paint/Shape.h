#pragma once

#include "platform/base/Colour.h"
#include "platform/base/Maths.h"

// Lengths are in canvas units, x to the right, y down. Angles are in degrees, clockwise on the screen.

/// One colour, or two that run into each other.
struct Fill {
    Colour first{1, 1, 1, 0}, second{1, 1, 1, 0};
    /// The first colour holds up to this part of the way, the second from that part on.
    float from = 0, to = 1;
    /// The way: 0 from top to bottom, -90 from left to right.
    float degrees = 0;

    Fill() = default;
    Fill(Colour colour) : first(colour), second(colour) {}
    Fill(Colour top, Colour bottom, float holdsTo = 0, float endsAt = 1, float turn = 0)
        : first(top), second(bottom), from(holdsTo), to(endsAt), degrees(turn) {}
};

/// A radius for each corner. Radii that are too large for the shape shrink together, so 9999 gives round ends.
struct Corners {
    float topLeft = 0, topRight = 0, bottomRight = 0, bottomLeft = 0;

    Corners() = default;
    Corners(float all) : topLeft(all), topRight(all), bottomRight(all), bottomLeft(all) {}
    Corners(float tl, float tr, float br, float bl) : topLeft(tl), topRight(tr), bottomRight(br), bottomLeft(bl) {}
};

/// A rectangle with round corners, and all that a control of the game is made of. What is left out is not drawn.
struct Shape {
    Rect rect;
    Corners corners;
    Fill fill;

    /// An edge inside the rectangle.
    float outline = 0;
    Colour outlineColour{};

    /// A crescent along the inner top edge, this high in the middle: a gleam when light, a shade when dark. A negative
    /// height puts it along the bottom.
    float crescent = 0;
    Colour crescentColour{};

    /// Falls only outside the shape, so that it does not show through.
    Colour shadowColour{0, 0, 0, 0};
    Vec2 shadowOffset{0};
    float shadowBlur = 0;

    /// Turned about its middle.
    float degrees = 0;

    static Shape Disc(Vec2 centre, float radius, Fill fill) {
        return {
            .rect = {centre.x - radius, centre.y - radius, 2 * radius, 2 * radius}, .corners = radius, .fill = fill};
    }
    /// A line with round ends, which lie beyond the two points by half its thickness.
    static Shape Line(Vec2 from, Vec2 to, float thickness, Fill fill) {
        const Vec2 way = to - from, middle = (from + to) / 2.0f;
        const float length = glm::length(way) + thickness;
        return {.rect = {middle.x - length / 2, middle.y - thickness / 2, length, thickness},
                .corners = thickness / 2,
                .fill = fill,
                .degrees = glm::degrees(std::atan2(way.y, way.x))};
    }
};

/// A ring, or a part of one that begins at the top and runs clockwise.
struct Ring {
    Vec2 centre{0};
    /// To the outer edge.
    float radius = 0, thickness = 0;
    Colour colour;
    /// How much of the ring there is, 0 to 1.
    float share = 1;
    /// Where it begins, clockwise from the top.
    float degrees = 0;
    bool hasRoundEnds = false;
};
