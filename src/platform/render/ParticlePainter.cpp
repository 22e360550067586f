/*
 * Draws all particles as instances of one four-cornered strip. The constructor lays out three Vec4
 * per instance, and Draw sorts the quads, packs them in that same layout, uploads them and issues
 * a single call. The two lists are members so that their memory serves again in the next frame.
 */
#include "platform/render/ParticlePainter.h"

#include <algorithm>

#include "platform/render/WorldShaders.h"

namespace render {

ParticlePainter::ParticlePainter() : _program("particles", WorldShaders::SPRITE_VERTEX, WorldShaders::SPRITE_FRAGMENT) {
    glGenVertexArrays(1, &_array);
    glGenBuffers(1, &_buffer);
    glBindVertexArray(_array);
    glBindBuffer(GL_ARRAY_BUFFER, _buffer);
    for (GLuint i = 0; i < 3; ++i) {
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, 4, GL_FLOAT, GL_FALSE, sizeof(Vec4) * 3, reinterpret_cast<void*>(i * sizeof(Vec4)));
        // Moves on once per instance, not per corner, so the four corners share the same values.
        glVertexAttribDivisor(i, 1);
    }
    glBindVertexArray(0);
}

ParticlePainter::~ParticlePainter() {
    glDeleteVertexArrays(1, &_array);
    glDeleteBuffers(1, &_buffer);
}

void ParticlePainter::Draw(const std::vector<ParticleQuad>& quads, const Mat4& view, const Mat4& projection) {
    constexpr float ORDER_STEP = 1e6f;  // farther than any world reaches
    _order.clear();
    for (std::uint32_t i = 0; i < quads.size(); ++i) {
        // The step keeps the groups apart: order 1 starts at 1000000, beyond any depth within
        // order 0.
        _order.emplace_back(static_cast<float>(quads[i].order) * ORDER_STEP - (view * Vec4(quads[i].at, 1)).z, i);
    }
    std::ranges::stable_sort(_order, {}, &std::pair<float, std::uint32_t>::first);
    _sent.clear();
    for (const auto& [depth, i] : _order) {
        const ParticleQuad& quad = quads[i];
        // Three entries per quad, in the order of attributes 0 to 2; a change here needs one in
        // the constructor and the shader.
        _sent.emplace_back(quad.at, glm::radians(quad.turn));
        _sent.emplace_back(quad.size / 2.0f, static_cast<float>(quad.shape), 0);
        _sent.emplace_back(quad.colour.r, quad.colour.g, quad.colour.b, quad.colour.a);
    }
    glBindBuffer(GL_ARRAY_BUFFER, _buffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_sent.size() * sizeof(Vec4)), _sent.data(), GL_STREAM_DRAW);
    _program.Use();
    _program.Set("uView", view);
    _program.Set("uProjection", projection);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    // Blended quads are still tested against the depth of the scene but leave none of their own,
    // so they cannot cut holes into each other.
    glDepthMask(GL_FALSE);
    glBindVertexArray(_array);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(quads.size()));
}

}  // namespace render
