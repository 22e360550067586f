#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "gamedata/AreaUpgrade.h"
#include "gamedata/GameDefines.h"
#include "gamedata/StoreRoomUpgrade.h"
#include "platform/object/DataAsset.h"
#include "tutorial/FtueModuleBase.h"

class Json;

/// The balancing values that all cafés share. Times are seconds. The game reads GameController::_pGameData(), a copy
/// that the remote configuration has tuned.
class GameData final : public DataAsset {
public:
    static constexpr float FTUE_EATING_TIME = 5;
    static constexpr float DEFAULT_PROB = 50;
    static constexpr int TABLE_BASE_PRICE_ARRAY_LENGTH = 15;
    static constexpr int STORE_ROOM_UPGRADE_ARRAY_LENGTH = 10;
    static constexpr int ATTRACT_INTERVAL_ARRAY_LENGTH = 5;

    // ---- by the level of an area: seconds, which fall with the level, and the manager's speed, which rises

    double GetTableEatSpeed(int level) const;
    double GetTableOrderSpeed(int level) const;
    double GetKitchenPrepSpeed(int level) const;
    double GetBarPrepSpeed(int level) const;
    double GetFrontOfHouseSeatingSpeed(int level) const;
    double GetManagerMoveSpeed(int level) const;
    static double GetSpeedReversed(int level, int maxLevel, float minTime, float maxTime);
    /// The highest level of a track; -1 when there is no such track.
    int GetAreaUpgradeMaxLevel(GameDefines::EAreaUpgradeType type) const;

    // ---- by the level of a store room; -1 when there is no such level. The money is the price of the next one.

    double GetFoodStoreUpgradeCostMoney(int level) const;
    double GetDrinkStoreUpgradeCostMoney(int level) const;
    double GetFoodStoreUpgradeGoldCost(int level) const;
    double GetDrinkStoreUpgradeGoldCost(int level) const;
    double GetFoodStoreDeliveySpeed(int level) const;
    double GetDrinkStoreDeliveySpeed(int level) const;
    double GetFoodStoreUnloadSpeed(int level) const;
    double GetDrinkStoreUnloadSpeed(int level) const;
    double GetFoodStoreFillPercentage(int level) const;
    double GetDrinkStoreFillPercentage(int level) const;

    // ---- the start, and general switches

    /// Always start in the first café.
    bool _pForceDedoDuzizir() const { return _forceDedoDuzizir; }
    double _pStartMoney() const { return _startMoney; }
    double _pStartGold() const { return _startGold; }
    /// Shorter during a lesson.
    float _pEatingTime() const;
    float _pBillboardCooldownTime() const { return _billboardCooldownTime; }
    /// How much of a job's time one tap takes off.
    float _pPopupTapPercentage() const { return _popupTapPercentage; }
    float _pAutoQueueDuration() const { return _autoQueueDuration; }
    /// Gold for each item of a bundle that the player has already.
    double _pGoldInventoryReplacement() const { return _goldInventoryReplacement; }
    bool _pUseAltHudButtons() const { return _useAltHudButtons; }
    bool _pUseOrthographicCamera() const { return _useOrthographicCamera; }
    bool _pUseLargeCafe() const { return _useLargeCafe; }
    bool _pUseAngledPerspectiveLargeCafe() const { return _useAngledPerspectiveLargeCafe; }

    // ---- offline earnings

    double _pOfflineEarningsMultipiler() const { return _offlineEarningsMultiplier; }
    double _pOfflineEarningsCapSeconds() const { return _offlineEarningsCapSeconds; }
    int _pOfflineEarningsAdMultiplier() const { return _offlineEarningsAdMultiplier; }
    double _pOfflineEarningsMinOfflineSeconds() const { return _offlineEarningsMinOfflineSeconds; }
    /// What each level of management's offline track adds to the cap.
    double _pOfflineEarningsUpgradeSeconds() const { return _offlineEarningsUpgradeSeconds; }

    // ---- the mascot's offers

    float _pToastMoveSpeed() const { return _toastMoveSpeed; }
    float _pToastInitialDelay() const { return _toastInitialDelay; }
    float _pToastCooldown() const { return _toastCooldown; }
    const std::vector<GameDefines::EBoostType>& _pToastAdPlacements() const { return _toastAdPlacements; }

