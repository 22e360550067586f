/*
 * Keeps the level of one upgrade track: loads it, raises it, saves it and prices the next step.
 * The constructor sets the starting level from the café's data, and Restore then replaces it with
 * the saved one, so Restore has to come before the first Upgrade. Both hand the level to the area,
 * which applies the effect; prices and incomes are looked up afresh on each call.
 */
#include "cafe/areas/CafeAreaUpgrade.h"

#include <utility>

#include "cafe/SavedValues.h"
#include "cafe/areas/CafeAreaBase.h"
#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "persistence/SaveManager.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

CafeAreaUpgrade::CafeAreaUpgrade(CafeAreaBase& area, std::string saveKey, EAreaUpgradeType upgradeType)
    : _area(area), _upgradeType(upgradeType), _saveKey(std::move(saveKey)) {
    const Ref<CafeData> cafe = GameController::_pCurrentCafeData();
    if (!cafe) return;
    _level = cafe->GetPurchaseCostMoney(upgradeType) > 0 ? CafeAreaBase::NOT_BOUGHT : 0;
    _maxLevel = cafe->GetMaxLevel(upgradeType);
}

std::string CafeAreaUpgrade::LevelKey() const { return _saveKey + EnumText(_upgradeType); }

int CafeAreaUpgrade::HighestLevel() const {
    // Levels count from 0, so a track of 5 levels ends at 4.
    if (_maxLevel > 0) return _maxLevel - 1;
    // The café's data knows the tracks of tables only.
    const Ref<GameData> gameData = GameController::_pGameData();
    return gameData ? gameData->GetAreaUpgradeMaxLevel(_upgradeType) : _level;
}

void CafeAreaUpgrade::Restore() {
    // Only a track that the constructor left at NOT_BOUGHT may load as not bought, so _level must
    // still be the constructor's here.
    const int lowest = _level == CafeAreaBase::NOT_BOUGHT ? _level : 0;
    _level = SavedValues::LoadNumber(LevelKey(), _level, lowest, HighestLevel());
    _area->RestoreAreaUpgrade(_upgradeType, _level);
}

void CafeAreaUpgrade::Upgrade() {
    // The first purchase on a track that starts at -1 leads to level 0.
    ++_level;
    SaveManager::SaveField(LevelKey(), _level);
    OnApplicationPauseManager::RequestSave();
    _area->ProcessAreaUpgrade(_upgradeType, _level);
    if (const Ref<CurrencyController> currency = CurrencyController::_pInstance()) {
        currency->OnSomethingUpgraded(EnumText(_upgradeType), _level);
    }
    // Raised last, so listeners find the new level stored and applied.
    _OnAreaUpgrade->Raise(_upgradeType, *_area);
}

double CafeAreaUpgrade::CostMoneyAfter(int level) const {
    const Ref<CafeData> cafe = GameController::_pCurrentCafeData();
    if (!cafe) return 0;
    return cafe->GetUpgradeCostMoney(_upgradeType, level, _area->_pAreaType()) * cafe->_pCafeDataMultiplier();
}

double CafeAreaUpgrade::GetUpgradeCostGold() const {
    const Ref<CafeData> cafe = GameController::_pCurrentCafeData();
    if (!cafe) return 0;
    return cafe->GetUpgradeCostGold(_upgradeType, _level, _area->_pAreaType()) * cafe->_pCafeDataMultiplier();
}

int CafeAreaUpgrade::HighestLevelForSale(int cap) const {
    // From level 2 with a cap of 5, a negative price after level 3 gives 3.
    for (int level = _level; level < cap; ++level) {
        if (CostMoneyAfter(level) < 0) return level;
    }
    return cap;
}

double CafeAreaUpgrade::GetUpgradeIncome() const {
    const Ref<CafeData> cafe = GameController::_pCurrentCafeData();
    return cafe && _level != CafeAreaBase::NOT_BOUGHT ? cafe->GetUpgradeIncome(_upgradeType, _level) : 0;
}

double CafeAreaUpgrade::GetNextUpgradeIncome() const {
    const Ref<CafeData> cafe = GameController::_pCurrentCafeData();
    return cafe ? cafe->GetNextUpgradeIncome(_upgradeType, _level) : 0;
}
