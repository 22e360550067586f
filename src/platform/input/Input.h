#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Maths.h"
#include "platform/render/Display.h"

/// One finger, or the held mouse button. Places are pixels from the window's lower left corner.
struct Touch {
    enum class Phase { BEGAN, MOVED, RESTING, ENDED };
    long long id = 0;
    Phase phase = Phase::BEGAN;
    Vec2 position{0};
    /// Since the last frame.
    Vec2 delta{0};
    Vec2 start{0};
};

/// What the player does, sampled once for the whole frame.
///
/// A touch that ended is still listed in that frame. One that begins and ends between two frames is seen in both
/// phases, one frame each, so no quick tap is lost.
class Input {
public:
    static const std::vector<Touch>& Touches();
    /// Of the first touch, or of the mouse when nothing is pressed.
    static Vec2 PointerPosition();
    static bool IsPointerHeld();
    static bool HasPointerGoneDown();
    static bool HasPointerGoneUp();
    /// Notches of the mouse wheel in this frame, away from the player is positive.
    static float Wheel();

    /// Keys by name: "Escape", "Return", "Left", "R". The back key of a phone is Escape.
    static bool IsKeyHeld(std::string_view key);
    static bool IsAnyKeyHeld();
    static bool HasKeyGoneDown(std::string_view key);
    static bool HasBackGoneDown() { return HasKeyGoneDown("Escape"); }
    /// All that went down in this frame, repeats of a held Backspace among them.
    static const std::vector<std::string>& KeysGoneDown();
    /// What was typed in this frame.
    static const std::string& Text();
    /// Whether a text field wants the keyboard; the window's owner shows one then.
    static void WantText(bool isWanted);
    static bool IsTextWanted();

    /// Hands over what came from the window, or from a script. It counts from the next frame.
    static void Feed(const DisplayEvent& event);
    /// For the frame loop.
    static void Sample();
};
