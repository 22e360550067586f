#pragma once

#include <string>
#include <vector>

#include "platform/base/Colour.h"

/// The light that a colour of the screen stands for.
Vec3 ToLinear(Colour colour);

/// Light, air and background of a scene.
struct WorldLight {
    struct Lamp {
        Colour colour;
        float strength = 1;
        Vec3 Linear() const;
        bool operator==(const Lamp&) const = default;
    };
    /// Towards the sun.
    Vec3 sunFrom{-0.46f, 0.80f, -0.56f};
    Lamp sun{Colour::Hex(0xFFF1DA), 0.72f};
    /// On what looks up, and on what looks down.
    Lamp sky{Colour::Hex(0xEAE3FA), 0.58f}, ground{Colour::Hex(0xFFE4D2), 0.64f};
    Colour fog = Colour::Hex(0xCFE9F2);
    /// Where the fog begins and where it hides everything, in metres.
    Vec2 fogRange{66, 150};

    /// The shadow map covers a square so far round a point.
    Vec3 shadowCentre{0, 0, 13};
    float shadowReach = 24;

    struct Stop {
        float at = 0;
        Colour colour;
        bool operator==(const Stop&) const = default;
    };
    /// From top to bottom. Without stops the background has the fog's colour.
    std::vector<Stop> backdrop;
    /// A bright disc behind the world, in shares of the picture's width; stops from its middle to its rim.
    struct Halo {
        Vec2 centre{0.5f, 0.5f};
        float radius = 0;
        std::vector<Stop> stops;
        bool operator==(const Halo&) const = default;
    } halo;

    bool operator==(const WorldLight&) const = default;
};
