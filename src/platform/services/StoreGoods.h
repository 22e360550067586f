#pragma once

#include <map>
#include <string>

#include "platform/object/DataAsset.h"

/// What the store sells: the asset "store-goods".
class StoreGoods final : public DataAsset {
public:
    struct Good {
        std::string title, description;
        /// With a point: "1.99".
        std::string price;
        RECORD(title, description, price)
    };

    std::string currencyCode = "EUR";
    /// Written before the price.
    std::string currencySign = "€";
    /// By the store's own name for each.
    std::map<std::string, Good> goods;

    FIELDS(DataAsset, currencyCode, currencySign, goods)
};
