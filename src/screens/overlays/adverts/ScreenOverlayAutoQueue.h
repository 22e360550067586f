#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/overlays/adverts/AdvertPopup.h"

class Image;
class RichText;

/// For an advert, the promoter sends guests into the queue by himself for a while.
class ScreenOverlayAutoQueue final : public WithInstance<ScreenOverlayAutoQueue, AdvertPopup> {
public:
    ScreenOverlayAutoQueue() : WithInstance("AutoQueue", "[ScreenOverlayAutoQueue] OnAdButton: Failed to show ad") {}

    /// The name of the countdown by which the auto queue runs in a café.
    static std::string GetEventId(GameDefines::ECafe cafe);

    void OnBtnCollectReward() { Collect(); }
    void OnBtnClose() { OnClickCloseBtn(); }

private:
    void OnShowScreen() override;
    void ShowPanel(bool isAdWatched) override;
    void PayForVideo() override;

    Ref<RichText> _txtCafeName, _txtTime;
    Ref<Image> _imgFlag;
    Ref<SceneObject> _mainPanel, _collectPanel;

    FIELDS(AdvertPopup, _txtCafeName, _txtTime, _imgFlag, _mainPanel, _collectPanel)
    HANDLERS(OnBtnCollectReward, OnBtnClose)
};
