#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "platform/base/Colour.h"
#include "platform/object/DataAsset.h"
#include "platform/render/WorldRenderer.h"

/// What a particle effect is made of: data/assets/particles.
///
/// Movements are told as ways, not speeds: a spark that flies 1.2 m in its life of 0.7 s. Metres and sizes grow with
/// the scale of the effect's object.
class ParticleData final : public DataAsset {
public:
    struct Emitter {
        MEMBER_ENUM(Way, SCATTERED, UPRIGHT_RING, FLAT_RING)

        ParticleQuad::Shape shape = ParticleQuad::Shape::DOT;
        /// A small model instead of a flat picture.
        std::string model;
        /// Given to the particles in turn.
        std::vector<Colour> colours{Colour()};
        /// Which of the effect's own colours replaces these: 1, 2, ... or 0 for none.
        int dye = 0;
        float opacity = 1;

        /// How many at once, and how many a second after that.
        int count = 0;
        float rate = 0;
        /// Seconds after the effect's start.
        float start = 0;
        /// Seconds; by chance between the two.
        Vec2 life{1};

        /// The middle, and how far from it they begin on each side.
        Vec3 at{0}, spread{0};
        /// How they fly apart: by chance to all sides, or evenly round the middle.
        Way way = Way::SCATTERED;
        /// Metres from the middle at the beginning and at the end of that flight, which slows down.
        Vec2 out{0};
        /// Seconds that the flight takes; 0 for the whole life.
        float flight = 0;
        /// Metres in the whole life: evenly, and as a stone falls.
        Vec3 move{0};
        float fall = 0;

        /// Metres; by chance between the two.
        Vec2 size{0.1f};
        /// The size at birth and at the end, as shares.
        Vec2 grow{1};
        /// The width as a share of the height.
        float thin = 1;
        /// Degrees at birth, by chance up to so many to both sides, and degrees a second.
        float turn = 0, spin = 0;
        /// Its upper end points away from the middle.
        bool pointsOut = false;
        /// Shares of the life in which it appears and fades.
        Vec2 fade{0, 0.3f};
        int order = 0;

        RECORD(shape, model, colours, dye, opacity, count, rate, start, life, at, spread, way, out, flight, move, fall,
               size, grow, thin, turn, spin, pointsOut, fade, order)
    };

    const std::vector<Emitter>& Emitters() const { return _emitters; }
    /// Seconds in which particles are made; then it begins anew when it is looping.
    float Length() const { return std::max(_length, 0.05f); }
    bool IsLooping() const { return _isLooping; }
    float LongestLife() const;
    /// Seconds from its start until the last particle is gone, when it does not loop.
    float WholeLength() const;

private:
    std::vector<Emitter> _emitters;
    float _length = 1;
    bool _isLooping = false;

    FIELDS(DataAsset, _emitters, _length, _isLooping)
};