    // ---- features

    float _pAreaUpgradeTime() const { return _areaUpgradeTime; }
    bool _pUseHappinessSystem() const { return _useHappinessSystem; }
    bool _pUseMoneyBags() const { return _useMoneyBags; }
    bool _pUseInstantMoney() const { return _useInstantMoney; }

    // ---- interstitials

    double _pInterstitialDelay() const { return _interstitialDelay; }
    float _pInterstitialCooldown() const { return _interstitialCooldown; }
    int _pInterstitialMaxPerSession() const { return _interstitialMaxPerSession; }
    int _pInterstitialShowTapCount() const { return _interstitialShowTapCount; }
    double _pUpgradeAdTime() const { return _upgradeAdTime; }
    double _pUpgradeAdsIn24Hrs() const { return _upgradeAdsIn24Hrs; }
    int _pNumCustomersServicedForAd() const { return _numCustomersServicedForAd; }

    // ---- staff

    int _pTakeOrderPriority() const { return _takeOrderPriority; }
    int _pFoodToTablePriority() const { return _foodToTablePriority; }
    int _pPayBillPriority() const { return _payBillPriority; }
    float _pManagerJobTime() const { return _managerJobTime; }
    float _pChefMoveSpeed() const { return _chefMoveSpeed; }
    float _pBaristaMoveSpeed() const { return _baristaMoveSpeed; }
    float _pWaiterMoveSpeed() const { return _waiterMoveSpeed; }

    // ---- store rooms

    int _pDrinkStoreInitAmount() const { return _drinkStoreInitAmount; }
    int _pFoodStoreInitAmount() const { return _foodStoreInitAmount; }
    int GetDrinkStoreCap() const { return _drinkStoreMaxAmount; }
    int GetFoodStoreCap() const { return _foodStoreMaxAmount; }
    const std::vector<StoreRoomUpgrade>& _pDrinkStoreUpgrades() const { return _drinkStoreUpgrades; }
    const std::vector<StoreRoomUpgrade>& _pFoodStoreUpgrades() const { return _foodStoreUpgrades; }

    // ---- management and front of house

    double _pManagementBaseUpgradeCost() const { return _managementBaseUpgradeCost; }
    double _pManagementUpgradeCostMultiplier() const { return _managementUpgradeCostMultiplier; }
    double _pManagementUpgradeMegaUpgradeMultiplier() const { return _managementUpgradeMegaUpgradeMultiplier; }
    double _pDepositPercentage() const { return _depositPercentage; }
    double _pFrontOfHouseBaseUpgradeCost() const { return _frontOfHouseBaseUpgradeCost; }
    double _pFrontOfHouseUpgradeCostMultiplier() const { return _frontOfHouseUpgradeCostMultiplier; }
    double _pFrontOfHouseUpgradeMegaUpgradeMultiplier() const { return _frontOfHouseUpgradeMegaUpgradeMultiplier; }
    float _pFrontOfHouseSeatSpeedMin() const { return _frontOfHouseSeatSpeedMin; }
    float _pFrontOfHouseSeatSpeedMax() const { return _frontOfHouseSeatSpeedMax; }
    /// By attract level.
    const std::vector<float>& _pAttractIntervals() const { return _attractIntervals; }

    // ---- tables

    const std::string& _pTableUpgradeCostFormula() const { return _tableUpgradeCostFormula; }
    /// By table, as are the other lists of tables.
    const std::vector<double>& _pTableUpgradeBaseCost() const { return _tableUpgradeBaseCost; }
    double _pTableUpgradeCostMultiplier() const { return _tableUpgradeCostMultiplier; }
    double _pTableUpgradeMegaUpgradeMultiplier() const { return _tableUpgradeMegaUpgradeMultiplier; }
    const std::string& _pTableBasePriceFormula() const { return _tableBasePriceFormula; }
    const std::vector<double>& _pTableBasePrice() const { return _tableBasePrice; }
    const std::vector<double>& _pTableBasePriceMultipliers() const { return _tableBasePriceMultipliers; }
    double _pTableBasePriceMegaUpgradeMultiplier() const { return _tableBasePriceMegaUpgradeMultiplier; }
    float _pSeatUnlockMultiplier() const { return _seatUnlockMultiplier; }
    float _pServiceUnlockMultiplier() const { return _serviceUnlockMultiplier; }
    float _pTableBoostIncomeSecs() const { return _tableBoostIncomeSecs; }

