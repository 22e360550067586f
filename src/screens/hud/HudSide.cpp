/*
 * Works out in each frame whether its group should be seen, and moves the alpha one step that way.
 * As no fade is stored apart from the alpha, a change of mind in mid-fade goes on from there.
 */
#include "screens/hud/HudSide.h"

#include <algorithm>

#include "platform/frame/Clock.h"
#include "platform/input/Screen.h"
#include "platform/object/Registration.h"
#include "platform/ui/CanvasGroup.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "screens/overlays/cafe/ScreenOverlayCafeMenu.h"
#include "screens/overlays/progression/ScreenOverlayHappinessRewardRoad.h"
#include "tutorial/FtueController.h"

REGISTER(HudSide)

void HudSide::OnCreate() {
    Component::OnCreate();
    _group = Get<CanvasGroup>();
}

void HudSide::OnUpdate() {
    Component::OnUpdate();
    const bool isShown = !IsBesidePage() && !(_isHiddenDuringLessons && FtueController::_pIsFtueModuleActive());
    // Unscaled time lets the fade go on while the game stands still. A frame of 0.05 s changes the
    // alpha by 0.2.
    const float step = Clock::UnscaledDelta() / FADE_SECONDS;
    _group->SetAlpha(std::clamp(_group->Alpha() + (isShown ? step : -step), 0.0f, 1.0f));
    // Presses stop as soon as the fade out begins, not when it ends.
    _group->SetTakesPresses(isShown);
}

/// Other pages cover the sides, or darken them.
bool HudSide::IsBesidePage() {
    const Vec2 window = Screen::Size();
    return window.x > window.y &&
           (IsScreenShowing<ScreenOverlayCafeMenu>() || IsScreenShowing<ScreenOverlayHappinessRewardRoad>() ||
            IsScreenShowing<ScreenOverlayPremiumShop>());
}
