#pragma once

#include <string>
#include <vector>

#include "screens/hud/shop/ShopItemBase.h"

class BundleUIModifier;

/// Sells gold together with modifiers. For a modifier that the player owns it offers more gold instead.
class ShopItemBundle : public ShopItemBase {
public:
    void Setup(bool isInitialSetup) override;
    void OnPurchaseComplete(bool isSuccess) override;
    /// Follows the countdown of a timed offer.
    virtual void Update();

    void OnUpdate() override;

protected:
    /// False when the modifier is worth no gold.
    bool TryConvertToExtraGold(EBuffModifierType modifier);
    double GetTotalGold() const;

    /// In place of what is owned. Worked out before the purchase, and paid after it.
    double _extraGoldAmount = 0;

private:
    void SetBundleUiMods();
    void SetGoldAmountText();

    bool _canExpire = false;
    Ref<RichText> _expireText, _goldDescText, _largeGoldText;
    /// Hidden while there is no gold to give.
    Ref<SceneObject> _goldLine;
    /// One for each modifier of the bundle, in its order.
    std::vector<Ref<BundleUIModifier>> _bundleUiMods;

    std::string _expireEventId;

    FIELDS(ShopItemBase, _canExpire, _expireText, _goldDescText, _largeGoldText, _goldLine, _bundleUiMods)
};
