#pragma once

#include "gamedata/GameDefines.h"
#include "screens/hud/shop/OfferPopup.h"
#include "services/purchasing/PurchaseFacadeBridge.h"

class IAPBundle;
class InventoryItemBase;
class RichText;

/// Offers a season's decor with gold, until the date that the remote configuration names. For what the player owns it
/// offers more gold instead.
class SeasonalOfferPopup : public OfferPopup {
public:
    void BtnOnPurchase();
    void BtnOnClose();

    void OnUpdate() override;

protected:
    virtual PurchaseFacadeBridge::EPurchaseItemId GetPurchaseId() const = 0;
    /// Empty for an item that the café does not know.
    virtual Ref<InventoryItemBase> GetItemData(GameDefines::EInventoryItem item) const = 0;
    virtual bool IsItemOwned(GameDefines::EInventoryItem item) const = 0;
    /// A line for each thing that the purchase gives, and extra gold for the others.
    virtual void ShowContents();

    /// Worked out before the purchase, and paid after it.
    double _extraGoldAmount = 0;

private:
    void ShowOffer() override;
    void ShowItem(GameDefines::EInventoryItem item);
    Ref<SceneObject> GetLine(GameDefines::EInventoryType type) const;
    void OnPurchaseComplete(bool isSuccess);

    Ref<RichText> _expireText, _goldText, _btnText;
    Ref<SceneObject> _wallpaperTextObj, _carpetTextObj, _flooringTextObj, _tableTextObj;

    Ref<IAPBundle> _bundle;

    FIELDS(OfferPopup, _expireText, _goldText, _btnText, _wallpaperTextObj, _carpetTextObj, _flooringTextObj,
           _tableTextObj)
    HANDLERS(BtnOnPurchase, BtnOnClose)
};
