#pragma once

#include "platform/base/PerRun.h"
#include "screens/PopupScreen.h"

/// Asks whether the game may send reminders. A refusal leads to a second page.
class ScreenOverlayLocalNotifications final : public PopupScreen {
public:
    static Ref<ScreenOverlayLocalNotifications> _pInstance() { return _instance; }

    void SetUpPanel(bool showConfirmPanel);
    void OnClickYesBtn();
    void OnClickNoBtn();

    void OnCreate() override;

protected:
    void OnShowScreen() override;

private:
    static inline PerRun<Ref<ScreenOverlayLocalNotifications>> _instance;

    void OnAuthorization(bool isGranted);

    Ref<SceneObject> _buttonHolderPick, _imgHolderPick, _textDescPick, _textTitlePick;
    Ref<SceneObject> _buttonHolderConfirm, _imgHolderConfirm, _textDescConfirm, _textTitleConfirm;

    FIELDS(PopupScreen, _buttonHolderPick, _imgHolderPick, _textDescPick, _textTitlePick, _buttonHolderConfirm,
           _imgHolderConfirm, _textDescConfirm, _textTitleConfirm)
    HANDLERS(OnClickYesBtn, OnClickNoBtn)
};
