#include "flow/GameController.h"

#include <fmt/format.h>

#include <algorithm>
#include <string_view>
#include <utility>

#include "cafe/CafeController.h"
#include "cafe/bubbles/DialogueData.h"
#include "cafe/tables/TableItem.h"
#include "core/collections/CollectionExtensions.h"
#include "core/jobs/CorountineHelper.h"
#include "economy/buffs/Billboard.h"
#include "economy/currency/CurrencyController.h"
#include "flow/CafeSceneBridge.h"
#include "gamedata/BoostData.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "online/RemoteConfigFacade.h"
#include "online/TruskBuildInfo.h"
#include "persistence/SaveManager.h"
#include "persistence/SavedCount.h"
#include "platform/frame/Clock.h"
#include "platform/io/Text.h"
#include "platform/object/Errors.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/scene/Resources.h"
#include "platform/walking/WalkingGround.h"
#include "screens/overlays/adverts/MrToast.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

using GameDefines::ECafe;
using GameDefines::EInventoryItem;
using TovixEngine::BaaS::RemoteConfigFacade;

REGISTER(GameController)

namespace {
constexpr float BILLBOARD_TIME_SCALE = 2;

template <class Asset>
Ref<Asset> RuntimeCopyOf(const Ref<Asset>& shipped, Ref<Asset>& copy) {
    if (!copy && shipped) copy = Resources::Clone(*shipped);
    return copy;
}

/// As "GOLDEN_DRAGON~MEXICAN". An empty list writes nothing.
template <class E>
void SaveNameList(std::string_view key, const std::vector<E>& list) {
    std::vector<std::string> names;
    for (const E member : list) names.push_back(EnumText(member));
    if (!names.empty()) SaveManager::SaveField(key, fmt::to_string(fmt::join(names, "~")));
}

template <class E>
void LoadNameList(std::string_view key, std::vector<E>& list) {
    if (!SaveManager::HasKey(key)) return;
    list.clear();
    const auto text = SaveManager::LoadField<std::string>(key);
    for (const std::string_view name : Text::Split(text, '~')) {
        if (const auto member = EnumFromText<E>(name)) CollectionExtensions::AddOnce(list, *member);
    }
}
}  // namespace

void GameController::OnCreate() {
    WithInstance::OnCreate();
    Subscribe();
    LoadAllCafeData();
    LoadProgress();
    if (RemoteConfigFacade::_pIsConfigDataReady()) {
        ProcessRemoteConfigData();
    } else {
        RemoteConfigFacade::_OnConfigDataReady->Add<&GameController::ProcessRemoteConfigData>(*this);
    }
    CheckBuildVersion();
}

// The subscriptions end with the component.
void GameController::Subscribe() {
    OnApplicationPauseManager::RegisterOnPauseCallBack<&GameController::Save>(*this);
    OnApplicationPauseManager::RegisterOnSaveCallBack<&GameController::Save>(*this);
    SaveManager::_OnDeleteSave->Add<&GameController::OnDeleteSave>(*this);
    Billboard::_OnBillboardStart->Add<&GameController::OnBillboardStart>(*this);
    Billboard::_OnBillboardEnd->Add<&GameController::OnBillboardEnd>(*this);
    CafeController::_OnExitCafe->Add<&GameController::OnExitCafe>(*this);
    MrToast::_OnPressed->Add<&GameController::OnMrToastPressed>(*this);
}

void GameController::OnDestroy() {
    OnApplicationPauseManager::UnRegisterOnPauseCallBack<&GameController::Save>(*this);
    OnApplicationPauseManager::UnRegisterOnSaveCallBack<&GameController::Save>(*this);
    WithInstance::OnDestroy();
}

Ref<GameData> GameController::_pGameData() {
    const Ref<GameController> game = _pInstance();
    return game ? RuntimeCopyOf(game->_gameData, game->_runtimeGameData) : Ref<GameData>();
}

Ref<BoostData> GameController::_pBoostData() {
    return _pInstance() ? _pInstance()->_pBoostDataInternal() : Ref<BoostData>();
}

Ref<BoostData> GameController::_pBoostDataInternal() { return RuntimeCopyOf(_boostData, _runtimeBoostData); }

Ref<DialogueData> GameController::_pDialogeData() { return RuntimeCopyOf(_dialogeData, _runtimeDialogueData); }

Ref<CafeSceneBridge> GameController::_pCafeSceneBridge() {
    return _pInstance() ? _pInstance()->_cafeSceneBridge : Ref<CafeSceneBridge>();
}

