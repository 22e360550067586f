/*
 * Runs research in the current café: a timer counts down, an item is drawn, and it waits in
 * _currentResearchedItem until the player collects it. OnCreate loads a waiting result, from which
 * Init derives the state. OnUpdate watches the timer and calls CompleteResearch, which tries the
 * configured items before a weighted draw. TryCollectResearchedItem hands the result to
 * InventoryController and frees the place for the next one. Both the research and the energy
 * recharge keep their time in TimedEventController, under ids made from the café's name.
 */
#include "economy/inventory/ResearchController.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "cafe/CafeController.h"
#include "core/collections/CollectionExtensions.h"
#include "core/collections/RandomWeightedOnProbability.h"
#include "core/helpers/DeveloperKeys.h"
#include "economy/currency/CurrencyController.h"
#include "economy/inventory/InventoryController.h"
#include "economy/offers/LaplandCafeController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/base/Maths.h"
#include "platform/object/Registration.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "services/notifications/PushNotificationsManager.h"

REGISTER(ResearchController)

namespace {

constexpr int ENDLESS_ENERGY = 999;

float SecondsLeftOn(const std::string& eventId) {
    // Starts at 0 for the case that no time is found, and a time below 0 is cut off, so callers
    // need not tell a missing timer from a finished one.
    float seconds = 0;
    TimedEventController::TryGetEventTime(eventId, seconds);
    return std::max(seconds, 0.0f);
}

float ShareLeftOn(const std::string& eventId, float wholeSeconds) {
    // With 30 of 120 seconds left the share is 0.25. A length of 0 gives 0 and no division.
    return wholeSeconds > 0 ? SecondsLeftOn(eventId) / wholeSeconds : 0;
}

/// All cafés share their styles: one that still waits to be collected in another is as good as owned.
bool WaitsElsewhere(const Ref<InventoryItemBase>& item, GameDefines::ECafe cafe) {
    // The results of other cafés are read from their saved keys, in the same enum text that Save
    // writes. A closed café is passed over, so a result left there holds nothing back.
    return std::ranges::any_of(GlobalDefines::CAFES, [&](GameDefines::ECafe other) {
        const std::string key = EnumText(other) + GlobalDefines::SK_CURRENT_RESEARCHED_ITEM;
        return other != cafe && !LaplandCafeController::IsClosed(other) && SaveManager::HasKey(key) &&
               SaveManager::LoadField<std::string>(key) == EnumText(item->_pItemType());
    });
}

InventoryController::Items DrawableItems(GameDefines::EInventoryType type, GameDefines::ECafe cafe) {
    // Only items with the GACHA unlock type can be drawn. A missing list becomes an empty one,
    // which IsAllUnlocked takes as nothing left.
    auto items = InventoryController::GetListOfLockedItems(type, GameDefines::EUnlockType::GACHA, cafe)
                     .value_or(InventoryController::Items());
    std::erase_if(items, [cafe](const Ref<InventoryItemBase>& item) { return WaitsElsewhere(item, cafe); });
    return items;
}

// Takes dishes of any unlock type, unlike DrawableItems.
InventoryController::Items LockedDishes() {
    return InventoryController::GetListOfLockedMenuItems(GameController::_pCurrentCafe())
        .value_or(InventoryController::Items());
}

}  // namespace

void ResearchController::OnCreate() {
    TovixMonoSingleton::OnCreate();
    _cafe = GameController::_pCurrentCafe();
    // Without a café there is nothing to load or save, so no callback is registered either.
    if (_cafe == ECafe::NULL_) return;
    OnApplicationPauseManager::RegisterOnPauseCallBack<&ResearchController::Save>(*this);
    OnApplicationPauseManager::RegisterOnPauseCallBack<&ResearchController::SetNotifications>(*this);
    OnApplicationPauseManager::RegisterOnSaveCallBack<&ResearchController::Save>(*this);
    CafeController::_OnExitCafe->Add<&ResearchController::OnExitCafe>(*this);
    CafeController::_OnEnterCafe->Add<&ResearchController::OnEnterCafe>(*this);
    SaveManager::_OnDeleteSave->Add<&ResearchController::OnDeleteSave>(*this);
    // Init treats a loaded result as finished research, so Load has to come first.
    Load();
    Init();
}

// The callbacks are bound to this object and must not be called once it is gone.
void ResearchController::OnDestroy() {
    OnApplicationPauseManager::UnRegisterOnPauseCallBack<&ResearchController::Save>(*this);
    OnApplicationPauseManager::UnRegisterOnPauseCallBack<&ResearchController::SetNotifications>(*this);
    OnApplicationPauseManager::UnRegisterOnSaveCallBack<&ResearchController::Save>(*this);
    TovixMonoSingleton::OnDestroy();
}

