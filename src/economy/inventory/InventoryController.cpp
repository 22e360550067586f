/*
 * Keeps two lists for each café, the items it offers and the items the player owns there, and
 * answers questions about both. Current builds them on first use, as soon as the cafés' data
 * exists: offers first, then saved ownership, then items unlocked from the start, then the
 * configured research list. Additions run through TryAdd, which refuses a second copy of an item
 * within one café and tells the listeners. The queries filter one of the lists, and FindLocked
 * compares the two. Ownership is saved as one key for each pair of café and item.
 */
#include "economy/inventory/InventoryController.h"

#include <algorithm>
#include <memory>
#include <string>

#include "cafe/CafeController.h"
#include "cafe/decor/FloorItem.h"
#include "cafe/decor/WallPaperItem.h"
#include "cafe/tables/TableItem.h"
#include "core/collections/CollectionExtensions.h"
#include "debug/menu/TovixDebugMenu.h"
#include "debug/menu/TovixDebugMenuManager.h"
#include "economy/currency/CurrencyController.h"
#include "economy/happiness/HappinessController.h"
#include "economy/inventory/InteriorDesignController.h"
#include "economy/inventory/RemoteItemList.h"
#include "economy/inventory/ResearchController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/InventoryItemBase.h"
#include "online/RemoteConfigFacade.h"
#include "persistence/SaveManager.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

using TovixEngine::BaaS::RemoteConfigFacade;

namespace {

using Item = InventoryController::Item;
using Items = InventoryController::Items;

// Relies on the order of EInventoryType, where FOOD must stay the last of the menu types. A decor
// type placed before it would count as a dish.
bool IsMenuItem(const Item& item) { return item->_pInventoryType() <= GameDefines::EInventoryType::FOOD; }

auto IsOfType(GameDefines::EInventoryType type) {
    return [type](const Item& item) { return item->_pInventoryType() == type; };
}

// Goes by item type and not by object, so another café's copy is found as well. The answer is
// empty when there is none.
Item FindItem(const Items& items, GameDefines::EInventoryItem id) {
    const auto found = std::ranges::find(items, id, [](const Item& item) { return item->_pItemType(); });
    return found != items.end() ? *found : Item();
}

// Each item is checked against the list as it grows, so repeats within the source are dropped too
// and the first copy wins. Appending B, a second copy of B, and A to a list that holds A gives A,
// B.
void AppendMissingItems(Items& to, const Items& from) {
    for (const Item& item : from) {
        if (!FindItem(to, item->_pItemType())) to.push_back(item);
    }
}

/// Empty slots of the data are left out, so that no other code has to look for them.
Items ItemsOfferedBy(const CafeData& data) {
    Items items;
    const auto append = [&items](const auto& group) { items.insert(items.end(), group.begin(), group.end()); };
    // The order within each group survives into Available, where GetDefaultTableData takes the
    // first table as the default.
    append(data._pMenuData());
    append(data._pTableData());
    append(data._pFloorData());
    append(data._pWallPaperData());
    append(data._pCarpetData());
    std::erase_if(items, [](const Item& item) { return !item; });
    return items;
}

// The enum texts are part of the saved game: renaming a café or an item would lose what was owned
// under the old key. The item must not be empty.
std::string OwnershipKey(GameDefines::ECafe cafe, const Item& item) {
    return EnumText(cafe) + GlobalDefines::SK_INVENTORY_ITEMS + EnumText(item->_pItemType());
}

// Compares objects. In a scene without a ResearchController no item counts as being researched.
bool IsBeingResearched(const Item& item) {
    return ResearchController::_pExists() && ResearchController::_pInstance()->_pCurrentResearchedItem() == item;
}

// Answers with a shared empty list for an unknown café, so that a query does not insert an entry
// into the map. CanListLocked relies on entries being there only for cafés that were set up.
const Items& ListOfCafe(const std::map<GameDefines::ECafe, Items>& lists, GameDefines::ECafe cafe) {
    static const Items none;
    const auto found = lists.find(cafe);
    return found != lists.end() ? found->second : none;
}

}  // namespace

// ---- set-up and saving

InventoryController::State& InventoryController::Current() {
    // Asked before the cafés' data is there, it answers that there is nothing, and sets itself up later.
    const Ref<GameController> game = GameController::_pInstance();
    if (!_state->_isSetUp && game && !game->_pAllCafeData().empty()) Init();
    return _state;
}

const Items& InventoryController::Owned(ECafe cafe) { return ListOfCafe(Current()._cafeInventory, cafe); }

const Items& InventoryController::Available(ECafe cafe) { return ListOfCafe(Current()._cafeAvailableItems, cafe); }

