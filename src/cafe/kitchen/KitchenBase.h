#pragma once

#include <initializer_list>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "cafe/areas/CafeAreaBase.h"
#include "cafe/people/Character.h"
#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"

class CafeMenuItem;
class KitchenWorker;
class Order;
class OrderUIManager;
class WorkStation;

/// What kitchen and bar share: orders wait here for stock and a free cook, and come out as dishes on the pass.
class KitchenBase : public CafeAreaBase {
public:
    static int _pNumFoodCooked() { return _numFoodCooked; }

    EAreaType _pAreaSceneType() const { return _areaType; }
    int _pAreaSceneGroup() const { return 1; }
    bool _pIsInitialUnlocked() const { return true; }
    std::string _pName() const { return EnumText(_areaType); }

    Ref<SceneObject> _pSpawnPoint() const { return _spawnPoint; }
    int _pStaffLevel() const { return _staffLevel; }
    /// Seconds for one order at the present level.
    double _pPrepSpeed() const { return _prepSpeed; }
    int _pNumQueuedOrders() const { return static_cast<int>(_queuedOrders.size()); }
    bool _pNotEnoughItemsToStartOrder() const { return _notEnoughItemsToStartOrder; }
    /// One entry for each spot on the pass: 1 while dishes stand there. The waiter who takes them writes 0.
    std::vector<int>& _pFoodPointUsedIndex() { return _foodPointUsedIndex; }

    virtual void AddOrder(const std::shared_ptr<Order>& order);
    /// The dishes fly from the origin to the pass, and a waiter is called.
    void ProcessCookedOrder(const std::shared_ptr<Order>& order, Vec3 origin);
    /// The index is -1 when the pass is full.
    bool TryGetFreeSpaceForFood(int& index) const;

    Vec3 GetRandomKitchenOrderPoint() const;
    Vec3 GetRandomBarOrderPoint() const { return GetRandomKitchenOrderPoint(); }
    Vec3 GetRandomMovePosition() const;
    /// Any that nobody uses, or none. The caller marks it.
    Ref<WorkStation> GetFreeWorkStation(Vec3 position) const;

    void Initialise() override;
    void Restore() override;
    void RestoreAreaUpgrade(EAreaUpgradeType type, int level) override;
    void ProcessAreaUpgrade(EAreaUpgradeType type, int level) override;
    void LevelUp() override;

    void OnCreate() override;
    void OnUpdate() override;

protected:
    void OnMegaUpgradeLevelUp() override;
    virtual void UpdateOrders() = 0;
    virtual void SetStoreRoomLevel(int level) = 0;
    virtual double GetPrepSpeedForLevel() const = 0;

    /// Hands the oldest order that the stock covers to a free worker, and answers how many items it needs: the caller
    /// allocates them. Each order that lacks stock makes one more idle worker angry.
    int StartNextOrder(const std::vector<Ref<Character>>& workers, int availableItems);

    GameDefines::EStoreRoomType _storeRoomType = GameDefines::EStoreRoomType::FOOD;
    GameDefines::ECharacter _staffMember = GameDefines::ECharacter::CHEF;

private:
    static inline PerRun<int> _numFoodCooked;

    void InitialiseUpgrades();
    void SetAreaUpgradesAndWorkstations();
    bool HasFreeSpaceForFood() const;
    Ref<KitchenWorker> TryKitchenWorker(std::initializer_list<Character::EState> states) const;
    void ResolveBackLoggedOrders();
    void PlaceOnPass(const std::shared_ptr<Order>& order, Vec3 origin, int spot);
    static std::vector<Ref<SceneObject>> CreateFoodOrderStack(Vec3 origin, Vec3 destination, Ref<CafeMenuItem> item,
                                                              int amount);

    Ref<OrderUIManager> _orderUiManager;
    std::vector<Ref<SceneObject>> _orderPoints, _foodPlacementPoints, _wanderPoints;
    Ref<SceneObject> _spawnPoint;

    /// Waiting for stock and a worker, oldest first.
    std::vector<std::shared_ptr<Order>> _queuedOrders;
    /// Waiting for room on the pass, oldest first.
    std::vector<std::shared_ptr<Order>> _backLoggedOrders;
    std::vector<int> _foodPointUsedIndex;
    bool _notEnoughItemsToStartOrder = false;
    std::vector<Ref<Character>> _workers;
    int _staffLevel = 0;
    double _prepSpeed = 0;
    /// Those of the look that is shown; none before the first look.
    std::optional<std::vector<Ref<WorkStation>>> _workStations;

    FIELDS(CafeAreaBase, _orderUiManager, _orderPoints, _foodPlacementPoints, _wanderPoints, _spawnPoint)
};
