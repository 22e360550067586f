#pragma once

#include "platform/base/PerRun.h"
#include "screens/hud/shop/OfferPopup.h"

class RichText;

/// Offers an end to all adverts.
class ScreenOverlayRemoveAds final : public OfferPopup {
public:
    static Ref<ScreenOverlayRemoveAds> _pInstance() { return _instance; }

    void BtnOnPurchase();
    void OnPurchaseComplete(bool isSuccess);

    void OnCreate() override;

private:
    void ShowOffer() override;

    static inline PerRun<Ref<ScreenOverlayRemoveAds>> _instance;

    Ref<ClipPlayer> _animBtnPurchase;
    Ref<RichText> _costText;

    FIELDS(OfferPopup, _animBtnPurchase, _costText)
    HANDLERS(BtnOnPurchase)
};
