#pragma once

#include <epoxy/gl.h>

#include "platform/render/GlProgram.h"
#include "platform/render/WorldLight.h"

namespace render {

/// What lies behind the world: colours from top to bottom, and a bright disc.
class Backdrop {
public:
    Backdrop();
    ~Backdrop() { glDeleteVertexArrays(1, &_noVertices); }
    Backdrop(const Backdrop&) = delete;
    Backdrop& operator=(const Backdrop&) = delete;

    void Draw(const WorldLight& light, float heightByWidth) const;

private:
    GlProgram _program;
    GLuint _noVertices = 0;
};

}  // namespace render
