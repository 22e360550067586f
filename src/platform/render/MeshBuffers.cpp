/*
 * Holds a mesh in buffers that several vertex arrays can share: Fill uploads the data, and
 * Describe ties it to the vertex array bound at the time.
 */
#include "platform/render/MeshBuffers.h"

#include <cstddef>

namespace render {

MeshBuffers::~MeshBuffers() {
    // Names that are still zero are ignored by glDeleteBuffers.
    for (const GLuint buffer : {_vertices, _indices, _joints}) glDeleteBuffers(1, &buffer);
}

void MeshBuffers::Fill(const Mesh& mesh, const std::vector<std::uint8_t>& joints) {
    const auto fill = [](GLenum target, GLuint& buffer, const auto& list) {
        if (!buffer) glGenBuffers(1, &buffer);
        glBindBuffer(target, buffer);
        glBufferData(target, static_cast<GLsizeiptr>(list.size() * sizeof(list[0])), list.data(), GL_STATIC_DRAW);
    };
    // The index buffer's binding belongs to the bound vertex array; without this, filling would
    // change the indices of whichever was in use.
    glBindVertexArray(0);
    fill(GL_ARRAY_BUFFER, _vertices, mesh.vertices);
    if (!joints.empty()) fill(GL_ARRAY_BUFFER, _joints, joints);
    fill(GL_ELEMENT_ARRAY_BUFFER, _indices, mesh.indices);
    _indexCount = static_cast<GLsizei>(mesh.indices.size());
}

void MeshBuffers::Describe() const {
    constexpr GLsizei STEP = sizeof(MeshVertex);
    const auto place = [](std::size_t offset) { return reinterpret_cast<void*>(offset); };
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, STEP, place(offsetof(MeshVertex, position)));
    // Packed formats need four components. For colours the fourth is the dye divided by three, so
    // dye 2 arrives as 0.667.
    glVertexAttribPointer(1, 4, GL_INT_2_10_10_10_REV, GL_TRUE, STEP, place(offsetof(MeshVertex, normal)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_INT_2_10_10_10_REV, GL_TRUE, STEP, place(offsetof(MeshVertex, colour)));
    if (_joints) {
        glBindBuffer(GL_ARRAY_BUFFER, _joints);
        glEnableVertexAttribArray(10);
        // Not normalised: joint 5 reaches the shader as 5.0.
        glVertexAttribPointer(10, 1, GL_UNSIGNED_BYTE, GL_FALSE, 0, nullptr);
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
}

}  // namespace render
