#include "screens/hud/shop/ShopItemSingleGold.h"

#include "gamedata/GlobalDefines.h"
#include "gamedata/IAPBundle.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "ui/UIData.h"

REGISTER(ShopItemSingleGold)

void ShopItemSingleGold::Setup(bool isInitialSetup) {
    ShopItemBase::Setup(isInitialSetup);
    if (!_goldAmountText || !_bundle) return;
    _goldAmountText->SetText(GlobalDefines::DoubleToFormattedString(_bundle->_pGold(), UIData::_pGoldPrefix()));
    if (_amountRect) _amountRect->RebuildLayout();
}
