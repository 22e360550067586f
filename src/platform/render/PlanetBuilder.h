#pragma once

#include <optional>
#include <vector>

#include "platform/render/MeshBuilder.h"

/// What a small planet is made of: patches of land in a sea, cut into layers (shallows, beach, grass) that lie on each
/// other like shells, with level terraces to build on. Places are latitude and longitude in degrees; longitude 0 faces
/// the player. Lengths are shares of the radius, colours linear.
struct Planet {
    struct Land {
        glm::dvec2 at{0};
        double size = 0;  // degrees
        glm::dvec3 colour{1};
    };
    /// Level ground that leans towards the pole, running out between the two distances from its middle.
    struct Terrace {
        glm::dvec2 at{0}, size{0};
        double height = 1, lean = 0;
    };
    struct Layer {
        /// How much land there must be for the layer to begin.
        double from = 0;
        double thickness = 0, edge = 0, rounding = 0;
        /// None: the mixed colours of the land below.
        std::optional<glm::dvec3> colour;
    };

    double radius = 1;
    /// How often the faces of the first ball are divided.
    int detail = 5;
    glm::dvec3 deepSea{0}, coastSea{0};
    std::vector<Land> lands;
    std::vector<Terrace> terraces;
    std::vector<Layer> layers;

    /// Three vertices for each triangle.
    MeshBuilder::Part Build() const;
    static glm::dvec3 Direction(glm::dvec2 latitudeAndLongitude);
};
