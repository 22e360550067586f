#pragma once

#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"
#include "platform/object/Ref.h"

class CafeMenuItem;
class InventoryItemBase;
class TableItem;

/// Which dishes and decor each café offers, and which of them the player owns there. It sets itself up on first use and
/// lives for the whole run.
///
/// Cafés hold copies of their decor, so one EInventoryItem can be several objects.
class InventoryController {
    using ECafe = GameDefines::ECafe;
    using EInventoryItem = GameDefines::EInventoryItem;
    using EInventoryType = GameDefines::EInventoryType;

public:
    using Item = Ref<InventoryItemBase>;
    using Items = std::vector<Item>;

    /// Raised once for each café that newly owns the item.
    static inline PerRun<Event<Item>> _OnItemAddedToInventory;

    // ---- adding and removing

    static void AddToInventory(Item item, ECafe cafe);
    static void AddToAllCafesInventory(Item item);
    static void AddToInventoryFromBundle(const std::vector<EInventoryItem>& items);
    static void UnlockAll();
    /// The café neither owns nor offers this object for the rest of the run. The saved game keeps it.
    static void RemoveFromInventoryDebug(Item item, ECafe cafe);
    static void AddDebugMenu();

    // ---- one item; empty when there is none

    /// Only among what the first café offers.
    static Item GetInventoryItemFromType(EInventoryItem item);
    static Item GetItemInInventory(EInventoryItem item, ECafe cafe);
    /// Owned, or else offered.
    static Item GetInventoryItemData(EInventoryItem item, ECafe cafe);
    static Item GetInventoryItemDataFromAnyCafe(EInventoryItem item);
    static Ref<TableItem> GetDefaultTableData(ECafe cafe);
    /// This very object.
    static bool IsItemInInventory(Item item, ECafe cafe);
    static bool IsItemInAnyInventoryByType(EInventoryItem item);

    // ---- what is owned; no list for a café that owns nothing at all

    static int _pNumCurrentCafeInventoryItems();
    static std::optional<Items> GetAllInventoryItemsOfType(EInventoryType type, ECafe cafe);
    static std::optional<Items> GetAllInventoryMenuItems(ECafe cafe);
    static std::optional<Items> GetAllInventoryTableItems(ECafe cafe);
    static Items GetAllInventoryItemsOfTypeFromAllCafes(EInventoryType type);
    static int GetNumInventoryMenuItems(ECafe cafe);
    static int GetNumAvailableMenuItems(ECafe cafe);
    static Ref<CafeMenuItem> GetRandomMenuItem(ECafe cafe);
    /// The first owned dish that the kitchen cooks.
    static Ref<CafeMenuItem> GetFoodMenuItem(ECafe cafe);
    /// A fraction: callers add value times this to the value.
    static double TotalCollectedMenuItemBuffAmount(GameDefines::EMenuItemBuffType buffType, ECafe cafe);

    // ---- what is locked, less a research result that waits; no list in a scene without research

    static int GetNumLockedItems(EInventoryType type, ECafe cafe);
    static std::optional<Items> GetAllLockedItemsOfType(EInventoryType type, ECafe cafe);
    /// By a happiness road, or by interior design.
    static bool IsPromisedElsewhere(const Item& item);
    /// These leave out what is promised elsewhere.
    static std::optional<Items> GetAllAvailableLockedItemsOfType(EInventoryType type, ECafe cafe);
    static std::optional<Items> GetListOfLockedItems(EInventoryType type, GameDefines::EUnlockType unlockType,
                                                     ECafe cafe);
    static std::optional<Items> GetListOfLockedMenuItems(ECafe cafe);
    static Items GetAllResearchableItems(ECafe cafe);
    static bool IsAllResearchComplete(ECafe cafe);
    /// The numbers of the items that research finds first. Research takes them off the front.
    static std::vector<int>& _pInitFixedResearchItems();

private:
    using ItemTest = std::function<bool(const Item&)>;
    /// Whether another café's copy of an item counts as owning it.
    enum class OwnedAs { ANY_COPY, SAME_OBJECT };

    struct State {
        bool _isSetUp = false;
        std::map<ECafe, Items> _cafeInventory;
        std::map<ECafe, Items> _cafeAvailableItems;
        std::vector<int> _initFixedResearchItems;
    };

    /// The state, set up.
    static State& Current();
    static const Items& Owned(ECafe cafe);
    static const Items& Available(ECafe cafe);
    static std::optional<Items> FindOwned(ECafe cafe, const ItemTest& test);
    static Items FindLocked(ECafe cafe, OwnedAs ownedAs, const ItemTest& test);
    static bool CanListLocked(ECafe cafe);
    /// False when the café owns it already.
    static bool TryAdd(Item item, ECafe cafe);

    static void Init();
    static void Load();
    static void SetStartUnlockedInventoryItems();
    static void ProcessRemoteConfigData();
    static void Save();
    static void OnExitCafe(ECafe cafe);
    static void OnDeleteSave();

    static inline PerRun<State> _state;
};