void ResearchController::Load() {
    _currentNumEnergy = ENDLESS_ENERGY;
    const std::string key = EnumText(_cafe) + GlobalDefines::SK_CURRENT_RESEARCHED_ITEM;
    if (!SaveManager::HasKey(key)) return;
    if (const auto item = EnumFromText<GameDefines::EInventoryItem>(SaveManager::LoadField<std::string>(key)))
        _currentResearchedItem = InventoryController::GetInventoryItemData(*item, _cafe);
    // A result stays in the saved game until it is collected, so that a crash cannot lose it.
    if (_currentResearchedItem) return;
    // Reached when the text is no item's name or the café does not know the item. If the key
    // stayed, WaitsElsewhere could match it and hold that item back in another café.
    Log::Warning(fmt::format("[ResearchController] The saved value {} names no item of the café", key));
    SaveManager::DeleteKey(key);
    SaveManager::SaveAll();
}

void ResearchController::Init() {
    _researchEventId = EnumText(_cafe).append(EVENT_ID_SUFFIX);
    _rechargeEventId = EnumText(_cafe).append(EVENT_COOLDOWN_SUFFIX);
    // A waiting result goes before any timer. A timer that has run out but is still listed gives
    // RESEARCHING, and the next OnUpdate completes it.
    if (_currentResearchedItem) {
        SwitchState(EResearchState::COMPLETE);
    } else {
        SwitchState(TimedEventController::HasEventId(_researchEventId) ? EResearchState::RESEARCHING
                                                                       : EResearchState::WAITING);
    }
    // A recharge that is already under way keeps its time when the café is entered again.
    if (!TimedEventController::HasEventId(_rechargeEventId))
        StartRecharge(GameController::_pGameData()->_pEnergyRechargeTime());
    UpdateIsAllResearchComplete();
}

void ResearchController::Save() {
    // Keeps a pause or an exit after the deletion from writing the old progress back.
    if (_wasSaveDeleted) return;
    SaveManager::SaveField(EnumText(_cafe) + GlobalDefines::SK_CURRENT_NUM_RESEARCHES, _currentNumEnergy);
    const std::string resultKey = EnumText(_cafe) + GlobalDefines::SK_CURRENT_RESEARCHED_ITEM;
    if (_currentResearchedItem) {
        SaveManager::SaveField(resultKey, EnumText(_currentResearchedItem->_pItemType()));
    } else {
        // A key left behind would make Load offer a collected item again, and would make
        // WaitsElsewhere hold it back in the other cafés.
        SaveManager::DeleteKey(resultKey);
    }
}

void ResearchController::SetNotifications() {
    const float seconds = GetRemainingResearchTime();
    // Finished research and no research both give 0 seconds, and then no notification is set.
    if (seconds > 0) PushNotificationsManager::SetResearchCompleteNotification(seconds);
}

void ResearchController::OnUpdate() {
    TovixMonoSingleton::OnUpdate();
    float secondsLeft = 0;
    // The success of the call has to be tested as well: secondsLeft starts at 0, so a missing
    // timer would otherwise look like one that has run out.
    const bool hasRunOut = TimedEventController::TryGetEventTime(_researchEventId, secondsLeft) && secondsLeft <= 0;
    if (hasRunOut || IsDeveloperKeyPressed("R")) CompleteResearch();
}

// ---- research

void ResearchController::SwitchState(EResearchState state) {
    _researchState = state;
    // Written once, when the first research starts and not when it ends.
    if (state == EResearchState::RESEARCHING && !SaveManager::HasKey(GlobalDefines::SK_HAS_DONE_RESEARCH))
        SaveManager::SaveField(GlobalDefines::SK_HAS_DONE_RESEARCH, true);
    _OnStateChanged->Raise(state);
}

void ResearchController::StartResearch() {
    // The timer exists before the state changes, so a listener that asks for the remaining time
    // finds it.
    TimedEventController::AddEventTimer(_researchEventId, GameController::_pGameData()->_pResearchTime());
    OnApplicationPauseManager::RequestSave();
    SwitchState(EResearchState::RESEARCHING);
}

void ResearchController::CompleteResearch() {
    // Goes first, since OnUpdate would otherwise find the same timer run out in the next frame and
    // draw again.
    TimedEventController::RemoveEventTimer(_researchEventId);
    if (!TryResearchInitFixedItem()) ResearchItem(DrawCategory());
    // Nothing could be drawn, and there is no countdown to wait for any more.
    if (_researchState == EResearchState::RESEARCHING)
        SwitchState(_currentResearchedItem ? EResearchState::COMPLETE : EResearchState::WAITING);
    UpdateIsAllResearchComplete();
    // Written at once, because this key is what other cafés read to see that the item is taken.
    Save();
    OnApplicationPauseManager::RequestSave();
}

