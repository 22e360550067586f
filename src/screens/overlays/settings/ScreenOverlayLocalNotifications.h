/*
 * Declares a popup with two groups of four objects each, a button holder, an image, a description
 * and a title, and one method whose flag tells which group is meant.
 */
#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/PopupScreen.h"

/// Asks whether the game may send reminders. A refusal leads to a second page.
class ScreenOverlayLocalNotifications final : public WithInstance<ScreenOverlayLocalNotifications, PopupScreen> {
public:
    void SetUpPanel(bool showConfirmPanel);
    void OnClickYesBtn();
    void OnClickNoBtn();

protected:
    void OnShowScreen() override;

private:
    void OnAuthorization(bool isGranted);

    // The same four roles appear in both groups, on this line and the next.
    Ref<SceneObject> _buttonHolderPick, _imgHolderPick, _textDescPick, _textTitlePick;
    Ref<SceneObject> _buttonHolderConfirm, _imgHolderConfirm, _textDescConfirm, _textTitleConfirm;

    FIELDS(PopupScreen, _buttonHolderPick, _imgHolderPick, _textDescPick, _textTitlePick, _buttonHolderConfirm,
           _imgHolderConfirm, _textDescConfirm, _textTitleConfirm)
    HANDLERS(OnClickYesBtn, OnClickNoBtn)
};
