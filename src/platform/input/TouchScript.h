#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Maths.h"
#include "platform/render/Display.h"

/// Touches at given times: for demonstrations, tests and pictures, or to play again what somebody did.
///
/// One finger's way is a line "time x y", or "time x y x2 y2" with, if wanted, the seconds that it takes. Times are
/// seconds of game time, places pixels from the window's top left corner.
class TouchScript {
public:
    /// False when the line is no such thing; nothing is added then. Places are multiplied by the scale.
    bool Add(std::string_view line, Vec2 scale = Vec2(1));
    /// Feeds what is due to the input.
    void Play(double time);

    /// Keeps what the window reports, as lines.
    void Record(const DisplayEvent& event, double time);
    std::string Text() const;

private:
    struct Stroke {
        double start = 0, end = 0;
        Vec2 from{0}, to{0};
        long long finger = 0;
        enum class State { WAITING, DOWN, DONE } state = State::WAITING;
    };
    std::vector<Stroke> _strokes;
    std::vector<Stroke> _recorded;
    long long _fingers = 1000;  // far from those of a real screen
};
