#include "platform/render/SpritePainter.h"

#include <algorithm>

#include "platform/render/WorldShaders.h"

SpritePainter::SpritePainter() : _program(WorldShaders::SPRITE_VERTEX, WorldShaders::SPRITE_FRAGMENT) {
    glGenVertexArrays(1, &_array);
    glGenBuffers(1, &_buffer);
    glBindVertexArray(_array);
    glBindBuffer(GL_ARRAY_BUFFER, _buffer);
    for (GLuint i = 0; i < 3; ++i) {
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, 4, GL_FLOAT, GL_FALSE, sizeof(Vec4) * 3, reinterpret_cast<void*>(i * sizeof(Vec4)));
        glVertexAttribDivisor(i, 1);
    }
    glBindVertexArray(0);
}

SpritePainter::~SpritePainter() {
    glDeleteVertexArrays(1, &_array);
    glDeleteBuffers(1, &_buffer);
}

void SpritePainter::Draw(const std::vector<Sprite>& sprites, const Mat4& view, const Mat4& projection) {
    constexpr float ORDER_STEP = 1e6f;  // farther than any world reaches
    _order.clear();
    for (std::uint32_t i = 0; i < sprites.size(); ++i) {
        _order.emplace_back(static_cast<float>(sprites[i].order) * ORDER_STEP - (view * Vec4(sprites[i].at, 1)).z, i);
    }
    std::ranges::stable_sort(_order, {}, &std::pair<float, std::uint32_t>::first);
    _sent.clear();
    for (const auto& [depth, i] : _order) {
        const Sprite& sprite = sprites[i];
        _sent.emplace_back(sprite.at, glm::radians(sprite.turn));
        _sent.emplace_back(sprite.size / 2.0f, static_cast<float>(sprite.shape), 0);
        _sent.emplace_back(sprite.colour.r, sprite.colour.g, sprite.colour.b, sprite.colour.a);
    }
    glBindBuffer(GL_ARRAY_BUFFER, _buffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_sent.size() * sizeof(Vec4)), _sent.data(), GL_STREAM_DRAW);
    _program.Use();
    _program.Set("uView", view);
    _program.Set("uProjection", projection);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    glDepthMask(GL_FALSE);
    glBindVertexArray(_array);
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(sprites.size()));
}
