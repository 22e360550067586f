#pragma once

#include <memory>
#include <vector>

#include "platform/base/Maths.h"
#include "platform/object/Component.h"

/// Triangles made by code, with two sets of texture coordinates.
struct TexturedMesh {
    std::vector<Vec3> vertices;
    std::vector<Vec2> uv, uv2;
    /// Three numbers of vertices each.
    std::vector<int> triangles;
};

/// Holds a mesh for the other components of its object. It draws nothing: the world is made of models.
class MeshFilter final : public Component {
public:
    std::shared_ptr<TexturedMesh> mesh;

    FIELDS(Component)
};
