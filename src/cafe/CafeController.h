#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "core/startup/InitialisationProxy.h"
#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Routine.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class CafeAreaBase;
class CafeData;
class Camera;
class Character;
class Customer;
class FloorManager;
class FtueModuleBase;
class Material;
class Seat;
class TableZone;
class Tile;
class WallPaperManager;

/// The open café: builds it from its data and the saved game, knows its areas, tables and staff, and closes it again.
class CafeController final : public WithInstance<CafeController>, public InitialisationProxy::ITarget {
public:
    using ECafe = GameDefines::ECafe;
    using EInventoryItem = GameDefines::EInventoryItem;

    /// Everything is built, but _pIsInitialised is still false.
    static inline PerRun<Event<ECafe>> _OnEnterCafe;
    static inline PerRun<Event<>> _OnCafeManagerInitialised;
    /// Before the world map is loaded, with everything still alive.
    static inline PerRun<Event<ECafe>> _OnExitCafe;
    /// A table has paid.
    static inline PerRun<Event<>> _OnMealPurchased;
    static inline PerRun<Event<Ref<CafeAreaBase>>> _OnSetCareArea;

    // ---- opening and leaving (CafeController.cpp)

    bool _pIsInitialised() const { return _isInitialised; }
    Ref<CafeData> _pCafeData() const { return _cafeData; }
    Ref<Camera> _pMainCamera() const { return _mainCamera; }
    /// As worked out at the last entry or resume, with what the player has left unclaimed before.
    double _pOfflineEarnings() const { return _offlineEarnings; }
    /// The time away in which they were earned.
    double _pSecondsOfOfflineEarnings() const { return _unclaimedOld.seconds + _unclaimedNew.seconds; }
    /// For whoever pays them. Until then they are kept, and offered again.
    void OnOfflineEarningsClaimed();
    /// What waits to be collected in a café that is not open, with the share of an advert that was watched for it.
    static double GetUnclaimedEarnings(ECafe cafe);
    static void DropUnclaimedEarnings(ECafe cafe);
    /// Goes to the world map.
    static void ExitCafe();

    InitialisationState _pInitialisationState() const override { return _initialisationState; }
    void _pInitialisationState(InitialisationState state) override { _initialisationState = state; }
    void OnStartInitialising() override;
    InitialisationState OnUpdateInitialising() override { return _initialisationState; }

    // ---- areas and tables (CafeControllerTables.cpp)

    Ref<CafeAreaBase> _pCurrentCafeArea() const { return _currentCafeArea; }
    void _pCurrentCafeArea(Ref<CafeAreaBase> area) { _currentCafeArea = area; }
    /// Turns the camera to the area and opens its panel.
    void SetCurrentCafeArea(Ref<CafeAreaBase> area);
    void SetCurrentAreaByType(GameDefines::EAreaType type);
    void SetNextTable();
    void SetPreviousTable();

    /// The places of the open zones, bought or not. Guests are seated in this order.
    const std::vector<Ref<Tile>>& _pTiles() const { return _tileList; }
    /// The bought ones, in the order of their purchase.
    std::vector<Ref<Tile>> SortedTileList() const;
    static int NumOfTablesPurchased();
    void AddTableZoneTile(Ref<Tile> tile);
    /// The tile's place in the floor plan. Locked zones count, so it is the same whichever of them is bought first.
    int GetTileSaveIndex(const Tile& tile) const;
    bool TryGetFreeSeat(std::shared_ptr<Seat>& seat, Ref<Tile>& tile) const;
    bool IsAnyCustomerInQueueAndFreeSeat() const;
    Ref<Tile> FindTileWithActivelyUnhappyCustomers() const;
    double GetTotalTableIncome() const;

    const std::vector<Ref<TableZone>>& _pTableZones() const { return _tableZones; }
    void UnlockTableZoneFromBundle();
    void CheckCafeExpansionBundleIsStillValid() const;

    // ---- people and money (CafeControllerPeople.cpp)

    static const std::vector<Ref<Character>>& _pChefs() { return _pInstance()->_chefs; }
    static const std::vector<Ref<Character>>& _pBarmen() { return _pInstance()->_baristas; }
    /// Of the first who was hired.
    Vec3 _pWaiterPosition() const;
    Vec3 _pFtueChefPosition() const;
    /// Cooks who are hired during play jump in.
    void AddStaff(GameDefines::ECharacter type, bool isInitialSpawn);
    Vec3 GetWaiterRandomMovePosition() const;
    void GetCustomerSpawnAndEndPoint(bool randomStartPoint, Vec3& spawnPosition, Vec3& endPosition) const;
    bool IsSpeedBoostActive() const;

    /// Since the game was started, in all cafés.
    static int _pNumCustomersServed() { return _numCustomersServed; }
    static void _pNumCustomersServed(int count) { _numCustomersServed = count; }
    static void OnMealPurchased() { _OnMealPurchased->Raise(); }
    void ShowCashAmountAtWorldPosition(double amount, Vec3 worldPosition) const;
    /// The point of the interface behind which a point of the café lies. False when it is behind the camera.
    bool TryGetCanvasPoint(Vec3 worldPosition, Vec3& canvasPoint) const;
    void AwardLaplandRemainingMoney();

    // ---- the player's own style (CafeControllerDecor.cpp)

