#pragma once

#include <string>
#include <vector>

#include "platform/services/PlayerScript.h"
#include "platform/services/Service.h"

ENUM(ProductKind, CONSUMABLE, NON_CONSUMABLE, SUBSCRIPTION)

struct StoreProduct {
    std::string id;
    ProductKind kind = ProductKind::CONSUMABLE;
    /// In the store's own words. The trial store has none.
    std::string title, description;
    /// Exact, with a point: "1.99".
    std::string price;
    /// Three letters, such as "EUR", and what stands beside a price, such as "€".
    std::string currencyCode, currencySign;
    /// The price as the player reads it, in the language that the game has now.
    std::string PriceText() const;

    /// Only in a delivery: tells this purchase from every other, and is the same when it comes again.
    std::string receipt;
    /// Only in a delivery: an earlier installation has had it.
    bool isRestored = false;
    /// As of the connection: it lasts, this installation has had it, and the store will not sell it again.
    bool isOwned = false;
};

/// Who is told what the store does.
class StoreListener {
public:
    virtual ~StoreListener() = default;
    virtual void OnStoreConnected() = 0;
    virtual void OnStoreConnectionFailed(PurchaseOutcome reason) = 0;
    /// Bought just now, or earlier, when the game did not get to the end of it, or has been installed anew. Answers
    /// whether the player has it and it is saved; otherwise it comes again when the store is next connected.
    virtual bool OnProductDelivered(const StoreProduct& product) = 0;
    /// Of an unknown product, only the id is there.
    virtual void OnPurchaseFailed(const StoreProduct& product, PurchaseOutcome reason) = 0;
};

/// Sells things for real money. Every purchase that was begun ends in one delivery or one failure of that product.
class Store : public Service<Store> {
public:
    struct Wanted {
        std::string id;
        ProductKind kind = ProductKind::CONSUMABLE;
    };

    /// What is still to be delivered comes first, then the report that the store is connected. A refused connection is
    /// not tried again by itself.
    virtual void Connect(std::weak_ptr<StoreListener> listener, std::vector<Wanted> products) = 0;
    /// Those of the wanted ones that the store has, in their order. Empty before it is connected.
    virtual const std::vector<StoreProduct>& Products() const = 0;
    virtual void Buy(const std::string& id) = 0;

    /// None when there is no such product.
    const StoreProduct* Find(std::string_view id) const;

    /// Sells what the asset "store-goods" lists, and takes no money for it. PageTexts says what each thing is.
    static std::shared_ptr<Store> MakeStandIn();
};
