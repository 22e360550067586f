#pragma once

#include <epoxy/gl.h>

#include "platform/render/MeshBuffers.h"

namespace render {

/// The meshes of many things as one, already where they stand in the world: one call draws them.
class MergedMesh {
public:
    MergedMesh() { glGenVertexArrays(1, &_vertexArray); }
    ~MergedMesh() { glDeleteVertexArrays(1, &_vertexArray); }

    void Fill(const Mesh& mesh);
    /// With the drawing program in use.
    void Draw() const;
    std::size_t Triangles() const { return static_cast<std::size_t>(_buffers.IndexCount()) / 3; }

private:
    MeshBuffers _buffers;
    GLuint _vertexArray = 0;
};

}  // namespace render
