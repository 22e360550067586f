#pragma once

#include <string>
#include <string_view>

#include "services/analytics/backends/AnalyticsSystemBase.h"

struct StoreProduct;

namespace TovixEngine::Analytics {

/// Tells the attribution service what a player does and buys. Here its reports go into the EventRecord.
class AnalyticsSystem_Singular final : public AnalyticsSystemBase {
public:
    std::string_view _pSystemID() const override { return "Singular"; }
    bool Initialise(Callback<> onComplete) override;
    bool CustomEvent(const std::string& eventId, const EventData* eventData) override;

    void SetCustomUserID(const std::string& userID);
    /// The product may be missing. Always answers true.
    bool SendInAppPurchaseEvent(const StoreProduct* product, bool isRestore, bool addGlobals, bool addProductID);

private:
    /// Empty: the service keeps its own setting.
    std::string _facebookAppID;
    /// Also registers with the store's own attribution of adverts.
    bool _enableSKAN = false;

    FIELDS(AnalyticsSystemBase, _facebookAppID, _enableSKAN)
};

}  // namespace TovixEngine::Analytics
