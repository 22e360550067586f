#pragma once

#include <epoxy/gl.h>

#include <memory>

/// A copy of what was last drawn into the window, to be drawn there again. Held by a shared pointer, it can own
/// listeners.
class StillPicture : public std::enable_shared_from_this<StillPicture> {
public:
    StillPicture() = default;
    ~StillPicture() { Drop(); }
    StillPicture(const StillPicture&) = delete;
    StillPicture& operator=(const StillPicture&) = delete;

    void Take(int width, int height);
    void Drop();
    /// Stretched when the window has another size by now. False when there is none, and nothing was drawn.
    bool Draw(int width, int height) const;

private:
    GLuint _framebuffer = 0, _colours = 0;
    int _width = 0, _height = 0;
};
