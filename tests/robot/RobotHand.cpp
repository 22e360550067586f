#include "tests/robot/RobotHand.h"

#include <algorithm>

#include "platform/input/Input.h"
#include "platform/input/Pointers.h"
#include "platform/input/Screen.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "tests/support/GameRun.h"

namespace {
constexpr double FRAME_SECONDS = 1 / 30.0;
/// Long enough for a screen to come or go, and for the café to take taps again after a button.
constexpr double SETTLING_SECONDS = 0.6;
constexpr int MOST_DRAGS = 6, MOVING_FRAMES = 5, RESTING_FRAMES = 4;
/// Shares of the screen, from its middle: as far as no bar or tab reaches.
constexpr float OPEN_REACH = 0.27f;

Vec2 MiddleOf(const UiRect& element) {
    const Rect place = element.ScreenRect();
    return {place.x + place.width / 2, place.y + place.height / 2};
}

bool IsOnScreen(Vec2 point) {
    return point.x > 0 && point.y > 0 && point.x < Screen::Size().x && point.y < Screen::Size().y;
}
}  // namespace

bool RobotHand::Press(Ref<Button> button) {
    if (!button || !button->Object().IsActiveInScene() || !button->IsResponsive()) return false;
    const Vec2 middle = MiddleOf(button->Rectangle());
    if (!IsOnScreen(middle)) return false;
    const Ref<SceneObject> hit = Pointers::HitTest(middle).object;
    if (!hit || hit->GetAbove<Button>() != button) return false;
    _game.TapAt(middle);
    _game.app.RunFor(SETTLING_SECONDS);
    return true;
}

bool RobotHand::Press(std::string_view path) { return Press(GameRun::Find(path).Get<Button>()); }

bool RobotHand::PressAny(SceneObject& root, std::initializer_list<std::string_view> names) {
    for (const std::string_view name : names) {
        for (const Ref<Button>& button : root.GetAllBelow<Button>()) {
            if (button->Name() == name && Press(button)) return true;
        }
    }
    return false;
}

bool RobotHand::TapOn(SceneObject& element) {
    for (const Ref<UiRect>& part : element.GetAllBelow<UiRect>()) {
        const Vec2 middle = MiddleOf(*part);
        if (!IsOnScreen(middle) || Pointers::HitTest(middle).object != Ref<SceneObject>(&part->Object())) continue;
        _game.TapAt(middle);
        return true;
    }
    return false;
}

bool RobotHand::BringIntoView(Vec3 point) {
    const Vec2 middle = Screen::Size() / 2.0f, reach = Screen::Size() * OPEN_REACH;
    const auto seenAt = [point] { return Vec2(Camera::Main()->ToScreen(point)); };
    for (int drag = 0; drag < MOST_DRAGS; ++drag) {
        const Vec2 offset = seenAt() - middle;
        const Vec2 way(std::clamp(offset.x, -reach.x, reach.x), std::clamp(offset.y, -reach.y, reach.y));
        if (way == offset) break;
        Drag(middle + way / 2.0f, middle - way / 2.0f);
    }
    return IsOnScreen(seenAt());
}

bool RobotHand::TapInCafe(Vec3 point) {
    if (!BringIntoView(point)) return false;
    _game.TapAt(Camera::Main()->ToScreen(point));
    _game.app.RunFor(SETTLING_SECONDS);
    return true;
}

void RobotHand::Drag(Vec2 from, Vec2 to) {
    const auto touch = [this](DisplayEvent::Kind kind, Vec2 point) {
        Input::Feed({.kind = kind, .position = {point.x, Screen::Size().y - point.y}});
        _game.app.Frame(FRAME_SECONDS);
    };
    touch(DisplayEvent::Kind::POINTER_DOWN, from);
    for (int frame = 1; frame <= MOVING_FRAMES + RESTING_FRAMES; ++frame) {
        const float share = std::min(1.0f, static_cast<float>(frame) / MOVING_FRAMES);
        touch(DisplayEvent::Kind::POINTER_MOVE, from + (to - from) * share);
    }
    touch(DisplayEvent::Kind::POINTER_UP, to);
    _game.app.Frame(FRAME_SECONDS);
}
