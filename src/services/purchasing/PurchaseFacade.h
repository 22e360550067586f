#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "core/startup/InitialisationProxy.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"
#include "services/purchasing/ProductInfo.h"

struct StoreProduct;

namespace TovixEngine::Purchasing {

class StoreIAPManager;

/// The catalogue, and the way to the store: one purchase at a time. Products are named by the game's own ids here.
/// Screens go through ProjectPurchaseFacade.
class PurchaseFacade final : public WithInstance<PurchaseFacade>, public InitialisationProxy::ITarget {
public:
    /// The store has connected.
    static inline PerRun<Event<>> _pOnInitialised;
    /// Before the buyer hears of it.
    static inline PerRun<Event<const std::string&>> _pOnPurchaseSuccess;
    /// The player had it in an earlier installation.
    static inline PerRun<Event<const std::string&>> _pOnPurchaseRestored;
    /// Paid for, but the game ended before the player got it. Follows _pOnPurchaseSuccess, in place of the buyer.
    static inline PerRun<Event<const std::string&>> _pOnPurchaseRecovered;

    static inline PerRun<std::function<int()>> _pGetStoreProductIdIndex;
    static inline PerRun<std::function<std::string()>> _pGetStaticLocale;

    /// Which of a product's store ids holds; -1 for its own id.
    static int _pStoreProductIdIndex();
    static std::optional<std::string> _pStaticLocale();

    bool _pIsInitialised() const;
    bool _pIsMakingPurchase() const { return _isMakingPurchase; }
    /// onResult comes when the store has answered, connected or not. Throws unless the facade is set to MANUAL.
    void ManualInitialise(Callback<> onResult = {});

    /// These three answer null for what is not known.
    const IProductInfo* GetProductInfo(const std::string& productId);
    const IProductInfo* GetStaticLocaleProductInfo(const std::string& productId, std::string_view locale);
    const StoreProduct* GetStoreProduct(const std::string& productId);
    /// False until the store has connected.
    bool IsPurchased(const std::string& productId);
    void MakePurchase(const std::string& productId, DOnPurchaseResult onResult);
    std::optional<std::string> FindCurrencyCode() const;
    /// Shows the fixed prices of the static locale.
    void UseStaticData();

    InitialisationState _pInitialisationState() const override { return _initState; }
    void _pInitialisationState(InitialisationState state) override { _initState = state; }
    void OnStartInitialising() override;
    InitialisationState OnUpdateInitialising() override { return _initState; }

    void OnCreate() override;
    void OnStart() override;

private:
    void DoInitialise(Callback<> onResult = {});
    void OnStoreAnswered(const Callback<>& onResult);
    void OnPurchaseRestored(const std::string& storeProductId);
    void OnPurchaseRecovered(const std::string& storeProductId);
    ProductInfo* FindProduct(const std::string& productId);
    const ProductInfo* FindDeliveredProduct(const std::string& storeProductId) const;

    std::vector<ProductInfo> _products;
    EInitializeType _initType = EInitializeType::MANUAL;
    /// Start-up waits for the store's answer.
    bool _isInitBlocking = false;

    std::shared_ptr<StoreIAPManager> _storeIAPManager;
    InitialisationState _initState = InitialisationState::WAITING_TO_START;
    std::string _cachedProductId;
    ProductInfo* _cachedProductInfo = nullptr;
    bool _isMakingPurchase = false;

    FIELDS(Component, _products, _initType, _isInitBlocking)
};

}  // namespace TovixEngine::Purchasing
