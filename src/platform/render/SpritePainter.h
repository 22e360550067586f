#pragma once

#include <epoxy/gl.h>

#include <vector>

#include "platform/render/GlProgram.h"
#include "platform/render/WorldRenderer.h"

/// Draws flat pictures that face the camera, all in one call.
class SpritePainter {
public:
    SpritePainter();
    ~SpritePainter();
    SpritePainter(const SpritePainter&) = delete;
    SpritePainter& operator=(const SpritePainter&) = delete;

    void Draw(const std::vector<Sprite>& sprites, const Mat4& view, const Mat4& projection);

private:
    GlProgram _program;
    GLuint _array = 0, _buffer = 0;
    std::vector<Vec4> _sent;
    std::vector<std::pair<float, std::uint32_t>> _order;
};
