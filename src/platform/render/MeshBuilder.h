#pragma once

#include <array>
#include <map>
#include <optional>
#include <stop_token>
#include <string>
#include <vector>

#include "platform/render/Mesh.h"

/// One shape of a recipe. Metres and degrees; the colours are linear.
struct RecipeShape {
    enum class Kind { BOX, CYLINDER, CONE, SPHERE, CAPSULE, LATHE };

    Kind kind = Kind::BOX;
    /// Width, height, depth. What a recipe leaves out counts as the width, but not for every purpose.
    std::array<double, 3> size{1, 1, 1};
    int sizes = 0;
    glm::dvec3 at{0}, turn{0};
    glm::dvec3 colour{1};
    /// The colour at the lowest point, blended evenly up to the other.
    std::optional<glm::dvec3> foot;
    /// Which of the object's colours dyes the shape: 1 or 2, BOTH_DYES in a pattern, 0 for none.
    int dye = 0;
    static constexpr int BOTH_DYES = 3;
    double bevel = 0;
    /// The share of the bottom's width that is left at the top: across and deep.
    std::optional<glm::dvec2> top;
    /// Above 0: a body with so many flat sides.
    int sides = 0;
    /// Of a lathe, from bottom to top: radius and height.
    std::vector<glm::dvec2> profile;
    std::optional<glm::dvec2> arc;
    /// Takes no corner shade.
    bool isBright = false;
    /// Throws no corner shade.
    bool isHollow = false;
    /// The joint that the shape hangs on; its place is measured from there.
    std::string part;

    double LongestSide() const;
};

/// Builds one smooth mesh for each joint from a list of shapes, with the shade of corners baked into the colours.
class MeshBuilder {
public:
    struct Options {
        /// How far the corner shade reaches, and how long a shape may be that takes any.
        double shadeReach = 1;
        /// A factor on the width that decides how many sides a round shape gets.
        double roundness = 1;
        /// How far, in metres, a surface may lie beside the right one so that fewer triangles do; 0 for the finest
        /// mesh.
        double tolerance = 0;
        /// Also gives up undersides, and bevels, bends of profiles and slivers that lie within the tolerance.
        bool isRough = false;
        /// Once it is set, the build ends with an exception.
        std::stop_token isUnwanted{};
    };
    /// Full precision, as built.
    struct Part {
        std::vector<glm::dvec3> positions, normals, colours;
        std::vector<std::uint8_t> dyes;
        std::vector<std::uint32_t> indices;

        Mesh Pack() const;
    };
    using Joints = std::map<std::string, glm::dvec3>;

    /// Shapes without a joint go to the part "body".
    static std::map<std::string, Part> Build(const std::vector<RecipeShape>& shapes, const Joints& joints,
                                             const Options& options);
};
