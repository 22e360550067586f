#include "platform/render/DrawTarget.h"

#include <algorithm>

#include "platform/base/Log.h"

void DrawTarget::SetSamples(int samples) {
    GLint most = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    samples = std::clamp(samples, 1, std::max(1, most));
    if (samples != _samples) Delete();
    _samples = samples;
}

void DrawTarget::Delete() {
    glDeleteFramebuffers(1, &_framebuffer);
    glDeleteFramebuffers(1, &_joined);
    glDeleteRenderbuffers(3, _buffers);
    _framebuffer = _joined = _buffers[0] = _buffers[1] = _buffers[2] = 0;
    _width = _height = 0;
}

void DrawTarget::Begin(int width, int height) {
    if (_width != width || _height != height) {
        Delete();
        _width = width;
        _height = height;
        const GLsizei samples = _samples > 1 ? _samples : 0;
        glGenRenderbuffers(3, _buffers);
        glGenFramebuffers(1, &_framebuffer);
        glBindRenderbuffer(GL_RENDERBUFFER, _buffers[0]);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
        glBindRenderbuffer(GL_RENDERBUFFER, _buffers[1]);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, width, height);
        glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _buffers[0]);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _buffers[1]);
        if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) Log::Error("Cannot make a picture to draw into");
        if (samples) {
            glGenFramebuffers(1, &_joined);
            glBindRenderbuffer(GL_RENDERBUFFER, _buffers[2]);
            glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
            glBindFramebuffer(GL_FRAMEBUFFER, _joined);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _buffers[2]);
        }
    }
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glViewport(0, 0, width, height);
}

void DrawTarget::CopyTo(GLuint framebuffer, int x, int y, int width, int height) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _framebuffer);
    if (_samples > 1) {
        // Samples are only joined between pictures of one size and format, so the window comes second.
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _joined);
        glBlitFramebuffer(0, 0, _width, _height, 0, 0, _width, _height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, _joined);
    }
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
    const bool isScaled = width != _width || height != _height;
    glBlitFramebuffer(0, 0, _width, _height, x, y, x + width, y + height, GL_COLOR_BUFFER_BIT, isScaled ? GL_LINEAR : GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
}
