/*
 * Declares a popup that holds the objects of both its pages, four for each, and goes from the
 * question to the rating page without opening another screen.
 */
#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/PopupScreen.h"

/// Asks whether the player enjoys the game, and then for a rating.
class ScreenOverlayRateThisApp final : public WithInstance<ScreenOverlayRateThisApp, PopupScreen> {
public:
    // OnShowScreen passes false for the question, the yes button true for the rating page.
    void SetUpPanel(bool showConfirmPanel);
    void OnClickYesBtn();
    void OnClickRateBtn();

protected:
    void OnShowScreen() override;

private:
    Ref<SceneObject> _buttonHolderHavingFun, _imgHolderHavingFun, _textDescHavingFun, _textTitleHavingFun;
    Ref<SceneObject> _buttonHolderRate, _imgHolderRate, _textDescRate, _textTitleRate;

    FIELDS(PopupScreen, _buttonHolderHavingFun, _imgHolderHavingFun, _textDescHavingFun, _textTitleHavingFun,
           _buttonHolderRate, _imgHolderRate, _textDescRate, _textTitleRate)
    HANDLERS(OnClickYesBtn, OnClickRateBtn)
};