// Only the front number is compared, so the configured order is kept strictly. With 12 and 30 in
// the list and 12 not researchable in this café, 30 is not given either; the list stays as it is
// and the weighted draw takes over.
bool ResearchController::TryResearchInitFixedItem() {
    std::vector<int>& fixedItems = InventoryController::_pInitFixedResearchItems();
    if (fixedItems.empty()) return false;
    for (const Ref<InventoryItemBase>& item : InventoryController::GetAllResearchableItems(_cafe)) {
        if (static_cast<int>(item->_pItemType()) != fixedItems.front()) continue;
        FinaliseResearch(item);
        fixedItems.erase(fixedItems.begin());
        return true;
    }
    return false;
}

GameDefines::EInventoryType ResearchController::DrawCategory() const {
    const Ref<GameData> data = GameController::_pGameData();
    const std::pair<EInventoryType, double> chances[] = {
        {EInventoryType::FOOD, data->_pFoodChance()},     {EInventoryType::DRINK, data->_pDrinkChance()},
        {EInventoryType::CARPET, data->_pCarpetChance()}, {EInventoryType::FLOOR, data->_pFloorChance()},
        {EInventoryType::TABLE, data->_pTableChance()},   {EInventoryType::WALLPAPER, data->_pWallpaperChance()}};
    RandomWeightedOnProbability<EInventoryType> weightedResearchItems;
    for (const auto& [type, chance] : chances) {
        // A category with nothing left is not entered, so its chance cannot be drawn in vain. When
        // all are used up, ResearchItem finds no item for whatever type comes back, and the state
        // stays RESEARCHING for CompleteResearch to resolve.
        if (!IsAllUnlocked(type)) weightedResearchItems.AddEntry(type, chance);
    }
    return weightedResearchItems.GetRandom();
}

bool ResearchController::IsAllUnlocked(EInventoryType type) const { return DrawableItems(type, _cafe).empty(); }

void ResearchController::ResearchItem(EInventoryType type) {
    if (const Ref<InventoryItemBase> item = CollectionExtensions::GetRandom(DrawableItems(type, _cafe)))
        FinaliseResearch(item);
}

void ResearchController::FinaliseResearch(Ref<InventoryItemBase> item) {
    _currentResearchedItem = item;
    // Sets the field without SwitchState, so _OnStateChanged is not raised here, and
    // CompleteResearch then skips its own switch.
    _researchState = EResearchState::COMPLETE;
    _currentNumEnergy = std::max(_currentNumEnergy, 0);
    // CurrencyController is told when the item is found, before it is collected.
    if (CurrencyController::_pExists()) CurrencyController::_pInstance()->OnItemAcquired(item);
}

void ResearchController::UpdateIsAllResearchComplete() {
    const auto waitsElsewhere = [this](const Ref<InventoryItemBase>& item) { return WaitsElsewhere(item, _cafe); };
    // Research also counts as complete when everything left already waits as a result in other
    // cafés. With two carpets left here and both waiting elsewhere, there is nothing to start for.
    _isAllResearchComplete = InventoryController::IsAllResearchComplete(_cafe) ||
                             std::ranges::all_of(InventoryController::GetAllResearchableItems(_cafe), waitsElsewhere);
}

// A reward, or research in another café, may have taken the last item from under a research that is running.
void ResearchController::CheckWhatIsLeft() {
    UpdateIsAllResearchComplete();
    if (!_pIsAllResearchComplete() || _researchState != EResearchState::RESEARCHING) return;
    // Otherwise the timer would run on and OnUpdate would complete research that has nothing to
    // draw.
    TimedEventController::RemoveEventTimer(_researchEventId);
    SwitchState(EResearchState::WAITING);
}

bool ResearchController::IsResearchOver() {
    // The second test keeps this false while the last result still waits, although the inventory
    // already counts research as complete then.
    return _pIsAllResearchComplete() && !(_pExists() && _pInstance()->_currentResearchedItem);
}

