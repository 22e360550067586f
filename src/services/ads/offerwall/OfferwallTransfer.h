#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/object/Callback.h"

/// Spends the player's whole balance at the offerwall, and pays it out as gold once the service has confirmed that.
class OfferwallTransfer : public std::enable_shared_from_this<OfferwallTransfer> {
public:
    OfferwallTransfer(float toGoldExchangeRate, Callback<> onComplete);

    void Begin();

private:
    void OnGetCurrencyBalanceResponse(const std::string& currencyName, int balance);
    void OnSpendCurrencyResponse(const std::string& currencyName, int balance);
    void OnFailure(const std::string& error);
    void End();

    float _toGoldExchangeRate;
    Callback<> _onComplete;
    std::optional<int> _spendAmount;
};
