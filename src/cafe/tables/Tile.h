#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "cafe/ITimedEvent.h"
#include "cafe/TappableTimer.h"
#include "cafe/areas/CafeAreaBase.h"
#include "platform/base/Enum.h"
#include "platform/frame/Routine.h"

class CafeMenuItem;
class ClipPlayer;
class Customer;
class EmojiBubble;
class FtueModuleBase;
class Image;
class Popup;
class Seat;
class Table;
class TableItem;

/// One table place: bought, levelled up, decorated along five tracks, and served in turns of ordering and paying.
///
/// It has three numbers. Its position in the café's tile list decides who gets guests first, _tableNumber is the order
/// of purchase, which names and prices follow, and _tileIndex is its place in the floor plan, under which it is saved.
class Tile final : public CafeAreaBase, public ITimedEvent {
public:
    /// The turn that is being served.
    MEMBER_ENUM(EState, NULL_, ORDERING, WAITING_FOR_ORDER, PAYING)
    using Customers = std::vector<Ref<Customer>>;
    using CustomersEvent = Event<Tile&, const Customers&>;

    /// Any table was bought, or got a level or a step on a track.
    static inline PerRun<Event<>> _OnAreaUpgrade;
    static inline PerRun<Event<>> _OnTilePurchase;
    /// Not for the purchase.
    static inline PerRun<Event<>> _OnLevelChanged;
    static inline PerRun<Event<Tile&>> _OnTilePressed;

    static inline PerRun<Event<Tile&, Customer&>> _OnCustomerOrderingStarted;
    // The lists are only good during the call, and may hold guests who are gone.
    static inline PerRun<CustomersEvent> _OnAnyTileFinishedOrdering;
    static inline PerRun<CustomersEvent> _OnAnyTileFinishedPaying;
    static inline PerRun<CustomersEvent> _OnUserInteractWhileOrdering;
    static inline PerRun<CustomersEvent> _OnUserInteractWhilePaying;
    static inline PerRun<CustomersEvent> _OnOderingCustomersCleared;
    static inline PerRun<CustomersEvent> _OnPayingCustomersCleared;
    static inline PerRun<CustomersEvent> _OnUserTappedEmojiBubble;

    /// With the guests whose order was taken.
    Event<const Customers&> _OnFinishOrdering;
    /// The table is free for its next turn by then.
    Event<> _OnFinishPaying;
    Event<> _OnRemovePopup;
    /// A turn begins.
    Event<EState> _OnStateChanged;

    /// "Table 3" for the third that was bought.
    std::string _pName() const;
    GameDefines::EAreaGroup _pAreaSceneGroup() const { return GameDefines::EAreaGroup::TABLE_GROUP; }
    int _pTableNumber() const { return _tableNumber; }
    int _pSeatLevel() const { return _seatLevel; }
    int _pServiceLevel() const { return _serviceLevel; }
    bool _pIsFtueTile() const { return _isFtueTile; }
    bool _pIshidden() const { return _isHidden; }
    /// Where the waiter stands.
    Ref<SceneObject> _pOrderPoint() const { return _orderPoint; }
    /// The parent of the table and of its guests.
    Ref<SceneObject> _pTableTrans() const { return _tableTrans; }

    // ---- opening and buying (Tile.cpp)

    void Initialise() override;
    void Restore() override;
    void RestoreAreaUpgrade(EAreaUpgradeType upgradeType, int level) override;
    void ProcessAreaUpgrade(EAreaUpgradeType upgradeType, int level) override;
    void LevelUp() override;
    bool IsUpgradeBoostAvailable() const override;
    /// Over all five tracks.
    float GetTotalProgressNormalised() const;
    bool HasSavedLevel() const;
    void OnPressed() override;

    // ---- prices (TilePrices.cpp)

    /// Of the table, or of its next level. More than anybody can pay when the formula fails.
    double GetAreaUpgradeCost() const override;
    /// These throw when their formula fails.
    double CalcUpgradeCost(int level) const;
    double CalcBasePrice(int level, int upgradeTierIndex) const;
    double CalcTableBasePrice(int upgradeTierIndex) const;
    bool TryGetTableBasePrice(double& price) const;
    /// A figure for the table's panel. What guests pay is _pIncome.
    double GetTableIncome() const;
    double GetTableIncomeWhenPurchasing() const;
    double GetTablePrepSpeed() const;

    void SetBoostIncomeEventTimer();
    bool IsBoostIncomeEventTimerActive() const;
    std::string GetBoostIncomeTimeFormatted() const;

    // ---- the table and its seats (TileSeating.cpp)

    Ref<Table> _pTable() const { return _table; }
    Ref<TableItem> _pTablePrefabData() const { return _tablePrefabData; }
    GameDefines::EInventoryItem _pCurrentTableItem() const { return _currentTableItem; }
    /// Changes the table's style, and saves it. Guests stay.
    void AssignTablePrefab(GameDefines::EInventoryItem item);

    /// The first free one.
    bool IsSeatAvailableOnTable(std::shared_ptr<Seat>& seat) const;
    int NumOfSeatedCustomers() const;
    /// The guest has been given a seat here.
    void AllocateCustomer(Ref<Customer> customer);
    void RemoveAllocatedCustomer(Ref<Customer> customer);

    // ---- service (TileService.cpp)

