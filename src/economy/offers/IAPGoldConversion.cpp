#include "economy/offers/IAPGoldConversion.h"

#include <algorithm>

#include "platform/object/Registration.h"

REGISTER(IAPGoldConversion)

double IAPGoldConversion::GetGold(GameDefines::EBuffModifierType type) const {
    const auto row = std::ranges::find(_goldConversions, type, &GoldConversion::_pType);
    return row == _goldConversions.end() ? 0 : row->_pGold();
}
