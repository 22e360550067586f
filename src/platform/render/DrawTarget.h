#pragma once

#include <epoxy/gl.h>

#include <memory>

#include "platform/base/LoadedAssets.h"
#include "platform/render/GlProgram.h"

namespace render {

/// A picture to draw into that is then copied to where it is wanted. Its edges are smooth: by several samples a pixel,
/// or, with only one, by a last look at the whole picture.
class DrawTarget {
public:
    ~DrawTarget() { Delete(); }

    void SetSamples(int samples);
    /// Makes it anew when the size is another one.
    void Begin(int width, int height);
    /// Shrinks or stretches it when the sizes differ.
    void CopyTo(GLuint framebuffer, int x, int y, int width, int height);
    /// How far away everything in the picture is, from 0 to 1. Complete once the picture was copied.
    GLuint DepthTexture() const { return _depth; }

private:
    void Delete();
    void Smooth(GLuint framebuffer, int x, int y, int width, int height);

    int _samples = 1, _width = 0, _height = 0;
    GLuint _framebuffer = 0, _joined = 0;
    /// With several samples a pixel: colour, depth, and colour with the samples of each pixel joined.
    GLuint _buffers[3] = {0, 0, 0};
    /// The colour, when there is one sample.
    GLuint _texture = 0, _noVertices = 0;
    GLuint _depth = 0;
    std::unique_ptr<GlProgram> _smoothing;
    LoadedAssets::Entry _listed;
};

}  // namespace render
