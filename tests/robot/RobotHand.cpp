/*
 * Turns wishes such as pressing a button or turning the view into pointer events, and lets the
 * game run on while the finger moves. Buttons and objects of the world first go through
 * FreeSpotOn, which gives a point only if a hit test there lands on the target; without one
 * nothing is touched and the answer is false. Taps, holds and drags end in Rest, so the game has
 * moved on when they return, and what was touched may be gone by then.
 */
#include "tests/robot/RobotHand.h"

#include <algorithm>

#include "cafe/tables/Tile.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"
#include "platform/input/HitBox.h"
#include "platform/input/Input.h"
#include "platform/input/Pointers.h"
#include "platform/input/Screen.h"
#include "platform/ui/Button.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "screens/hud/TablePriceSign.h"
#include "tests/support/GameRun.h"

namespace {
using Kind = DisplayEvent::Kind;

// A hold ends after the second figure even if its condition never comes true.
constexpr double FRAME_SECONDS = 1 / 30.0, LONGEST_HOLD_SECONDS = 10;
/// Long enough for the next tap not to be half of a double tap.
constexpr double RESTING_SECONDS = 0.45;
constexpr double SHORTEST_TAP_SECONDS = 0.06, LONGEST_TAP_SECONDS = 0.35, SECONDS_BETWEEN_DOUBLE_TAPS = 0.1;
constexpr float MOST_PIXELS_OFF = 4;
constexpr int TAPS_FOR_ONE_DOUBLE_TAP = 15;
/// A stroke begins and ends with the finger still: the café takes a moment to follow, and nothing should glide on.
constexpr int STILL_FRAMES = 5, MOVING_FRAMES = 6;
/// As a share of the screen or list that it goes over.
constexpr float LONGEST_STROKE = 0.4f;
/// The café moves further than the finger that drags it.
constexpr float WORLD_STROKE_SHARE = 0.5f;
/// Where on a hit box the finger tries, as shares of its width and depth: the middle, then all round.
constexpr Vec2 SPOTS[] = {{0, 0},        {0, -0.4f},     {0.4f, 0},    {-0.4f, 0},   {0, 0.4f},
                          {0.4f, -0.4f}, {-0.4f, -0.4f}, {0.4f, 0.4f}, {-0.4f, 0.4f}};

Vec2 MiddleOf(const Rect& place) { return {place.x + place.width / 2, place.y + place.height / 2}; }

bool IsOnScreen(Vec2 point) {
    return point.x > 0 && point.y > 0 && point.x < Screen::Size().x && point.y < Screen::Size().y;
}

/// The sign over a place counts as the place.
bool Reaches(Vec2 point, SceneObject& object) {
    // Nothing may lie under the point, so the hit is tested before its sign is looked for. A sign
    // that belongs to no place counts as itself.
    Ref<SceneObject> hit = Pointers::HitTest(point).object;
    const Ref<TablePriceSign> sign = hit ? hit->GetAbove<TablePriceSign>() : nullptr;
    if (sign && sign->_pPlace()) hit = sign->_pPlace()->Object();
    return hit == Ref<SceneObject>(&object);
}

void MoveFinger(GameRun& game, Kind kind, Vec2 point) {
    // Points count upwards from the lower edge, events downwards from the upper one: on a screen
    // 800 high, 100 is fed as 700. The frame that follows lets the game see this event before the
    // next.
    Input::Feed({.kind = kind, .position = {point.x, Screen::Size().y - point.y}});
    game.app.Frame(FRAME_SECONDS);
}
}  // namespace

// ---- the interface

std::optional<Vec2> RobotHand::FreeSpotOn(Ref<Button> button) {
    if (!button || !button->Object().IsActiveInScene() || !button->IsResponsive()) return {};
    const Vec2 middle = MiddleOf(button->Rectangle().ScreenRect());
    if (!IsOnScreen(middle)) return {};
    const Ref<SceneObject> hit = Pointers::HitTest(middle).object;
    // The hit may be a part of the button, such as its label, so it is the button above the hit
    // that has to match. A popup in front gives another button or none.
    if (!hit || hit->GetAbove<Button>() != button) return {};
    return middle;
}

bool RobotHand::Press(Ref<Button> button) {
    const std::optional<Vec2> spot = FreeSpotOn(button);
    if (spot) Tap(*spot);
    return spot.has_value();
}

bool RobotHand::Press(std::string_view path) { return Press(GameRun::Find(path).Get<Button>()); }

bool RobotHand::PressAny(SceneObject& root, std::initializer_list<std::string_view> names) {
    const std::vector<Ref<Button>> buttons = root.GetAllBelow<Button>();
    for (const std::string_view name : names) {
        // Names are the outer loop, so an earlier name wins wherever its button stands. If a
        // button of that name is covered, the next one with the same name gets its chance.
        for (const Ref<Button>& button : buttons) {
            if (button->Name() == name && Press(button)) return true;
        }
    }
    return false;
}

