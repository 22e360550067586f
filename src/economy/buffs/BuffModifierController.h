#pragma once

#include <initializer_list>
#include <map>
#include <string>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "core/startup/InstantJob.h"
#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class BuffModifier;

/// What raises earnings and speeds: modifiers that are owned for good, and boosts that run as countdowns in one café.
class BuffModifierController final : public WithInstance<BuffModifierController>, public InstantJob {
    using ECafe = GameDefines::ECafe;
    using EBuffModifierType = GameDefines::EBuffModifierType;

public:
    /// Raised for every grant, also of a modifier that is owned already.
    static inline PerRun<Event<EBuffModifierType>> _OnApplyBuffModifier;

    // ---- values, as the remote configuration has tuned them

    Ref<BuffModifier> GetBuffModifier(EBuffModifierType type);
    static Ref<BuffModifier> GetModifier(EBuffModifierType type);
    /// Both are 0 for a type without an asset.
    static double GetBuffMultiplier(EBuffModifierType type);
    static double GetBuffAddition(EBuffModifierType type);

    // ---- owned modifiers

    static bool IsBuffModifierActive(EBuffModifierType type);
    static void AddBuffModifierByType(EBuffModifierType type);
    static void RemoveBuffModifier(EBuffModifierType type);
    static void SetManagementOfflineEarningsCapModLevel(ECafe cafe, int level);

    // ---- timed boosts

    /// The name of the countdown by which a boost runs in a café.
    static std::string GetEventId(ECafe cafe, EBuffModifierType type);
    /// True while the countdown is above zero.
    static bool TryGetEventModifierRemainingTime(const std::string& eventId, float& seconds);
    static void AddToEventModifier(const std::string& eventId, float duration, float max);
    /// Called whenever the café is left, or may have been: its cash boost runs on without the player.
    static void SaveCashBoostAtExit(ECafe cafe);

    // ---- buffed values

    /// Always with the buffs of the current café, whichever is named.
    static double ApplyModifersToCurrencyValue(GameDefines::ERevenueStream valueType, double value, ECafe cafe);
    /// What the player gets for a table's bill: with all buffs, rounded up.
    static double GetPayout(double bill);
    /// What the café earns at this idle income in the first seconds after it was left. Its cash boost counts for as
    /// long as it lasted.
    static double GetEarningsSinceExit(ECafe cafe, double idleIncome, double seconds);
    static double ApplyModifersToOfflineEarningsCap(double seconds, ECafe cafe);

    void OnDestroy() override;

private:
    void RunStartUpJob() override;
    void OnEnterCafe(ECafe cafe);
    void ProcessRemoteConfigData();
    static void Save();
    static void Load();
    static void OnDeleteSave();

    static double BuffInGameEarnings(double value);
    static double BuffOfflineEarnings(double income, double seconds, double boostedSeconds);
    static int OfflineEarningsCapLevel(ECafe cafe);
    static double MultiplierIfOwned(EBuffModifierType type);
    static double SumOfOwnedAdditions(std::initializer_list<EBuffModifierType> types);
    /// That of the café that was entered.
    static bool IsCashBoostRunning();
    static double CashBoostMultiplier();

    static inline PerRun<std::vector<EBuffModifierType>> _activeBuffModifers;
    static inline PerRun<std::map<ECafe, int>> _managementOfflineEarningCapUpgradeModLevel;

    std::vector<Ref<BuffModifier>> _buffModifiers;
    /// Copies of the assets, made on first use. Only these are read and tuned.
    std::vector<Ref<BuffModifier>> _runtimeBuffModifiers;
    /// Empty until a café has been entered.
    std::string _2xCashBoostEventId;

    FIELDS(Component, _buffModifiers)
};
