/*
 * Scripts a lesson in which the player opens the café menu from the HUD, is told the star rating
 * and closes the menu again. A listener set in Initialise notes a departing customer, and CanStart
 * needs that note. FtueStage then narrows what can be pressed, and OnFinish opens it up again.
 */
#include "tutorial/modules/FtueModuleStarRating.h"

#include "cafe/people/Customer.h"
#include "core/helpers/ReplaceAll.h"
#include "economy/inventory/StarRatingController.h"
#include "platform/ui/Button.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/overlays/cafe/ScreenOverlayCafeMenu.h"
#include "tutorial/FtueConditions.h"
#include "tutorial/FtueController.h"

std::string FtueModuleStarRating::_pManagerText() const {
    const int stars = StarRatingController::_pInstance()->GetStarRating();
    return ReplaceAll(FtueScriptedModule::_pManagerText(), "{X}", std::to_string(stars));
}

void FtueModuleStarRating::Initialise() {
    BlockCafe();
    Listen(*Customer::_OnLeaveTable, [this] {
        // Departures before ASSIGN_FOOD is complete are ignored.
        if (FtueController::IsFtueModuleComplete(EModuleType::ASSIGN_FOOD)) _hasCustomerLeftTable = true;
    });
}

bool FtueModuleStarRating::CanStart() {
    return FtueConditions::IsFirstCafeReady() && ScreenOverlayCafeMenu::_pInstance() &&
           FtueConditions::IsAreasOverlayIdle() && StarRatingController::_pExists() &&
           StarRatingController::_pInstance()->GetStarRating() != 0 && _hasCustomerLeftTable;
}

void FtueModuleStarRating::OnFinish() {
    ScreenOverlayCafeMenu::_pInstance()->_pCloseButton()->SetInteractable(true);
    EnableHud();
    FtueScriptedModule::OnFinish();
}

Routine FtueModuleStarRating::FtueStage() {
    const Ref<Button> open = ScreenLayerMainHUD::_pInstance()->_pMenuButton();
    const Ref<Button> close = ScreenOverlayCafeMenu::_pInstance()->_pCloseButton();
    DisableHudExcept(open);
    co_await ReturnToCafe();
    ResetCamera();
    co_await WaitSeconds(SHORT_PAUSE);
    co_await Say(LOCALISED_NODE_STAR1);
    // Locked before the menu can open, so that it cannot be closed before the second line is said.
    // OnFinish unlocks it.
    close->SetInteractable(false);
    co_await PointAt(open, &IsScreenShowing<ScreenOverlayCafeMenu>);

    MarkCompleted();
    co_await WaitSeconds(SHORT_PAUSE);
    DisableHudExcept();
    co_await Say(LOCALISED_NODE_STAR2);
    co_await AskForPress(close);
    OnFinish();
}
