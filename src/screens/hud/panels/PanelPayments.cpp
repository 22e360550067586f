/*
 * Checks and takes payments for the panels, allowing at most one in a frame. Each payment first
 * passes TryBeginPayment, which turns away second taps and repeats and asks for a save; only then
 * does CurrencyController deduct. Gifts pass the same gate, so they too use up the frame's one
 * payment.
 */
#include "screens/hud/panels/PanelPayments.h"

#include <optional>
#include <utility>

#include "economy/currency/CurrencyController.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Clock.h"
#include "platform/input/Pointers.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

namespace {
PerRun<std::optional<long long>> frameOfLastPayment;

bool TryBeginPayment() {
    // The exchange stores this frame and returns the one before: a first payment in frame 50 gets
    // an older frame or nothing and passes, a second gets 50 and is refused. It stands last so
    // that the other refusals do not use up the frame.
    if (Pointers::IsSecondTap() || !CurrencyController::_pExists() ||
        std::exchange(*frameOfLastPayment, Clock::Frame()) == Clock::Frame())
        return false;
    OnApplicationPauseManager::RequestSave();
    return true;
}
}  // namespace

bool PanelPayments::HasMoney(double price) {
    return CurrencyController::_pExists() && CurrencyController::_pInstance()->HasMoney(price);
}

bool PanelPayments::HasGold(double price) {
    return CurrencyController::_pExists() && CurrencyController::_pInstance()->HasGold(price);
}

bool PanelPayments::TryPayMoney(double price, GameDefines::EDeductCurrencyReason reason, Report report) {
    // The balance is checked first, so a price that is too high does not block another payment in
    // the same frame.
    if (!HasMoney(price) || !TryBeginPayment()) return false;
    CurrencyController::_pInstance()->DeductMoney(price, reason, report == Report::AT_ONCE);
    return true;
}

bool PanelPayments::TryPayGold(double price, GameDefines::EDeductCurrencyReason reason, Report report) {
    if (!HasGold(price) || !TryBeginPayment()) return false;
    CurrencyController::_pInstance()->DeductGold(price, reason, report == Report::AT_ONCE);
    return true;
}

bool PanelPayments::TryPayMoneyUnlessFree(bool isFree, double price, GameDefines::EDeductCurrencyReason reason) {
    if (!isFree) return TryPayMoney(price, reason, Report::LATER);
    // A free purchase skips the balance check but not the gate.
    if (!TryBeginPayment()) return false;
    CurrencyController::_pInstance()->OnDeductNoMoney(reason, false);
    return true;
}

bool PanelPayments::TryTakeGift() { return TryBeginPayment(); }

// There is no check for the controller here; call it after a payment that succeeded.
void PanelPayments::SendSpendEvent() { CurrencyController::_pInstance()->SendDeductCurrencyAnalyticsEvent(); }
