#pragma once

#include <string>

#include "services/purchasing/PurchaseTypes.h"

namespace TovixEngine::Purchasing {

/// What is known of something for sale.
class IProductInfo {
public:
    virtual ~IProductInfo() = default;

    /// The game's own name for it.
    virtual std::string _pProductId() const = 0;
    /// Empty when it has none in this store.
    virtual std::string _pStoreProductId() const = 0;
    virtual EPurchaseType _pPurchaseType() const = 0;
    virtual std::string _pTitle() const = 0;
    virtual std::string _pDescription() const = 0;
    /// Exact, with a point: "1.99".
    virtual std::string _pPrice() const = 0;
    virtual std::string _pCurrencyCode() const = 0;
    /// As the player reads it.
    virtual std::string _pPriceString() const = 0;
};

}  // namespace TovixEngine::Purchasing
