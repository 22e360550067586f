#pragma once

#include "platform/base/PerRun.h"
#include "screens/PopupScreen.h"

class AdButton;
class Image;
class RichText;

/// For an advert, the promoter sends guests into the queue by himself for a while.
class ScreenOverlayAutoQueue final : public PopupScreen {
public:
    static Ref<ScreenOverlayAutoQueue> _pInstance() { return _instance; }

    void OnAdButton();
    void OnBtnCollectReward();
    void OnBtnClose() { OnClickCloseBtn(); }
    void CloseScreen() override;

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void OnShowScreen() override;
    void ShowPanel(bool isAdWatched);
    void OnAdOver(bool isRewarded);
    static void StartAutoQueue();

    static inline PerRun<Ref<ScreenOverlayAutoQueue>> _instance;

    Ref<RichText> _txtCafeName, _txtTime;
    Ref<Image> _imgFlag;
    Ref<AdButton> _adButton;
    Ref<SceneObject> _buttonShine, _mainPanel, _collectPanel;

    bool _isAdShowing = false;

    FIELDS(PopupScreen, _txtCafeName, _txtTime, _imgFlag, _adButton, _buttonShine, _mainPanel, _collectPanel)
    HANDLERS(OnBtnCollectReward, OnBtnClose)
};
