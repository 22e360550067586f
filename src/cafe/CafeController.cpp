#include "cafe/CafeController.h"

#include <fmt/format.h>

#include <cmath>

#include "cafe/areas/CafeAreaBase.h"
#include "cafe/decor/FloorManager.h"
#include "cafe/decor/WallPaperManager.h"
#include "cafe/tables/TableZone.h"
#include "cafe/tables/Tile.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/currency/OfflineEarningsController.h"
#include "flow/GameController.h"
#include "flow/GameSessionTimeController.h"
#include "flow/map/MapController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/world/Camera.h"
#include "platform/world/Material.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/overlays/adverts/UncollectedReward.h"
#include "screens/overlays/cafe/ScreenOverlayAnnouncement.h"
#include "screens/overlays/cafe/ScreenOverlayOfflineEarnings.h"
#include "screens/overlays/progression/ScreenOverlayGoals.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "services/notifications/PushNotificationsManager.h"
#include "services/purchasing/PurchaseFacade.h"
#include "tutorial/FtueController.h"
#include "ui/sound/SoundFacade.h"

REGISTER(CafeController)

namespace {

constexpr float FIRST_NAV_SCAN_DELAY = 0.15f;

std::string UnclaimedKey(std::string_view name, GameDefines::ECafe cafe) {
    return fmt::format("{}{}", name, EnumText(cafe));
}

bool IsSplashShowing() { return ScreenCafeRoot::_pInstance()->_pIsShowingLoadingScreen(); }

PerRun<Ref<CafeController>> leftCafe;
}  // namespace

void CafeController::OnCreate() {
    WithInstance::OnCreate();
    if (!_mainCamera) _mainCamera = Camera::Main();
    _cafeData = GameController::_pCurrentCafeData();
    _speedBoostEventId = BuffModifierController::GetEventId(GameController::_pCurrentCafe(),
                                                            GameDefines::EBuffModifierType::MOD_MOVEMENT_SPEED_BOOST);
    GameSessionTimeController::Initialise();
    OnApplicationPauseManager::RegisterOnPauseCallBack<&CafeController::OnPause>(*this);
    OnApplicationPauseManager::RegisterOnResumeCallBack<&CafeController::OnResume>(*this);
    OnApplicationPauseManager::RegisterOnSaveCallBack<&CafeController::SaveVisit>(*this);
    if (_cafeData) PlayMusic();
    Tile::_OnAnyTileFinishedPaying->Add<&CafeController::Tile_OnAnyTileFinishedPaying>(*this);
}

void CafeController::OnDestroy() {
    UnregisterFromLifecycle();
    Tile::_OnAnyTileFinishedPaying->Remove<&CafeController::Tile_OnAnyTileFinishedPaying>(*this);
    WithInstance::OnDestroy();
}

void CafeController::UnregisterFromLifecycle() {
    OnApplicationPauseManager::UnRegisterOnPauseCallBack<&CafeController::OnPause>(*this);
    OnApplicationPauseManager::UnRegisterOnResumeCallBack<&CafeController::OnResume>(*this);
    OnApplicationPauseManager::UnRegisterOnSaveCallBack<&CafeController::SaveVisit>(*this);
}

void CafeController::PlayMusic() const {
    if (!SoundFacade::_pExists()) return;
    const std::string& own = _cafeData->_pMusic();
    SoundFacade::_pInstance()->PlayMusic(own.empty() ? GlobalDefines::AUDIOGROUP_MUSIC_CAFE : own,
                                         SoundFacade::MUSIC_CROSS_FADE_SECONDS, false);
}

// ---- opening

void CafeController::OnStartInitialising() {
    _initialisationState = InitialisationState::INITIALISING;
    Initialise();
    _initialisationState = InitialisationState::FINISHED;
}

