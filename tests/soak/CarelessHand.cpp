/*
 * Plays at random and then finds out whether the game has come to harm. Fumble makes one chance
 * move and lets a few frames pass. FindDamage uses CalmDown to get back to a clear café, then
 * looks for leftover screens, a camera that does not move and buttons that do not open their
 * places. The random touches go through Fingers, which feeds them as display events and runs the
 * frame that handles them.
 */
#include "tests/soak/CarelessHand.h"

#include "core/singletons/Facades.h"
#include "flow/camera/CameraController.h"
#include "platform/input/Pointers.h"
#include "platform/input/Screen.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/map/ScreenMap.h"
#include "tests/robot/RobotDiary.h"
#include "tests/robot/RobotHand.h"
#include "tests/robot/RobotTraveller.h"
#include "tests/support/GameRun.h"
#include "tests/support/LessonFollower.h"
#include "ui/screens/ScreenFacade.h"

namespace {
using Finger = DisplayEvent::Kind;

constexpr double FRAME = 1 / 30.0;
/// A lesson may have to wait for guests.
constexpr int MOST_ATTEMPTS_TO_CALM_DOWN = 400;
/// A popup that comes by itself may take a touch that was meant for the café.
constexpr int TRIES = 4;

/// The middles of those in view; of those that nothing covers, if asked for.
std::vector<Vec2> ButtonsOf(SceneObject& root, bool mustBeFree) {
    std::vector<Vec2> points;
    for (const Ref<Button>& button : root.GetAllBelow<Button>()) {
        const Rect place = button->Rectangle().ScreenRect();
        const Vec2 point(place.x + place.width / 2, place.y + place.height / 2);
        const bool isInView = point.x > 0 && point.y > 0 && point.x < Screen::Size().x && point.y < Screen::Size().y;
        if (!button->IsActiveAndEnabled() || !isInView) continue;
        if (mustBeFree) {
            const Ref<SceneObject> hit = Pointers::HitTest(point).object;
            // The touch may meet a part of the button rather than the button itself, so the search
            // goes upwards from what was hit. If it ends at another button or none, something
            // covers this one.
            if (!hit || hit->GetAbove<Button>() != button) continue;
        }
        points.push_back(point);
    }
    return points;
}
}  // namespace

// ---- fumbling

void CarelessHand::Fumble() {
    Move();
    // From 0 to 15 frames, so half a second at most. The next move may come while the game is
    // still answering the last.
    _game.app.RunFor(_dice.Below(16) * FRAME);
}

// The numbers 0 to 6 choose the special moves, and the other five a plain tap. In case 6 Back
// comes while the finger is down, so it may be lifted over another screen than the one it touched.
void CarelessHand::Move() {
    const Vec2 point = Aim();
    switch (_dice.Below(12)) {
        case 0:
            return Back();
        case 1:
            return Hammer(point);
        case 2:
            return DragAndMinimise(point, Anywhere());
        case 3:
        case 4:
            return Touch({point, Aim()});
        case 5:
            Touch({point});
            return Touch({point});
        case 6:
            Fingers(Finger::POINTER_DOWN, {point});
            Back();
            return Fingers(Finger::POINTER_UP, {point});
        default:
            return Touch({point});
    }
}

Vec2 CarelessHand::Anywhere() {
    const Vec2 share{_dice.Fraction(), _dice.Fraction()};
    return Screen::Size() * share;
}

/// Mostly a button, since blind taps seldom meet one.
Vec2 CarelessHand::Aim() {
    // A 0 taps blindly, 1 accepts a covered button, and 2 takes a free one from the whole canvas.
    // From 3 to 7 the choice stays within the popup on top, if there is one. Where no button fits,
    // the tap is blind after all.
    const int care = _dice.Below(8);
    if (care == 0) return Anywhere();
    const Ref<ScreenBase> top = Facades<ScreenFacade>::Instance()->_pCurrentScreen();
    const bool staysInPopup = care > 2 && top && top->Name().starts_with("ScreenOverlay");
    const std::vector<Vec2> buttons =
        ButtonsOf(staysInPopup ? top->Object() : *ObjectRegistry::FindObject("Interface/Canvas"), care > 1);
    return buttons.empty() ? Anywhere() : buttons[_dice.Below(static_cast<int>(buttons.size()))];
}

// Fingers are numbered from 1 by their place in the list, so they must be lifted in the order in
// which they were put down. Display events count the height from the other end: on a screen 1000
// high, 200 becomes 800. One frame runs after the whole list, so the fingers land together.
void CarelessHand::Fingers(DisplayEvent::Kind kind, const std::vector<Vec2>& points) {
    int finger = 0;
    for (const Vec2 point : points)
        Input::Feed({.kind = kind, .pointer = ++finger, .position = {point.x, Screen::Size().y - point.y}});
    _game.app.Frame(FRAME);
}

void CarelessHand::Touch(const std::vector<Vec2>& points) {
    Fingers(Finger::POINTER_DOWN, points);
    Fingers(Finger::POINTER_UP, points);
}

