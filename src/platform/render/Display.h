#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Maths.h"

/// A picture in memory: four bytes a pixel (red, green, blue, alpha), top row first.
struct Picture {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;

    /// False, with an error line, when the file cannot be written.
    bool WritePng(const std::string& file) const;
    static std::unique_ptr<Picture> ReadPng(const std::string& file);
    /// From a file's bytes. None when they are no such picture, or a needlessly large one.
    static std::unique_ptr<Picture> FromPng(std::string_view bytes);
    /// In another size. The colours must be multiplied by their alpha.
    Picture Scaled(int toWidth, int toHeight) const;
};

/// What the player did, in pixels from the window's top left corner.
struct DisplayEvent {
    enum class Kind {
        POINTER_DOWN,
        POINTER_MOVE,
        POINTER_UP,
        WHEEL,
        KEY_DOWN,
        KEY_UP,
        TEXT,
        RESIZED,
        TO_BACKGROUND,
        TO_FOREGROUND,
        FOCUS_LOST,
        FOCUS_GAINED,
        QUIT
    };
    Kind kind;
    /// 0 for the mouse, else the finger.
    std::int64_t pointer = 0;
    Vec2 position{0};
    /// Notches of the mouse wheel, up is positive.
    float wheel = 0;
    /// The key's name: "Escape", "Return", "Backspace", "A", ...
    std::string key;
    std::string text;
};

/// A window, or the same without one, with an OpenGL ES 3 context that is current for the display's life.
class Display {
public:
    struct Options {
        std::string title;
        /// A window that would not fit on the desktop gets smaller, in the same shape. One that would be tiny on a
        /// dense display gets larger, unless this very size is wanted.
        int width = 540, height = 960;
        bool isSizeWanted = false;
        bool isOffscreen = false;
        /// The desktop has gone, and no call to it will return: this must end the process.
        std::function<void()> onLost;
    };
    /// None, with a warning that says why, when there is no display or no drawing on this machine.
    static std::unique_ptr<Display> Open(const Options& options);

    virtual ~Display() = default;
    /// In pixels; changes when the player resizes the window.
    virtual int Width() const = 0;
    virtual int Height() const = 0;
    /// The desktop may grant less.
    virtual void Resize(int width, int height) = 0;
    virtual std::vector<DisplayEvent> TakeEvents() = 0;
    /// Shows what was drawn. Waits for the display when asked to.
    virtual void Present(bool waitForDisplay) = 0;
    virtual void ShowKeyboard(bool isShown) = 0;
    /// What was drawn since the last Present.
    virtual Picture Read() const = 0;
};
