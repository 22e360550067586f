#pragma once

#include "platform/object/Component.h"
#include "services/purchasing/PurchaseFacadeBridge.h"

class ClipPlayer;
class IAPBundle;
class RichText;

/// The button of a gold pack that needs no screen to set it up: it prices itself every frame.
class PremiumShopGoldUIItem final : public Component {
public:
    void Setup();
    void BtnOnPurchase();
    void OnPurchaseComplete(bool isSuccess);

    void OnUpdate() override;

private:
    PurchaseFacadeBridge::EPurchaseItemId _itemID = PurchaseFacadeBridge::EPurchaseItemId::NULL_;
    Ref<RichText> _costText, _goldText;
    Ref<ClipPlayer> _animBtnPurchase;

    Ref<IAPBundle> _bundle;

    FIELDS(Component, _itemID, _costText, _goldText, _animBtnPurchase)
    HANDLERS(BtnOnPurchase)
};