    EInventoryItem _pCarpetItem() const { return _carpetItem; }
    EInventoryItem _pFloorItem() const { return _floorItem; }
    EInventoryItem _pWallPaperItem() const { return _wallPaperItem; }
    void ApplyWallPaper(EInventoryItem item);
    void ApplyFloor(EInventoryItem item);
    void ApplyCarpetToTableZones(EInventoryItem item);
    /// Tables that are bought later keep their own style.
    void SetAllTablesTo(EInventoryItem item);
    void SaveCafeName(const std::string& name) const;
    /// Paints the back walls in the colours of the café's data. Play never does: they keep those of their models.
    void RefreshWalls(bool isUpgraded) const;

    // ---- short cuts for development, all free of charge (CafeControllerCheats.cpp)

    void BoostAllAreasToNextMegaUpgrade();
    void UnlockNextTable();
    void UnlockChairs();
    void AssignTables();
    void AddAllExtraStaff();
    void CycleWallPaper();
    void CycleFloor();
    void CycleCarpet();

    void OnCreate() override;
    void OnDestroy() override;

private:
    static constexpr std::string_view LOG_PREFIX = "[CafeController] ";
    static constexpr std::string_view SK_UNCLAIMED_OFFLINE_EARNINGS = "UNCLAIMED_OFFLINE_EARNINGS_";
    static constexpr std::string_view SK_UNCLAIMED_OFFLINE_SECONDS = "UNCLAIMED_OFFLINE_SECONDS_";
    static constexpr std::string_view SHADER_ID_WALL_COLOUR = "_WallColour";
    static constexpr std::string_view SHADER_ID_TRIM_COLOUR = "_TrimColour";

    static inline PerRun<int> _numCustomersServed;

    // Opening and leaving
    void PlayMusic() const;
    void Initialise();
    void InitialiseAreas();
    void RestoreAreas();
    void ShowAnnouncement();
    Routine ShowAnnouncementWhenPossible();
    void ShowOnResumeScreens();
    Routine ShowOfflineEarningsWhenPossible();
    void OnPause();
    void OnResume();
    void SaveVisit();
    void UnregisterFromLifecycle();
    static double LoadUnclaimed(std::string_view name, ECafe cafe);
    static void SaveUnclaimed(std::string_view name, ECafe cafe, double value);
    /// What a café that is not open has earned since the last visit waits to be collected, too. It earns no more.
    static void CloseAccounts(ECafe cafe);
    void ShutDown();

    // Areas and tables
    std::vector<Ref<Tile>> PurchasedTiles() const;
    std::vector<Ref<TableZone>> UnlockedZones() const;
    void StepToTable(bool isForwards);

    // People and money
    Ref<Character> SpawnCharacter(const SceneObject& original, std::vector<Ref<Character>>& staff, Vec3 position);
    void AddCook(Ref<SceneObject> original, Ref<SceneObject> spawnPoint, std::vector<Ref<Character>>& staff,
                 bool isInitialSpawn);
    void Tile_OnAnyTileFinishedPaying(Tile& tile, const std::vector<Ref<Customer>>& customers);

    // The player's own style
    void LoadCustomisationItems();
    void SaveCustomisationItems() const;
    void InitialiseWallPaper();
    void InitialiseFloor();

    /// Tables are saved under their place in these: the order must never change.
    std::vector<Ref<TableZone>> _tableZones;
    Ref<CafeAreaBase> _areaKitchen, _areaBar, _areaManagement, _areaAdGuy, _areaFrontOfHouse;
    std::vector<Ref<SceneObject>> _customerSpawnPoints, _customerEndPoints;
    Ref<Material> _wallsMiddle, _wallsLeft, _wallsRight;
    Ref<FloorManager> _floorManager;
    Ref<WallPaperManager> _wallUpgradeManager;
    Ref<Camera> _mainCamera;

    InitialisationState _initialisationState = InitialisationState::WAITING_TO_START;
    bool _isInitialised = false;
    Ref<CafeData> _cafeData;
    std::vector<Ref<Character>> _waiters, _chefs, _baristas;
    std::vector<Ref<Tile>> _tileList;
    Ref<CafeAreaBase> _currentCafeArea;
    std::string _speedBoostEventId;
    /// The one lesson that the tutorial does not hold.
    std::shared_ptr<FtueModuleBase> _laplandAward;
    EInventoryItem _carpetItem = EInventoryItem::CARPET_BASIC;
    EInventoryItem _floorItem = EInventoryItem::FLOOR_BASIC;
    EInventoryItem _wallPaperItem = EInventoryItem::WALLPAPER_BASIC;
    double _offlineEarnings = 0;
    /// Unclaimed earnings from before the café's exit time stamp, and from since. A new stamp makes the latter old.
    struct UnclaimedEarnings {
        double money = 0, seconds = 0;
    };
    UnclaimedEarnings _unclaimedOld, _unclaimedNew;
    /// Since the last pause.
    bool _hasShownOfflineEarningsPopup = false;

    FIELDS(Component, _tableZones, _areaKitchen, _areaBar, _areaManagement, _areaAdGuy, _areaFrontOfHouse,
           _customerSpawnPoints, _customerEndPoints, _wallsMiddle, _wallsLeft, _wallsRight, _floorManager,
           _wallUpgradeManager, _mainCamera)
};
