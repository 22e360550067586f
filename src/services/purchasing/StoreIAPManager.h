#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "platform/services/Store.h"
#include "services/purchasing/ProductInfo.h"
#include "services/purchasing/PurchaseSaveData.h"

namespace TovixEngine::Purchasing {

/// Talks to the platform's store, and keeps the record of what the player owns. Products are named by the store's ids
/// here.
class StoreIAPManager final : public StoreListener, public std::enable_shared_from_this<StoreIAPManager> {
public:
    bool _pIsInitialised() const { return _isInitialised; }
    bool _pIsPurchasing() const { return _isPurchasing; }

    /// Connects, and writes the store's titles and prices into the products, which must stay where they are.
    /// onInitialised comes when the store has answered, connected or not; what it had waiting is delivered before:
    /// restored from an earlier installation, or recovered because it was paid for and never given.
    void Initialise(std::span<ProductInfo> products, DOnPurchaseRestored onPurchaseRestored,
                    DOnPurchaseRestored onPurchaseRecovered, Callback<> onInitialised);
    /// Nothing in the game can be pressed until onResult comes.
    void MakePurchase(const std::string& storeProductId, DOnPurchaseResult onResult);
    bool IsPurchased(const std::string& storeProductId) const;
    /// Null for what the store does not have, and before it has connected.
    const StoreProduct* GetProduct(const std::string& storeProductId) const;
    void OnInitialised(bool isSuccess);

    void OnStoreConnected() override;
    void OnStoreConnectionFailed(PurchaseOutcome reason) override;
    /// Gives the product and saves the game. Only when that has worked is the store told to forget the purchase.
    bool OnProductDelivered(const StoreProduct& product) override;
    void OnPurchaseFailed(const StoreProduct& product, PurchaseOutcome reason) override;

private:
    static std::vector<Store::Wanted> ListWantedProducts(std::span<const ProductInfo> products);
    void ReadProductMetadata(std::span<ProductInfo> products) const;
    void RestoreWhatTheRecordLacks();
    void DeliverUnasked(const StoreProduct& product);
    void EndPurchasing(EPurchaseResult result);

    Callback<> _onInitialised;
    /// Set once the store has connected.
    std::shared_ptr<Store> _storeController;
    bool _isInitialised = false;

    bool _isPurchasing = false;
    std::string _purchasingProductId;
    DOnPurchaseResult _purchasingResultCallback;

    DOnPurchaseRestored _onPurchaseRestored;
    DOnPurchaseRestored _onPurchaseRecovered;
    PurchaseSaveData _saveData{"StoreIAPManager"};
};

}  // namespace TovixEngine::Purchasing
