/*
 * Runs a two-page popup: each opening starts at the first question, a yes brings up the rating
 * page, and the rate button asks for the review and closes the popup.
 */
#include "screens/overlays/settings/ScreenOverlayRateThisApp.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "screens/overlays/settings/PromptPage.h"
#include "services/review/ProjectInAppReviewFacade.h"

REGISTER(ScreenOverlayRateThisApp)

void ScreenOverlayRateThisApp::OnShowScreen() {
    PopupScreen::OnShowScreen();
    SetUpPanel(false);
}

void ScreenOverlayRateThisApp::SetUpPanel(bool showConfirmPanel) {
    // The two calls get opposite flags: false selects the first page, true the rating page.
    ShowPromptPage({_buttonHolderHavingFun, _imgHolderHavingFun, _textDescHavingFun, _textTitleHavingFun},
                   !showConfirmPanel);
    ShowPromptPage({_buttonHolderRate, _imgHolderRate, _textDescRate, _textTitleRate}, showConfirmPanel);
}

void ScreenOverlayRateThisApp::OnClickYesBtn() { SetUpPanel(true); }

void ScreenOverlayRateThisApp::OnClickRateBtn() {
    // Once _isComplete is set, a further tap neither asks for a review nor closes again.
    if (_isComplete) return;
    ProjectInAppReviewFacade::RateThisApp();
    CloseScreen();
}