bool RobotHand::Hold(Ref<Button> button, const std::function<bool()>& isEnough) {
    const std::optional<Vec2> spot = FreeSpotOn(button);
    if (!spot) return false;
    MoveFinger(_game, Kind::POINTER_DOWN, *spot);
    // The game runs during the hold and may remove the button, so its existence is tested before
    // anything is asked of it. Whatever ends the hold, the finger is lifted afterwards; true says
    // only that it went down, not that there was enough.
    _game.app.RunUntil([&] { return !button || !button->IsPressed() || !button->IsResponsive() || isEnough(); },
                       LONGEST_HOLD_SECONDS);
    MoveFinger(_game, Kind::POINTER_UP, *spot);
    Rest();
    return true;
}

void RobotHand::ScrollTowards(SceneObject& element) {
    const Rect list = element.GetAbove<ScrollView>()->Viewport().ScreenRect();
    const Vec2 middle = MiddleOf(list);
    const float reach = list.height * LONGEST_STROKE;
    // The element has to be inside a ScrollView. The finger moves against the offset, and the
    // content comes with it: in a list 1000 high, an element 600 above the middle is cut to 400,
    // and the stroke runs from 200 above the middle to 200 below.
    const Vec2 way(0, std::clamp(MiddleOf(UiRect::Of(element).ScreenRect()).y - middle.y, -reach, reach));
    Drag(middle + way / 2.0f, middle - way / 2.0f);
}

// ---- the world

std::optional<Vec2> RobotHand::FreeSpotOn(SceneObject& object) {
    const Ref<HitBox> box = object.GetBelow<HitBox>();
    if (!box) return {};
    for (const Vec2 spot : SPOTS) {
        // The shares count from the centre, so 0.5 would be the edge and 0.4 stays inside. The hit
        // is compared with the object that holds the box, which may lie below the one asked for.
        const Vec2 point(Camera::Main()->ToScreen(box->Centre() + box->WorldSize() * Vec3(spot.x, 0, spot.y)));
        if (IsOnScreen(point) && Reaches(point, box->Object())) return point;
    }
    return {};
}

bool RobotHand::TapInWorld(SceneObject& object) {
    const std::optional<Vec2> spot = FreeSpotOn(object);
    if (spot) Tap(*spot);
    return spot.has_value();
}

void RobotHand::DragTowards(Vec3 point) {
    const Vec2 middle = Screen::Size() / 2.0f, reach = Screen::Size() * LONGEST_STROKE;
    const Vec2 offset = Vec2(Camera::Main()->ToScreen(point)) - middle;
    // On a screen 1000 wide, a point 600 to the right of the middle gives a stroke of 300, from
    // 150 right to 150 left. One 900 to the right would give 450 and is cut to 400.
    const Vec2 way = glm::clamp(offset * WORLD_STROKE_SHARE, -reach, reach);
    Drag(middle + way / 2.0f, middle - way / 2.0f);
}

// ---- touches

void RobotHand::Rest() { _game.app.RunFor(RESTING_SECONDS); }

void RobotHand::Tap(Vec2 point) {
    if (_manner == Manner::HUMAN) {
        TapLikeAPerson(point);
    } else {
        _game.TapAt(point);
    }
    Rest();
}

void RobotHand::TapLikeAPerson(Vec2 point) {
    // The frame as its seed leaves the game's own luck alone, and still lets one seed give one game.
    RandomGenerator chance(static_cast<std::uint64_t>(Clock::Frame()));
    const auto pixelsOff = [&] { return Blend(-MOST_PIXELS_OFF, MOST_PIXELS_OFF, chance.Fraction()); };
    // Two named draws have a fixed order. As arguments of one call they would not, and the same
    // seed could give another spot.
    const float right = pixelsOff(), up = pixelsOff();
    const Vec2 spot = point + Vec2(right, up);
    const bool isDouble = chance.Below(TAPS_FOR_ONE_DOUBLE_TAP) == 0;
    for (int tap = 0; tap < (isDouble ? 2 : 1); ++tap) {
        if (tap > 0) _game.app.RunFor(SECONDS_BETWEEN_DOUBLE_TAPS);
        MoveFinger(_game, Kind::POINTER_DOWN, spot);
        // MoveFinger has already run one frame since the press, so that is taken off: the shortest
        // tap waits only about 0.027 seconds more.
        _game.app.RunFor(Blend(SHORTEST_TAP_SECONDS, LONGEST_TAP_SECONDS, chance.Fraction()) - FRAME_SECONDS);
        MoveFinger(_game, Kind::POINTER_UP, spot);
    }
}

void RobotHand::Drag(Vec2 from, Vec2 to) {
    MoveFinger(_game, Kind::POINTER_DOWN, from);
    // Frames -4 to 0 hold the finger at the start, 1 to 6 move it, and 7 to 11 hold it at the end.
    // The still frames depend on Blend stopping at its ends for shares below 0 or above 1.
    for (int frame = 1 - STILL_FRAMES; frame <= MOVING_FRAMES + STILL_FRAMES; ++frame)
        MoveFinger(_game, Kind::POINTER_MOVE, Blend(from, to, static_cast<float>(frame) / MOVING_FRAMES));
    MoveFinger(_game, Kind::POINTER_UP, to);
    Rest();
}