void InventoryController::Init() {
    // Has to be set before anything else, because the steps below call Available and TryAdd, which
    // come back through Current. With the flag still false, that would start Init again without
    // end.
    _state->_isSetUp = true;
    OnApplicationPauseManager::RegisterOnPauseCallBack<&Save>();
    OnApplicationPauseManager::RegisterOnSaveCallBack<&Save>();
    CafeController::_OnExitCafe->Add<&OnExitCafe>();
    SaveManager::_OnDeleteSave->Add<&OnDeleteSave>();

    for (const ECafe cafe : GlobalDefines::CAFES) {
        const Ref<CafeData> data = GameController::_pInstance()->GetCafeDataFromCafeName(cafe);
        // A café without data gets an empty list and not a missing entry, so CanListLocked still
        // knows it.
        _state->_cafeAvailableItems[cafe] = data ? ItemsOfferedBy(*data) : Items();
    }
    // Load looks just for items that some café offers, so the offers must be in place. The
    // configuration comes last because it leaves out what is already owned.
    Load();
    SetStartUnlockedInventoryItems();
    if (RemoteConfigFacade::_pIsConfigDataReady()) {
        ProcessRemoteConfigData();
    } else {
        RemoteConfigFacade::_OnConfigDataReady->Add<&ProcessRemoteConfigData>();
    }
}

void InventoryController::Load() {
    // A café can own what only another one offers.
    Items candidates;
    // Of a style that several cafés offer, the first café's copy becomes the candidate. After
    // loading, a café can therefore own an object that differs from the one it offers, which is
    // the difference that OwnedAs makes.
    for (const ECafe cafe : GlobalDefines::CAFES) AppendMissingItems(candidates, Available(cafe));
    for (const ECafe cafe : GlobalDefines::CAFES) {
        for (const Item& item : candidates) {
            // The presence of the key is what counts; its value is not read.
            if (SaveManager::HasKey(OwnershipKey(cafe, item))) TryAdd(item, cafe);
        }
    }
}

void InventoryController::SetStartUnlockedInventoryItems() {
    for (const ECafe cafe : GlobalDefines::CAFES) {
        for (const Item& item : Available(cafe)) {
            // TryAdd requests no save, unlike AddToInventory, and refuses what Load has already
            // brought.
            if (item->_pIsStartUnlocked()) TryAdd(item, cafe);
        }
    }
}

void InventoryController::ProcessRemoteConfigData() {
    const auto items = RemoteItemList::Read("InitResearchItems");
    if (!items) return;
    std::vector<int> numbers;
    for (const EInventoryItem item : *items) {
        // Research compares just the front number with what a café can still find, so an owned
        // item at the front could hold up those behind it.
        if (!IsItemInAnyInventoryByType(item)) numbers.push_back(static_cast<int>(item));
    }
    _state->_initFixedResearchItems = numbers;
}

// Uses _state directly and not Current, so that saving does not start the set-up. Keys are written
// for owned items and none are deleted, which is why an item removed for debugging is back after
// the next load.
void InventoryController::Save() {
    for (const auto& [cafe, items] : _state->_cafeInventory) {
        for (const Item& item : items) SaveManager::SaveField(OwnershipKey(cafe, item), true);
    }
}

void InventoryController::OnExitCafe(ECafe /*cafe*/) { Save(); }

// The fresh State is not set up, so the next query runs Init again, which adds these two handlers
// anew. Without the removal they would be there twice.
void InventoryController::OnDeleteSave() {
    CafeController::_OnExitCafe->Remove<&OnExitCafe>();
    SaveManager::_OnDeleteSave->Remove<&OnDeleteSave>();
    _state = State();
}

// ---- adding and removing

bool InventoryController::TryAdd(Item item, ECafe cafe) {
    Items& owned = Current()._cafeInventory[cafe];
    if (FindItem(owned, item->_pItemType())) return false;
    owned.push_back(item);
    _OnItemAddedToInventory->Raise(item);
    if (CurrencyController::_pExists()) CurrencyController::_pInstance()->OnItemAcquired(item);
    return true;
}

void InventoryController::AddToInventory(Item item, ECafe cafe) {
    // An empty item is ignored, which lets callers pass on a lookup that found nothing. A save is
    // requested only when the café did not own the item yet.
    if (item && TryAdd(item, cafe)) OnApplicationPauseManager::RequestSave();
}

void InventoryController::AddToAllCafesInventory(Item item) {
    // Every café receives the same object, even where it offers a copy of its own.
    for (const ECafe cafe : GlobalDefines::CAFES) AddToInventory(item, cafe);
}

void InventoryController::AddToInventoryFromBundle(const std::vector<EInventoryItem>& items) {
    for (const EInventoryItem item : items) {
        if (item != EInventoryItem::NULL_) AddToAllCafesInventory(GetInventoryItemFromType(item));
    }
}