void CarelessHand::Back() {
    Input::Feed({.kind = Finger::KEY_DOWN, .key = "Escape"});
    Input::Feed({.kind = Finger::KEY_UP, .key = "Escape"});
    _game.app.Frame(FRAME);
}

void CarelessHand::Hammer(Vec2 point) {
    Touch({point, point});
    _game.StayAway(1);
    Touch({point});
    Touch({point});
}

// The finger is still down when the game goes away, and is lifted only after the return. One
// absence in ten is far longer than the rest.
void CarelessHand::DragAndMinimise(Vec2 from, Vec2 to) {
    Fingers(Finger::POINTER_DOWN, {from});
    Fingers(Finger::POINTER_MOVE, {to});
    _game.StayAway(_dice.Below(10) == 0 ? 600 : 2);
    Fingers(Finger::POINTER_UP, {to});
}

// ---- afterwards

bool CarelessHand::IsCafeClear() const {
    // The first test comes before the second, which needs the café's root screen. A lesson, a held
    // camera or a pause also means that the café is not clear, since touches might not reach it.
    return IsScreenShowing<ScreenCafeRoot>() && !ScreenCafeRoot::_pInstance()->_pIsShowingLoadingScreen() &&
           _game.Location().find("Overlay") == std::string::npos && CameraController::_pCanPanAndZoom() &&
           !LessonFollower::IsLessonRunning() && !_game.app.IsPaused();
}

std::string CarelessHand::StrayScreen() {
    if (!IsScreenShowing<ScreenCafeRoot>()) return "";
    for (const Ref<ScreenBase>& screen : ObjectRegistry::FindAll<ScreenBase>()) {
        // The object is active although its screen does not count as showing, so it has been left
        // behind.
        if (screen->Object().IsActiveInScene() && !screen->_pIsShowing()) return screen->Name();
    }
    return "";
}

void CarelessHand::PressAnyButtonOnTop() {
    const Ref<ScreenBase> top = Facades<ScreenFacade>::Instance()->_pCurrentScreen();
    const std::vector<Vec2> buttons = top ? ButtonsOf(top->Object(), true) : std::vector<Vec2>();
    if (!buttons.empty()) Touch({buttons[_dice.Below(static_cast<int>(buttons.size()))]});
}

// Each attempt waits and then takes one step at most. A lesson goes first, as its next tap is
// known. Popups get Back and a random button by turns, since one that ignores the first may yield
// to the second. With 400 attempts of 0.7 seconds, it gives up after no less than 280 seconds of
// game time.
bool CarelessHand::CalmDown() {
    RobotHand hand(_game);
    const RobotDiary diary;
    RobotTraveller traveller(hand, diary);
    for (int attempt = 0; attempt < MOST_ATTEMPTS_TO_CALM_DOWN; ++attempt) {
        _game.app.RunFor(0.7);
        // A page of a service would take the next touch.
        _game.app.RunUntil([this] { return !_game.app.IsPaused(); });
        if (IsCafeClear()) return true;
        if (LessonFollower::NextTap()) {
            LessonFollower::Step(_game);
        } else if (_game.Location().ends_with("ScreenMap")) {
            traveller.StepOnMap();
        } else if (_game.Location().find("Overlay") == std::string::npos) {
            continue;
        } else if (attempt % 2 == 0) {
            Back();
        } else {
            PressAnyButtonOnTop();
        }
    }
    return false;
}

bool CarelessHand::DoesCameraFollow() {
    RobotHand hand(_game);
    // It may stand at the end of its way on one side.
    for (const float side : {1.0f, -1.0f}) {
        const SceneObject& camera = Camera::Main()->Object();
        const Vec3 before = camera.Position();
        hand.DragTowards(before + camera.Forward() + camera.Right() * side);
        // If a popup came up during the drag, a camera that stands still proves nothing. The
        // caller calms the game down and tries again.
        if (!IsCafeClear()) return false;
        if (glm::distance(camera.Position(), before) > 0.1f) return true;
    }
    return false;
}

std::string CarelessHand::FindDamage() {
    // Each try starts from a clear café, which also closes the place that the last button opened.
    // A check fails after four vain tries, or as soon as there is no way back.
    const auto works = [this](const auto& attempt) {
        for (int i = 0; i < TRIES && CalmDown(); ++i) {
            if (attempt()) return true;
        }
        return false;
    };
    if (!CalmDown()) return "there is no way back to the café from " + _game.Location();
    if (!StrayScreen().empty()) return StrayScreen() + " darkens the café";
    if (!works([this] { return DoesCameraFollow(); })) return "the camera is locked at " + _game.Location();
    for (const std::string place : {"Menu", "Research", "Customise", "Shop"}) {
        const auto opens = [&] {
            const std::string button = "ScreenLayerMainHUD/Safe/Places/" + place;
            // Lessons bring the buttons in one by one.
            if (!GameRun::Find(button).Object().IsActive()) return true;
            _game.Tap(button);
            return _game.Location().find(place) != std::string::npos;
        };
        if (!works(opens)) return "the button " + place + " is dead at " + _game.Location();
    }
    return "";
}
