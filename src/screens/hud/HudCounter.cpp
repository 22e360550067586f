/*
 * Runs after the ordinary updates of the frame and does two separate jobs. It puts ornaments where
 * buttons are hidden, and it slides the things on the counter down or up according to whether one
 * of six sheets is showing. The slide is a single number between 0 and 1 that all stands share.
 */
#include "screens/hud/HudCounter.h"

#include <algorithm>

#include "economy/goals/GoalsController.h"
#include "economy/inventory/ResearchController.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/Mask.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "screens/overlays/cafe/ScreenOverlayCafeMenu.h"
#include "screens/overlays/cafe/ScreenOverlayCustomise.h"
#include "screens/overlays/progression/ScreenOverlayHappinessRewardRoad.h"
#include "screens/overlays/progression/ScreenOverlayResearch.h"

REGISTER(HudCounter)

namespace {
constexpr float THING_DROP_SECONDS = 0.1f, THING_RISE_SECONDS = 0.3f;
/// One second long.
constexpr char THING_DROP_CLIP[] = "thing-drops";

// Without a HUD nothing counts as gone, so a hidden button gets its ornament.
bool HasGoneForGood(const Ref<SceneObject>& button) {
    const Ref<ScreenLayerMainHUD> hud = ScreenLayerMainHUD::_pInstance();
    const auto isButton = [&](const Ref<Button>& other) { return other && Ref(other->Object()) == button; };
    return hud && ((isButton(hud->_pResearchButton()) && ResearchController::IsResearchOver()) ||
                   (isButton(hud->_pGoalsButton()) && GoalsController::_pIsAllGoalsComplete()));
}
}  // namespace

void HudCounter::OnCreate() {
    Component::OnCreate();
    _stands = Object().GetAllBelow<Mask>(SceneObject::Which::ALL);
}

void HudCounter::OnLateUpdate() {
    Component::OnLateUpdate();
    PlaceOrnaments();
    MoveThings();
}

bool HudCounter::IsSheetUp() {
    return IsScreenShowing<ScreenOverlayAreas>() || IsScreenShowing<ScreenOverlayCafeMenu>() ||
           IsScreenShowing<ScreenOverlayResearch>() || IsScreenShowing<ScreenOverlayCustomise>() ||
           IsScreenShowing<ScreenOverlayPremiumShop>() || IsScreenShowing<ScreenOverlayHappinessRewardRoad>();
}

void HudCounter::PlaceOrnaments() const {
    for (const Ornament& ornament : _ornaments) {
        const bool isGap = !ornament._inPlaceOf->IsActive() && !HasGoneForGood(ornament._inPlaceOf);
        ornament._object->SetActive(isGap);
        // The place is copied in each frame, so the ornament follows if the hidden button is
        // moved.
        if (isGap) ornament._object->SetPosition(ornament._inPlaceOf->Position());
    }
}

void HudCounter::MoveThings() {
    // The sign gives the direction and the divisor the speed: a frame of 0.02 s adds 0.2 on the
    // way down and takes off about 0.07 on the way up. A sheet that closes halfway turns the
    // things round where they are.
    const float step = Clock::Delta() / (IsSheetUp() ? THING_DROP_SECONDS : -THING_RISE_SECONDS);
    const float dropped = std::clamp(_dropped + step, 0.0f, 1.0f);
    // At either end the clamp gives back the same value, and the stands are left alone. The frame
    // that reaches 0 or 1 still passes, and that is the one that switches the masks off.
    if (dropped == _dropped) return;
    _dropped = dropped;
    for (const Ref<Mask>& stand : _stands) {
        // A mask costs draw calls, so it is only on while there is something to cut off.
        stand->SetEnabled(dropped > 0 && dropped < 1);
        // The clip lasts one second, so the share dropped also serves as the time in the clip.
        stand->Object().Get<ClipPlayer>()->Show(THING_DROP_CLIP, dropped);
    }
}
