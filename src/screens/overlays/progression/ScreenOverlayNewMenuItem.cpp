/*
 * Shows an item on a card, lets the player turn it over, and decides what follows when it is
 * collected. InitialiseCard fills the card, OnBtnTap reveals it once and raises _OnRevealed, and
 * OnBtnCollect chooses between the next research, a review request and an interstitial. Closing
 * takes two steps: CloseScreen sets _isComplete and starts the out clip, and OnUpdate ends the
 * flow later.
 */
#include "screens/overlays/progression/ScreenOverlayNewMenuItem.h"

#include "economy/goals/GoalsController.h"
#include "economy/inventory/InventoryController.h"
#include "economy/inventory/ResearchController.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/overlays/cafe/CafeItemCard.h"
#include "screens/overlays/progression/ScreenOverlayResearch.h"
#include "services/ads/InterstitialAdController.h"
#include "services/review/ProjectInAppReviewFacade.h"
#include "tutorial/FtueController.h"

REGISTER(ScreenOverlayNewMenuItem)

namespace {

constexpr float REVEAL_RAYS_DEGREES_PER_SECOND = 30;

// Returns true only when the request was made, so that OnBtnCollect can hold back the
// interstitial. Players with too few items, or who have rated already, are not asked.
bool TryAskForReview() {
    if (InventoryController::_pNumCurrentCafeInventoryItems() < GlobalDefines::RATE_APP_NUM_RESEARCH) return false;
    if (ProjectInAppReviewFacade::_pHasRatedApp()) return false;
    ProjectInAppReviewFacade::RateThisApp();
    return true;
}

}  // namespace

void ScreenOverlayNewMenuItem::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    LockCamera();
    _isComplete = _isRevealed = false;
    if (_anim) _anim->Play(SCREEN_ANIMATION_IN);
    // Read once here, so a lesson that ends while the screen is up still counts as running in
    // OnBtnCollect.
    _isFtueActive = FtueController::IsModuleRunning(FtueModuleBase::EModuleType::RESEARCH);
}

void ScreenOverlayNewMenuItem::InitialiseCard(Ref<InventoryItemBase> item) {
    if (!_cafeItemCard) return;
    _cafeItemCard->SetupCard(item, true);
    Elements::SetActive(_menuItemTitle, _cafeItemCard->IsMenuItem());
    Elements::SetActive(_styleTitle, !_cafeItemCard->IsMenuItem());
}

void ScreenOverlayNewMenuItem::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    // Waits for the out clip that CloseScreen started. Without a clip player the flow ends at the
    // next update.
    if (_isComplete && !(_anim && _anim->IsPlaying())) EndFlow();
    if (!_transformRays) return;
    // Scaled by the frame time, so the speed does not depend on the frame rate: a frame of 0.1
    // seconds turns the rays by 3 degrees.
    const Quat step = FromEuler({0, 0, REVEAL_RAYS_DEGREES_PER_SECOND * Clock::Delta()});
    _transformRays->SetLocalRotation(_transformRays->LocalRotation() * step);
}

void ScreenOverlayNewMenuItem::OnBtnTap() {
    if (_isRevealed || _isComplete) return;
    _isRevealed = true;
    if (_anim) _anim->Play(SCREEN_ANIMATION_REVEAL);
    PlaySound("INTERACT");
    PlaySound("MEGA_UPGRADE");
    _OnRevealed->Raise();
}

void ScreenOverlayNewMenuItem::OnBtnCollect() {
    if (_isComplete) return;
    PlaySound("INTERACT");
    const bool isAskingForReview = !_isFtueActive && TryAskForReview();
    if (!_isFtueActive && !ResearchController::_pIsAllResearchComplete()) TryShowOverlay<ScreenOverlayResearch>();
    const Ref<InterstitialAdController> interstitials = InterstitialAdController::_pInstance();
    if (!isAskingForReview && interstitials) interstitials->TryShowInterstitial();
    GoalsController::OnResearchedItemCollected();
    CloseScreen();
}

void ScreenOverlayNewMenuItem::CloseScreen() {
    _isComplete = true;
    if (_anim) _anim->Play(SCREEN_ANIMATION_OUT);
    LockCamera(false);
}
