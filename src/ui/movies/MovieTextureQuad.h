#pragma once

#include <vector>

#include "platform/base/Maths.h"
#include "platform/object/Component.h"

/// Gives the mesh filter on its object the square that a movie is shown on.
class MovieTextureQuad final : public Component {
public:
    std::vector<Vec3> newVertices{{-1, 1, 1.1f}, {1, 1, 1.1f}, {-1, -1, 1.1f}, {1, -1, 1.1f}};
    std::vector<Vec2> newUV{{0, 1}, {1, 1}, {0, 0}, {1, 0}};
    std::vector<Vec2> newUV2{{0, 1}, {1, 1}, {0, 0}, {1, 0}};
    std::vector<int> newTriangles{0, 1, 2, 2, 1, 3};

protected:
    void OnCreate() override;

    FIELDS(Component, newVertices, newUV, newUV2, newTriangles)
};
