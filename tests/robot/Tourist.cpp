/*
 * Turns the tour's wishes into touches on the running game: plain paths go through GameRun, and
 * whatever must first be scrolled or dragged into reach goes through the RobotHand. The loops give
 * up after a fixed number of attempts without reporting it, so a caller learns from TopScreen or
 * IsLookingAt whether it has arrived. Hold and ReturnToCafe share _isHolding, which links the
 * press to its release.
 */
#include "tests/robot/Tourist.h"

#include "cafe/areas/CafeAreaBase.h"
#include "core/singletons/Facades.h"
#include "flow/map/CafeOnMap.h"
#include "platform/input/HitBox.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "screens/hud/panels/CafeUpgradePanel.h"
#include "tests/support/GameRun.h"
#include "tests/support/LessonFollower.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenFacade.h"

namespace {
constexpr int MOST_TOURIST_ATTEMPTS = 30, MOST_LESSON_STEPS = 600;
constexpr char CAFE_SCREEN[] = "ScreenCafeRoot";
}  // namespace

void Tourist::Wait(double seconds) { game.app.RunFor(seconds); }

// ---- touches

void Tourist::Tap(std::initializer_list<std::string> paths) {
    for (const std::string& path : paths) game.Tap(path);
}

void Tourist::TapInList(std::string_view path) {
    for (int attempt = 0; attempt < MOST_TOURIST_ATTEMPTS && !_hand.Press(path); ++attempt)
        _hand.ScrollTowards(GameRun::Find(path).Object());
}

void Tourist::Hold(std::string_view path) {
    const Rect place = GameRun::Find(path).ScreenRect();
    // The rectangle is measured from the bottom of the screen and the pointer from the top: on a
    // screen 960 high, y 100 and height 40 give 960 - 100 - 20 = 840.
    const Vec2 middle(place.x + place.width / 2, Screen::Size().y - place.y - place.height / 2);
    Input::Feed({.kind = DisplayEvent::Kind::POINTER_DOWN, .position = middle});
    _isHolding = true;
}

void Tourist::TapInWorld(SceneObject& object) {
    for (int attempt = 0; attempt < MOST_TOURIST_ATTEMPTS && !_hand.TapInWorld(object); ++attempt) {
        // Dragging follows a failed tap, and the second after it lets the view settle before the
        // next try.
        _hand.DragTowards(object.GetBelow<HitBox>()->Centre());
        Wait(1);
    }
    Wait(1.5);
}

void Tourist::TapArea(GameDefines::EAreaType type) {
    for (const Ref<CafeAreaBase>& area : ObjectRegistry::FindAll<CafeAreaBase>()) {
        if (area->_pAreaType() == type && (type != GameDefines::EAreaType::TABLE || area->IsBought()))
            return TapInWorld(area->Object());
    }
}

void Tourist::TapMarker(GameDefines::ECafe cafe) {
    for (const Ref<CafeOnMap>& marker : ObjectRegistry::FindAll<CafeOnMap>()) {
        if (marker->_pCafe() == cafe) return TapInWorld(marker->Object());
    }
}

// ---- ways

void Tourist::FollowLessonsTo(std::string_view screen) {
    for (int step = 0; step < MOST_LESSON_STEPS && TopScreen() != screen; ++step) LessonFollower::Step(game);
}

void Tourist::ReturnToCafe() {
    // The finger is lifted before any button is pressed, and the exchange clears the flag so that
    // it is lifted once.
    if (std::exchange(_isHolding, false)) Input::Feed({.kind = DisplayEvent::Kind::POINTER_UP});
    // The panel is closed by itself because the loop below presses buttons of the current screen
    // alone.
    _hand.PressAny(CafeUpgradePanel::_pInstance()->Object(), {"Close"});
    // Some screens open the next as they go.
    for (int attempt = 0; attempt < MOST_TOURIST_ATTEMPTS && TopScreen() != CAFE_SCREEN; ++attempt) {
        SceneObject& screen = Facades<ScreenFacade>::Instance()->_pCurrentScreen()->Object();
        if (!_hand.PressAny(screen, {"Close", "Collect", "Claim", "Confirm", "No", "OK", "Turn"})) game.PressBack();
        Wait(1.5);
    }
}

// Takes what follows the last dot: "ScreenCafeRoot.ScreenOverlayAreas" gives "ScreenOverlayAreas".
// Without a dot, rfind gives npos, adding 1 wraps to 0, and the whole text is returned.
std::string Tourist::TopScreen() const { return game.Location().substr(game.Location().rfind('.') + 1); }

bool Tourist::IsLookingAt(const std::string& screen) const {
    if (TopScreen() == screen || game.Location().ends_with(screen + ".ScreenOverlayFtue")) return true;
    const Ref<ScreenBase> found = Facades<ScreenFacade>::Instance()->FindScreen(screen);
    if (!found || !found->Object().IsActiveInScene()) return false;
    return screen.starts_with("ScreenLoading") || (screen.starts_with("ScreenLayer") && TopScreen() == CAFE_SCREEN);
}
