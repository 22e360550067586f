#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Maths.h"

class TouchScript;

/// What --record writes and --replay plays again: a line with the window's size, "window 540 960", then those of a
/// TouchScript. Recordings without that line are from earlier versions, and play as they are.
class Recording {
public:
    /// False when the line belongs in no recording.
    bool Add(std::string_view line);
    /// Scaled to the window that there is now. An error line tells when that has another shape.
    void AddTo(TouchScript& touches) const;

    static std::string Text(const TouchScript& touches, Vec2 window);

private:
    std::optional<Vec2> _window;
    std::vector<std::string> _touches;
};
