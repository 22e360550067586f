#pragma once

#include <map>
#include <string_view>
#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/object/Component.h"
#include "services/purchasing/PurchaseFacadeBridge.h"

class Button;
class ClipPlayer;
class IAPBundle;
class RichText;
class UiRect;

/// An entry of a list that sells one product. It shows the price, or that the product is owned. It saves nothing: every
/// set-up works all of that out anew.
class ShopItemBase : public Component {
public:
    /// Initial when its screen opens. Only then does an entry hide for being owned, so that the player sees what was
    /// just bought. One that has hidden stays away until the café is loaded again.
    virtual void Setup(bool isInitialSetup);
    virtual void OnBtnPurchase();
    virtual void RefreshPurchaseButton();
    /// The bundle has been applied by then.
    virtual void OnPurchaseComplete(bool isSuccess);

    void OnCreate() override;

protected:
    using EBuffModifierType = GameDefines::EBuffModifierType;
    using EPurchaseItemId = PurchaseFacadeBridge::EPurchaseItemId;

    static constexpr std::string_view LOCALISED_NODE_PURCHASED = "SHARED_PURCHASED";

    void Hide();
    void ShowPurchasedMarker(bool isShown);

    const std::map<EBuffModifierType, std::string_view> LOCALISED_MOD_NODES{
        {EBuffModifierType::MOD_RENAME_CAFE, "BUNDLE_RENAME_CAFE_TITLE"}};

    EPurchaseItemId _purchaseId = EPurchaseItemId::NULL_;
    bool _hideWhenPurchased = false;

    bool _isPurchased = false;
    Ref<IAPBundle> _bundle;
    std::vector<EBuffModifierType> _modifierTypes;

private:
    void OnStoreConnected();

    Ref<Button> _purchaseButton;
    Ref<ClipPlayer> _purchaseButtonAnim;
    Ref<RichText> _purchaseButtonText;
    /// What the shop scrolls to after a purchase.
    Ref<UiRect> _contentRect;
    Ref<UiRect> _purchasedRect;

    FIELDS(Component, _purchaseId, _hideWhenPurchased, _purchaseButton, _purchaseButtonAnim, _purchaseButtonText,
           _contentRect, _purchasedRect)
    HANDLERS(OnBtnPurchase)
};
