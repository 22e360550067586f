/*
 * Turns the events of the window into one steady picture of the input for each frame. Feed only
 * queues them; in the input phase Sample clears what belonged to the last frame and applies the
 * queue in order, and after that the pointers are dispatched. An event that would hide an earlier
 * change of the same touch stays queued for the next frame. The queries read this picture, so
 * their answers do not change between two samples.
 */
#include "platform/input/Input.h"

#include <algorithm>

#include "platform/base/PerRun.h"
#include "platform/frame/App.h"
#include "platform/input/Pointers.h"
#include "platform/input/Screen.h"

namespace {
// Touches, pointer and held keys last from frame to frame; the wheel, the keys gone down and the
// text are emptied by each Sample. Touches stand in the order of their presses.
struct State {
    std::vector<DisplayEvent> waiting;
    std::vector<Touch> touches;
    Vec2 pointer{0};
    float wheel = 0;
    std::vector<std::string> heldKeys, keysDown;
    std::string text;
    bool isTextWanted = false;
};
PerRun<State> input;

// Events count y from the top, the game from the bottom: in a window 600 high, 100 becomes 500.
Vec2 FromLowerLeft(Vec2 position) { return {position.x, Screen::Size().y - position.y}; }

/// False when the event must wait: a touch shows one change a frame.
bool Apply(State& state, const DisplayEvent& event) {
    using Kind = DisplayEvent::Kind;
    const auto touch =
        std::find_if(state.touches.begin(), state.touches.end(), [&](const Touch& t) { return t.id == event.pointer; });
    const bool isThere = touch != state.touches.end();
    const Vec2 position = FromLowerLeft(event.position);
    switch (event.kind) {
        case Kind::POINTER_DOWN:
            // After an end in this frame the new press waits, as the old touch is removed only by
            // the next Sample. While the finger is still down, a second press is dropped.
            if (isThere) return touch->phase != Touch::Phase::ENDED;  // pressed twice means nothing
            state.touches.push_back({event.pointer, Touch::Phase::BEGAN, position, Vec2(0), position});
            break;
        case Kind::POINTER_MOVE:
            // Comes before the check for a touch, so the pointer also follows moves without a
            // press.
            if (event.pointer == 0) state.pointer = position;
            if (!isThere || touch->phase == Touch::Phase::ENDED) return true;
            // The press must be seen for a frame before it becomes a move. A move to the same
            // place changes nothing and need not wait.
            if (touch->phase == Touch::Phase::BEGAN && touch->position != position) return false;
            // Several moves in one frame add up to a single delta.
            touch->delta += position - touch->position;
            touch->position = position;
            if (touch->delta != Vec2(0)) touch->phase = Touch::Phase::MOVED;
            break;
        case Kind::POINTER_UP:
            if (!isThere || touch->phase == Touch::Phase::ENDED) return true;
            // Even the quickest tap therefore takes two frames: it has begun in one and ended in
            // the next.
            if (touch->phase == Touch::Phase::BEGAN) return false;
            touch->delta += position - touch->position;
            touch->position = position;
            touch->phase = Touch::Phase::ENDED;
            break;
        case Kind::WHEEL:
            state.wheel += event.wheel;
            state.pointer = position;
            break;
        case Kind::KEY_DOWN:
            state.keysDown.push_back(event.key);
            // A key whose press is reported again while it is down goes into keysDown each time,
            // but is held only once.
            if (!std::count(state.heldKeys.begin(), state.heldKeys.end(), event.key))
                state.heldKeys.push_back(event.key);
            break;
        case Kind::KEY_UP:
            std::erase(state.heldKeys, event.key);
            break;
        case Kind::TEXT:
            state.text += event.text;
            break;
        default:
            break;  // the window's own affairs
    }
    return true;
}

const FrameStep step(
    App::Phase::INPUT,
    [] {
        Input::Sample();
        Pointers::Dispatch();
    },
    -100);
}  // namespace

void Input::Feed(const DisplayEvent& event) { input->waiting.push_back(event); }

void Input::Sample() {
    State& state = *input;
    // An ended touch is thus seen for exactly one frame. It has to go before the queue is applied,
    // so that a waiting press of the same finger can begin.
    std::erase_if(state.touches, [](const Touch& touch) { return touch.phase == Touch::Phase::ENDED; });
    for (Touch& touch : state.touches) {
        touch.phase = Touch::Phase::RESTING;
        touch.delta = Vec2(0);
    }
    state.wheel = 0;
    state.keysDown.clear();
    state.text.clear();

    std::vector<DisplayEvent> later;
    for (const DisplayEvent& event : state.waiting) {
        // What follows a waiting event of the same finger waits, too.
        const bool isBehind = std::any_of(later.begin(), later.end(),
                                          [&](const DisplayEvent& other) { return other.pointer == event.pointer; });
        // Relies on the pointer kinds coming first in the enum. Keys, text and the wheel never
        // wait, even behind a held back touch.
        const bool isTouch = event.kind <= DisplayEvent::Kind::POINTER_UP;
        // Apply must not see an event that is behind another, or a release could overtake its
        // move. If press, move and release arrive together, the first frame shows the press, and
        // the second takes both the move and the release and shows the end.
        if ((isTouch && isBehind) || !Apply(state, event)) later.push_back(event);
    }
    state.waiting = std::move(later);
    // The oldest touch leads the pointer, over any hovering or wheel position. When it is gone,
    // the next one takes its place.
    if (!state.touches.empty()) state.pointer = state.touches.front().position;
}

const std::vector<Touch>& Input::Touches() { return input->touches; }
Vec2 Input::PointerPosition() { return input->pointer; }

namespace {
// Only the oldest touch counts, so a second finger going down or up beside it is not reported by
// the pointer queries.
bool IsFirstIn(Touch::Phase phase) {
    const auto& touches = input->touches;
    return !touches.empty() && touches.front().phase == phase;
}
}  // namespace
// In the frame of its release the touch is still listed, but no longer counts as held.
bool Input::IsPointerHeld() { return !input->touches.empty() && !IsFirstIn(Touch::Phase::ENDED); }
bool Input::HasPointerGoneDown() { return IsFirstIn(Touch::Phase::BEGAN); }
bool Input::HasPointerGoneUp() { return IsFirstIn(Touch::Phase::ENDED); }
float Input::Wheel() { return input->wheel; }

bool Input::IsKeyHeld(std::string_view key) {
    return std::count(input->heldKeys.begin(), input->heldKeys.end(), key) > 0;
}
bool Input::IsAnyKeyHeld() { return !input->heldKeys.empty(); }
bool Input::HasKeyGoneDown(std::string_view key) {
    return std::count(input->keysDown.begin(), input->keysDown.end(), key) > 0;
}
const std::vector<std::string>& Input::KeysGoneDown() { return input->keysDown; }
const std::string& Input::Text() { return input->text; }
void Input::WantText(bool isWanted) { input->isTextWanted = isWanted; }
bool Input::IsTextWanted() { return input->isTextWanted; }
