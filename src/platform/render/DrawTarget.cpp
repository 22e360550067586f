/*
 * Keeps an offscreen picture with colour and depth, and brings it to another framebuffer.
 * SetSamples picks one of two layouts, Begin builds it when needed and binds it for drawing, and
 * CopyTo finishes it: several samples are joined by blits, a single one goes through the shader in
 * Smooth. Begin must come before CopyTo, and again after SetSamples has changed the number, since
 * that deletes everything.
 */
#include "platform/render/DrawTarget.h"

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/render/WorldShaders.h"

namespace render {

void DrawTarget::SetSamples(int samples) {
    GLint most = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    // At least 1, even when the driver reports less, and at most what it supports: 16 becomes 4
    // where the limit is 4.
    samples = std::clamp(samples, 1, std::max(1, most));
    if (samples != _samples) Delete();
    _samples = samples;
}

// Works before the first Begin and twice in a row, because OpenGL ignores the name 0 when
// deleting. The smoothing program stays, as it does not depend on size or samples.
void DrawTarget::Delete() {
    glDeleteFramebuffers(1, &_framebuffer);
    glDeleteFramebuffers(1, &_joined);
    glDeleteRenderbuffers(3, _buffers);
    glDeleteTextures(1, &_texture);
    glDeleteTextures(1, &_depth);
    glDeleteVertexArrays(1, &_noVertices);
    _texture = _depth = _noVertices = _framebuffer = _joined = _buffers[0] = _buffers[1] = _buffers[2] = 0;
    // No longer matches the size asked for, which makes the next Begin build everything anew.
    _width = _height = 0;
    _listed.reset();
}

void DrawTarget::Begin(int width, int height) {
    if (_width != width || _height != height) {
        // Texture storage made by glTexStorage2D cannot change its size, so the old objects have
        // to go.
        Delete();
        _width = width;
        _height = height;
        // Colour and depth; of several samples, also those that they are joined into.
        const long long bytesPerPixel = 8 * (_samples > 1 ? _samples + 1 : 1);
        // Four samples give 8 * (4 + 1) = 40 bytes a pixel, so 1920 by 1080 is listed as
        // 82,944,000 bytes. The product starts from a long long, which keeps large pictures from
        // overflowing an int.
        _listed = LoadedAssets::Add(
            LoadedAssets::Texture{"picture", bytesPerPixel * width * height, "render target", "RGBA8", width, height});
        const GLsizei samples = _samples > 1 ? _samples : 0;
        const auto makeTexture = [&](GLuint& texture, GLenum format, GLenum filter) {
            glGenTextures(1, &texture);
            glBindTexture(GL_TEXTURE_2D, texture);
            glTexStorage2D(GL_TEXTURE_2D, 1, format, width, height);
            for (const GLenum use : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
                glTexParameteri(GL_TEXTURE_2D, use, static_cast<GLint>(filter));
            for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
                glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
        };
        // Made in both layouts, so that DepthTexture has something to return. OpenGL ES cannot
        // filter depth linearly without comparison, hence GL_NEAREST.
        makeTexture(_depth, GL_DEPTH_COMPONENT24, GL_NEAREST);
        glGenFramebuffers(1, &_framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
        if (samples) {
            glGenRenderbuffers(3, _buffers);
            glBindRenderbuffer(GL_RENDERBUFFER, _buffers[0]);
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _buffers[0]);
            glBindRenderbuffer(GL_RENDERBUFFER, _buffers[1]);
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _buffers[1]);
        } else {
            // Only Smooth draws with this, so the layout with several samples goes without it.
            glGenVertexArrays(1, &_noVertices);
            makeTexture(_texture, GL_RGBA8, GL_LINEAR);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture, 0);
            // Drawing writes straight into the depth texture here; with several samples CopyTo has
            // to fill it.
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _depth, 0);
        }
        // A failure is only logged, and the size stays recorded, so the next Begin of the same
        // size does not try again.
        if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
            Log::Error("Cannot make a picture to draw into");
        if (samples) {
            glGenFramebuffers(1, &_joined);
            glBindRenderbuffer(GL_RENDERBUFFER, _buffers[2]);
            glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
            glBindFramebuffer(GL_FRAMEBUFFER, _joined);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _buffers[2]);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _depth, 0);
        }
    }
    // Bound on each call, since CopyTo leaves its destination bound. Nothing is cleared here; the
    // old contents remain until the caller clears or paints over them.
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glViewport(0, 0, width, height);
}

void DrawTarget::CopyTo(GLuint framebuffer, int x, int y, int width, int height) {
    if (_samples == 1) {
        Smooth(framebuffer, x, y, width, height);
        return;
    }
    // Samples are only joined between pictures of one size and format, so the window comes second.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _joined);
    // Depth can only be blitted with GL_NEAREST. This pass is also what fills the depth texture.
    for (const GLbitfield part : {GL_COLOR_BUFFER_BIT, GL_DEPTH_BUFFER_BIT})
        glBlitFramebuffer(0, 0, _width, _height, 0, 0, _width, _height, part, GL_NEAREST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _joined);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
    // At equal size each pixel is copied exactly; only a change of size needs blending between
    // neighbours.
    const bool isScaled = width != _width || height != _height;
    glBlitFramebuffer(0, 0, _width, _height, x, y, x + width, y + height, GL_COLOR_BUFFER_BIT,
                      isScaled ? GL_LINEAR : GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
}

void DrawTarget::Smooth(GLuint framebuffer, int x, int y, int width, int height) {
    // Made at first use, so a target that always has several samples never compiles it.
    if (!_smoothing)
        _smoothing =
            std::make_unique<GlProgram>("smoothing", WorldShaders::SMOOTH_VERTEX, WorldShaders::SMOOTH_FRAGMENT);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(x, y, width, height);
    // Left over from drawing the world, these could discard the triangle or mix it with what the
    // destination holds.
    for (const GLenum state : {GL_DEPTH_TEST, GL_CULL_FACE, GL_BLEND}) glDisable(state);
    _smoothing->Use();
    _smoothing->Set("uPicture", 0);
    // The step between pixels of the source, not of the destination: 1/1920 across for a picture
    // 1920 wide, whatever size it is copied to.
    _smoothing->Set("uPixel", 1.0f / Vec2(_width, _height));
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, _texture);
    glBindVertexArray(_noVertices);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace render
