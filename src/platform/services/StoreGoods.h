#pragma once

#include <map>
#include <string>

#include "platform/object/DataAsset.h"

/// What the store sells: the asset "store-goods".
class StoreGoods final : public DataAsset {
public:
    std::string currencyCode = "EUR", currencySign = "€";
    /// With a point, like "1.99", by the store's own name for each product.
    std::map<std::string, std::string> prices;

    FIELDS(DataAsset, currencyCode, currencySign, prices)
};
