#pragma once

#include <map>
#include <string>

#include "core/singletons/WithInstance.h"
#include "core/startup/InstantJob.h"
#include "gamedata/GameDefines.h"
#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"
#include "services/analytics/ProjectAnalyticsFacade.h"

class InventoryItemBase;

/// The one place where money and gold change. Each café has money of its own; gold is shared by all.
///
/// Deducting never refuses, and stops at 0: the caller tests first that the player can pay.
class CurrencyController final : public WithInstance<CurrencyController>, public InstantJob {
    using ECafe = GameDefines::ECafe;
    using EAddCurrencyReason = GameDefines::EAddCurrencyReason;
    using EDeductCurrencyReason = GameDefines::EDeductCurrencyReason;

public:
    static inline PerRun<Event<>> _OnMoneyValueChanged;
    static inline PerRun<Event<>> _OnGoldValueChanged;

    /// Takes all balances from the saved game, in place of those held.
    void Initialise();

    // ---- balances

    /// Of the current café, which gets the start money when it is first asked for. The setter raises nothing.
    double _pMoney();
    void _pMoney(double value);
    double _pGold() const { return _gold; }
    /// 0 for a café that has never been entered.
    double GetCafeMoney(ECafe cafe) const;
    double GetTotalMoney() const;
    struct Balances {
        double gold = 0;
        /// Of the cafés that have been entered.
        std::map<ECafe, double> money;
    };
    /// With the rewards that still fly to the top bar. This is what a save holds.
    Balances BalancesOnceLanded() const;
    /// With the money of the current café alone.
    bool CanAffordUnlockAnyCafe();

    // ---- prices: what the purse shows as enough is enough, whatever the digits that nobody sees

    /// Of the current café.
    bool HasMoney(double price);
    bool HasTotalMoney(double price) const;
    bool HasGold(double price) const;

    // ---- idle income: what a café is taken to earn in a second while the player is away

    /// Works it out from the tables and staff of the loaded café, and saves it.
    static void SetCafeIdleIncome(ECafe cafe);
    static double GetCafeIdleIncome(ECafe cafe);

    // ---- adding

    void AddMoney(double amount, EAddCurrencyReason reason, bool handleAnalytics = true);
    void AddGold(double amount, EAddCurrencyReason reason, bool handleAnalytics = true);
    void AddGoldFromWorldPosition(double amount, Vec3 position, EAddCurrencyReason reason);
    /// Rewards fly to the top bar and are credited share by share as they land. A save counts in what still flies.
    void AddMoneyFromUiPositionWithExplosionPfx(double amount, Vec3 screenPoint, EAddCurrencyReason reason);
    void AddGoldFromUiPositionWithExplosionPfx(double amount, Vec3 screenPoint, EAddCurrencyReason reason);
    /// Credits the bags that the manager has just carried to the vault.
    void BankMoneyFromManager();
    /// Tops the current café up to the start money.
    static void PrepareForFtue();

    // ---- spending: each opens the spend event, which the caller may fill in before sending it

    void DeductMoney(double amount, EDeductCurrencyReason reason, bool sendAnalyticsEventNow);
    void DeductGold(double amount, EDeductCurrencyReason reason, bool sendAnalyticsEventNow);
    /// Empties one café after the other until the amount is paid.
    void DeductMoneyFromTotal(double amount, EDeductCurrencyReason reason, bool sendAnalyticsEventNow);
    /// For what is free.
    void OnDeductNoMoney(EDeductCurrencyReason reason, bool sendAnalyticsEventNow);
    void OnDeductNoGold(EDeductCurrencyReason reason, bool sendAnalyticsEventNow);

    void OnCafePurchased(ECafe cafe);
    void OnSomethingPurchased(const std::string& thingName, int purchaseLevel);
    void OnSomethingUpgraded(const std::string& thingName, int upgradeLevel);
    void OnItemAcquired(Ref<InventoryItemBase> item);
    void OnAdSkipped(ProjectAnalyticsFacade::EAdPlacement adPlacement);
    void SendDeductCurrencyAnalyticsEvent();

    /// These two raise and report nothing.
    void DeductMoneyFromCafe(double amount, ECafe cafe);
    void RemoveAllMoneyFromCafe(ECafe cafe);

    void OnCreate() override;
    void OnDestroy() override;

private:
    using ECurrencyType = ProjectAnalyticsFacade::ECurrencyType;

    /// The part of a reward that one flying note or coin carries.
    struct Share {
        ECurrencyType currency;
        double amount;
        EAddCurrencyReason reason;
        ECafe cafe;
    };

    void RunStartUpJob() override { Initialise(); }
    void LoadMoney();
    void LoadSingleBalance();
    void LoadGold();
    static void LoadIdleIncome();
    void Save();
    void OnDeleteSave() { _wasSaveDeleted = true; }

    double& MoneyOf(ECafe cafe);
    /// Answers what was added: less than the amount when the balance has reached the largest number.
    double CreditMoney(ECafe cafe, double amount);
    void LaunchShare(const Share& share, Vec3 screenPoint);
    void LandShare(int id);
    void BeginSpend(ECurrencyType currency, double amount, EDeductCurrencyReason reason, bool sendNow);

    static inline PerRun<std::map<ECafe, double>> _cafeIdleIncome;

    /// The current one at the load. The player's next café becomes current while this one still earns.
    ECafe _cafe = ECafe::NULL_;
    double _gold = 0;
    std::map<ECafe, double> _cafeMoney;
    std::map<int, Share> _sharesInFlight;
    int _nextShareId = 0;
    /// Saving before the load would put empty balances over the player's.
    bool _isLoaded = false;
    bool _wasSaveDeleted = false;

    FIELDS(Component)
};
