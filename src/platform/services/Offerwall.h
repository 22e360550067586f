#pragma once

#include <string>

#include "platform/object/Event.h"
#include "platform/services/Service.h"

/// One place in the game from which offers can be opened. They are fetched first: "request success", then, if there are
/// any, "content ready"; or "request failure".
class OfferwallPlacement : public std::enable_shared_from_this<OfferwallPlacement> {
public:
    virtual ~OfferwallPlacement() = default;
    virtual void RequestContent() = 0;
    virtual bool IsContentAvailable() const = 0;
    virtual bool IsContentReady() const = 0;
    /// Shown once, then it must be requested anew.
    virtual void ShowContent() = 0;

    Event<> onContentReady, onRequestSuccess, onContentShow, onContentDismiss;
    Event<const std::string&> onRequestFailure;
};

/// Pays the player in a currency of its own for accepting advertisers' offers.
class Offerwall : public Service<Offerwall> {
public:
    /// None without a name, or before it is connected.
    virtual std::shared_ptr<OfferwallPlacement> CreatePlacement(const std::string& name) = 0;
    virtual void GetCurrencyBalance() = 0;
    virtual void SpendCurrency(int amount) = 0;

    /// One of the two comes by itself, soon after the service was first asked for.
    Event<> onConnectSuccess, onConnectFailure;
    /// With the currency's name and the balance.
    Event<const std::string&, int> onGetCurrencyBalanceResponse, onSpendCurrencyResponse;
    Event<const std::string&> onGetCurrencyBalanceFailure, onSpendCurrencyFailure;

    /// Has no offers: the player can take some of its currency just so.
    static std::shared_ptr<Offerwall> MakeStandIn();
};
