#pragma once

#include "platform/base/PerRun.h"
#include "screens/overlays/adverts/AdvertPopup.h"

class Image;
class RichText;

/// For an advert, the promoter sends guests into the queue by himself for a while.
class ScreenOverlayAutoQueue final : public AdvertPopup {
public:
    ScreenOverlayAutoQueue() : AdvertPopup("AutoQueue", "[ScreenOverlayAutoQueue] OnAdButton: Failed to show ad") {}

    static Ref<ScreenOverlayAutoQueue> _pInstance() { return _instance; }
    /// The name of the countdown by which the auto queue runs in a café.
    static std::string GetEventId(GameDefines::ECafe cafe);

    void OnBtnCollectReward() { Collect(); }
    void OnBtnClose() { OnClickCloseBtn(); }

    void OnCreate() override;

private:
    void OnShowScreen() override;
    void ShowPanel(bool isAdWatched) override;
    void PayForVideo() override;

    static inline PerRun<Ref<ScreenOverlayAutoQueue>> _instance;

    Ref<RichText> _txtCafeName, _txtTime;
    Ref<Image> _imgFlag;
    Ref<SceneObject> _mainPanel, _collectPanel;

    FIELDS(AdvertPopup, _txtCafeName, _txtTime, _imgFlag, _mainPanel, _collectPanel)
    HANDLERS(OnBtnCollectReward, OnBtnClose)
};
