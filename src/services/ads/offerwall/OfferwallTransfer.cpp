/*
 * Moves a balance from the offerwall to the game in two steps: it asks for the balance, asks to
 * spend all of it, and adds the gold only when the spending is confirmed. The amount is kept
 * between the two replies. Each reply that finishes the transfer, good or bad, goes through End,
 * which takes the handlers off the shared service and calls onComplete.
 */
#include "services/ads/offerwall/OfferwallTransfer.h"

#include <utility>

#include "economy/currency/CurrencyController.h"
#include "platform/base/Log.h"
#include "platform/services/Offerwall.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

OfferwallTransfer::OfferwallTransfer(float toGoldExchangeRate, Callback<> onComplete)
    : _toGoldExchangeRate(toGoldExchangeRate), _onComplete(std::move(onComplete)) {}

void OfferwallTransfer::Begin() {
    Offerwall& offerwall = Offerwall::Current();
    offerwall.onGetCurrencyBalanceResponse.Add<&OfferwallTransfer::OnGetCurrencyBalanceResponse>(*this);
    offerwall.onGetCurrencyBalanceFailure.Add<&OfferwallTransfer::OnFailure>(*this);
    offerwall.onSpendCurrencyResponse.Add<&OfferwallTransfer::OnSpendCurrencyResponse>(*this);
    offerwall.onSpendCurrencyFailure.Add<&OfferwallTransfer::OnFailure>(*this);
    offerwall.GetCurrencyBalance();
}

void OfferwallTransfer::OnGetCurrencyBalanceResponse(const std::string&, int balance) {
    // With nobody to take the gold, the balance is left for the next visit.
    if (!CurrencyController::_pExists()) return OnFailure("No CurrencyController instance");
    _spendAmount = balance;
    Offerwall::Current().SpendCurrency(balance);
}

void OfferwallTransfer::OnSpendCurrencyResponse(const std::string&, int) {
    // The payout uses the amount asked for, not the balance in the reply: 50 units at a rate of 2
    // give 100 gold. An amount of 0 still counts as set, but pays nothing.
    if (!_spendAmount) {
        Log::Error("[ProjectTapjoyFacade] TransferCurrency.OnSpendCurrencyResponse: No spend amount set");
    } else if (!CurrencyController::_pExists()) {
        Log::Error("[ProjectTapjoyFacade] TransferCurrency.OnSpendCurrencyResponse: No CurrencyController instance");
    } else if (const float gold = static_cast<float>(*_spendAmount) * _toGoldExchangeRate; gold > 0) {
        CurrencyController::_pInstance()->AddGold(gold, GameDefines::EAddCurrencyReason::OFFERWALL, true);
        OnApplicationPauseManager::SaveNow();  // the offerwall has no record of it any more
    }
    End();
}

void OfferwallTransfer::OnFailure(const std::string& error) {
    Log::Error("[ProjectTapjoyFacade] TransferCurrency: " + error);
    End();
}

void OfferwallTransfer::End() {
    // The callback may drop the last outside reference, and this object must outlive the call. It
    // has to be owned by a shared_ptr already, or shared_from_this throws.
    const auto keepAlive = shared_from_this();
    Offerwall& offerwall = Offerwall::Current();
    offerwall.onGetCurrencyBalanceResponse.RemoveAll(*this);
    offerwall.onGetCurrencyBalanceFailure.RemoveAll(*this);
    offerwall.onSpendCurrencyResponse.RemoveAll(*this);
    offerwall.onSpendCurrencyFailure.RemoveAll(*this);
    _onComplete.CallOnce();
}
