#pragma once

#include <string>
#include <string_view>

#include "core/singletons/TovixMonoSingleton.h"
#include "gamedata/GameDefines.h"
#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"

class CafeMenuItem;
class InventoryItemBase;

/// Wins items of the current café by waiting: a countdown runs, also while the game is closed; then one locked item is
/// chosen, and waits until the player collects it.
///
/// Energy and its cooldown are only shown. They never limit research.
class ResearchController final : public TovixMonoSingleton<ResearchController> {
    using ECafe = GameDefines::ECafe;
    using EInventoryType = GameDefines::EInventoryType;

public:
    MEMBER_ENUM(EResearchState, RESEARCHING, WAITING, COMPLETE)

    static constexpr std::string_view EVENT_ID_SUFFIX = "RESEARCH";
    static constexpr std::string_view EVENT_COOLDOWN_SUFFIX = "RESEARCH_COOLDOWN";

    /// Not raised when a result has been chosen.
    static inline PerRun<Event<EResearchState>> _OnStateChanged;
    static inline PerRun<Event<>> _OnMenuItemCollected;
    static inline PerRun<Event<Ref<InventoryItemBase>>> _OnResearchedItemCollected;
    static inline PerRun<Event<>> _OnCompleteCooldown;

    // ---- research

    EResearchState _pResearchState() const { return _researchState; }
    /// The result that waits to be collected.
    Ref<InventoryItemBase> _pCurrentResearchedItem() const { return _currentResearchedItem; }
    bool TryGetResearchedMenuItem(Ref<CafeMenuItem>& item) const;
    /// True as soon as the last item has been chosen.
    static bool _pIsAllResearchComplete() { return _isAllResearchComplete; }
    /// Nothing is left to find in this café, and no result waits to be collected.
    static bool IsResearchOver();
    static bool IsAllMenuResearchComplete();
    float GetRemainingResearchTime() const;
    float GetRemainingResearchTimeNormalised() const;

    void StartResearch();
    /// The caller has taken the gold or shown the advert.
    void InstantResearch() { CompleteResearch(); }
    /// A dish goes to the current café, decor to all of them.
    bool TryCollectResearchedItem(Ref<InventoryItemBase>& item);
    /// Gives a random locked dish, for rewards. A running research goes on while it can find anything. Empty when no
    /// dish is left.
    Ref<CafeMenuItem> ResearchFoodItemImmediately();
    void SaveTileCurrentMenuItem(GameDefines::EInventoryItem item, ECafe cafe, int tileIndex);

    // ---- energy

    int _pCurrentNumResearches() const { return _currentNumEnergy; }
    int _pMaxNumResearches() const;
    void GetNumCurrentAndMaxEnergy(int& current, int& maximum) const;
    float GetRemainingRechargeTime() const;
    float GetRemainingRechargeTimeNormalised() const;
    /// By what one advert is worth.
    void ReduceRechargeTime();
    /// With the seconds left on the cooldown, which are 0 or fewer once it has run out.
    void CompleteRecharge(float remainingTime);

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    void Load();
    void Init();
    void Save();
    void SetNotifications();
    void OnEnterCafe(ECafe /*cafe*/) { CheckWhatIsLeft(); }
    void OnExitCafe(ECafe /*cafe*/) { Save(); }
    void OnDeleteSave() { _wasSaveDeleted = true; }

    void SwitchState(EResearchState state);
    void CompleteResearch();
    bool TryResearchInitFixedItem();
    EInventoryType DrawCategory() const;
    bool IsAllUnlocked(EInventoryType type) const;
    void ResearchItem(EInventoryType type);
    void FinaliseResearch(Ref<InventoryItemBase> item);
    void UpdateIsAllResearchComplete();
    void CheckWhatIsLeft();
    void StartRecharge(float seconds);

    static inline PerRun<bool> _isAllResearchComplete;

    /// The current one when the scene was loaded.
    ECafe _cafe = ECafe::NULL_;
    EResearchState _researchState = EResearchState::WAITING;
    std::string _researchEventId;
    std::string _rechargeEventId;
    int _currentNumEnergy = 0;
    Ref<InventoryItemBase> _currentResearchedItem;
    bool _wasSaveDeleted = false;

    FIELDS(TovixMonoSingleton<ResearchController>)
};
