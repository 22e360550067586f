/*
 * Uploads a mesh that is already in world coordinates and draws it without instances.
 */
#include "platform/render/MergedMesh.h"

namespace render {

void MergedMesh::Fill(const Mesh& mesh) {
    _buffers.Fill(mesh);
    glBindVertexArray(_vertexArray);
    _buffers.Describe();
    glBindVertexArray(0);
}

// Arrays 3 to 9 are not enabled here, so the shader reads these constants. They belong to the
// context, not the vertex array, and are set for each drawing.
void MergedMesh::Draw() const {
    // Merged things have no matrix and no tint of their own.
    glVertexAttrib4f(3, 1, 0, 0, 0);
    glVertexAttrib4f(4, 0, 1, 0, 0);
    glVertexAttrib4f(5, 0, 0, 1, 0);
    glVertexAttrib4f(6, 1, 1, 1, 1);
    glVertexAttrib4f(7, 0, 0, 0, 0);
    glVertexAttrib4f(8, 1, 1, 1, 1);
    glVertexAttrib4f(9, 1, 1, 1, 1);
    glFrontFace(GL_CW);
    glBindVertexArray(_vertexArray);
    glDrawElements(GL_TRIANGLES, _buffers.IndexCount(), GL_UNSIGNED_INT, nullptr);
}

}  // namespace render
