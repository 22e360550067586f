/*
 * Asks whether the player wants notifications, on two pages that take turns in one popup. A yes
 * goes on to the authorisation request, whose answer comes back through OnAuthorization; a grant
 * closes the popup, and a refusal leads to the confirm page, as a no does.
 */
#include "screens/overlays/settings/ScreenOverlayLocalNotifications.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/services/LocalNotifications.h"
#include "screens/overlays/settings/PromptPage.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "services/notifications/ProjectLocalPushNotificationFacade.h"

REGISTER(ScreenOverlayLocalNotifications)

void ScreenOverlayLocalNotifications::OnShowScreen() {
    PopupScreen::OnShowScreen();
    // Only a yes allows them: whoever closes the question has not agreed either.
    LocalNotifications::Current().SetAllowed(false);
    SetUpPanel(false);
}

// Both groups are set in each call, with opposite values, so one page is always hidden when the
// other is shown, whatever was on view before.
void ScreenOverlayLocalNotifications::SetUpPanel(bool showConfirmPanel) {
    ShowPromptPage({_buttonHolderPick, _imgHolderPick, _textDescPick, _textTitlePick}, !showConfirmPanel);
    ShowPromptPage({_buttonHolderConfirm, _imgHolderConfirm, _textDescConfirm, _textTitleConfirm}, showConfirmPanel);
}

void ScreenOverlayLocalNotifications::OnClickYesBtn() {
    // The page stays as it is until the answer arrives.
    ProjectLocalPushNotificationFacade::RequestAuthorization(
        Callback<bool>::To<&ScreenOverlayLocalNotifications::OnAuthorization>(*this));
}

void ScreenOverlayLocalNotifications::OnAuthorization(bool isGranted) {
    if (isGranted) {
        OnApplicationPauseManager::RequestSave();  // the question is not asked again
        OnClickCloseBtn();
    } else {
        SetUpPanel(true);
    }
}

void ScreenOverlayLocalNotifications::OnClickNoBtn() { SetUpPanel(true); }
