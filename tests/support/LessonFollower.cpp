#include "tests/support/LessonFollower.h"

#include "platform/ui/CanvasGroup.h"
#include "platform/ui/UiRect.h"
#include "screens/ScreenQueries.h"
#include "screens/overlays/cafe/ScreenOverlayManager.h"
#include "tests/support/GameRun.h"
#include "tutorial/FtueController.h"
#include "tutorial/ScreenOverlayFtue.h"

namespace {
bool IsPlainToSee(const ScreenBase& screen) { return screen.Object().Get<CanvasGroup>()->Alpha() > 0.8f; }
}  // namespace

bool LessonFollower::IsLessonRunning() { return FtueController::_pIsFtueModuleActive(); }

std::optional<Vec2> LessonFollower::NextTap() {
    if (IsScreenShowing<ScreenOverlayManager>()) {
        const UiRect& hint = GameRun::Find("ScreenOverlayManager/Safe/Stand/Panel/Hint");
        if (!hint.Object().IsActive() || !IsPlainToSee(*ScreenOverlayManager::_pInstance())) return {};
        const Rect panel = GameRun::Find("ScreenOverlayManager/Safe/Stand/Panel").ScreenRect();
        return Vec2(panel.x + panel.width / 2, panel.y + panel.height / 2);
    }
    const Ref<ScreenOverlayFtue> hand = ScreenOverlayFtue::_pInstance();
    if (!hand || !hand->IsPointing() || !IsPlainToSee(*hand)) return {};
    return hand->Fingertip();
}

bool LessonFollower::Step(GameRun& game) {
    const std::optional<Vec2> point = NextTap();
    if (point) game.TapAt(*point);
    game.app.RunFor(STEP_SECONDS);
    return point.has_value();
}
