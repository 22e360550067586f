#include "platform/input/TouchScript.h"

#include <fmt/format.h>

#include <locale>
#include <sstream>

#include "platform/input/Input.h"

namespace {
constexpr double TAP_SECONDS = 0.1, DRAG_SECONDS = 0.4;
constexpr float STEADY = 4;  // pixels that a finger may move in a tap
}  // namespace

bool TouchScript::Add(std::string_view line, Vec2 scale) {
    std::istringstream words{std::string(line)};
    words.imbue(std::locale::classic());
    std::vector<double> numbers;
    for (double number = 0; words >> number;) numbers.push_back(number);
    const bool isWhole = words.eof();
    if (!isWhole || numbers.size() < 3 || numbers.size() == 4 || numbers.size() > 6) return false;
    for (const double number : numbers) {
        if (!std::isfinite(number)) return false;
    }
    // Places may be negative: a finger can leave the window.
    if (numbers[0] < 0 || (numbers.size() == 6 && numbers[5] < 0)) return false;
    Stroke stroke;
    stroke.start = numbers[0];
    stroke.from = stroke.to = Vec2(numbers[1], numbers[2]) * scale;
    const bool isDrag = numbers.size() > 4;
    if (isDrag) stroke.to = Vec2(numbers[3], numbers[4]) * scale;
    stroke.end = stroke.start + (numbers.size() == 6 ? numbers[5] : isDrag ? DRAG_SECONDS : TAP_SECONDS);
    stroke.finger = _fingers++;
    _strokes.push_back(stroke);
    return true;
}

void TouchScript::Play(double time) {
    using Kind = DisplayEvent::Kind;
    for (Stroke& stroke : _strokes) {
        const auto feed = [&](Kind kind, Vec2 position) {
            Input::Feed({.kind = kind, .pointer = stroke.finger, .position = position});
        };
        if (stroke.state == Stroke::State::WAITING && time >= stroke.start) {
            feed(Kind::POINTER_DOWN, stroke.from);
            stroke.state = Stroke::State::DOWN;
        } else if (stroke.state == Stroke::State::DOWN) {
            const double share = stroke.end > stroke.start ? (time - stroke.start) / (stroke.end - stroke.start) : 1;
            const Vec2 position = Blend(stroke.from, stroke.to, static_cast<float>(share));
            feed(time >= stroke.end ? Kind::POINTER_UP : Kind::POINTER_MOVE, position);
            if (time >= stroke.end) stroke.state = Stroke::State::DONE;
        }
    }
}

void TouchScript::Record(const DisplayEvent& event, double time) {
    if (event.kind > DisplayEvent::Kind::POINTER_UP) return;
    if (event.kind == DisplayEvent::Kind::POINTER_DOWN) {
        _recorded.push_back({time, time, event.position, event.position, event.pointer, Stroke::State::DOWN});
        return;
    }
    for (Stroke& stroke : _recorded) {
        if (stroke.state != Stroke::State::DOWN || stroke.finger != event.pointer) continue;
        stroke.to = event.position;
        stroke.end = time;
        if (event.kind == DisplayEvent::Kind::POINTER_UP) stroke.state = Stroke::State::DONE;
    }
}

std::string TouchScript::Text() const {
    std::string text;
    for (const Stroke& stroke : _recorded) {
        text += fmt::format("{:.2f} {:.0f} {:.0f}", stroke.start, stroke.from.x, stroke.from.y);
        if (glm::distance(stroke.from, stroke.to) > STEADY) {
            text += fmt::format(" {:.0f} {:.0f} {:.2f}", stroke.to.x, stroke.to.y, stroke.end - stroke.start);
        }
        text += '\n';
    }
    return text;
}
