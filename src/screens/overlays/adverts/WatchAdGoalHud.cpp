#include "screens/overlays/adverts/WatchAdGoalHud.h"

#include "cafe/CafeSound.h"
#include "economy/goals/GoalsController.h"
#include "flow/camera/CameraController.h"
#include "platform/object/Registration.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/overlays/adverts/ScreenOverlayAdWatchGoal.h"
#include "services/ads/InterstitialAdController.h"
#include "tutorial/FtueController.h"

REGISTER(WatchAdGoalHud)

void WatchAdGoalHud::OnUpdate() {
    Component::OnUpdate();
    const bool isClaimable = GoalsController::_pIsWatchAdGoalClaimable();
    Elements::SetActive(_alertPip, isClaimable);
    Object().SetActive(isClaimable || !InterstitialAdController::_pIsAdsRemoved());
}

void WatchAdGoalHud::OnPressed() {
    if (FtueController::_pBlockAdsAndBoosts() || !TryShowOverlay<ScreenOverlayAdWatchGoal>()) return;
    PlayCafeSound("INTERACT");
    CameraController::OnUIButtonPressed();
}
