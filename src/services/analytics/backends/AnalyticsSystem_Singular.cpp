/*
 * Writes start-up, events, user ids and purchases to the EventRecord under one shared category.
 * Each call adds its record at once and keeps nothing, and no method checks that Initialise came
 * first.
 */
#include "services/analytics/backends/AnalyticsSystem_Singular.h"

#include "platform/object/Registration.h"
#include "platform/services/EventRecord.h"
#include "platform/services/Store.h"
#include "services/analytics/AnalyticsFacade.h"

namespace TovixEngine::Analytics {

REGISTER(AnalyticsSystem_Singular)

namespace {
constexpr std::string_view ATTRIBUTION = "attribution";

// Leaves exactly one of two keys: the id, or the reason it is absent, which tells a null product
// from one with an empty id.
void AddProductID(EventData& attributes, const StoreProduct* product) {
    if (product && !product->id.empty()) {
        attributes.Update("productID", product->id);
    } else {
        attributes.Update("noProductIDReason", product ? "No product.definition.id" : "No product");
    }
}
}  // namespace

bool AnalyticsSystem_Singular::Initialise(Callback<> onComplete) {
    EventData configuration;
    if (!_facebookAppID.empty()) configuration.Update("socialAppID", _facebookAppID);
    EventRecord::Add(ATTRIBUTION, "started", configuration.ToJson());
    if (_enableSKAN) EventRecord::Add(ATTRIBUTION, "registeredWithStore");
    // Runs inside Initialise, after the start-up records are added.
    onComplete();
    return true;
}

bool AnalyticsSystem_Singular::CustomEvent(const std::string& eventId, const EventData* eventData) {
    // Null event data is recorded as a default Json.
    EventRecord::Add(ATTRIBUTION, eventId, eventData ? eventData->ToJson() : Json());
    return true;
}

void AnalyticsSystem_Singular::SetCustomUserID(const std::string& userID) {
    EventRecord::Add(ATTRIBUTION, "customUserID", userID);
}

bool AnalyticsSystem_Singular::SendInAppPurchaseEvent(const StoreProduct* product, bool isRestore, bool addGlobals,
                                                      bool addProductID) {
    EventData attributes;
    // Comes before AddProductID, because this assignment would otherwise wipe out the product key.
    if (const auto facade = AnalyticsFacade::_pInstance(); facade && addGlobals) attributes = facade->_pGlobalData();
    if (addProductID) AddProductID(attributes, product);

    Json purchase = Json::Object();
    if (product) {
        purchase.Set("product", product->id);
        purchase.Set("price", product->price);
        purchase.Set("currency", product->currencyCode);
    }
    purchase.Set("isRestore", isRestore);
    // Depends on the flags, not the contents: a null product with only addProductID set gives
    // isRestore and attributes holding "No product", while addGlobals without a facade still
    // writes attributes.
    if (addGlobals || addProductID) purchase.Set("attributes", attributes.ToJson());
    EventRecord::Add(ATTRIBUTION, "purchase", purchase);
    return true;
}

}  // namespace TovixEngine::Analytics
