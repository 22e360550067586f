#pragma once

#include <epoxy/gl.h>

/// A picture to draw into, with several samples a pixel for smooth edges, that is then copied to where it is wanted.
class DrawTarget {
public:
    ~DrawTarget() { Delete(); }

    void SetSamples(int samples);
    /// Makes it anew when the size is another one.
    void Begin(int width, int height);
    /// Shrinks or stretches it when the sizes differ.
    void CopyTo(GLuint framebuffer, int x, int y, int width, int height) const;

private:
    void Delete();

    int _samples = 1, _width = 0, _height = 0;
    GLuint _framebuffer = 0, _joined = 0;
    /// Colour, depth, and colour with the samples of each pixel joined.
    GLuint _buffers[3] = {0, 0, 0};
};
