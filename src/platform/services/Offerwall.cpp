/*
 * Plays an offerwall with no advertiser behind it: the balance is a number in the ServiceAccount,
 * and taking an offer adds a fixed amount to it. A placement goes from requested to ready to
 * shown, and showing uses the readiness up. Answers come as events through Later, and a waiting
 * PlayerScript outcome can turn the connection, the fetch or the page to another end. Placements
 * and the offerwall meet only in the account and the script.
 */
#include "platform/services/Offerwall.h"

#include <fmt/format.h>

#include "platform/services/ModalPage.h"
#include "platform/services/PageTexts.h"
#include "platform/services/PlayerScript.h"
#include "platform/services/ServiceAccount.h"

namespace {
constexpr double OFFERWALL_CONNECTING_SECONDS = 0.5, OFFERS_LOADING_SECONDS = 1;
constexpr int EARNED_AT_ONCE = 10;
constexpr const char* CURRENCY = "points";

int Balance() { return ServiceAccount::Data()["offerwallBalance"].AsInt(); }
// Data hands out a Json that shares its content with the account, so Set changes the balance in
// memory at once. When the save fails the old number is put back: with 10 before and 20 not
// written, Balance still says 10.
bool SetBalance(int balance) {
    const int before = Balance();
    ServiceAccount::Data().Set("offerwallBalance", balance);
    if (ServiceAccount::Save()) return true;
    ServiceAccount::Data().Set("offerwallBalance", before);
    return false;
}

class TrialPlacement final : public OfferwallPlacement {
public:
    void RequestContent() override {
        Later(OFFERS_LOADING_SECONDS, [this] {
            // Taken only when it is first in line: an EARNED waiting in front stays there for
            // ShowContent, and the fetch succeeds.
            if (PlayerScript::TakeIf(OfferwallOutcome::NO_OFFERS)) return onRequestFailure.Raise("There are no offers");
            _isReady = true;
            onRequestSuccess.Raise();
            onContentReady.Raise();
        });
    }
    bool IsContentAvailable() const override { return _isReady; }
    bool IsContentReady() const override { return _isReady; }

    void ShowContent() override {
        // Cleared before the page opens, so a second call while it is open, or one before a
        // request has succeeded, does nothing and takes no outcome from the script.
        if (!std::exchange(_isReady, false)) return;
        const auto outcome = PlayerScript::Take<OfferwallOutcome>();
        Later(0, [this, outcome] {
            onContentShow.Raise();
            std::optional<int> scripted;
            // Button 0 takes the points, button 1 closes. EARNED gives 0 and any other outcome 1;
            // with no outcome this stays empty and the player chooses.
            if (outcome) scripted = outcome == OfferwallOutcome::EARNED ? 0 : 1;
            ModalPage::Open({.picture = "🎁",
                             .title = PageTexts::Get("PAGE_OFFERS_TITLE"),
                             .text = PageTexts::Get("PAGE_OFFERS_TEXT"),
                             .buttons = {{PageTexts::Get("PAGE_OFFERS_TAKE", std::to_string(EARNED_AT_ONCE)),
                                          ModalPage::Face::PISTACHIO},
                                         {PageTexts::Get("PAGE_CLOSE")}}},
                            scripted, Callback<int>(*this, [this](int button) {
                                if (button == 0) SetBalance(Balance() + EARNED_AT_ONCE);
                                onContentDismiss.Raise();
                            }));
        });
    }

private:
    void Later(double seconds, std::function<void()> answer) {
        Answers::After(seconds, Callback<>(*this, std::move(answer)));
    }
    bool _isReady = false;
};

class TrialOfferwall final : public Offerwall {
public:
    void Connect() {
        Later(OFFERWALL_CONNECTING_SECONDS, [this] {
            if (PlayerScript::TakeIf(OfferwallOutcome::OUT_OF_REACH)) return onConnectFailure.Raise();
            _isConnected = true;
            onConnectSuccess.Raise();
        });
    }

    std::shared_ptr<OfferwallPlacement> CreatePlacement(const std::string& name) override {
        if (!_isConnected || name.empty()) return nullptr;
        return std::make_shared<TrialPlacement>();
    }

    void GetCurrencyBalance() override {
        Later(0, [this] { onGetCurrencyBalanceResponse.Raise(CURRENCY, Balance()); });
    }

    void SpendCurrency(int amount) override {
        // The balance is read when the answer runs, so requests in a row see each other: with 10
        // points, spending 6 twice succeeds once, leaves 4, then fails. Spending 0 succeeds
        // without a save.
        Later(0, [this, amount] {
            const int balance = Balance();
            if (amount < 0 || amount > balance) return onSpendCurrencyFailure.Raise("There is not so much to spend");
            if (amount > 0 && !SetBalance(balance - amount))
                return onSpendCurrencyFailure.Raise("The balance is not at hand");
            onSpendCurrencyResponse.Raise(CURRENCY, balance - amount);
        });
    }

private:
    bool _isConnected = false;
};
}  // namespace

std::shared_ptr<Offerwall> Offerwall::MakeStandIn() {
    // Connect is kept out of the constructor because its answer is bound to the object, and
    // shared_from_this finds an owner only after make_shared.
    auto offerwall = std::make_shared<TrialOfferwall>();
    offerwall->Connect();
    return offerwall;
}