    // ---- kitchen and bar

    double _pKitchenBaseUpgradeCost() const { return _kitchenBaseUpgradeCost; }
    double _pKitchenUpgradeCostMultiplier() const { return _kitchenUpgradeCostMultiplier; }
    double _pKitchenUpgradeMegaUpgradeMultiplier() const { return _kitchenUpgradeMegaUpgradeMultiplier; }
    double _pBarBaseUpgradeCost() const { return _barBaseUpgradeCost; }
    double _pBarUpgradeCostMultiplier() const { return _barUpgradeCostMultiplier; }
    double _pBarUpgradeMegaUpgradeMultiplier() const { return _barUpgradeMegaUpgradeMultiplier; }

    // ---- income and upgrade tracks

    double _pBaseIdleIncomePerSec() const { return _baseIdleIncomePerSec; }
    double _pTipBonusSecs() const { return _tipBonusSecs; }
    const std::vector<AreaUpgrade>& _pTableSeatUpgrades() const { return _tableSeatUpgrades; }
    const std::vector<AreaUpgrade>& _pTableServiceUpgrades() const { return _tableServiceUpgrades; }
    const AreaUpgrade& _pOfflineEarningsUpgrades() const { return _offlineEarningsUpgrades; }
    const AreaUpgrade& _pExtraWaiterUpgrades() const { return _extraWaiterUpgrades; }
    const AreaUpgrade& _pExtraChefUpgrades() const { return _extraChefUpgrades; }
    const AreaUpgrade& _pExtraBaristaUpgrades() const { return _extraBaristaUpgrades; }
    const AreaUpgrade& _pAttractUpgrades() const { return _attractUpgrades; }

    // ---- research

    float _pResearchTime() const { return _researchTime; }
    double _pRechargeTimeSkipGoldCost() const { return _rechargeTimeSkipGoldCost; }
    double _pResearchInstantFinishGold() const { return _researchInstantFinishGold; }
    int _pMaxNumEnergy() const { return _maxNumEnergy; }
    float _pEnergyRechargeTime() const { return _energyRechargeTime; }
    /// What an advert takes off the recharge.
    float _pEnergyRechargeTimeSkipAd() const { return _energyRechargeTimeSkipAd; }
    /// Weights of what a research finds.
    float _pFoodChance() const { return _foodChance; }
    float _pDrinkChance() const { return _drinkChance; }
    float _pTableChance() const { return _tableChance; }
    float _pFloorChance() const { return _floorChance; }
    float _pWallpaperChance() const { return _wallpaperChance; }
    float _pCarpetChance() const { return _carpetChance; }

    // ---- tutorial and happiness

    bool IsFTUEModuleDisabled(FtueModuleBase::EModuleType module) const;
    /// The least time that a turn takes at a table of angry guests.
    float _pHappinessFillDurationAngry() const { return _happinessFillDurationAngry; }

    // ---- sections of the remote configuration (GameDataSections.cpp). Where they answer, it is whether a value
    // changed.

    bool ProcessGameDataJson(const Json& section);
    bool ProcessRewardAdsDataJson(const Json& section);
    bool ProcessInterstitialAdsDataJson(const Json& section);
    bool ProcessFTUEDataJson(const Json& section);
    void ProcessTableBasePriceJson(const Json& section);
    void ProcessTableBasePriceMultipliersJson(const Json& section);
    void ProcessTableUpgradeBaseCostJson(const Json& section);
    void ProcessAttractCustomerIntervalsJson(const Json& section);
    bool ProcessFoodStoreRoomJson(const Json& section);
    bool ProcessDrinkStoreRoomJson(const Json& section);
    bool ProcessAreaUpgradeCostsJson(const Json& section);
    bool ProcessCafeTableDataJson(const Json& section);
    bool ProcessCafeTableVisualDataJson(const Json& section);

private:
    bool ProcessAreaUpgradeCostsElement(int index, const Json& element);

