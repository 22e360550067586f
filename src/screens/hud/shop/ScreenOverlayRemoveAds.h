/*
 * Adds a price label and a purchase button to OfferPopup, which handles opening and closing;
 * ShowOffer sets the price each time the offer is shown.
 */
#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/hud/shop/OfferPopup.h"

class RichText;

/// Offers an end to all adverts.
class ScreenOverlayRemoveAds final : public WithInstance<ScreenOverlayRemoveAds, OfferPopup> {
public:
    void BtnOnPurchase();
    void OnPurchaseComplete(bool isSuccess);

private:
    void ShowOffer() override;

    Ref<ClipPlayer> _animBtnPurchase;
    Ref<RichText> _costText;

    FIELDS(OfferPopup, _animBtnPurchase, _costText)
    HANDLERS(BtnOnPurchase)
};
