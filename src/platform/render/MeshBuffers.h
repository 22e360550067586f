#pragma once

#include <epoxy/gl.h>

#include <cstdint>
#include <vector>

#include "platform/render/Mesh.h"

namespace render {

/// Vertices and triangles on the graphics card.
class MeshBuffers {
public:
    MeshBuffers() = default;
    ~MeshBuffers();
    MeshBuffers(const MeshBuffers&) = delete;
    MeshBuffers& operator=(const MeshBuffers&) = delete;

    /// The meshes of figures also tell the joint of each vertex.
    void Fill(const Mesh& mesh, const std::vector<std::uint8_t>& joints = {});
    /// For the vertex array in use: attributes 0 to 2, and 10 for the joints.
    void Describe() const;
    GLsizei IndexCount() const { return _indexCount; }

private:
    GLuint _vertices = 0, _indices = 0, _joints = 0;
    GLsizei _indexCount = 0;
};

}  // namespace render
