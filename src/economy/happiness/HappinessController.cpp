/*
 * Watches guests from their order to their payment, turns their mood into happiness, and moves the
 * current café along its road. Events from the tables fill and empty the map of watched guests,
 * and a payment scores each guest through _pDeltaHappiness, which changes the current café's
 * record. CheckForLevelUp derives from that record whether the stage is full, and TriggerLevelUp
 * starts the next one. The records belong to the controller and are carried over by the saved
 * game, while the café that waits to be unlocked is static and outlives it.
 */
#include "economy/happiness/HappinessController.h"

#include <fmt/format.h>

#include <algorithm>

#include "cafe/CafeController.h"
#include "cafe/people/Customer.h"
#include "cafe/tables/Tile.h"
#include "economy/happiness/HappinessCafeData.h"
#include "gamedata/FeatureController.h"
#include "gamedata/GlobalDefines.h"
#include "online/RemoteConfigFacade.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "services/purchasing/ProjectPurchaseFacade.h"

REGISTER(HappinessController)

namespace {

constexpr int HAPPY_FACES_FOR_VIPS = 2;

bool IsPlayerLookingAtCafe() {
    const Ref<ScreenFacade> screens = Facades<ScreenFacade>::Instance();
    return screens && !screens->_pMoreThanOneFlowActive() && ScreenBaseProject::IsBaseScreenOnTop();
}

/// The nearest number that there is, in place of an overflow.
int64_t AddHappiness(int64_t value, int64_t change) {
    // The test subtracts, because the sum itself would already overflow. With value INT64_MAX - 1
    // and change 2, the value is above INT64_MAX - 2, so the result is INT64_MAX.
    return change > 0 && value > INT64_MAX - change ? INT64_MAX : value + change;
}

GameDefines::ECafe LoadCafeAwaitingUnlock() {
    constexpr const char* KEY = GlobalDefines::SK_HAPPINESS_CAFE_WAITING_TO_UNLOCK;
    constexpr auto NONE = GameDefines::ECafe::NULL_;
    const auto cafe =
        static_cast<GameDefines::ECafe>(TovixEngine::SaveData::SaveDataFacade::GetInt(KEY, static_cast<int>(NONE)));
    // Any number can be cast to the enum, so only NULL_ and the listed cafés are let through.
    if (cafe == NONE || std::ranges::count(GlobalDefines::CAFES, cafe) > 0) return cafe;
    Log::Warning(fmt::format("The saved {} is no café", KEY));
    return NONE;
}

}  // namespace

void HappinessController::Initialise() {
    using TovixEngine::BaaS::RemoteConfigFacade;
    Log::Info(fmt::format("{}Initialising", DEBUG_LOG_PREFIX));
    ListenToTables();
    for (const ECafe cafe : GlobalDefines::CAFES)
        _happinessCafeData.push_back(std::make_shared<HappinessCafeData>(cafe, LEVEL_DATA_DEFAULT));

    // It needs the records made above, and runs before Save is registered, so that a pause cannot
    // write fresh defaults over the saved progress.
    Load();
    OnApplicationPauseManager::RegisterOnPauseCallBack<&HappinessController::Save>(*this);
    OnApplicationPauseManager::RegisterOnSaveCallBack<&HappinessController::Save>(*this);
    OnApplicationPauseManager::RegisterOnResumeCallBack<&HappinessController::Load>(*this);
    SaveManager::_OnDeleteSave->Add<&HappinessController::OnDeleteSave>(*this);

    // The configuration may have arrived before this controller. Then the event is not waited for,
    // and the data is processed at once.
    if (RemoteConfigFacade::_pIsConfigDataReady()) {
        ProcessRemoteConfigData();
    } else {
        RemoteConfigFacade::_OnConfigDataReady->Add<&HappinessController::ProcessRemoteConfigData>(*this);
    }
    CafeController::_OnEnterCafe->Add<&HappinessController::OnEnterCafe>(*this);
    UnlockWonCafes();
}

