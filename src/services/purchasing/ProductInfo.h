#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/object/ClassRegistry.h"
#include "services/purchasing/IProductInfo.h"

namespace TovixEngine::Purchasing {

/// An entry of the catalogue. A file gives its ids and its type; the store fills in the rest when it connects.
class ProductInfo final : public IProductInfo {
public:
    /// A fixed price for one locale.
    class StaticLocaleInfo final : public IProductInfo {
    public:
        std::string _pProductId() const override { return _parentProductInfo->_pProductId(); }
        std::string _pStoreProductId() const override { return _parentProductInfo->_pStoreProductId(); }
        EPurchaseType _pPurchaseType() const override { return _parentProductInfo->_pPurchaseType(); }
        std::string _pTitle() const override { return _parentProductInfo->_pTitle(); }
        std::string _pDescription() const override { return _parentProductInfo->_pDescription(); }
        std::string _pPrice() const override { return _price; }
        void _pPrice(std::string price) { _price = std::move(price); }
        std::string _pCurrencyCode() const override { return _currencyCode; }
        void _pCurrencyCode(std::string code) { _currencyCode = std::move(code); }
        std::string _pPriceString() const override { return _priceString; }
        void _pPriceString(std::string text) { _priceString = std::move(text); }
        const ProductInfo* _pParentProductInfo() const { return _parentProductInfo; }
        void _pParentProductInfo(const ProductInfo* parent) { _parentProductInfo = parent; }
        const std::string& _pLocale() const { return _locale; }
        void _pLocale(std::string locale) { _locale = std::move(locale); }

    private:
        const ProductInfo* _parentProductInfo = nullptr;
        std::string _locale;
        std::string _price = "0";
        std::string _currencyCode;
        std::string _priceString;

    public:
        RECORD(_locale, _price, _currencyCode, _priceString)
    };

    std::string _pProductId() const override { return _productId; }
    void _pProductId(std::string id) { _productId = std::move(id); }
    /// By PurchaseFacade::_pStoreProductIdIndex: below 0 it is the product's own id.
    std::string _pStoreProductId() const override;
    void _pStoreProductId(std::string id);
    EPurchaseType _pPurchaseType() const override { return _purchaseType; }
    void _pPurchaseType(EPurchaseType type) { _purchaseType = type; }
    std::string _pTitle() const override { return _title; }
    void _pTitle(std::string title) { _title = std::move(title); }
    std::string _pDescription() const override { return _description; }
    void _pDescription(std::string description) { _description = std::move(description); }
    std::string _pPrice() const override { return _price; }
    void _pPrice(std::string price) { _price = std::move(price); }
    std::string _pCurrencyCode() const override { return _currencyCode; }
    void _pCurrencyCode(std::string code) { _currencyCode = std::move(code); }
    std::string _pPriceString() const override { return _priceString; }
    void _pPriceString(std::string text) { _priceString = std::move(text); }
    /// An entry that was left unfilled.
    bool IsBlank() const { return _productId.empty() && _storeProductIds.empty(); }

    /// Once the product is in the place where it stays: its fixed prices point back to it.
    void Initialize();
    /// Null when there is none. Valid until another locale is added.
    StaticLocaleInfo* FindStaticLocaleInfo(std::string_view locale);
    const IProductInfo* GetStaticLocaleInfo(std::string_view locale) { return FindStaticLocaleInfo(locale); }
    StaticLocaleInfo& FindOrCreateStaticLocaleInfo(std::string_view locale);
    void SetStaticLocaleInfo(std::string_view locale, std::string price, std::string currencyCode,
                             std::string priceString);
    void UseStaticLocale(std::string_view locale);

private:
    bool HasStoreProductId(int index, std::string_view operation) const;

    std::string _productId;
    /// One for each store.
    std::vector<std::string> _storeProductIds;
    EPurchaseType _purchaseType = EPurchaseType::NULL_;
    std::string _title;
    std::string _description;
    std::string _price = "0";
    std::string _currencyCode;
    std::string _priceString;
    std::vector<StaticLocaleInfo> _staticLocaleInfo;

public:
    RECORD(_productId, _storeProductIds, _purchaseType, _title, _description, _price, _currencyCode, _priceString,
           _staticLocaleInfo)
};

}  // namespace TovixEngine::Purchasing
