/*
 * Streams coloured vertices into one buffer and draws them blended, triangles first and lines over
 * them. The constructor records the vertex layout once in a vertex array; each draw then only
 * refills the buffer and sets the camera's matrix.
 */
#include "platform/render/FlatPainter.h"

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <cstddef>

#include "platform/render/GlProgram.h"

namespace {
constexpr float LINE_WIDTH = 2;

void DrawVertices(GLenum primitive, std::span<const FlatVertex> vertices) {
    if (vertices.empty()) return;
    // Each call gives the buffer a new store, so the lines do not disturb triangles still being
    // drawn. The vertex array refers to the buffer, not its store, and stays valid.
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data(), GL_STREAM_DRAW);
    glDrawArrays(primitive, 0, static_cast<GLsizei>(vertices.size()));
}
}  // namespace

FlatPainter::FlatPainter(std::string_view title, std::string_view shaderSource)
    : _program(
          std::make_unique<render::GlProgram>(title, fmt::format("#define VERTEX\n{}", shaderSource), shaderSource)) {
    glGenVertexArrays(1, &_vertexArray);
    glGenBuffers(1, &_buffer);
    glBindVertexArray(_vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, _buffer);
    glEnableVertexAttribArray(0);
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(FlatVertex), nullptr);
    glEnableVertexAttribArray(1);
    glVertexAttribPointer(1, 4, GL_FLOAT, GL_FALSE, sizeof(FlatVertex),
                          reinterpret_cast<const void*>(offsetof(FlatVertex, colour)));
    glBindVertexArray(0);
}

FlatPainter::~FlatPainter() {
    glDeleteBuffers(1, &_buffer);
    glDeleteVertexArrays(1, &_vertexArray);
}

void FlatPainter::Draw(const CameraView& camera, Rect viewport, std::span<const FlatVertex> triangles,
                       std::span<const FlatVertex> lines) const {
    // This also keeps a height of zero out of the division for the camera's projection.
    if (viewport.width < 1 || viewport.height < 1) return;
    const glm::ivec4 pixels = glm::round(Vec4(viewport.x, viewport.y, viewport.width, viewport.height));
    glViewport(pixels.x, pixels.y, pixels.z, pixels.w);
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    glLineWidth(LINE_WIDTH);
    _program->Use();
    _program->Set("uViewProjection", camera.Projection(viewport.width / viewport.height) * camera.View());
    glBindVertexArray(_vertexArray);
    // The vertex array does not remember this binding, and glBufferData needs it.
    glBindBuffer(GL_ARRAY_BUFFER, _buffer);

    DrawVertices(GL_TRIANGLES, triangles);
    DrawVertices(GL_LINES, lines);

    glBindVertexArray(0);
    glUseProgram(0);
    glDisable(GL_BLEND);
}