void HappinessController::ListenToTables() {
    Tile::_OnAnyTileFinishedOrdering->Add<&HappinessController::OnTileFinishedOrdering>(*this);
    Tile::_OnAnyTileFinishedPaying->Add<&HappinessController::OnTileFinishedPaying>(*this);
    Tile::_OnCustomerOrderingStarted->Add<&HappinessController::OnCustomerOrderingStarted>(*this);
    // A touch has the same effect while guests order and while they pay, so both events share one
    // handler.
    Tile::_OnUserInteractWhileOrdering->Add<&HappinessController::OnUserInteractWithProgressPopup>(*this);
    Tile::_OnUserInteractWhilePaying->Add<&HappinessController::OnUserInteractWithProgressPopup>(*this);
    Tile::_OnPayingCustomersCleared->Add<&HappinessController::OnPayingCustomersCleared>(*this);
    Tile::_OnUserTappedEmojiBubble->Add<&HappinessController::ResetUnhappyTimers>(*this);
}

void HappinessController::OnEnterCafe(ECafe cafe) {
    // A café without a record leaves this null. The getters then answer 0 or false.
    _currentHappinessCafeData = FindCafeData(cafe);
    CheckForLevelUp();
}

std::shared_ptr<HappinessCafeData> HappinessController::FindCafeData(ECafe cafe) const {
    const auto found = std::ranges::find(_happinessCafeData, cafe, &HappinessCafeData::_pCafe);
    return found == _happinessCafeData.end() ? nullptr : *found;
}

void HappinessController::OnUpdate() {
    Component::OnUpdate();
    // Worked out once per update. A stage that fills up between two updates leaves the flag set
    // until the next one, so _pDeltaHappiness has to cope with a stage that is already full.
    _shouldRunSystem = FeatureController::IsFeatureHappiness() && IsPlayerLookingAtCafe() && !_pReadyForLevelUp();
}

void HappinessController::OnDestroy() {
    Save();  // the next café's controller reads the records from the saved game
    OnApplicationPauseManager::UnRegisterOnPauseCallBack<&HappinessController::Save>(*this);
    OnApplicationPauseManager::UnRegisterOnSaveCallBack<&HappinessController::Save>(*this);
    OnApplicationPauseManager::UnRegisterOnResumeCallBack<&HappinessController::Load>(*this);
    WithInstance::OnDestroy();
}

// ---- loading and saving

void HappinessController::Load() {
    // This also runs on every resume, over records that already hold progress. Saved counts
    // replace theirs, and claims are merged.
    for (const auto& record : _happinessCafeData) {
        record->Load(EnumText(record->_pCafe()));
        Log::Info(fmt::format("{}data Loaded. stage: {}, value: {}", DEBUG_LOG_PREFIX, record->_pHappinessStage(),
                              record->_pHappinessValue()));
    }
    // The progress of the single-café form goes to this one record. It is read after the named
    // keys, so its counts win over theirs.
    if (const auto first = FindCafeData(ECafe::VARI_REREDAR)) first->LoadSingleCafeKeys();
    // Without the key, a café won earlier in this run is kept.
    if (SaveManager::HasKey(GlobalDefines::SK_HAPPINESS_CAFE_WAITING_TO_UNLOCK))
        _won->_cafeAwaitingUnlock = LoadCafeAwaitingUnlock();
    // Readiness is not saved, so it is derived again from what was loaded. Before a café is
    // entered this does nothing.
    CheckForLevelUp();
}

void HappinessController::Save() {
    if (_happinessCafeData.empty() || _wasSaveDeleted) return;
    for (const auto& record : _happinessCafeData) record->Save();
    SaveCafeAwaitingUnlock();
}

void HappinessController::SaveCafeAwaitingUnlock() {
    SaveManager::SaveField(GlobalDefines::SK_HAPPINESS_CAFE_WAITING_TO_UNLOCK,
                           static_cast<int>(_pCafeAwaitingUnlock()));
}

void HappinessController::_pCafeAwaitingUnlock(ECafe cafe) {
    _won->_cafeAwaitingUnlock = cafe;
    // The world map has no controller to save it, and the next café would load the old one again.
    if (!_pInstance()) SaveCafeAwaitingUnlock();
}

void HappinessController::OnDeleteSave() {
    // Save tests this flag. Otherwise the save in OnDestroy would write the deleted progress back.
    _wasSaveDeleted = true;
    // Being static, it would otherwise outlive the deleted game.
    _won = WonCafe();
}

// ---- guests

bool HappinessController::CustomerToPlease::_pIsHappy() const {
    // Finishing the order freezes the wait. With a patience of 10 and a timer started at 100, an
    // order finished at 108 gives 8, and the guest stays happy. One still waiting at 111 has
    // waited 11 and is unhappy. A wait of exactly 10 is still happy.
    const double waitedUntil = _pHasFinishedOrdering() ? _timeOfOrderFinished : Clock::Time();
    return _forceHappy || waitedUntil - _timeOfAngerTimerStart <= _timeTillAngry;
}