void InventoryController::UnlockAll() {
    for (const ECafe cafe : GlobalDefines::CAFES) {
        for (const Item& item : Available(cafe)) AddToInventory(item, cafe);
    }
}

void InventoryController::RemoveFromInventoryDebug(Item item, ECafe cafe) {
    // Erases this object alone, so another café's copy of the same item stays. The check for the
    // café comes first because at throws on a missing key.
    for (std::map<ECafe, Items>* lists : {&Current()._cafeInventory, &Current()._cafeAvailableItems}) {
        if (lists->contains(cafe)) std::erase(lists->at(cafe), item);
    }
}

void InventoryController::AddDebugMenu() {
    const auto page = std::make_shared<TovixDebugMenu>("INVENTORY");
    page->AddButton("UNLOCK ALL", &UnlockAll);
    TovixDebugMenuManager::RegisterRootDebugMenu(page);
}

// ---- one item

Item InventoryController::GetInventoryItemFromType(EInventoryItem item) {
    return FindItem(Available(GlobalDefines::CAFES.front()), item);
}

Item InventoryController::GetItemInInventory(EInventoryItem item, ECafe cafe) { return FindItem(Owned(cafe), item); }

Item InventoryController::GetInventoryItemData(EInventoryItem item, ECafe cafe) {
    const Item owned = GetItemInInventory(item, cafe);
    return owned ? owned : FindItem(Available(cafe), item);
}

// Cafés are asked in the order of CAFES, and within each one the owned copy goes before the
// offered one.
Item InventoryController::GetInventoryItemDataFromAnyCafe(EInventoryItem item) {
    for (const ECafe cafe : GlobalDefines::CAFES) {
        if (const Item found = GetInventoryItemData(item, cafe)) return found;
    }
    return {};
}

Ref<TableItem> InventoryController::GetDefaultTableData(ECafe cafe) {
    const Items tables = CollectionExtensions::FindAll(Available(cafe), IsOfType(EInventoryType::TABLE));
    return CollectionExtensions::First(tables).As<TableItem>();
}

bool InventoryController::IsItemInInventory(Item item, ECafe cafe) {
    return CollectionExtensions::Contains(Owned(cafe), item);
}

bool InventoryController::IsItemInAnyInventoryByType(EInventoryItem item) {
    return std::ranges::any_of(GlobalDefines::CAFES,
                               [item](ECafe cafe) { return bool(GetItemInInventory(item, cafe)); });
}

// ---- what is owned

int InventoryController::_pNumCurrentCafeInventoryItems() {
    return static_cast<int>(Owned(GameController::_pCurrentCafe()).size());
}

std::optional<Items> InventoryController::FindOwned(ECafe cafe, const ItemTest& test) {
    // A café that owns one wallpaper and no table answers a question for tables with an empty
    // list; one that owns nothing answers with none.
    if (Owned(cafe).empty()) return std::nullopt;
    return CollectionExtensions::FindAll(Owned(cafe), test);
}

std::optional<Items> InventoryController::GetAllInventoryItemsOfType(EInventoryType type, ECafe cafe) {
    return FindOwned(cafe, IsOfType(type));
}

std::optional<Items> InventoryController::GetAllInventoryMenuItems(ECafe cafe) { return FindOwned(cafe, IsMenuItem); }

std::optional<Items> InventoryController::GetAllInventoryTableItems(ECafe cafe) {
    return GetAllInventoryItemsOfType(EInventoryType::TABLE, cafe);
}

// A style owned in three cafés appears once, as the copy of the first of them.
Items InventoryController::GetAllInventoryItemsOfTypeFromAllCafes(EInventoryType type) {
    Items items;
    for (const ECafe cafe : GlobalDefines::CAFES)
        AppendMissingItems(items, CollectionExtensions::FindAll(Owned(cafe), IsOfType(type)));
    return items;
}

int InventoryController::GetNumInventoryMenuItems(ECafe cafe) {
    return static_cast<int>(std::ranges::count_if(Owned(cafe), IsMenuItem));
}

int InventoryController::GetNumAvailableMenuItems(ECafe cafe) {
    return static_cast<int>(std::ranges::count_if(Available(cafe), IsMenuItem));
}

Ref<CafeMenuItem> InventoryController::GetRandomMenuItem(ECafe cafe) {
    return CollectionExtensions::GetRandom(CollectionExtensions::FindAll(Owned(cafe), IsMenuItem)).As<CafeMenuItem>();
}

Ref<CafeMenuItem> InventoryController::GetFoodMenuItem(ECafe cafe) {
    for (const Item& item : Owned(cafe)) {
        const Ref<CafeMenuItem> dish = item.As<CafeMenuItem>();
        // Tests the dish's own menu type, not its inventory type as IsMenuItem does. The owned
        // list holds decor too, so the cast is checked first.
        if (dish && dish->_pMenuType() == GameDefines::EMenuItemType::FOOD) return dish;
    }
    return {};
}

