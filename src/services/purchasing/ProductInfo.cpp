#include "services/purchasing/ProductInfo.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/base/Log.h"
#include "services/purchasing/PurchaseFacade.h"

namespace TovixEngine::Purchasing {

std::string ProductInfo::_pStoreProductId() const {
    const int index = PurchaseFacade::_pStoreProductIdIndex();
    if (index < 0) return _productId;
    return HasStoreProductId(index, "get_pStoreProductId") ? _storeProductIds[index] : std::string();
}

void ProductInfo::_pStoreProductId(std::string id) {
    const int index = PurchaseFacade::_pStoreProductIdIndex();
    if (index < 0) {
        _productId = std::move(id);
    } else if (HasStoreProductId(index, "set_pStoreProductId")) {
        _storeProductIds[index] = std::move(id);
    }
}

bool ProductInfo::HasStoreProductId(int index, std::string_view operation) const {
    if (index < std::ssize(_storeProductIds)) return true;
    Log::Error(fmt::format("[ProductInfo] {}: Invalid store product id index: {}", operation, index));
    return false;
}

void ProductInfo::Initialize() {
    for (StaticLocaleInfo& info : _staticLocaleInfo) info._pParentProductInfo(this);
}

ProductInfo::StaticLocaleInfo* ProductInfo::FindStaticLocaleInfo(std::string_view locale) {
    const auto found = std::ranges::find_if(_staticLocaleInfo,
                                            [&](const StaticLocaleInfo& info) { return info._pLocale() == locale; });
    if (found == _staticLocaleInfo.end()) return nullptr;
    found->_pParentProductInfo(this);  // it may be asked for before Initialize
    return &*found;
}

ProductInfo::StaticLocaleInfo& ProductInfo::FindOrCreateStaticLocaleInfo(std::string_view locale) {
    if (StaticLocaleInfo* found = FindStaticLocaleInfo(locale)) return *found;
    StaticLocaleInfo& info = _staticLocaleInfo.emplace_back();
    info._pParentProductInfo(this);
    info._pLocale(std::string(locale));
    return info;
}

void ProductInfo::SetStaticLocaleInfo(std::string_view locale, std::string price, std::string currencyCode,
                                      std::string priceString) {
    StaticLocaleInfo& info = FindOrCreateStaticLocaleInfo(locale);
    info._pPrice(std::move(price));
    info._pCurrencyCode(std::move(currencyCode));
    info._pPriceString(std::move(priceString));
}

void ProductInfo::UseStaticLocale(std::string_view locale) {
    if (const StaticLocaleInfo* info = FindStaticLocaleInfo(locale)) _priceString = info->_pPriceString();
}

}  // namespace TovixEngine::Purchasing
