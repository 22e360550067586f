#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "platform/base/Colour.h"
#include "platform/render/CameraView.h"

namespace render {
class GlProgram;
}

struct FlatVertex {
    Vec3 position;
    Colour colour;
};

/// Draws unlit triangles and lines of the world over a finished picture. Needs a current context for its whole life.
class FlatPainter {
public:
    /// One source holds both stages: the first is compiled with VERTEX defined.
    FlatPainter(std::string_view title, std::string_view shaderSource);
    ~FlatPainter();
    FlatPainter(const FlatPainter&) = delete;
    FlatPainter& operator=(const FlatPainter&) = delete;

    /// Into the bound framebuffer. Three vertices make a triangle, two a line.
    void Draw(const CameraView& camera, Rect viewport, std::span<const FlatVertex> triangles,
              std::span<const FlatVertex> lines) const;

private:
    std::unique_ptr<render::GlProgram> _program;
    unsigned _vertexArray = 0, _buffer = 0;
};
