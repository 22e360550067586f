#pragma once

#include <epoxy/gl.h>

#include <vector>

#include "platform/render/GlProgram.h"
#include "platform/render/WorldRenderer.h"

namespace render {

/// Draws flat pictures that face the camera, all in one call.
class ParticlePainter {
public:
    ParticlePainter();
    ~ParticlePainter();
    ParticlePainter(const ParticlePainter&) = delete;
    ParticlePainter& operator=(const ParticlePainter&) = delete;

    void Draw(const std::vector<ParticleQuad>& quads, const Mat4& view, const Mat4& projection);

private:
    GlProgram _program;
    GLuint _array = 0, _buffer = 0;
    std::vector<Vec4> _sent;
    std::vector<std::pair<float, std::uint32_t>> _order;
};

}  // namespace render
