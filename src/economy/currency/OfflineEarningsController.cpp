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

    const double secondsAway = GameSessionTimeController::GetTimePassedSinceLastCafeVisit(cafeData->_pCafe());
    _totalSecondsPassed = std::nearbyint(std::min(secondsAway, GetCurrentCafeOfflineEarningsCap()));
    const double rate = BuffModifierController::ApplyModifersToCurrencyValue(
        GameDefines::ERevenueStream::OFFLINE_EARNINGS, CurrencyController::GetCafeIdleIncome(cafeData->_pCafe()),
        GameDefines::ECafe::NULL_);
    const double earnings = std::nearbyint(rate * _totalSecondsPassed * data->_pOfflineEarningsMultipiler());
    if (!std::isnan(earnings)) offlineEarnings = std::min(earnings, std::numeric_limits<double>::max());
    return _totalSecondsPassed >= data->_pOfflineEarningsMinOfflineSeconds() && offlineEarnings > 0;
}

double OfflineEarningsController::GetCurrentCafeOfflineEarningsCap() const {
    const Ref<GameData> data = GameController::_pGameData();
    if (!data) return 0;
    return BuffModifierController::ApplyModifersToOfflineEarningsCap(data->_pOfflineEarningsCapSeconds(),
                                                                     GameController::_pCurrentCafe());
}