void CafeController::Initialise() {
    if (!GameController::_pInstance() || !_cafeData) return;
    const ECafe cafe = GameController::_pCurrentCafe();
    _mainCamera = Camera::Main();
    SaveManager::SaveField(GlobalDefines::SK_HAS_DONE_CAFE_FIRST_VISIT + EnumText(cafe), true);
    LoadCustomisationItems();
    InitialiseWallPaper();
    InitialiseFloor();
    InitialiseAreas();
    RestoreAreas();
    CurrencyController::SetCafeIdleIncome(cafe);

    if (const Ref<ScreenOverlayGoals> goals = ScreenOverlayGoals::_pInstance()) goals->PopulateGoalPanels();
    if (GameController::_pShowAnnouncementScreenWhenPossible()) ShowAnnouncement();
    _unclaimedOld = {LoadUnclaimed(SK_UNCLAIMED_OFFLINE_EARNINGS, cafe),
                     LoadUnclaimed(SK_UNCLAIMED_OFFLINE_SECONDS, cafe)};
    ShowOnResumeScreens();

    _OnEnterCafe->Raise(_cafeData->_pCafe());
    _isInitialised = true;
    _OnCafeManagerInitialised->Raise();
}

void CafeController::InitialiseAreas() {
    for (const Ref<TableZone>& zone : _tableZones) {
        if (zone) zone->Initialise();
    }
    for (const Ref<CafeAreaBase>& area : {_areaManagement, _areaKitchen, _areaBar, _areaAdGuy, _areaFrontOfHouse}) {
        if (area) area->Initialise();
    }
    GameController::ScanNavWithDelay(FIRST_NAV_SCAN_DELAY);
}

void CafeController::RestoreAreas() {
    for (const Ref<TableZone>& zone : UnlockedZones()) {
        zone->ApplyCarpetMaterial();
        for (const Ref<Tile>& tile : zone->Tiles()) tile->Restore();
    }
    for (const Ref<CafeAreaBase>& area : {_areaManagement, _areaKitchen, _areaBar, _areaFrontOfHouse}) {
        if (area) area->Restore();
    }
}

// ---- screens that are due on entry

void CafeController::ShowAnnouncement() { StartRoutine(ShowAnnouncementWhenPossible()); }

Routine CafeController::ShowAnnouncementWhenPossible() {
    co_await WaitUntil(&IsScreenShowing<ScreenCafeRoot>);
    co_await WaitUntil(&IsScreenOnTop<ScreenCafeRoot>);
    co_await WaitWhile(&IsSplashShowing);
    if (TryShowOverlay<ScreenOverlayAnnouncement>()) GameController::_pShowAnnouncementScreenWhenPossible(false);
}

void CafeController::ShowOnResumeScreens() {
    const Ref<OfflineEarningsController> offline = OfflineEarningsController::_pInstance();
    if (!_cafeData || !offline || !ScreenCafeRoot::_pInstance()) return;
    if (!TovixEngine::Purchasing::PurchaseFacade::_pInstance()) return;

    const bool isWorthOffering = offline->TryCalculateOfflineEarningsForCafe(_cafeData, _offlineEarnings);
    _unclaimedNew = {};
    if (isWorthOffering) _unclaimedNew = {_offlineEarnings, offline->_pTotalSecondsPassed()};
    if (!isWorthOffering && _unclaimedOld.money <= 0) return;
    _offlineEarnings = _unclaimedOld.money + _unclaimedNew.money;
    StartRoutine(ShowOfflineEarningsWhenPossible());
}

Routine CafeController::ShowOfflineEarningsWhenPossible() {
    co_await WaitUntil(&IsScreenShowing<ScreenCafeRoot>);
    co_await WaitWhile(&IsSplashShowing);
    co_await WaitWhile(&IsScreenShowing<ScreenOverlayAnnouncement>);
    if (FtueController::_pBlockAdsAndBoosts()) {
        // Who came back to a lesson would take the money for lost. The next one may start as early as the next frame.
        do {
            co_await EndOfFrame();
        } while (FtueController::_pBlockAdsAndBoosts() || !IsScreenOnTop<ScreenCafeRoot>());
    }
    // Each absence in the lesson has a call waiting here. One of them pays for all.
    if (_hasShownOfflineEarningsPopup || _unclaimedOld.money + _unclaimedNew.money <= 0) co_return;
    _hasShownOfflineEarningsPopup = TryShowOverlay<ScreenOverlayOfflineEarnings>();
}

// ---- offline earnings that the player has not taken yet

double CafeController::LoadUnclaimed(std::string_view name, ECafe cafe) {
    const std::string key = UnclaimedKey(name, cafe);
    const auto saved = SaveManager::LoadField<double>(key);
    if (std::isfinite(saved) && saved >= 0) return saved;
    Log::Warning(fmt::format("{}The saved value {} of {} is dropped", LOG_PREFIX, key, saved));
    return 0;
}

