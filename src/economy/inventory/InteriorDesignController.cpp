/*
 * Moves the player through one sequence of table styles that all cafés share. The remaining styles
 * come from the remote configuration, while the level and the next and current item come from the
 * saved game. Init loads the saved numbers first, then reads the sequence or waits for it.
 * UnlockNextItem gives a style to the cafés, raises the level and steps on, and GetIncome turns
 * the level into money. All of this sits in one static Progress, which is saved on pause and reset
 * when the save is deleted.
 */
#include "economy/inventory/InteriorDesignController.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>
#include <optional>
#include <utility>

#include "economy/currency/CurrencyController.h"
#include "economy/happiness/HappinessController.h"
#include "economy/inventory/InventoryController.h"
#include "economy/inventory/RemoteItemList.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/InventoryItemBase.h"
#include "online/RemoteConfigFacade.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "screens/ScreenQueries.h"
#include "screens/overlays/progression/ScreenOverlayInventoryReward.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

REGISTER(InteriorDesignController)

using TovixEngine::BaaS::RemoteConfigFacade;

namespace {

/// Every level took one item, so there cannot be more levels than items.
bool IsPossibleDesignLevel(int level) {
    return level >= 0 && level <= std::ssize(TableOf<GameDefines::EInventoryItem>().Members());
}

/// None when it is missing, or cannot be right.
std::optional<int> LoadDesignNumber(const char* key, bool (*isPossible)(int)) {
    // Both range tests used here refuse negative numbers, so this fallback cannot pass for a saved
    // value and ends at the error line.
    constexpr int UNREADABLE = std::numeric_limits<int>::min();
    if (!SaveManager::HasKey(key)) return std::nullopt;
    const int number = TovixEngine::SaveData::SaveDataFacade::GetInt(key, UNREADABLE);
    if (isPossible(number)) return number;
    Log::Error(fmt::format("{} The saved value {} cannot be read", InteriorDesignController::DEBUG_LOG_PREFIX, key));
    return std::nullopt;
}

// Leaves the item untouched when nothing usable is saved, so the NULL_ it started with remains.
void LoadDesignItem(const char* key, GameDefines::EInventoryItem& item) {
    if (const auto number = LoadDesignNumber(key, &RemoteItemList::IsItemNumber))
        item = static_cast<GameDefines::EInventoryItem>(*number);
}

// NULL_ is not written, so after the last style the key keeps its earlier number. _pNextItem
// passes over such an item once it is owned.
void SaveDesignItem(const char* key, GameDefines::EInventoryItem item) {
    if (item != GameDefines::EInventoryItem::NULL_) SaveManager::SaveField(key, static_cast<int>(item));
}

void ShowUnlockedStyle(const InventoryItemBase& item) {
    const Ref<ScreenOverlayInventoryReward> popup = ScreenOverlayInventoryReward::_pInstance();
    if (!popup) return;
    popup->Setup(item._pIcon(), item.GetLocalisedMenuItemName());
    TryShowOverlay<ScreenOverlayInventoryReward>();
}

}  // namespace

void InteriorDesignController::Init() {
    OnApplicationPauseManager::RegisterOnPauseCallBack<&Save>();
    OnApplicationPauseManager::RegisterOnSaveCallBack<&Save>();
    SaveManager::_OnDeleteSave->Remove<&OnDeleteSave>();  // an earlier scene's
    SaveManager::_OnDeleteSave->Add<&OnDeleteSave>();

    // Must come before the configuration is processed, because it decides through _isFirstLoad
    // whether the level is counted from the owned styles.
    Load();
    if (RemoteConfigFacade::_pIsConfigDataReady()) {
        ProcessRemoteConfigData();
    } else {
        RemoteConfigFacade::_OnConfigDataReady->Add<&InteriorDesignController::ProcessRemoteConfigData>(*this);
    }

    Progress& progress = _progress;
    if (progress._items.empty()) {
        progress._nextItem = EInventoryItem::NULL_;
    } else if (progress._nextItem == EInventoryItem::NULL_) {
        progress._nextItem = progress._items.front();
    }
    // A player who has bought nothing yet sits at the basic table.
    if (progress._currentItem == EInventoryItem::NULL_) progress._currentItem = EInventoryItem::TABLE_BASIC;
}

