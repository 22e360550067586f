#pragma once

#include <vector>

#include "platform/object/Component.h"
#include "platform/render/WorldLight.h"

/// Sun, sky, fog and background of a scene. The one that was switched on last counts; without any it is a sunny day.
class LightSettings final : public Component {
public:
    struct Stop {
        /// From 0 to 1.
        float at = 0;
        Colour colour;
        RECORD(at, colour)
    };
    struct Halo {
        /// In shares of the picture's width, from its upper left corner.
        Vec2 centre{0.5f};
        float radius = 0;
        /// From the middle to the rim.
        std::vector<Stop> stops;
        RECORD(centre, radius, stops)
    };

    static const WorldLight& InUse();

    /// As in Halo; a radius of 0 hides it.
    void SetHaloPlace(Vec2 centre, float radius);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnFieldsChanged() override { _isFresh = false; }

private:
    const WorldLight& Light();

    /// Towards the sun. Turns with the object.
    Vec3 _sunFrom{-0.46f, 0.80f, -0.56f};
    Colour _sun = Colour::Hex(0xFFF1DA), _sky = Colour::Hex(0xEAE3FA), _ground = Colour::Hex(0xFFE4D2);
    float _sunStrength = 0.72f, _skyStrength = 0.58f, _groundStrength = 0.64f;
    Colour _fog = Colour::Hex(0xCFE9F2);
    /// Where the fog begins and where it hides everything, in metres.
    Vec2 _fogRange{66, 150};
    /// Shadows fall within a square round this point of the world.
    Vec3 _shadowCentre{0, 0, 13};
    float _shadowReach = 24;
    /// Behind the world, from top to bottom; none is the colour of the fog.
    std::vector<Stop> _backdrop;
    Halo _halo;

    WorldLight _light;
    bool _isFresh = false;
    std::uint32_t _placeVersion = 0;

    FIELDS(Component, _sunFrom, _sun, _sky, _ground, _sunStrength, _skyStrength, _groundStrength, _fog, _fogRange,
           _shadowCentre, _shadowReach, _backdrop, _halo)
};