bool HappinessController::_pShouldRunSystem() { return _pInstance() && _pInstance()->_shouldRunSystem; }

bool HappinessController::IsCustomerUnhappy(int customerId) {
    if (!_pInstance() || !FeatureController::IsFeatureHappiness()) return false;
    const auto& watched = _pInstance()->_customersToPlease;
    const auto found = watched.find(customerId);
    // A guest who is not watched does not count as unhappy.
    return found != watched.end() && !found->second._pIsHappy();
}

// Empty references and guests who are not watched are skipped. The action may erase the guest it
// was given, because the iterator is not used after the call.
template <class Action>
void HappinessController::ForEachWatched(const Customers& customers, Action action) {
    if (!FeatureController::IsFeatureHappiness()) return;
    for (const Ref<Customer>& customer : customers) {
        if (!customer) continue;
        const auto found = _customersToPlease.find(customer->_pId());
        if (found != _customersToPlease.end()) action(*customer, found->second);
    }
}

void HappinessController::OnCustomerOrderingStarted(Tile&, Customer& customer) {
    if (!FeatureController::IsFeatureHappiness()) return;
    // The assignment replaces any earlier entry, so a guest who orders again starts with a fresh
    // mood. The patience is copied, and a later change of it reaches only those who order
    // afterwards.
    _customersToPlease[customer._pId()] = {._timeOfAngerTimerStart = Clock::Time(),
                                           ._timeTillAngry = _patience->_timeAngry};
}

// Also while nothing is scored: guests who were served behind a panel would go on losing patience over their meal.
void HappinessController::OnTileFinishedOrdering(Tile&, const Customers& customers) {
    ForEachWatched(customers, [](Customer&, CustomerToPlease& mood) { mood._timeOfOrderFinished = Clock::Time(); });
}

void HappinessController::OnUserInteractWithProgressPopup(Tile&, const Customers& customers) {
    // This holds even when patience had already run out, and lasts until the entry is erased or
    // replaced.
    ForEachWatched(customers, [](Customer&, CustomerToPlease& mood) { mood._forceHappy = true; });
}

void HappinessController::ResetUnhappyTimers(Tile&, const Customers& customers) {
    ForEachWatched(customers, [](Customer&, CustomerToPlease& mood) {
        // A served guest's mood must stay as it was. With a start at 100 and an order finished at
        // 115, a restart at 120 would give a wait of -5 and turn an unhappy guest happy.
        if (!mood._pHasFinishedOrdering()) mood._timeOfAngerTimerStart = Clock::Time();
    });
}

void HappinessController::OnTileFinishedPaying(Tile&, const Customers& customers) {
    // Guests who pay while nothing is scored stay in the map. OnPayingCustomersCleared takes them
    // out.
    if (!_shouldRunSystem) return;
    ForEachWatched(customers, [this](Customer& customer, CustomerToPlease& mood) {
        // Score comes before the erase, because mood refers to the entry that the erase destroys.
        Score(customer, mood._pIsHappy());
        _customersToPlease.erase(customer._pId());
    });
}

// This does not use ForEachWatched, so entries are removed even when the feature is off.
void HappinessController::OnPayingCustomersCleared(Tile&, const Customers& customers) {
    for (const Ref<Customer>& customer : customers) {
        if (customer) _customersToPlease.erase(customer->_pId());
    }
}

void HappinessController::Score(const Customer& customer, bool isHappy) {
    const int change = isHappy ? 1 : -1;
    const Ref<ScreenLayerTopMain> topBar = ScreenLayerTopMain::_pInstance();
    // With no top bar there is nothing for a face to fly to, so the change is counted at once.
    if (!topBar) return _pDeltaHappiness(change);

    const Ref<CafeController> cafe = CafeController::_pInstance();
    Vec3 start{0};
    const bool isSeen = cafe && cafe->TryGetCanvasPoint(customer.Object().Position(), start);
    const bool isDoubled =
        isHappy && ProjectPurchaseFacade::HasPurchased(PurchaseFacadeBridge::EPurchaseItemId::HAPPINESS_VIP);
    // Each face carries the change and counts it through this callback. A happy guest of a VIP
    // sends two faces, 1 + 1 = 2, while an unhappy one sends a single face for -1.
    const Callback<> arrive(*this, [this, change] { _pDeltaHappiness(change); });
    for (int face = 0; face < (isDoubled ? HAPPY_FACES_FOR_VIPS : 1); ++face) {
        const bool flies = isSeen && (isHappy ? topBar->DoHappyExplosionFx(start, arrive)
                                              : topBar->DoUnHappyExplosionFx(start, arrive));
        // A face that cannot fly is counted here instead, so a guest out of view still scores.
        if (!flies) _pDeltaHappiness(change);
    }
}

