#pragma once

#include "gamedata/GameDefines.h"

/// How the panels take a price: the one that the player has seen. Two fingers that lift together are one press, and so
/// is a double tap; there is no payment for the second half.
namespace PanelPayments {

bool HasMoney(double price);
bool HasGold(double price);

/// With the payment, or by SendSpendEvent once the purchase has told what was bought.
enum class Report { AT_ONCE, LATER };
/// False, with nothing taken, when it cannot be paid now.
bool TryPayMoney(double price, GameDefines::EDeductCurrencyReason reason, Report report);
bool TryPayGold(double price, GameDefines::EDeductCurrencyReason reason, Report report);
/// A lesson's gift counts as a payment of nothing. Reported later.
bool TryPayMoneyUnlessFree(bool isFree, double price, GameDefines::EDeductCurrencyReason reason);
/// A gift that is not reported at all.
bool TryTakeGift();
void SendSpendEvent();

}  // namespace PanelPayments