bool ResearchController::TryCollectResearchedItem(Ref<InventoryItemBase>& item) {
    // Set before the test, so the caller's item is empty whenever the answer is false.
    item = _currentResearchedItem;
    if (!item) return false;
    // A dish joins the menu of this café alone, while a style goes to all cafés.
    if (item->_pInventoryType() == EInventoryType::DRINK || item->_pInventoryType() == EInventoryType::FOOD) {
        InventoryController::AddToInventory(item, _cafe);
        _OnMenuItemCollected->Raise();
    } else {
        InventoryController::AddToAllCafesInventory(item);
    }
    _OnResearchedItemCollected->Raise(item);
    // Cleared after the collected event and before the switch, so listeners to the new state find
    // the place free. Save then sees no result and deletes its key.
    _currentResearchedItem = nullptr;
    SwitchState(EResearchState::WAITING);
    Save();
    return true;
}

// Gives a dish straight into the inventory, without timer, energy or a wait for collection. It may
// be the last item a running research could have found, hence the check at the end.
Ref<CafeMenuItem> ResearchController::ResearchFoodItemImmediately() {
    const Ref<InventoryItemBase> item = CollectionExtensions::GetRandom(LockedDishes());
    if (!item) return {};
    InventoryController::AddToInventory(item, _cafe);
    _OnMenuItemCollected->Raise();
    _OnResearchedItemCollected->Raise(item);
    CheckWhatIsLeft();
    return item.As<CafeMenuItem>();
}

bool ResearchController::IsAllMenuResearchComplete() { return LockedDishes().empty(); }

bool ResearchController::TryGetResearchedMenuItem(Ref<CafeMenuItem>& item) const {
    // Decor is no CafeMenuItem, so a waiting style gives false. The result stays where it is and
    // still has to be collected.
    item = _currentResearchedItem.As<CafeMenuItem>();
    return static_cast<bool>(item);
}

float ResearchController::GetRemainingResearchTime() const { return SecondsLeftOn(_researchEventId); }

float ResearchController::GetRemainingResearchTimeNormalised() const {
    return ShareLeftOn(_researchEventId, GameController::_pGameData()->_pResearchTime());
}

void ResearchController::SaveTileCurrentMenuItem(GameDefines::EInventoryItem item, ECafe cafe, int tileIndex) {
    // One key for each tile of each café, holding the item's enum text, so renaming an item would
    // orphan the saved value.
    SaveManager::SaveField(fmt::format("{}{}_TCMI", EnumText(cafe), tileIndex), EnumText(item));
}

// ---- energy

int ResearchController::_pMaxNumResearches() const { return GameController::_pGameData()->_pMaxNumEnergy(); }

void ResearchController::GetNumCurrentAndMaxEnergy(int& current, int& maximum) const {
    current = _currentNumEnergy;
    maximum = _pMaxNumResearches();
}

float ResearchController::GetRemainingRechargeTime() const { return SecondsLeftOn(_rechargeEventId); }

float ResearchController::GetRemainingRechargeTimeNormalised() const {
    return ShareLeftOn(_rechargeEventId, GameController::_pGameData()->_pEnergyRechargeTime());
}

void ResearchController::StartRecharge(float seconds) {
    TimedEventController::AddEventTimer(_rechargeEventId, seconds);
}

void ResearchController::ReduceRechargeTime() {
    // Unless a recharge is running there is nothing to shorten, and no save is requested.
    if (!TimedEventController::IsTimedEventActive(_rechargeEventId)) return;
    TimedEventController::ReduceEventTime(_rechargeEventId, GameController::_pGameData()->_pEnergyRechargeTimeSkipAd(),
                                          0);
    OnApplicationPauseManager::RequestSave();
}

// Credits every period that ended while nobody looked, and starts the next one with the time
// already spent in it. With a period of 600 and a remaining time of -1500, 2.5 periods round up to
// 3 energy, since the period that had just ended counts too. The next timer then gets 600 - 300 =
// 300 seconds.
void ResearchController::CompleteRecharge(float remainingTime) {
    constexpr float JUST_RUN_OUT = 0.01f;
    TimedEventController::RemoveEventTimer(_rechargeEventId);
    // The lower limit keeps a configured time of 0 out of the division and the fmod below.
    const float period = std::max(GameController::_pGameData()->_pEnergyRechargeTime(), JUST_RUN_OUT);
    // A remaining time of exactly 0 would round up to no energy at all, although a period has
    // ended; 0.01 makes it one.
    const float overdue = remainingTime == 0 ? JUST_RUN_OUT : std::abs(remainingTime);
    // The cast stays within the range of int even after a very long absence, and the maximum is
    // applied afterwards.
    const int energy = SaturatingCast<int>(static_cast<float>(_currentNumEnergy) + std::ceil(overdue / period));
    _currentNumEnergy = std::max(std::min(energy, _pMaxNumResearches()), 0);
    StartRecharge(period - std::fmod(overdue, period));
    _OnCompleteCooldown->Raise();
}