// The amounts add up and do not multiply: dishes with 0.1, 0.1 and 0.05 of the same buff give
// 0.25.
double InventoryController::TotalCollectedMenuItemBuffAmount(GameDefines::EMenuItemBuffType buffType, ECafe cafe) {
    double total = 0;
    for (const Item& item : Owned(cafe)) {
        if (!IsMenuItem(item)) continue;
        const Ref<CafeMenuItem> dish = item.As<CafeMenuItem>();
        if (dish && dish->_pBuffType() == buffType) total += dish->_pBuffAmount();
    }
    return total;
}

// ---- what is locked

Items InventoryController::FindLocked(ECafe cafe, OwnedAs ownedAs, const ItemTest& test) {
    return CollectionExtensions::FindAll(Available(cafe), [&](const Item& item) {
        if (!test(item) || IsBeingResearched(item)) return false;
        const Item owned = GetItemInInventory(item->_pItemType(), cafe);
        return ownedAs == OwnedAs::ANY_COPY ? !owned : owned != item;
    });
}

// Lists that leave such items out keep research from giving away what a happiness road or the
// design sequence still has to give.
bool InventoryController::IsPromisedElsewhere(const Item& item) {
    return HappinessController::IsRewardItem(item->_pItemType()) ||
           InteriorDesignController::IsAllocatedItem(item->_pItemType());
}

// Before the set-up has run there are no entries, so the answer is false even in a scene with
// research.
bool InventoryController::CanListLocked(ECafe cafe) {
    return ResearchController::_pExists() && Current()._cafeAvailableItems.contains(cafe);
}

// Needs no ResearchController and, unlike FindLocked, still counts the item that research has
// found. With five offered, two owned and one waiting to be collected, this gives 3 where
// GetAllLockedItemsOfType lists two.
int InventoryController::GetNumLockedItems(EInventoryType type, ECafe cafe) {
    return static_cast<int>(std::ranges::count_if(Available(cafe), [&](const Item& item) {
        return item->_pInventoryType() == type && !GetItemInInventory(item->_pItemType(), cafe);
    }));
}

std::optional<Items> InventoryController::GetAllLockedItemsOfType(EInventoryType type, ECafe cafe) {
    if (!CanListLocked(cafe)) return std::nullopt;
    return FindLocked(cafe, OwnedAs::ANY_COPY, IsOfType(type));
}

std::optional<Items> InventoryController::GetAllAvailableLockedItemsOfType(EInventoryType type, ECafe cafe) {
    if (!CanListLocked(cafe)) return std::nullopt;
    return FindLocked(cafe, OwnedAs::SAME_OBJECT, [type](const Item& item) {
        return item->_pInventoryType() == type && !IsPromisedElsewhere(item);
    });
}

std::optional<Items> InventoryController::GetListOfLockedItems(EInventoryType type, GameDefines::EUnlockType unlockType,
                                                               ECafe cafe) {
    // Asks only for research, so an unknown café gets an empty list here and not none.
    if (!ResearchController::_pExists()) return std::nullopt;
    return FindLocked(cafe, OwnedAs::ANY_COPY, [=](const Item& item) {
        return item->_pInventoryType() == type && item->_pUnlockType() == unlockType && !IsPromisedElsewhere(item);
    });
}

std::optional<Items> InventoryController::GetListOfLockedMenuItems(ECafe cafe) {
    if (!CanListLocked(cafe)) return std::nullopt;
    return FindLocked(cafe, OwnedAs::SAME_OBJECT, [](const Item& item) {
        return IsMenuItem(item) && !HappinessController::IsRewardItem(item->_pItemType());
    });
}

Items InventoryController::GetAllResearchableItems(ECafe cafe) {
    return FindLocked(cafe, OwnedAs::ANY_COPY, [](const Item& item) {
        const GameDefines::EUnlockType unlockType = item->_pUnlockType();
        // Works by exclusion: a new unlock type counts as researchable until it is named here.
        return unlockType != GameDefines::EUnlockType::AD && unlockType != GameDefines::EUnlockType::CURRENCY &&
               !IsPromisedElsewhere(item);
    });
}

// Already true while the last result still waits to be collected, because FindLocked leaves it
// out. ResearchController::IsResearchOver adds the test for that.
bool InventoryController::IsAllResearchComplete(ECafe cafe) { return GetAllResearchableItems(cafe).empty(); }

// Hands out the live list, from which ResearchController erases. It is not saved, but built again
// from the configuration, less the items owned by then.
std::vector<int>& InventoryController::_pInitFixedResearchItems() { return Current()._initFixedResearchItems; }
