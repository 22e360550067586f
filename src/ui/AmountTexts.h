#pragma once

#include <string>

// "18,400" or "1.84M", as a player reads it. The colour is that of the letters behind the figures.

/// In white. The short form has no decimal places: "2M".
std::string AmountText(double amount, bool useShortFormat = false);
std::string MoneyText(double amount);
std::string GoldText(double amount);
