#pragma once

#include <array>
#include <string>
#include <vector>

#include "platform/render/Mesh.h"

/// How finely a thing is drawn: as it is, with fewer triangles the farther it is away, or just well enough for its
/// shadow. The rough ones also leave out what is only some pixels large; they serve where there is no graphics card.
enum class Detail { FULL, FAR, FARTHEST, ROUGH, ROUGHEST, SHADOW, ROUGH_SHADOW };
constexpr std::size_t DETAILS = 7;
constexpr bool IsRough(Detail detail) {
    return detail == Detail::ROUGH || detail == Detail::ROUGHEST || detail == Detail::ROUGH_SHADOW;
}

/// A soft dark disc on the floor below a thing, drawn over the finished picture. With a light colour it is a glow.
struct ShadeDisc {
    Vec3 at{0}, turn{0};
    Vec2 size{1};
    float strength = 0.42f;
    /// Linear.
    Vec3 colour{0};
    bool isSquare = false;

    /// A round or rounded disc, 2 across, dark in the middle and clear at the rim.
    static Mesh MakeMesh(bool isSquare, bool isRough = false);
};

/// What stands in the world, ready to be drawn any number of times.
struct Model {
    /// How far the surface of each mesh may lie beside the right one, in metres. The roughest is no worse than the one
    /// that throws still shadows, or it would lie inside it and shade itself.
    static constexpr float TOLERANCES[DETAILS] = {0, 0.006f, 0.012f, 0.045f, 0.045f, 0.02f, 0.06f};

    struct Part {
        /// The joint it hangs on; "body" for things without joints.
        std::string joint;
        Mesh mesh;
        /// For the details after the full one; empty where the mesh above serves. Of those for shadows neither normals
        /// nor colours count.
        std::array<Mesh, DETAILS - 1> simpler;
        /// The joint's number in the figure, -1 for things without joints, and its place at rest.
        int jointIndex = -1;
        Vec3 rest{0};

        const Mesh& At(Detail detail) const {
            const Mesh& own = detail == Detail::FULL ? mesh : simpler[static_cast<std::size_t>(detail) - 1];
            return own.indices.empty() ? mesh : own;
        }
    };

    std::string name;
    std::vector<Part> parts;
    std::vector<ShadeDisc> shades;
    /// In the model's own space, at rest.
    Bounds bounds;
    /// Linear colours of the shapes that an object may dye otherwise.
    std::array<Vec3, 2> dyes{Vec3(1), Vec3(1)};
    /// Width and height of the fields in which both colours take turns, in metres; 0 for shapes without a pattern, and
    /// for stripes in the direction in which the colour stays.
    Vec2 pattern{0};
    /// Hilly ground throws its shadow from a slightly smaller copy, so that it never shades its own slopes.
    float shadowScale = 1;
    bool isStandIn = false;

    std::size_t Triangles() const {
        std::size_t sum = 0;
        for (const Part& part : parts) sum += part.mesh.Triangles();
        return sum;
    }
};
