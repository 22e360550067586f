#pragma once

#include <optional>

#include "platform/base/Maths.h"

class GameRun;

/// A player who does what the hand and the manager ask for, by touches alone, and nothing else.
///
///     while (LessonFollower::IsLessonRunning()) LessonFollower::Step(game);
///
/// A popup that opens by itself is the caller's to close: the lesson waits for that, and asks for nothing meanwhile.
class LessonFollower {
public:
    /// Between two steps. It is how long the player takes to see what has changed.
    static constexpr double STEP_SECONDS = 0.3;

    static bool IsLessonRunning();
    /// Where a tap is asked for, in pixels from the lower left corner: the manager's panel, or else the fingertip.
    static std::optional<Vec2> NextTap();
    /// Taps there, and lets a moment pass. False when nothing was asked for; the moment passes all the same.
    static bool Step(GameRun& game);
};