    EState _pCurrentState() const { return _currentState; }
    /// What the table orders.
    Ref<CafeMenuItem> _pMenuItem() const { return _menuItem; }
    /// Seconds that an order or a payment takes, and a meal.
    double _pJobTime() const { return _jobTime; }
    double _pEatingTime() const { return _eatingTime; }
    int _pNumOrderingCustomers() const { return static_cast<int>(_customersOrdering.size()); }
    int _pNumPayingCustomers() const { return static_cast<int>(_customersPaying.size()); }
    const Customers& _pCustomersPaying() const { return _customersPaying; }
    Ref<Popup> _pTilePopup() const { return _tilePopup; }
    /// Where a finger would tap the popup, or else the emoji bubble.
    Vec3 _pTapEmojiPosUI() const;

    void AddOrderingCustomer(Ref<Customer> customer);
    void AddPayingCustomer(Ref<Customer> customer);
    void OnCustomerFinishEating() {}
    /// The waiter has reached the order point: the countdown starts.
    void OnWaiterTakingOrderOrPayment();
    void OnPopupPressed();
    void OnEmojiBubblePressed();

    bool HasUnhappyCustomers(bool orderers, bool payers) const;
    /// Whether the table shows it, too.
    bool HasActivelyUnhappyCustomers() const;

    float _pEventTimeNormalised() const override { return _eventTimer._pEventTimeNormalised(); }
    float _pBoostedTimeNormalised() const override { return _eventTimer._pBoostedTimeNormalised(); }
    void BoostEventTime() override;

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

protected:
    void SetIncome() override;
    void ProcessMegaUpgrade() override;
    void OnLevelUp() override;

private:
    static constexpr std::string_view UPGRADE_ANIMATION = "TileUpgrade";
    static constexpr std::string_view POP_ANIMATION = "TilePop";
    static constexpr double TABLE_INCOME_BOOST_MULTIPLIER = 2;
    static constexpr int UPGRADE_BOOST_ACTIVATION_LEVEL = 11;
    static constexpr std::string_view LOCALISED_NODE_TABLE_PREF = "AREAS_TABLES_TABLE_TITLE";

    // Opening and buying
    std::string TableNumberKey() const;
    void UpdateIncome();
    void SetTimesForLevel();
    void OnTablePurchased();
    void ApplyAllUpgrades(bool isRestore);
    void SetTableUpgrade(EAreaUpgradeType upgradeType, int level, bool isRestore);
    void SetSeatLevel(int level, bool isRestore);
    void RefreshTapMarker();
    void SetTableMenuItemVisual(bool play);
    void PlayPunchAnimation();
    bool CanBePressed() const;
    void OnFtueModuleStart(FtueModuleBase& module);
    void OnFtueModuleFinish(FtueModuleBase& module);
    void OnExitCafe(GameDefines::ECafe cafe);

    // The table and its seats
    std::string TableItemKey() const;
    GameDefines::EInventoryItem LoadTileCurrentTableInventoryItem() const;
    void SaveTileCurrentTableInventoryItem() const;
    void SetupTable();
    bool InstallTable(bool playSpinAnimation);
    void SetTablePrefab();
    void ReturnTable();
    void AllocateSeatAndTileToCustomer(Customer& customer, const std::shared_ptr<Seat>& seat);
    void ReseatCustomers();
    void AddRandomAmountOfCustomersToTable();
    void SeatCustomersAndSetOrderingState(int amount);

    // Service
    void QueueState(EState state);
    void TryUpdateState();
    void AssignRandomCafeMenuItem();
    void ShowEmojiBubble();
    void SetupAndShowPopup(EState type, int amount);
    void ShowAmountOnPopup(EState turn, int amount);
    void UpdateTimedEvent();
    void UpdateJobTimeTappablePopups();
    static float JobSpeedBuff(GameDefines::EMenuItemBuffType buffType);
    void OnEventTimerEnd();
    void OnFinishOrdering();
    void OnFinishPaying();
    void RemoveAllOrderingCustomers();
    void RemoveAllPayingCustomers();
    void PlayPayoutEffects();
    Routine SendCashUiToTopBar(Vec3 pos3d);

    /// The tutorial's table.
    bool _isFtueTile = false;
    Ref<SceneObject> _orderPoint;
    /// Invites a tap while the place is for sale.
    Ref<SceneObject> _tapMarker;
    Ref<Image> _foodImage;
    Ref<ClipPlayer> _foodImageAnimation, _upgradeAnimation, _tableSpinAnimation;
    Ref<SceneObject> _tableTrans, _foodUiTrans;
    Ref<ParticleEffect> _cashExplosionPfx;
    /// One object for each level of the track; a level without one shows nothing.
    std::vector<Ref<SceneObject>> _upgradesDecor, _upgradesPlants, _upgradesCondiments, _upgradesLighting;
    int _serviceLevel = 0;

    int _tableNumber = 0;
    int _tileIndex = 0;
    int _seatLevel = -1;
    bool _isHidden = false;
    std::string _boostEventId;
    Ref<Table> _table;
    Ref<TableItem> _tablePrefabData;
    GameDefines::EInventoryItem _currentTableItem = GameDefines::EInventoryItem::TABLE_BASIC;

    Customers _customersAllocatedTile, _customersPaying, _customersOrdering;
    std::deque<EState> _queuedStates;
    EState _currentState = EState::NULL_;
    Ref<CafeMenuItem> _menuItem;
    Ref<Popup> _tilePopup;
    Ref<EmojiBubble> _emojiBub;
    double _jobTime = 0;
    double _eatingTime = 0;
    bool _isWaiterTakingOrderOrPayment = false;
    TappableTimer _eventTimer;

    FIELDS(CafeAreaBase, _isFtueTile, _orderPoint, _tapMarker, _foodImage, _foodImageAnimation, _upgradeAnimation,
           _tableTrans, _foodUiTrans, _tableSpinAnimation, _cashExplosionPfx, _upgradesDecor, _upgradesPlants,
           _upgradesCondiments, _upgradesLighting, _serviceLevel)
};
