/*
 * Walks the player through one free cash boost. OpenBoost locks the HUD down to one button and
 * prepares the popup. TakeFreeBoost waits for the reward event to set _isRewardGiven, and then for
 * the popup to close. OnFinish puts the popup's free and close buttons back to normal.
 */
#include "tutorial/modules/FtueModuleCashBonus.h"

#include "flow/GameController.h"
#include "platform/ui/Button.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/overlays/adverts/ScreenOverlayBoost.h"
#include "tutorial/FtueConditions.h"

bool FtueModuleCashBonus::CanStart() {
    if (!FtueConditions::IsFirstCafeReady() || !FtueConditions::HasCafeScreens()) return false;
    if (!ScreenLayerMainHUD::_pInstance()->_pIsCashBoostButtonActive() || !ScreenOverlayBoost::_pInstance())
        return false;
    if (!FtueConditions::IsCafeScreenOnTop()) return false;
    // Asked last, so the lesson is skipped as not needed only once the earlier checks have passed.
    return GameController::_pHasBoostedCash() ? SkipAsNotNeeded() : FtueConditions::IsAreasOverlayIdle();
}

void FtueModuleCashBonus::OnStart() {
    SetFlagOn(*ScreenOverlayBoost::_OnRewardGiven, _isRewardGiven);
    FtueScriptedModule::OnStart();
}

/// A lesson that is cut short must not leave a popup that is free, or cannot be closed.
void FtueModuleCashBonus::OnFinish() {
    if (const Ref<ScreenOverlayBoost> boost = ScreenOverlayBoost::_pInstance()) {
        boost->ToggleFreeButton(false);
        boost->_pCloseButton()->SetInteractable(true);
    }
    FtueScriptedModule::OnFinish();
}

Routine FtueModuleCashBonus::FtueStage() {
    co_await OpenBoost();
    co_await WaitSeconds(SHORT_PAUSE);
    co_await TakeFreeBoost();
    co_await WaitSeconds(PAUSE);
    EnableHud();
    co_await NextFrame();
    OnFinish();
}

Routine FtueModuleCashBonus::OpenBoost() {
    const Ref<Button> button = ScreenLayerMainHUD::_pInstance()->_pCashBoostButton();
    const Ref<ScreenOverlayBoost> boost = ScreenOverlayBoost::_pInstance();
    co_await ReturnToCafe();
    DisableHudExcept(button);
    co_await WaitSeconds(SHORT_PAUSE);
    co_await Say(LOCALISED_NODE_CASH_BOOST);
    // The popup is made free and kept from closing before the hand points at its button, so it is
    // already in that state when it opens.
    boost->ToggleFreeButton(true);
    boost->_pCloseButton()->SetInteractable(false);
    co_await PointAt(button, &IsScreenShowing<ScreenOverlayBoost>);
}

Routine FtueModuleCashBonus::TakeFreeBoost() {
    const Ref<ScreenOverlayBoost> boost = ScreenOverlayBoost::_pInstance();
    co_await PointAt(boost->_pFreeButton(), [this] { return _isRewardGiven; });
    boost->_pFreeButton()->SetInteractable(false);
    // Must come before the hand points at this button: OpenBoost has turned it off, and the player
    // could not follow the hand.
    boost->_pCloseButton()->SetInteractable(true);
    MarkCompleted();
    co_await PointAt(boost->_pCloseButton(), [] { return !IsScreenShowing<ScreenOverlayBoost>(); });
}