// A section that is missing is no list, and every reader passes over what is no list.
void GameController::ProcessRemoteConfigData() {
    const Ref<RemoteConfigFacade> config = RemoteConfigFacade::_pInstance();
    const Ref<GameData> data = _pGameData();
    if (!config || !data) return;
    data->ProcessGameDataJson(config->GetConfigDataSection("GameData"));
    data->ProcessCafeTableDataJson(config->GetConfigDataSection("RobCafeTables"));
    data->ProcessCafeTableVisualDataJson(config->GetConfigDataSection("RobCafeTableVisuals"));
    const Json rewardedAdverts = config->GetConfigDataSection("RewardedAdverts");
    data->ProcessRewardAdsDataJson(rewardedAdverts);
    if (const Ref<BoostData> boosts = _pBoostDataInternal()) boosts->ProcessRewardsAdsDataJson(rewardedAdverts);
    data->ProcessInterstitialAdsDataJson(config->GetConfigDataSection("InterstitialAdverts"));
    data->ProcessFTUEDataJson(config->GetConfigDataSection("FTUE"));
    data->ProcessTableBasePriceJson(config->GetConfigDataSection("TableBasePrice"));
    data->ProcessTableBasePriceMultipliersJson(config->GetConfigDataSection("TableBasePriceMultipliers"));
    data->ProcessTableUpgradeBaseCostJson(config->GetConfigDataSection("TableUpgradeBaseCost"));
    data->ProcessFoodStoreRoomJson(config->GetConfigDataSection("FoodStoreRoom"));
    data->ProcessDrinkStoreRoomJson(config->GetConfigDataSection("DrinkStoreRoom"));
    data->ProcessAreaUpgradeCostsJson(config->GetConfigDataSection("AreaUpgradeCosts"));
    data->ProcessAttractCustomerIntervalsJson(config->GetConfigDataSection("AttractCustomerIntervals"));
}

void GameController::LoadAllCafeData() {
    for (const ECafe cafe : GlobalDefines::CAFES) {
        Guarded("the data of " + EnumText(cafe), [&] {
            if (const Ref<CafeData> data = CafeData::LoadCafeData(cafe)) _allCafeData.push_back(data);
        });
    }
}

Ref<CafeData> GameController::_pCurrentCafeData() {
    return _pInstance() ? _pInstance()->_currentCafeData : Ref<CafeData>();
}

ECafe GameController::_pCurrentCafe() {
    const Ref<CafeData> data = _pCurrentCafeData();
    return data ? data->_pCafe() : ECafe::NULL_;
}

void GameController::LoadActiveCafeData(ECafe cafe) { _currentCafeData = CafeData::LoadCafeData(cafe); }

Ref<CafeData> GameController::GetCafeDataFromCafeName(ECafe cafe) const {
    for (const Ref<CafeData>& data : _allCafeData) {
        if (data->_pCafe() == cafe) return data;
    }
    return {};
}

Ref<TableItem> GameController::GetTablePrefabFromAnyCafeData(EInventoryItem item) const {
    for (const Ref<CafeData>& data : _allCafeData) {
        if (const Ref<TableItem> table = data->GetTablePrefabData(item)) return table;
    }
    return {};
}

bool GameController::IsCafeUnlocked(ECafe cafe) {
    return std::ranges::find(*_unlockedCafes, cafe) != _unlockedCafes->end();
}
void GameController::UnlockCafe(ECafe cafe) { CollectionExtensions::AddOnce(*_unlockedCafes, cafe); }
void GameController::LockCafe(ECafe cafe) { std::erase(*_unlockedCafes, cafe); }
void GameController::SaveUnlockedCafes() { SaveNameList(GlobalDefines::SK_UNLOCK_CAFES, *_unlockedCafes); }

bool GameController::TryAddNewServedMenuItem(EInventoryItem item) {
    return CollectionExtensions::AddOnce(*_servedMenuItems, item);
}
void GameController::SaveServedMenuItems() { SaveNameList(GlobalDefines::SK_SERVED_MENU_ITEMS, *_servedMenuItems); }

void GameController::SetHasBoostedCash() {
    _hasBoostedCash = true;
    SaveManager::SaveField(GlobalDefines::SK_HAS_BOOSTED_CASH, true);
}

void GameController::LoadProgress() {
    LoadNameList(GlobalDefines::SK_UNLOCK_CAFES, *_unlockedCafes);
    LoadNameList(GlobalDefines::SK_SERVED_MENU_ITEMS, *_servedMenuItems);
    _hasBoostedCash = SaveManager::HasKey(GlobalDefines::SK_HAS_BOOSTED_CASH);
    if (SaveManager::HasKey(GlobalDefines::SK_TOTAL_NUM_TABLES))
        _totalNumTablesPurchased = LoadSavedCount(GlobalDefines::SK_TOTAL_NUM_TABLES);
}