void CafeController::SaveUnclaimed(std::string_view name, ECafe cafe, double value) {
    if (value > 0) {
        SaveManager::SaveField(UnclaimedKey(name, cafe), value);
    } else {
        SaveManager::DeleteKey(UnclaimedKey(name, cafe));
    }
}

double CafeController::GetUnclaimedEarnings(ECafe cafe) {
    const double money = LoadUnclaimed(SK_UNCLAIMED_OFFLINE_EARNINGS, cafe);
    if (!UncollectedReward::Find(ScreenOverlayOfflineEarnings::AD_PLACEMENT, cafe)) return money;
    return money * GameController::_pGameData()->_pOfflineEarningsAdMultiplier();
}

void CafeController::CloseAccounts(ECafe cafe) {
    const Ref<OfflineEarningsController> offline = OfflineEarningsController::_pInstance();
    const Ref<CafeData> data = GameController::_pInstance()->GetCafeDataFromCafeName(cafe);
    const auto add = [cafe](std::string_view name, double value) {
        SaveUnclaimed(name, cafe, LoadUnclaimed(name, cafe) + value);
    };
    if (double earnings = 0; offline && offline->TryCalculateOfflineEarningsForCafe(data, earnings)) {
        add(SK_UNCLAIMED_OFFLINE_EARNINGS, earnings);
        add(SK_UNCLAIMED_OFFLINE_SECONDS, offline->_pTotalSecondsPassed());
    }
    GameSessionTimeController::RemoveCafeExitTimeStamp(cafe);
}

void CafeController::DropUnclaimedEarnings(ECafe cafe) {
    SaveUnclaimed(SK_UNCLAIMED_OFFLINE_EARNINGS, cafe, 0);
    SaveUnclaimed(SK_UNCLAIMED_OFFLINE_SECONDS, cafe, 0);
    UncollectedReward::Forget(ScreenOverlayOfflineEarnings::AD_PLACEMENT, cafe);
}

void CafeController::OnOfflineEarningsClaimed() {
    _unclaimedOld = _unclaimedNew = {};
    SaveVisit();
    OnApplicationPauseManager::RequestSave();
}

// ---- pausing and leaving

void CafeController::SaveVisit() {
    if (!_cafeData) return;
    SaveManager::SaveField(GlobalDefines::SK_CAFE_LAST_SESSION, EnumText(_cafeData->_pCafe()));
    // Until the café has opened, the old stamp is all that tells how long the player was away.
    if (!_isInitialised) return;
    BuffModifierController::SaveCashBoostAtExit(_cafeData->_pCafe());
    GameSessionTimeController::SetCafeExitTimeStamp(_cafeData->_pCafe());
    _unclaimedOld.money += _unclaimedNew.money;
    _unclaimedOld.seconds += _unclaimedNew.seconds;
    _unclaimedNew = {};
    SaveUnclaimed(SK_UNCLAIMED_OFFLINE_EARNINGS, _cafeData->_pCafe(), _unclaimedOld.money);
    SaveUnclaimed(SK_UNCLAIMED_OFFLINE_SECONDS, _cafeData->_pCafe(), _unclaimedOld.seconds);
}

void CafeController::OnPause() {
    SaveVisit();
    _hasShownOfflineEarningsPopup = false;
    if (const Ref<OfflineEarningsController> offline = OfflineEarningsController::_pInstance()) {
        PushNotificationsManager::SetOfflineEarningsCapReachedNotification(offline->GetCurrentCafeOfflineEarningsCap());
    }
}

void CafeController::OnResume() {
    if (_isInitialised) ShowOnResumeScreens();
}

void CafeController::ExitCafe() {
    const Ref<CafeController> cafe = _pInstance();
    // A second finger can ask again while the map is on its way.
    if (!cafe || *leftCafe == cafe) return;
    *leftCafe = cafe;
    Log::Info(fmt::format("{} Killed {} Tweens", LOG_PREFIX, Tween::KillAll()));
    cafe->ShutDown();
    _OnExitCafe->Raise(cafe->_cafeData ? cafe->_cafeData->_pCafe() : ECafe::NULL_);
    MapController::LoadMap();
}

void CafeController::ShutDown() {
    SaveVisit();
    // The scene lives on for a few frames, in which it must not make itself the last café again.
    UnregisterFromLifecycle();
}
