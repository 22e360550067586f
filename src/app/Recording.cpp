#include "app/Recording.h"

#include <fmt/format.h>

#include <cmath>
#include <locale>
#include <sstream>

#include "platform/base/Log.h"
#include "platform/input/Screen.h"
#include "platform/input/TouchScript.h"

namespace {
constexpr std::string_view WINDOW = "window";
/// The desktop may make a window smaller, by whole pixels.
constexpr float SAME_SHAPE = 0.02f;
}  // namespace

bool Recording::Add(std::string_view line) {
    if (line.starts_with(WINDOW)) {
        std::istringstream numbers{std::string(line.substr(WINDOW.size()))};
        numbers.imbue(std::locale::classic());
        Vec2 size{0};
        numbers >> size.x >> size.y;
        if (!numbers || size.x < 1 || size.y < 1) return false;
        _window = size;
        return true;
    }
    if (!TouchScript().Add(line)) return false;
    _touches.emplace_back(line);
    return true;
}

void Recording::AddTo(TouchScript& touches) const {
    const Vec2 scale = _window ? Screen::Size() / *_window : Vec2(1);
    if (std::abs(scale.x / scale.y - 1) > SAME_SHAPE) {
        Log::Error(fmt::format("The touches were recorded in a window of another shape and may miss. Use --size {}x{}",
                               _window->x, _window->y));
    }
    for (const std::string& line : _touches) touches.Add(line, scale);
}

std::string Recording::Text(const TouchScript& touches, Vec2 window) {
    return fmt::format("{} {} {}\n{}", WINDOW, window.x, window.y, touches.Text());
}
