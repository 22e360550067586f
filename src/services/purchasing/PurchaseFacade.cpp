#include "services/purchasing/PurchaseFacade.h"

#include <stdexcept>
#include <utility>

#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "services/purchasing/StoreIAPManager.h"

namespace TovixEngine::Purchasing {

REGISTER(PurchaseFacade)

int PurchaseFacade::_pStoreProductIdIndex() { return *_pGetStoreProductIdIndex ? (*_pGetStoreProductIdIndex)() : -1; }

std::optional<std::string> PurchaseFacade::_pStaticLocale() {
    return *_pGetStaticLocale ? std::optional((*_pGetStaticLocale)()) : std::nullopt;
}

void PurchaseFacade::OnCreate() {
    WithInstance::OnCreate();
    if (!IsInstance()) {
        Log::Error("[PurchaseFacade] Instance already exists");
        return SceneObject::Destroy(*this);
    }
    if (_initType == EInitializeType::AWAKE) DoInitialise();
}

void PurchaseFacade::OnStart() {
    Component::OnStart();
    if (_initType == EInitializeType::START) DoInitialise();
}

void PurchaseFacade::OnStartInitialising() {
    const bool isItsTurn = _initType == EInitializeType::INIT_FACADE;
    if (isItsTurn) {
        _initState = InitialisationState::INITIALISING;
        DoInitialise(Callback<>(*this, [this] { _initState = InitialisationState::FINISHED; }));
    }
    if (!isItsTurn || !_isInitBlocking) _initState = InitialisationState::FINISHED;
}

void PurchaseFacade::ManualInitialise(Callback<> onResult) {
    if (_initType != EInitializeType::MANUAL) throw std::logic_error("Not expecting manual initialisation");
    DoInitialise(onResult);
}

void PurchaseFacade::DoInitialise(Callback<> onResult) {
    for (ProductInfo& product : _products) product.Initialize();
    _storeIAPManager = std::make_shared<StoreIAPManager>();
    _storeIAPManager->Initialise(_products, DOnPurchaseRestored::To<&PurchaseFacade::OnPurchaseRestored>(*this),
                                 DOnPurchaseRestored::To<&PurchaseFacade::OnPurchaseRecovered>(*this),
                                 Callback<>(*this, [this, onResult] { OnStoreAnswered(onResult); }));
}

void PurchaseFacade::OnStoreAnswered(const Callback<>& onResult) {
    if (!_pIsInitialised()) Log::Error("[PurchaseFacade] Initialisation failed!");
    onResult.CallGuarded();
    if (_pIsInitialised()) _pOnInitialised->Raise();
}

bool PurchaseFacade::_pIsInitialised() const { return _storeIAPManager && _storeIAPManager->_pIsInitialised(); }

void PurchaseFacade::OnPurchaseRestored(const std::string& storeProductId) {
    if (const ProductInfo* product = FindDeliveredProduct(storeProductId))
        _pOnPurchaseRestored->Raise(product->_pProductId());
}

void PurchaseFacade::OnPurchaseRecovered(const std::string& storeProductId) {
    const ProductInfo* product = FindDeliveredProduct(storeProductId);
    if (!product) return;
    _pOnPurchaseSuccess->Raise(product->_pProductId());
    _pOnPurchaseRecovered->Raise(product->_pProductId());
}

void PurchaseFacade::MakePurchase(const std::string& productId, DOnPurchaseResult onResult) {
    if (std::exchange(_isMakingPurchase, true)) {
        Log::Error("[PurchaseFacade] MakePurchase: Already making purchase");
        return onResult(EPurchaseResult::FAIL_BUSY);
    }
    const DOnPurchaseResult complete(*this, [this, productId, onResult](EPurchaseResult result) {
        _isMakingPurchase = false;
        if (result == EPurchaseResult::SUCCESS) _pOnPurchaseSuccess->Raise(productId);
        onResult(result);
    });
    const ProductInfo* product = FindProduct(productId);
    if (!product) {
        Log::Error("[PurchaseFacade] MakePurchase: Failed to get product info: " + productId);
        return complete(EPurchaseResult::FAIL_INVALID_PRODUCT);
    }
    if (!_storeIAPManager) return complete(EPurchaseResult::FAIL_PURCHASING_UNAVAILABLE);
    _storeIAPManager->MakePurchase(product->_pStoreProductId(), complete);
}

bool PurchaseFacade::IsPurchased(const std::string& productId) {
    const ProductInfo* product = FindProduct(productId);
    return product && _pIsInitialised() && _storeIAPManager->IsPurchased(product->_pStoreProductId());
}

const IProductInfo* PurchaseFacade::GetProductInfo(const std::string& productId) { return FindProduct(productId); }

const IProductInfo* PurchaseFacade::GetStaticLocaleProductInfo(const std::string& productId, std::string_view locale) {
    ProductInfo* product = FindProduct(productId);
    return product ? product->GetStaticLocaleInfo(locale) : nullptr;
}

const StoreProduct* PurchaseFacade::GetStoreProduct(const std::string& productId) {
    const ProductInfo* product = FindProduct(productId);
    if (!product) {
        Log::Error("[PurchaseFacade] GetStoreProduct: Failed to get product info: " + productId);
        return nullptr;
    }
    return _storeIAPManager ? _storeIAPManager->GetProduct(product->_pStoreProductId()) : nullptr;
}

std::optional<std::string> PurchaseFacade::FindCurrencyCode() const {
    if (!_pIsInitialised()) {
        Log::Error("[PurchaseFacade] FindCurrencyCode: Must initialise system first");
        return std::nullopt;
    }
    for (const ProductInfo& product : _products) {
        if (!product._pCurrencyCode().empty()) return product._pCurrencyCode();
    }
    return std::nullopt;
}

void PurchaseFacade::UseStaticData() {
    const std::string locale = _pStaticLocale().value_or("");
    if (locale.empty()) return;
    for (ProductInfo& product : _products) product.UseStaticLocale(locale);
}

ProductInfo* PurchaseFacade::FindProduct(const std::string& productId) {
    if (_cachedProductInfo && productId == _cachedProductId) return _cachedProductInfo;
    for (ProductInfo& product : _products) {
        if (product.IsBlank() || product._pProductId() != productId) continue;
        _cachedProductId = productId;
        return _cachedProductInfo = &product;
    }
    return nullptr;
}

const ProductInfo* PurchaseFacade::FindDeliveredProduct(const std::string& storeProductId) const {
    for (const ProductInfo& product : _products) {
        if (!product.IsBlank() && product._pStoreProductId() == storeProductId) return &product;
    }
    Log::Error("[PurchaseFacade] onPurchaseRestored: Unrecognised store product ID: " + storeProductId);
    return nullptr;
}

}  // namespace TovixEngine::Purchasing