void GameController::CheckBuildVersion() {
    _buildVersion = TruskBuildInfo::_pBundleVersion();
    // Old builds saved no version: any other trace of play then means an update.
    const bool isUpdate =
        SaveManager::HasKey(GlobalDefines::SK_BUILD_VERSION)
            ? SaveManager::LoadField<std::string>(GlobalDefines::SK_BUILD_VERSION) != _buildVersion
            : SaveManager::HasKey(GlobalDefines::SK_NUM_SESSIONS) ||
                  SaveManager::HasKey(GlobalDefines::SK_HAS_DONE_CAFE_FIRST_VISIT + EnumText(ECafe::VARI_REREDAR));
    if (isUpdate) {
        _showAnnouncementScreenWhenPossible = true;
        _isAnnouncementUnanswered = true;
    } else {
        // Now, or a first run that crashes before it saves would look like an old build.
        SaveManager::SaveField(GlobalDefines::SK_BUILD_VERSION, _buildVersion);
    }
}

void GameController::Save() {
    SaveUnlockedCafes();
    SaveServedMenuItems();
    if (!_isAnnouncementUnanswered) SaveManager::SaveField(GlobalDefines::SK_BUILD_VERSION, _buildVersion);
    SaveManager::SaveField(GlobalDefines::SK_TOTAL_NUM_TABLES, *_totalNumTablesPurchased);
}

void GameController::ResetGame() {
    _isBillboardActive = false;
    SaveManager::DeleteAllData();
    if (CurrencyController::_pExists()) CurrencyController::_pInstance()->Initialise();
}

void GameController::OnDeleteSave() {
    _unlockedCafes->clear();
    _servedMenuItems->clear();
    _hasBoostedCash = false;
    _totalNumTablesPurchased = 0;
}

// This listener is older than those of any café, so the café is still whole when it is saved.
void GameController::OnExitCafe(ECafe /*cafe*/) {
    OnApplicationPauseManager::SaveNow();
    _foodObjPool->clear();
    SetBillboardActive(false);
}

void GameController::SetBillboardActive(bool isActive) {
    _isBillboardActive = isActive;
    Clock::SetScale(isActive ? BILLBOARD_TIME_SCALE : 1);
}

Ref<SceneObject> GameController::GetFoodObjFromPool(const std::string& foodName) {
    const auto found = _foodObjPool->find(foodName);
    if (found == _foodObjPool->end()) return {};

    // What was returned while a café was being left has gone with its scene.
    std::deque<Ref<SceneObject>>& idle = found->second;
    Ref<SceneObject> food;
    for (; !food && !idle.empty(); idle.pop_front()) food = idle.front();
    if (idle.empty()) _foodObjPool->erase(found);
    if (!food) return {};

    food->SetLocalScale(Vec3(1));
    food->SetActive(true);
    return food;
}

void GameController::ReturnFoodObjToPool(const std::string& foodName, SceneObject& food) {
    food.SetActive(false);
    food.SetParent(nullptr, SceneObject::Keep::WORLD_TRANSFORM);
    (*_foodObjPool)[foodName].push_back(&food);
}

bool GameController::_pIsScanningNav() { return _isScanningPathfinding && *_scanRunner; }
void GameController::ScanNavWithDelay(float delay) { StartScan(ScanAll(delay)); }
void GameController::ScanNavWithBounds(Vec3 centre, Vec3 extents) { StartScan(ScanBox(centre, extents)); }

void GameController::StartScan(Routine scan) {
    const Ref<CorountineHelper> runner = CorountineHelper::_pInstance();
    if (!runner || _pIsScanningNav()) return;
    _scanRunner = runner;
    runner->BeginCoroutine(std::move(scan));
}

Routine GameController::ScanAll(float delay) {
    BeginScan();
    co_await WaitSeconds(delay);
    if (const Ref<WalkingGround> ground = WalkingGround::Active()) ground->Rescan();
    FinishScan();
}

Routine GameController::ScanBox(Vec3 centre, Vec3 extents) {
    BeginScan();
    co_await EndOfFrame();
    if (const Ref<WalkingGround> ground = WalkingGround::Active()) ground->Update({centre, extents});
    FinishScan();
}

void GameController::BeginScan() {
    _OnNavScanStart->Raise();
    _isScanningPathfinding = true;
}

void GameController::FinishScan() {
    _isScanningPathfinding = false;
    _OnNavScanFinish->Raise();
}