    bool _forceDedoDuzizir = false;
    double _startMoney = 0;
    double _startGold = 0;
    float _eatingTime = 0;
    float _billboardCooldownTime = 0;
    float _popupTapPercentage = 0;
    float _autoQueueDuration = 0;
    double _goldInventoryReplacement = 0;
    bool _useAltHudButtons = false;
    bool _useOrthographicCamera = false;
    bool _useLargeCafe = false;
    bool _useAngledPerspectiveLargeCafe = false;

    double _offlineEarningsMultiplier = 0;
    double _offlineEarningsCapSeconds = 0;
    int _offlineEarningsAdMultiplier = 0;
    double _offlineEarningsMinOfflineSeconds = 0;
    double _offlineEarningsUpgradeSeconds = 0;

    float _toastMoveSpeed = 0;
    float _toastInitialDelay = 0;
    float _toastCooldown = 0;
    std::vector<GameDefines::EBoostType> _toastAdPlacements;

    float _areaUpgradeTime = 0;
    bool _useHappinessSystem = false;
    bool _useMoneyBags = false;
    bool _useInstantMoney = false;

    double _interstitialDelay = 0;
    float _interstitialCooldown = 0;
    int _interstitialMaxPerSession = 0;
    int _interstitialShowTapCount = 0;
    double _upgradeAdTime = 0;
    double _upgradeAdsIn24Hrs = 0;
    int _numCustomersServicedForAd = 0;

    int _takeOrderPriority = 0;
    int _foodToTablePriority = 0;
    int _payBillPriority = 0;
    float _managerJobTime = 0;
    float _chefMoveSpeed = 0;
    float _baristaMoveSpeed = 0;
    float _waiterMoveSpeed = 0;

    int _drinkStoreInitAmount = 0;
    int _foodStoreInitAmount = 0;
    int _drinkStoreMaxAmount = 0;
    int _foodStoreMaxAmount = 0;
    std::vector<StoreRoomUpgrade> _drinkStoreUpgrades;
    std::vector<StoreRoomUpgrade> _foodStoreUpgrades;

    double _managementBaseUpgradeCost = 0;
    double _managementUpgradeCostMultiplier = 0;
    double _managementUpgradeMegaUpgradeMultiplier = 0;
    double _depositPercentage = 0;
    float _managerMoveSpeedMin = 0;
    float _managerMoveSpeedMax = 0;
    double _frontOfHouseBaseUpgradeCost = 0;
    double _frontOfHouseUpgradeCostMultiplier = 0;
    double _frontOfHouseUpgradeMegaUpgradeMultiplier = 0;
    float _frontOfHouseSeatSpeedMin = 0;
    float _frontOfHouseSeatSpeedMax = 0;
    std::vector<float> _attractIntervals;

    std::string _tableUpgradeCostFormula;
    std::vector<double> _tableUpgradeBaseCost;
    double _tableUpgradeCostMultiplier = 0;
    double _tableUpgradeMegaUpgradeMultiplier = 0;
    std::string _tableBasePriceFormula;
    std::vector<double> _tableBasePrice;
    std::vector<double> _tableBasePriceMultipliers;
    double _tableBasePriceMegaUpgradeMultiplier = 0;
    float _seatUnlockMultiplier = 0;
    float _serviceUnlockMultiplier = 0;
    float _tableEatTimeMin = 0;
    float _tableEatTimeMax = 0;
    float _tableOrderTimeMin = 0;
    float _tableOrderTimeMax = 0;
    float _tableBoostIncomeSecs = 0;

    double _kitchenBaseUpgradeCost = 0;
    double _kitchenUpgradeCostMultiplier = 0;
    double _kitchenUpgradeMegaUpgradeMultiplier = 0;
    float _kitchenPrepTimeMin = 0;
    float _kitchenPrepTimeMax = 0;
    double _barBaseUpgradeCost = 0;
    double _barUpgradeCostMultiplier = 0;
    double _barUpgradeMegaUpgradeMultiplier = 0;
    float _barPrepTimeMin = 0;
    float _barPrepTimeMax = 0;

    double _baseIdleIncomePerSec = 0;
    double _tipBonusSecs = 0;
    std::vector<AreaUpgrade> _tableSeatUpgrades;
    std::vector<AreaUpgrade> _tableServiceUpgrades;
    AreaUpgrade _offlineEarningsUpgrades;
    AreaUpgrade _extraWaiterUpgrades;
    AreaUpgrade _extraChefUpgrades;
    AreaUpgrade _extraBaristaUpgrades;
    AreaUpgrade _attractUpgrades;