void InteriorDesignController::ProcessRemoteConfigData() {
    const auto sequence = RemoteItemList::Read(CONFIG_SECTION);
    if (!sequence) return;
    Progress& progress = _progress;
    // The exchange clears the flag while reading it, so the level is counted once. The count needs
    // the full sequence, before the owned styles are erased below. With TABLE_BASIC and two more
    // of five styles owned, the level starts at 2.
    if (std::exchange(progress._isFirstLoad, false)) {
        progress._level = static_cast<int>(std::ranges::count_if(*sequence, [](EInventoryItem item) {
            return item != EInventoryItem::TABLE_BASIC && InventoryController::IsItemInAnyInventoryByType(item);
        }));
    }
    progress._items = *sequence;
    std::erase_if(progress._items, &IsInventoryItemOrHappinessReward);
}

void InteriorDesignController::Load() {
    LoadDesignItem(GlobalDefines::SK_INTERIOR_DESIGN_NEXT_ITEM, _progress->_nextItem);
    LoadDesignItem(GlobalDefines::SK_INTERIOR_DESIGN_CURRENT_ITEM, _progress->_currentItem);
    // A level that is missing and one that is out of range are treated alike: both are counted
    // anew from the owned styles.
    if (const auto level = LoadDesignNumber(GlobalDefines::SK_INTERIOR_DESIGN_LEVEL, &IsPossibleDesignLevel)) {
        _progress->_level = *level;
    } else {
        _progress->_isFirstLoad = true;
    }
}

void InteriorDesignController::Save() {
    // Asks _pNextItem instead of storing the field, so an item won elsewhere in the meantime is
    // not saved as the next one.
    SaveDesignItem(GlobalDefines::SK_INTERIOR_DESIGN_NEXT_ITEM, _pNextItem());
    SaveDesignItem(GlobalDefines::SK_INTERIOR_DESIGN_CURRENT_ITEM, _progress->_currentItem);
    SaveManager::SaveField(GlobalDefines::SK_INTERIOR_DESIGN_LEVEL, _progress->_level);
}

void InteriorDesignController::OnDeleteSave() {
    // With Save unregistered, a later pause cannot write this progress into the save that was just
    // deleted.
    OnApplicationPauseManager::UnRegisterOnPauseCallBack<&Save>();
    OnApplicationPauseManager::UnRegisterOnSaveCallBack<&Save>();
    _progress = Progress();
}

GameDefines::EInventoryItem InteriorDesignController::_pNextItem() {
    const Progress& progress = _progress;
    // The stored item stands as long as it can still be bought. Otherwise the first free one in
    // the sequence answers, and the field stays as it is. With A stored but won elsewhere, and B
    // owned, the sequence A, B, C gives C.
    if (progress._nextItem == EInventoryItem::NULL_ || !IsInventoryItemOrHappinessReward(progress._nextItem))
        return progress._nextItem;
    const auto found = std::ranges::find_if_not(progress._items, &IsInventoryItemOrHappinessReward);
    return found != progress._items.end() ? *found : EInventoryItem::NULL_;
}

void InteriorDesignController::UnlockNextItem() {
    // Kept in a local, because once the item is in the inventories _pNextItem would pass over it
    // and name the one after.
    const EInventoryItem next = _pNextItem();
    if (next == EInventoryItem::NULL_) return;
    if (const Ref<InventoryItemBase> item = InventoryController::GetInventoryItemFromType(next)) {
        InventoryController::AddToAllCafesInventory(item);
        ShowUnlockedStyle(*item);
    }

    Progress& progress = _progress;
    ++progress._level;
    std::erase(progress._items, next);
    progress._currentItem = next;
    // The new front may have been won elsewhere since the list was read; _pNextItem checks that
    // when it is asked.
    progress._nextItem = progress._items.empty() ? EInventoryItem::NULL_ : progress._items.front();
    OnApplicationPauseManager::RequestSave();
    _OnUnlockedItem->Raise();
    // Comes after the level has risen, so that a calculation which reads the level gets the new
    // one.
    CurrencyController::SetCafeIdleIncome(GameController::_pCurrentCafe());
}

double InteriorDesignController::GetIncome() {
    const Ref<CafeData> data = GameController::_pCurrentCafeData();
    // A boost of 0.5 at level 4 gives 2. Without data for the café there is no income.
    return data ? data->GetPremiumTableIncomeBoost() * _pLevel() : 0;
}

bool InteriorDesignController::IsAllocatedItem(EInventoryItem item) {
    // Bought styles leave the list in UnlockNextItem, and those owned or promised by a happiness
    // road leave it when the configuration is read.
    return std::ranges::count(_progress->_items, item) > 0;
}

bool InteriorDesignController::IsInventoryItemOrHappinessReward(EInventoryItem item) {
    // Owning the item in a single café is enough.
    return InventoryController::IsItemInAnyInventoryByType(item) || HappinessController::IsRewardItem(item);
}