// ---- the current café's happiness

bool HappinessController::_pReadyForLevelUp() const {
    return _currentHappinessCafeData && _currentHappinessCafeData->_pReadyForLevelUp();
}

int HappinessController::_pCurrentHappinessIndex() const {
    return _currentHappinessCafeData ? _currentHappinessCafeData->_pHappinessStage() : 0;
}

int HappinessController::_pCurrentHappinessStage() const {
    // Stage numbers start at 1, so 0 is left to mean that no café has been entered.
    return _currentHappinessCafeData ? _pCurrentHappinessIndex() + 1 : 0;
}

int64_t HappinessController::_pCurrentHappinessValue() const {
    return _currentHappinessCafeData ? _currentHappinessCafeData->_pHappinessValue() : 0;
}

int64_t HappinessController::CurrentTarget() const { return GetAmountToReachStage(_pCurrentHappinessStage()); }

float HappinessController::_pLevelProgressNormalised() const {
    // Asked first, so that a ready stage shows as full even when its target is 0.
    if (_pReadyForLevelUp()) return 1;
    // Keeps the division below from a target of 0. Otherwise 30 out of 120 gives 0.25.
    if (CurrentTarget() <= 0) return 0;
    return std::min(static_cast<float>(_pCurrentHappinessValue()) / static_cast<float>(CurrentTarget()), 1.0f);
}

void HappinessController::_pDeltaHappiness(int64_t change) {
    // The road is empty as long as there is no current café, so this test also guards the record
    // used below.
    if (_pLevelData().empty() || !_shouldRunSystem) return;
    const int64_t before = _pCurrentHappinessValue();
    // A full stage cannot drop below its target again: at 50 of 50, a change of -1 gives 49, which
    // is raised to 50. Before that the floor is 0.
    const int64_t floor = _pReadyForLevelUp() ? CurrentTarget() : 0;
    _currentHappinessCafeData->_pHappinessValue(std::max(AddHappiness(before, change * _multiplier), floor));
    if (!_pReadyForLevelUp()) CheckForCompletion();
    // An unhappy guest at value 0 changes nothing, so no event is raised.
    if (_pCurrentHappinessValue() != before) _OnHappinesssValueUpdated->Raise();
}

// No stage is moved here. Index and readiness are only derived from the stage and the value, so it
// can be called at any time. Readiness is cleared first, and stays so when the road is empty.
void HappinessController::CheckForLevelUp() {
    const auto& record = _currentHappinessCafeData;
    if (!record) return;
    record->_pReadyForLevelUp(false);
    if (_pLevelData().empty()) return;
    // On a road of 10 stages, stage 12 gives min(12, 9) = 9, the last index.
    record->_pIndexLevel(std::min(record->_pHappinessStage(), record->LastIndex()));
    record->_pReadyForLevelUp(record->_pHappinessValue() >= CurrentTarget());
}

// Only for a stage that was not full before. One that is found full on entering a café has been counted already, and
// must not offer the last stage's VIP reward again.
void HappinessController::CheckForCompletion() {
    CheckForLevelUp();
    if (!_pReadyForLevelUp()) return;
    HappinessCafeData& record = *_currentHappinessCafeData;
    // The index stays on the last stage once the road's end is reached, so every later filling of
    // that stage offers this reward again.
    if (record._pIndexLevel() == record.LastIndex()) record._pHasFinalVipRewardToClaim(true);
    ProjectAnalyticsFacade::OnTrophyRoadReadyToClaim();
}

void HappinessController::TriggerLevelUp() {
    if (!FeatureController::IsFeatureHappiness() || !_pReadyForLevelUp()) return;
    _currentHappinessCafeData->_pHappinessStage(_pCurrentHappinessIndex() + 1);
    // What was gathered beyond the target is not carried over.
    _currentHappinessCafeData->_pHappinessValue(0);
    // This also clears the old readiness. A next stage whose target is 0 is full at once, since 0
    // >= 0.
    CheckForCompletion();
    _OnHappinesssValueUpdated->Raise();
}
