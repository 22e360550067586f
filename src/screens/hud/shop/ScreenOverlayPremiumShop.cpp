/*
 * Runs the premium shop from opening to closing and scrolls it to a wanted entry. Showing it takes
 * over the map button, lifts the top bar, locks the camera and sets up the entries found in
 * OnCreate. The close button, the map button and the device's back button meet in BtnOnClose,
 * which slides the screen out before the flow ends, while leaving the café ends it at once.
 * _isSlidingOut tells a slide that still has to end the flow from one that was overtaken.
 */
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"

#include <utility>

#include "cafe/CafeController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GlobalDefines.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Tween.h"
#include "platform/input/Pointers.h"
#include "platform/object/Registration.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/UiRect.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "screens/hud/shop/ShopItemBase.h"
#include "services/ads/ProjectAdFacade.h"
#include "services/purchasing/ProjectPurchaseFacade.h"
#include "ui/UIExtensions.h"
#include "ui/haptics/HapticManager.h"
#include "ui/screens/ScreenAnimation.h"

REGISTER(ScreenOverlayPremiumShop)

void ScreenOverlayPremiumShop::OnCreate() {
    WithInstance::OnCreate();
    _shopItems = Object().GetAllBelow<ShopItemBase>();
    CafeController::_OnExitCafe->Add<&ScreenOverlayPremiumShop::OnExitCafe>(*this);
}

void ScreenOverlayPremiumShop::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    // It was closed from outside while it slid out. That slide must not carry it away again.
    if (std::exchange(_isSlidingOut, false))
        Tween::FinishAllOf(UiRect::Of(Object().GetBelow<ScreenAnimation>()->Object()));

    // Added on show and removed on exit, so the map button closes the shop only while it is open.
    ScreenLayerTopMain::_OnMapBackButtonPressed->Add<&ScreenOverlayPremiumShop::OnMapBackButtonPressed>(*this);
    if (const auto topBar = ScreenLayerTopMain::_pInstance()) topBar->ChangeMapButtonToBack();
    LiftTopBar();
    LockCamera();
    SetupItems(true);
    ProjectAdFacade::PrepareOfferwall();
}

void ScreenOverlayPremiumShop::OnExitScreen() {
    ScreenBaseProject::OnExitScreen();
    ScreenLayerTopMain::_OnMapBackButtonPressed->Remove<&ScreenOverlayPremiumShop::OnMapBackButtonPressed>(*this);
    if (const auto topBar = ScreenLayerTopMain::_pInstance()) topBar->ResetMapTextAndIcon();
}

void ScreenOverlayPremiumShop::SetupItems(bool isInitialSetup) {
    for (const Ref<ShopItemBase>& item : _shopItems) item->Setup(isInitialSetup);
}

void ScreenOverlayPremiumShop::BtnOnRestorePurchases() {
    ProjectPurchaseFacade::RestorePurchases();
    if (_animBtnRestorePurchases) _animBtnRestorePurchases->Play();
    PlaySound(GlobalDefines::AUDIOGROUP_SFX_INTERACT);
}

// ---- closing

void ScreenOverlayPremiumShop::BtnOnClose() {
    if (_isSlidingOut) return;
    HapticManager::DoHaptic(eHapticType::SELECTION);
    CameraController::OnUIButtonPressed();
    PlaySound(GlobalDefines::AUDIOGROUP_SFX_INTERACT);

    const Ref<ScreenAnimation> slide = Object().GetBelow<ScreenAnimation>();
    // Without a slide there would be no callback to end the flow, so it ends here.
    if (!slide) return EndFlow();
    // Set before the animation starts, since OnSlidOut does nothing unless it finds the flag set.
    _isSlidingOut = true;
    slide->DoAnimation(ScreenAnimation::EAnimationType::SLIDE_OUT_BOTTOM,
                       Callback<>::To<&ScreenOverlayPremiumShop::OnSlidOut>(*this));
}

void ScreenOverlayPremiumShop::OnSlidOut() {
    // Reopening clears the flag before it finishes the old tween, so a late callback does not end
    // the newly opened shop.
    if (std::exchange(_isSlidingOut, false) && _pIsShowing()) EndFlow();
}

void ScreenOverlayPremiumShop::OnMapBackButtonPressed() {
    if (_pIsShowing()) BtnOnClose();
}

void ScreenOverlayPremiumShop::OnDeviceBackButtonPressed(bool& isHandled) {
    // Marked as handled even while pointers are disabled and the press closes nothing.
    isHandled = true;
    if (Pointers::IsEnabled()) BtnOnClose();
}

void ScreenOverlayPremiumShop::OnExitCafe(GameDefines::ECafe) {
    if (_pIsShowing()) EndFlow();
}

// ---- scrolling

void ScreenOverlayPremiumShop::SnapTo(Ref<UiRect> target) {
    if (target && Object().IsActiveInScene()) StartRoutine(SnapAtEndOfFrame(target));
}

Routine ScreenOverlayPremiumShop::SnapAtEndOfFrame(Ref<UiRect> target) {
    co_await EndOfFrame();
    UIExtensions::ScrollToCenterVertical(*_scrollRect, *target);
}

void ScreenOverlayPremiumShop::SnapToTop() { _scrollRect->SetNormalisedPosition({0, 1}); }

void ScreenOverlayPremiumShop::SnapToItemAndRefreshShop(Ref<UiRect> item) {
    // The scroll waits for the end of the frame, so the setup below takes effect first although it
    // is called second.
    SnapTo(item);
    SetupItems(false);
}

void ScreenOverlayPremiumShop::RefreshLayout() { _transContent->RebuildLayout(); }
