/*
 * Turns an absence into money: the seconds since the last visit, cut at the cap, go with the
 * café's idle income to the buff controller, and a multiplier from the game data scales the
 * result. The calculation and the query for the current café share one cap helper. The start-up
 * job has to run before callers can reach the instance.
 */
#include "economy/currency/OfflineEarningsController.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "flow/GameSessionTimeController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "platform/object/Registration.h"

REGISTER(OfflineEarningsController)

void OfflineEarningsController::RunStartUpJob() {
    if (!_pInstance()) _instance = this;
}

bool OfflineEarningsController::TryCalculateOfflineEarningsForCafe(Ref<CafeData> cafeData, double& offlineEarnings) {
    offlineEarnings = 0;
    const Ref<GameData> data = GameController::_pGameData();
    if (!data || !cafeData || !CurrencyController::_pExists()) return false;

    const GameDefines::ECafe cafe = cafeData->_pCafe();
    const double secondsAway = GameSessionTimeController::GetTimePassedSinceLastCafeVisit(cafe);
    _totalSecondsPassed = std::nearbyint(std::min(secondsAway, GetCap(cafe)));
    const double fullEarnings = BuffModifierController::GetEarningsSinceExit(
        cafe, CurrencyController::GetCafeIdleIncome(cafe), _totalSecondsPassed);
    // Rounded after scaling, and a half goes to the even number: 101 at a multiplier of 0.5 is
    // 50.5 and pays 50.
    const double earnings = std::nearbyint(fullEarnings * data->_pOfflineEarningsMultipiler());
    // A result that is not a number leaves the earnings at 0, and an infinite one becomes the
    // largest finite number.
    if (!std::isnan(earnings)) offlineEarnings = std::min(earnings, std::numeric_limits<double>::max());
    return _totalSecondsPassed >= data->_pOfflineEarningsMinOfflineSeconds() && offlineEarnings > 0;
}

double OfflineEarningsController::GetCurrentCafeOfflineEarningsCap() const {
    return GetCap(GameController::_pCurrentCafe());
}

double OfflineEarningsController::GetCap(GameDefines::ECafe cafe) {
    const Ref<GameData> data = GameController::_pGameData();
    return data ? BuffModifierController::ApplyModifersToOfflineEarningsCap(data->_pOfflineEarningsCapSeconds(), cafe)
                : 0;
}
