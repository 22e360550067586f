#include "platform/input/InputAxes.h"

#include <algorithm>
#include <map>
#include <string>

#include "platform/base/PerRun.h"
#include "platform/input/Input.h"

namespace {
struct AxisKeys {
    std::string_view axis;
    float value;
    std::string_view keys[2];
};
constexpr AxisKeys AXIS_KEYS[] = {{"Horizontal", 1, {"Right", "D"}},
                                  {"Horizontal", -1, {"Left", "A"}},
                                  {"Vertical", 1, {"Up", "W"}},
                                  {"Vertical", -1, {"Down", "S"}}};

PerRun<std::map<std::string, float, std::less<>>> sticks;

/// Also when it went down and up between two frames.
bool IsPushed(std::string_view key) { return Input::IsKeyHeld(key) || Input::HasKeyGoneDown(key); }
}  // namespace

float InputAxes::Value(std::string_view axis) {
    float byKeys = 0;
    for (const AxisKeys& side : AXIS_KEYS) {
        if (side.axis == axis && std::ranges::any_of(side.keys, IsPushed)) byKeys += side.value;
    }
    const auto stick = sticks->find(axis);
    return byKeys != 0 || stick == sticks->end() ? byKeys : stick->second;
}

void InputAxes::SetStick(std::string_view axis, float value) {
    (*sticks)[std::string(axis)] = std::clamp(value, -1.0f, 1.0f);
}
