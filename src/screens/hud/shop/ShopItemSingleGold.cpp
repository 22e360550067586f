/*
 * Adds the amount of gold to the inherited entry, and leaves the label alone when there is no
 * bundle.
 */
#include "screens/hud/shop/ShopItemSingleGold.h"

#include "gamedata/IAPBundle.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "ui/AmountTexts.h"

REGISTER(ShopItemSingleGold)

void ShopItemSingleGold::Setup(bool isInitialSetup) {
    ShopItemBase::Setup(isInitialSetup);
    if (!_goldAmountText || !_bundle) return;
    _goldAmountText->SetText(GoldText(_bundle->_pGold()));
    // Follows the text, whose new length the layout must fit.
    if (_amountRect) _amountRect->RebuildLayout();
}
