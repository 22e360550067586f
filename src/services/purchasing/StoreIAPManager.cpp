#include "services/purchasing/StoreIAPManager.h"

#include <fmt/format.h>

#include <map>
#include <string_view>
#include <utility>

#include "platform/base/Log.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "services/purchasing/GivenReceipts.h"
#include "ui/localisation/LocalisationFacade.h"
#include "ui/screens/UIInputBlocker.h"

namespace TovixEngine::Purchasing {

namespace {
const std::map<PurchaseOutcome, EPurchaseResult> _sFailedPurchaseResultDict{
    {PurchaseOutcome::PURCHASING_UNAVAILABLE, EPurchaseResult::FAIL_PURCHASING_UNAVAILABLE},
    {PurchaseOutcome::EXISTING_PURCHASE_PENDING, EPurchaseResult::FAIL_BUSY},
    {PurchaseOutcome::PRODUCT_UNAVAILABLE, EPurchaseResult::FAIL_INVALID_PRODUCT},
    {PurchaseOutcome::SIGNATURE_INVALID, EPurchaseResult::FAIL_GENERAL},
    {PurchaseOutcome::USER_CANCELLED, EPurchaseResult::FAIL_CANCELLED},
    {PurchaseOutcome::PAYMENT_DECLINED, EPurchaseResult::FAIL_DECLINED},
    {PurchaseOutcome::DUPLICATE_TRANSACTION, EPurchaseResult::FAIL_GENERAL},
    {PurchaseOutcome::UNKNOWN, EPurchaseResult::FAIL_GENERAL}};

const std::map<EPurchaseType, ProductKind> _sPurchaseTypeToProductTypeDict{
    {EPurchaseType::NONCONSUMABLE, ProductKind::NON_CONSUMABLE},
    {EPurchaseType::CONSUMABLE, ProductKind::CONSUMABLE},
    {EPurchaseType::SUBSCRIPTION, ProductKind::SUBSCRIPTION}};

std::string StoreLine(std::string_view text) { return fmt::format("[StoreIAPManager] {}", text); }
}  // namespace

// Connecting

void StoreIAPManager::Initialise(std::span<ProductInfo> products, DOnPurchaseRestored onPurchaseRestored,
                                 DOnPurchaseRestored onPurchaseRecovered, Callback<> onInitialised) {
    if (_isInitialised) return Log::Error(StoreLine("Already initialised!"));
    _saveData.Load();
    _onPurchaseRestored = onPurchaseRestored;
    _onPurchaseRecovered = onPurchaseRecovered;
    _onInitialised = Callback<>(*this, [this, products, onInitialised] {
        _saveData.EndChange();
        if (_isInitialised) {
            ReadProductMetadata(products);
            // Each language writes prices in its own way.
            LocalisationFacade::_pOnTextRefresh().Add(Owner(*this),
                                                      [this, products] { ReadProductMetadata(products); });
        }
        onInitialised();
    });
    std::vector<Store::Wanted> wanted = ListWantedProducts(products);
    _saveData.BeginChange();
    Store::Current().Connect(weak_from_this(), std::move(wanted));
}

std::vector<Store::Wanted> StoreIAPManager::ListWantedProducts(std::span<const ProductInfo> products) {
    std::vector<Store::Wanted> wanted;
    for (const ProductInfo& product : products) {
        const auto kind = _sPurchaseTypeToProductTypeDict.find(product._pPurchaseType());
        if (product.IsBlank()) {
            Log::Error(StoreLine("No product info"));
        } else if (const std::string id = product._pStoreProductId(); id.empty()) {
            Log::Error(StoreLine("No product id"));
        } else if (kind == _sPurchaseTypeToProductTypeDict.end()) {
            Log::Error(StoreLine("Unexpected purchase type: " + EnumText(product._pPurchaseType())));
        } else {
            wanted.push_back({id, kind->second});
        }
    }
    return wanted;
}

void StoreIAPManager::OnStoreConnected() {
    _storeController = Store::Current().shared_from_this();
    RestoreWhatTheRecordLacks();
    OnInitialised(true);
}

/// An older save was put back, say. The store neither delivers these again nor sells them a second time.
void StoreIAPManager::RestoreWhatTheRecordLacks() {
    for (const StoreProduct& product : _storeController->Products()) {
        if (!product.isOwned || _saveData.IsProductPurchased(product.id)) continue;
        _onPurchaseRestored(product.id);
        _saveData.SetProductPurchased(product.id, true);
        _saveData.Write();  // in the same flush as the goods
        OnApplicationPauseManager::SaveNow();
    }
}

void StoreIAPManager::OnStoreConnectionFailed(PurchaseOutcome reason) {
    Log::Error(StoreLine("OnInitializeFailed: " + EnumText(reason)));
    OnInitialised(false);
}

void StoreIAPManager::OnInitialised(bool isSuccess) {
    _isInitialised = isSuccess;
    _onInitialised.CallOnce();
}

void StoreIAPManager::ReadProductMetadata(std::span<ProductInfo> products) const {
    const std::size_t count = _storeController ? _storeController->Products().size() : 0;
    if (count != products.size())
        Log::Warning(StoreLine(fmt::format("The store has {} products, expected {}", count, products.size())));
    for (ProductInfo& product : products) {
        if (product.IsBlank()) continue;
        const std::string id = product._pStoreProductId();
        const StoreProduct* offered = GetProduct(id);
        if (!offered) {
            Log::Warning(StoreLine("Product not found: " + id));
            continue;
        }
        product._pTitle(offered->title);
        product._pDescription(offered->description);
        product._pPrice(offered->price);
        product._pCurrencyCode(offered->currencyCode);
        product._pPriceString(offered->PriceText());
    }
}

bool StoreIAPManager::IsPurchased(const std::string& storeProductId) const {
    return _isInitialised && _saveData.IsProductPurchased(storeProductId);
}

const StoreProduct* StoreIAPManager::GetProduct(const std::string& storeProductId) const {
    return _storeController ? _storeController->Find(storeProductId) : nullptr;
}

// Buying

void StoreIAPManager::MakePurchase(const std::string& storeProductId, DOnPurchaseResult onResult) {
    if (!_storeController) return onResult(EPurchaseResult::FAIL_PURCHASING_UNAVAILABLE);
    if (_isPurchasing) return onResult(EPurchaseResult::FAIL_BUSY);
    if (storeProductId.empty()) return onResult(EPurchaseResult::FAIL_INVALID_PRODUCT);
    _purchasingProductId = storeProductId;
    _isPurchasing = true;
    _purchasingResultCallback = onResult;
    UIInputBlocker::RequestInputBlocked(true, shared_from_this(), 0);
    _storeController->Buy(storeProductId);
}

bool StoreIAPManager::OnProductDelivered(const StoreProduct& product) {
    if (!GivenReceipts::Contains(product.receipt)) {
        if (_isPurchasing && _purchasingProductId == product.id) {
            EndPurchasing(EPurchaseResult::SUCCESS);
        } else {
            DeliverUnasked(product);
        }
        GivenReceipts::Add(product.receipt);
    }
    _saveData.Write();  // while the store connects, the record's bracket is still open
    return OnApplicationPauseManager::SaveNow();
}

void StoreIAPManager::DeliverUnasked(const StoreProduct& product) {
    const bool lasts = product.kind != ProductKind::CONSUMABLE;
    if (lasts) _saveData.SetProductPurchased(product.id, true);
    if (lasts && product.isRestored) {
        _onPurchaseRestored(product.id);
    } else {
        _onPurchaseRecovered(product.id);
    }
}

void StoreIAPManager::OnPurchaseFailed(const StoreProduct& product, PurchaseOutcome reason) {
    Log::Error(StoreLine("OnPurchaseFailed: " + EnumText(reason)));
    if (!_isPurchasing) return Log::Error(StoreLine("OnPurchaseFailed called when not purchasing!"));
    if (product.id != _purchasingProductId) {
        return Log::Error(StoreLine(
            fmt::format("OnPurchaseFailed product id '{}' does not match the product id being purchased '{}'!",
                        product.id, _purchasingProductId)));
    }
    const auto result = _sFailedPurchaseResultDict.find(reason);
    EndPurchasing(result == _sFailedPurchaseResultDict.end() ? EPurchaseResult::FAIL_GENERAL : result->second);
}

void StoreIAPManager::EndPurchasing(EPurchaseResult result) {
    _isPurchasing = false;
    UIInputBlocker::RequestInputBlocked(false, shared_from_this(), 0);

    const std::string id = std::exchange(_purchasingProductId, {});
    if (const StoreProduct* product = GetProduct(id); !product) {
        Log::Error(StoreLine("EndPurchasing: Failed to find product: " + id));
    } else if (product->kind == ProductKind::NON_CONSUMABLE || product->kind == ProductKind::SUBSCRIPTION) {
        if (result == EPurchaseResult::SUCCESS) _saveData.SetProductPurchased(id, true);
    } else if (product->kind != ProductKind::CONSUMABLE) {
        Log::Error(StoreLine("EndPurchasing: Unexpected purchase type: " + EnumText(product->kind)));
    }
    _purchasingResultCallback.CallOnce(result);
}

}  // namespace TovixEngine::Purchasing
