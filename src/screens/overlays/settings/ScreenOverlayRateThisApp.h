#pragma once

#include "platform/base/PerRun.h"
#include "screens/PopupScreen.h"

/// Asks whether the player enjoys the game, and then for a rating.
class ScreenOverlayRateThisApp final : public PopupScreen {
public:
    static Ref<ScreenOverlayRateThisApp> _pInstance() { return _instance; }

    void SetUpPanel(bool showConfirmPanel);
    void OnClickYesBtn();
    void OnClickRateBtn();

    void OnCreate() override;

protected:
    void OnShowScreen() override;

private:
    static inline PerRun<Ref<ScreenOverlayRateThisApp>> _instance;

    Ref<SceneObject> _buttonHolderHavingFun, _imgHolderHavingFun, _textDescHavingFun, _textTitleHavingFun;
    Ref<SceneObject> _buttonHolderRate, _imgHolderRate, _textDescRate, _textTitleRate;

    FIELDS(PopupScreen, _buttonHolderHavingFun, _imgHolderHavingFun, _textDescHavingFun, _textTitleHavingFun,
           _buttonHolderRate, _imgHolderRate, _textDescRate, _textTitleRate)
    HANDLERS(OnClickYesBtn, OnClickRateBtn)
};
