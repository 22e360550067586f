/*
 * Works out what a table costs and what it earns. Upgrade costs and base prices come from formulas
 * in the game data: EvaluateFormula passes on each name it is asked for to a lambda, which answers
 * from the balance lists, the table's level or the café's state. The income starts from the base
 * price, takes in the running boost, and is then raised for seats and services. An upgrade cost
 * that cannot be worked out becomes a huge amount, while the income methods let exceptions through
 * to their caller.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <optional>
#include <stdexcept>

#include "cafe/CafeController.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/tables/Tile.h"
#include "core/formula/SimpleMathExpression.h"
#include "core/maths/MathHelper.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "gamedata/CafeData.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/base/Log.h"
#include "platform/io/DateTime.h"

namespace {

using TovixEngine::SimpleMathExpression;
/// The value of a name in a formula; none for a name that the formula may not use.
using FormulaNames = std::function<std::optional<double>(std::string_view name)>;

// The largest float rather than the largest double, so that it stays finite when narrowed to
// single precision.
constexpr double UNAFFORDABLE = std::numeric_limits<float>::max();

// A name without a value is logged and reported to the evaluator as a failure. An exception from
// the look-up is not caught here, so callers must expect it.
double EvaluateFormula(const std::string& formula, const FormulaNames& valueOf) {
    const auto push = [&valueOf](std::string_view name, SimpleMathExpression::IValueStack& stack) {
        const std::optional<double> value = valueOf(name);
        if (value) {
            stack.PushValues({static_cast<float>(*value)});
        } else {
            Log::Error(fmt::format("Unexpected token: {}", name));
        }
        return value.has_value();
    };
    return SimpleMathExpression::Evaluate(formula, SimpleMathExpression::EParseOptions::NONE, push);
}

// The index counts from 0 but the message from 1: index 3 in a list of three entries is reported
// as table 4. The negative check comes first, so the cast below cannot wrap.
double BalanceEntry(const std::vector<double>& list, int index) {
    if (index < 0 || index >= std::ssize(list)) {
        throw std::out_of_range(fmt::format("The balance has no value for table {}", index + 1));
    }
    return list[static_cast<std::size_t>(index)];
}

/// In single precision, like all of a formula.
float ForThisCafe(double value) {
    return static_cast<float>(value) * static_cast<float>(GameController::_pCurrentCafeData()->_pCafeDataMultiplier());
}

/// As formulas count them: from 1.
int MegaUpgradeNumber(int level) { return (level + 1) / GlobalDefines::MEGA_UPGRADE_STEP + 1; }

double RoundToCents(double amount) { return MathHelper::RoundToPrecision(amount, 2); }

// The raises compound: a price of 100 with a share of 0.1 and two times gives 110, then 121. A
// share of zero or less leaves the price as it is.
double RaisedRepeatedly(double price, double share, int times) {
    if (share <= 0) return price;
    for (int i = 0; i < times; ++i) price += price * share;
    return price;
}

}  // namespace

// For a table not yet bought this is the purchase price. For a bought one it is the cost of the
// step up from its present level.
double Tile::GetAreaUpgradeCost() const {
    if (!IsBought()) return GameController::_pCurrentCafeData()->GetTablePurchaseCost();
    try {
        const double cost = CalcUpgradeCost(_level);
        // Rejects infinity, NaN and negative results, which would otherwise pass for a price; they
        // are logged and end at the fallback below.
        if (std::isfinite(cost) && cost >= 0) return RoundToCents(cost);
        Log::Error(fmt::format("The cost of a table's level came out as {}", cost), Description());
    } catch (const std::exception& problem) {
        Log::Error(fmt::format("The cost of a table's level cannot be worked out: {}", problem.what()), Description());
    }
    return UNAFFORDABLE;
}

double Tile::CalcUpgradeCost(int level) const {
    const GameData& data = *GameController::_pGameData();
    // Without any seat upgrades the cost is 0 and the formula is not even read.
    if (data._pTableSeatUpgrades().empty()) return 0;
    return EvaluateFormula(data._pTableUpgradeCostFormula(), [&](std::string_view name) -> std::optional<double> {
        if (name == "TableUpgradeBaseCost")
            return ForThisCafe(BalanceEntry(data._pTableUpgradeBaseCost(), _tableNumber));
        if (name == "TableLevel") return level + 1;
        if (name == "TableUpgradeCostMultiplier") return data._pTableUpgradeCostMultiplier();
        if (name == "TableUpgradeMegaUpgradeMultiplier") return data._pTableUpgradeMegaUpgradeMultiplier();
        // With a step of 10, level 8 gives 9 / 10 + 1 = 1 and level 9 gives 10 / 10 + 1 = 2, since
        // the division drops the remainder.
        if (name == "TableMegaUpgradeLevel") return MegaUpgradeNumber(level);
        return std::nullopt;
    });
}

double Tile::CalcBasePrice(int level, int upgradeTierIndex) const {
    const GameData& data = *GameController::_pGameData();
    // At least 1, so that a café without tables reads the first multiplier instead of index -1.
    const int tables = std::clamp(CafeController::NumOfTablesPurchased(), 1, GlobalDefines::MAX_TABLES_IN_CAFE);
    return EvaluateFormula(data._pTableBasePriceFormula(), [&](std::string_view name) -> std::optional<double> {
        if (name == "TableBasePrice") return ForThisCafe(BalanceEntry(data._pTableBasePrice(), upgradeTierIndex));
        if (name == "TableBasePriceMultiplier") return BalanceEntry(data._pTableBasePriceMultipliers(), tables - 1);
        if (name == "TableBasePriceMegaUpgradeMultiplier") return data._pTableBasePriceMegaUpgradeMultiplier();
        if (name == "TableLevel") return level + 1;
        if (name == "MegaUpgradeLevel") return MegaUpgradeNumber(level);
        // The speeds are looked up by the level counted from 0, unlike TableLevel above.
        if (name == "OrderSpeed") return data.GetTableOrderSpeed(level);
        if (name == "EatingSpeed") return data.GetTableEatSpeed(level);
        if (name == "PrepSpeed") return GetTablePrepSpeed();
        return std::nullopt;
    });
}

// The dish that belongs to the table's mega upgrade level decides whether the kitchen's or the
// bar's speed counts.
double Tile::GetTablePrepSpeed() const {
    const Ref<CafeMenuItem> item = GameController::_pCurrentCafeData()->GetCafeMenuItem(_megaUpgradeLevel);
    const bool isFood = item->_pMenuType() == GameDefines::EMenuItemType::FOOD;
    return isFood ? Kitchen::_pInstance()->_pPrepSpeed() : Bar::_pInstance()->_pPrepSpeed();
}

double Tile::CalcTableBasePrice(int upgradeTierIndex) const {
    return CalcBasePrice(IsBought() ? _level : 0, upgradeTierIndex);
}

// The price is 0 whenever the result is false. The length check spares tables beyond the price
// list the exception that BalanceEntry would throw.
bool Tile::TryGetTableBasePrice(double& price) const {
    price = 0;
    if (_tableNumber >= std::ssize(GameController::_pGameData()->_pTableBasePrice())) return false;
    const double boost = IsBoostIncomeEventTimerActive() ? TABLE_INCOME_BOOST_MULTIPLIER : 1;
    price = RoundToCents(CalcTableBasePrice(_tableNumber) * boost);
    return true;
}

double Tile::GetTableIncome() const {
    double price = 0;
    if (!TryGetTableBasePrice(price)) return 0;
    const GameData& data = *GameController::_pGameData();
    // Seats first, then services on top of the raised price: 10 with one seat raise of 0.5 becomes
    // 15, and two service raises of 0.1 make it 16.5 and then 18.15.
    price = RaisedRepeatedly(price, data._pSeatUnlockMultiplier(), _seatLevel);
    price = RaisedRepeatedly(price, data._pServiceUnlockMultiplier(), _serviceLevel);
    return RoundToCents(price);
}

// The number of bought tables is also the index of the next one: with three bought, entry 3 is the
// fourth price. Boost, seat and service raises are left out.
double Tile::GetTableIncomeWhenPurchasing() const {
    return RoundToCents(CalcTableBasePrice(CafeController::NumOfTablesPurchased()));
}

// ---- the income boost

void Tile::SetBoostIncomeEventTimer() {
    TimedEventController::AddEventTimer(_boostEventId, GameController::_pGameData()->_pTableBoostIncomeSecs());
}

bool Tile::IsBoostIncomeEventTimerActive() const { return TimedEventController::IsTimedEventActive(_boostEventId); }

std::string Tile::GetBoostIncomeTimeFormatted() const {
    float seconds = 0;
    // The text is empty when no boost is running or its time cannot be read.
    if (!IsBoostIncomeEventTimerActive() || !TimedEventController::TryGetEventTime(_boostEventId, seconds)) return {};
    return GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(seconds));
}
