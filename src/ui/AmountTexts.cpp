/*
 * Turns amounts into text through one shared formatter. Plain amounts pass a default Colour, while
 * money and gold pass their prefix colours from UIData.
 */
#include "ui/AmountTexts.h"

#include "gamedata/GlobalDefines.h"
#include "ui/UIData.h"

std::string AmountText(double amount, bool useShortFormat) {
    return GlobalDefines::DoubleToFormattedString(amount, Colour(), useShortFormat);
}

std::string MoneyText(double amount) { return GlobalDefines::DoubleToFormattedString(amount, UIData::_pMoneyPrefix()); }

std::string GoldText(double amount) { return GlobalDefines::DoubleToFormattedString(amount, UIData::_pGoldPrefix()); }
