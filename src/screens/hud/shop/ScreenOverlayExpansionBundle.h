#pragma once

#include <string_view>

#include "core/singletons/WithInstance.h"
#include "screens/hud/shop/OfferPopup.h"

class RichText;

/// Offers the next table zone together with gold and money, until its countdown ends.
class ScreenOverlayExpansionBundle final : public WithInstance<ScreenOverlayExpansionBundle, OfferPopup> {
public:
    void BtnOnPurchase();

    void OnUpdate() override;

private:
    static constexpr std::string_view LOCALISED_NODE_CASH = "SHARED_CASH";

    void ShowOffer() override;
    void OnPurchaseComplete(bool isSuccess);

    Ref<RichText> _timerText, _moneyText, _goldText, _buttonText;

    FIELDS(OfferPopup, _timerText, _moneyText, _goldText, _buttonText)
    HANDLERS(BtnOnPurchase)
};