    float _researchTime = 0;
    double _rechargeTimeSkipGoldCost = 0;
    double _researchInstantFinishGold = 0;
    int _maxNumEnergy = 0;
    float _energyRechargeTime = 0;
    float _energyRechargeTimeSkipAd = 0;
    float _foodChance = 25;
    float _drinkChance = 25;
    float _tableChance = 10;
    float _floorChance = 10;
    float _wallpaperChance = 10;
    float _carpetChance = 10;

    std::vector<FtueModuleBase::EModuleType> _disabledFtueModules;
    float _happinessFillDurationAngry = 0;

    FIELDS(DataAsset, _forceDedoDuzizir, _startMoney, _startGold, _eatingTime, _billboardCooldownTime,
           _popupTapPercentage, _autoQueueDuration, _goldInventoryReplacement, _useAltHudButtons,
           _useOrthographicCamera, _useLargeCafe, _useAngledPerspectiveLargeCafe, _offlineEarningsMultiplier,
           _offlineEarningsCapSeconds, _offlineEarningsAdMultiplier, _offlineEarningsMinOfflineSeconds,
           _offlineEarningsUpgradeSeconds, _toastMoveSpeed, _toastInitialDelay, _toastCooldown, _toastAdPlacements,
           _areaUpgradeTime, _useHappinessSystem, _useMoneyBags, _useInstantMoney, _interstitialDelay,
           _interstitialCooldown, _interstitialMaxPerSession, _interstitialShowTapCount, _upgradeAdTime,
           _upgradeAdsIn24Hrs, _numCustomersServicedForAd, _takeOrderPriority, _foodToTablePriority, _payBillPriority,
           _managerJobTime, _chefMoveSpeed, _baristaMoveSpeed, _waiterMoveSpeed, _drinkStoreInitAmount,
           _foodStoreInitAmount, _drinkStoreMaxAmount, _foodStoreMaxAmount, _drinkStoreUpgrades, _foodStoreUpgrades,
           _managementBaseUpgradeCost, _managementUpgradeCostMultiplier, _managementUpgradeMegaUpgradeMultiplier,
           _depositPercentage, _managerMoveSpeedMin, _managerMoveSpeedMax, _frontOfHouseBaseUpgradeCost,
           _frontOfHouseUpgradeCostMultiplier, _frontOfHouseUpgradeMegaUpgradeMultiplier, _frontOfHouseSeatSpeedMin,
           _frontOfHouseSeatSpeedMax, _attractIntervals, _tableUpgradeCostFormula, _tableUpgradeBaseCost,
           _tableUpgradeCostMultiplier, _tableUpgradeMegaUpgradeMultiplier, _tableBasePriceFormula, _tableBasePrice,
           _tableBasePriceMultipliers, _tableBasePriceMegaUpgradeMultiplier, _seatUnlockMultiplier,
           _serviceUnlockMultiplier, _tableEatTimeMin, _tableEatTimeMax, _tableOrderTimeMin, _tableOrderTimeMax,
           _tableBoostIncomeSecs, _kitchenBaseUpgradeCost, _kitchenUpgradeCostMultiplier,
           _kitchenUpgradeMegaUpgradeMultiplier, _kitchenPrepTimeMin, _kitchenPrepTimeMax, _barBaseUpgradeCost,
           _barUpgradeCostMultiplier, _barUpgradeMegaUpgradeMultiplier, _barPrepTimeMin, _barPrepTimeMax,
           _baseIdleIncomePerSec, _tipBonusSecs, _tableSeatUpgrades, _tableServiceUpgrades, _offlineEarningsUpgrades,
           _extraWaiterUpgrades, _extraChefUpgrades, _extraBaristaUpgrades, _attractUpgrades, _researchTime,
           _rechargeTimeSkipGoldCost, _researchInstantFinishGold, _maxNumEnergy, _energyRechargeTime,
           _energyRechargeTimeSkipAd, _foodChance, _drinkChance, _tableChance, _floorChance, _wallpaperChance,
           _carpetChance, _disabledFtueModules, _happinessFillDurationAngry)
};
