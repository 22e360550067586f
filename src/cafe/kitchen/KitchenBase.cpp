/*
 * Runs what both stations share, from an order's arrival to its dishes on the pass. AddOrder puts
 * an order in the queue or, while the pass is full, in the backlog. Each update lets the derived
 * class start at most one queued order through StartNextOrder, then moves at most one backlogged
 * order into the queue. A cooked order returns through ProcessCookedOrder, which fills a free spot
 * and queues a TakeFoodToTableJob; that job later frees the spot.
 */
#include "cafe/kitchen/KitchenBase.h"

#include <algorithm>

#include "cafe/CafeController.h"
#include "cafe/LandingSquash.h"
#include "cafe/jobs/JobController.h"
#include "cafe/jobs/Order.h"
#include "cafe/jobs/TakeFoodToTableJob.h"
#include "cafe/kitchen/OrderUIManager.h"
#include "cafe/kitchen/StoreRoomController.h"
#include "cafe/kitchen/WorkStation.h"
#include "cafe/people/KitchenWorker.h"
#include "core/collections/CollectionExtensions.h"
#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/GlobalDefines.h"
#include "platform/base/Log.h"
#include "platform/frame/Sequence.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"

REGISTER(KitchenBase)

namespace {

constexpr float DISH_STACK_SPACING = 0.25f;
constexpr float DISH_JUMP_HEIGHT = 1;
// Ties the flight time to the distance: 10 units take 0.7 seconds.
constexpr float DISH_JUMP_SECONDS_PER_METRE = 0.07f;

Vec3 PositionOfAny(const std::vector<Ref<SceneObject>>& points) {
    const Ref<SceneObject> point = CollectionExtensions::GetRandom(points);
    return point ? point->Position() : Vec3(0);
}

Ref<SceneObject> ObtainDish(const CafeMenuItem& item) {
    // Prefers an idle dish from the pool over a new copy. With neither a pooled dish nor a prefab
    // the result is empty, which the caller has to handle.
    if (const Ref<SceneObject> idle = GameController::GetFoodObjFromPool(item._pName())) return idle;
    return item._pFoodPrefab() ? Ref<SceneObject>(SceneObject::Copy(*item._pFoodPrefab())) : nullptr;
}

}  // namespace

void KitchenBase::OnCreate() {
    CafeAreaBase::OnCreate();
    // One flag for each placement point under the same index, 0 for free and 1 for used.
    _foodPointUsedIndex.assign(_foodPlacementPoints.size(), 0);
}

void KitchenBase::OnUpdate() {
    CafeAreaBase::OnUpdate();
    // Runs before the backlog is looked at, so an order moved across in this update can start in
    // the next one at the earliest.
    UpdateOrders();
    ResolveBackLoggedOrders();
}

void KitchenBase::Initialise() {
    CafeAreaBase::Initialise();
    _maxLevel = _areaType == EAreaType::BAR ? GlobalDefines::MAX_BAR_LEVEL : GlobalDefines::MAX_KITCHEN_LEVEL;
    // The key is set before Load, and the speed is worked out last because it depends on _level.
    _saveKey = MakeSaveKey();
    Load();
    InitialiseUpgrades();
    _prepSpeed = GetPrepSpeedForLevel();
}

void KitchenBase::InitialiseUpgrades() {
    AddUpgrade(EAreaUpgradeType::EXTRA_STAFF);
    AddUpgrade(EAreaUpgradeType::STORE_ROOM);
}

void KitchenBase::Restore() {
    CafeAreaBase::Restore();
    SetAreaUpgradesAndWorkstations();
}

void KitchenBase::RestoreAreaUpgrade(EAreaUpgradeType type, int level) {
    CafeAreaBase::RestoreAreaUpgrade(type, level);
    if (type == EAreaUpgradeType::STORE_ROOM) {
        SetStoreRoomLevel(level);
    } else if (type == EAreaUpgradeType::EXTRA_STAFF) {
        _staffLevel = level;
        // Counts from 0 up to and including the level, so level 0 brings one member of staff and
        // level 2 brings three.
        for (int i = 0; i <= level; ++i) CafeController::_pInstance()->AddStaff(_staffMember, true);
    }
}

void KitchenBase::ProcessAreaUpgrade(EAreaUpgradeType type, int level) {
    CafeAreaBase::ProcessAreaUpgrade(type, level);
    if (type == EAreaUpgradeType::STORE_ROOM) {
        SetStoreRoomLevel(level);
        // Restoring a level makes no delivery; only a newly processed upgrade does.
        if (const auto store = StoreRoomController::_pInstance()) store->MakeDelivery(_storeRoomType);
    } else if (type == EAreaUpgradeType::EXTRA_STAFF) {
        _staffLevel = level;
        // Adds a single member for the new level, where a restore adds all of them in one go.
        CafeController::_pInstance()->AddStaff(_staffMember, false);
    }
}

void KitchenBase::LevelUp() {
    CafeAreaBase::LevelUp();
    // The base class levels up first, since the speed is derived from _level.
    _prepSpeed = GetPrepSpeedForLevel();
    if (CurrencyController::_pExists()) {
        CurrencyController::SetCafeIdleIncome(GameController::_pCurrentCafe());
    }
}

void KitchenBase::OnMegaUpgradeLevelUp() {
    CafeAreaBase::OnMegaUpgradeLevelUp();
    SetAreaUpgradesAndWorkstations();
}

void KitchenBase::SetAreaUpgradesAndWorkstations() {
    const auto shown = static_cast<std::size_t>(_megaUpgradeLevel);
    // A level without an entry changes nothing: the previous objects and workstations stay in use.
    if (shown >= _areaUpgradeObjs.size()) return;
    SetAreaUpgradeObjs();
    _workStations = _areaUpgradeObjs[shown]->GetAllBelow<WorkStation>();
}

Ref<WorkStation> KitchenBase::GetFreeWorkStation(Vec3) const {
    if (!_workStations) {
        Log::Error("[KitchenBase]  workstations null!");
        return {};
    }
    // Waiting cooks ask in every frame; while all are in use, nothing is allocated.
    std::vector<Ref<WorkStation>> free;
    for (const Ref<WorkStation>& station : *_workStations) {
        if (station && !station->_pIsInUse()) free.push_back(station);
    }
    return CollectionExtensions::GetRandom(free);
}

Vec3 KitchenBase::GetRandomKitchenOrderPoint() const { return PositionOfAny(_orderPoints); }
Vec3 KitchenBase::GetRandomMovePosition() const { return PositionOfAny(_wanderPoints); }

bool KitchenBase::TryGetFreeSpaceForFood(int& index) const {
    // A negative index means that the pass is full. Flags of 1, 0, 0 give index 1.
    index = CollectionExtensions::IndexOf(_foodPointUsedIndex, 0);
    return index >= 0;
}

bool KitchenBase::HasFreeSpaceForFood() const {
    int index = 0;
    return TryGetFreeSpaceForFood(index);
}

void KitchenBase::AddOrder(const std::shared_ptr<Order>& order) {
    // The ticket is added whichever list the order joins.
    if (_orderUiManager) _orderUiManager->AddOrderTicket(order);
    (HasFreeSpaceForFood() ? _queuedOrders : _backLoggedOrders).push_back(order);
}

void KitchenBase::ResolveBackLoggedOrders() {
    // A free spot is only checked here, not reserved, so the pass can be full again by the time
    // the order is cooked. ProcessCookedOrder handles that case.
    if (_backLoggedOrders.empty() || !HasFreeSpaceForFood()) return;
    _queuedOrders.push_back(_backLoggedOrders.front());
    _backLoggedOrders.erase(_backLoggedOrders.begin());
}

int KitchenBase::StartNextOrder(const std::vector<Ref<Character>>& workers, int availableItems) {
    using enum Character::EState;
    _workers = workers;
    // Tries the oldest order first, but a smaller one may overtake it. With 3 items available and
    // orders for 4 and 2 guests, the first order turns an idle or wandering worker ANGRY, and the
    // second can then start with a worker in that state, which returns 2.
    for (auto queued = _queuedOrders.begin(); queued != _queuedOrders.end(); ++queued) {
        const int neededItems = static_cast<int>((*queued)->_pCustomers().size());
        _notEnoughItemsToStartOrder = availableItems < neededItems;
        if (_notEnoughItemsToStartOrder) {
            if (const Ref<KitchenWorker> worker = TryKitchenWorker({IDLE, WANDERING})) worker->SwitchState(ANGRY);
        } else if (const Ref<KitchenWorker> worker = TryKitchenWorker({ANGRY, IDLE, WANDERING})) {
            // The copy keeps the order alive after its entry is erased. Erasing inside the loop
            // works because the method returns before the iterator is used again.
            const std::shared_ptr<Order> order = *queued;
            _queuedOrders.erase(queued);
            worker->StartWork(order);
            return neededItems;
        }
    }
    return 0;
}

Ref<KitchenWorker> KitchenBase::TryKitchenWorker(std::initializer_list<Character::EState> states) const {
    for (const Ref<Character>& worker : _workers) {
        // The first worker in the list with one of the states is taken; the order of the states
        // expresses no preference.
        if (worker && std::ranges::find(states, worker->_pState()) != states.end()) return worker.As<KitchenWorker>();
    }
    return {};
}

void KitchenBase::ProcessCookedOrder(const std::shared_ptr<Order>& order, Vec3 origin) {
    if (int spot = 0; TryGetFreeSpaceForFood(spot)) {
        PlaceOnPass(order, origin, spot);
    } else {
        // It is cooked again later, from new stock. Stock and kitchen speed are balanced on that.
        _backLoggedOrders.push_back(order);
    }
    if (_orderUiManager) _orderUiManager->RemoveOrderTicket(order);
}

void KitchenBase::PlaceOnPass(const std::shared_ptr<Order>& order, Vec3 origin, int spot) {
    const Vec3 place = _foodPlacementPoints[static_cast<std::size_t>(spot)]->Position();
    // The waiter's job reads the index to free the spot, the position to find its way and the
    // stack to load the tray, so all of them are set before the job is queued.
    _foodPointUsedIndex[static_cast<std::size_t>(spot)] = 1;
    order->_pFoodOnPassIndex(spot);
    order->_pOrderPickupPosition(place);
    const int amount = static_cast<int>(order->_pCustomers().size());
    order->_pFoodStack(CreateFoodOrderStack(origin, place, order->_pItem(), amount));
    JobController::_pInstance()->AddJob(std::make_shared<TakeFoodToTableJob>(order));
    ++*_numFoodCooked;
}

std::vector<Ref<SceneObject>> KitchenBase::CreateFoodOrderStack(Vec3 origin, Vec3 destination, Ref<CafeMenuItem> item,
                                                                int amount) {
    std::vector<Ref<SceneObject>> stack;
    for (int i = 0; i < amount; ++i) {
        // An empty entry stays in the stack, so that each index still belongs to the customer with
        // the same index.
        const Ref<SceneObject> dish = stack.emplace_back(item ? ObtainDish(*item) : nullptr);
        if (!dish) continue;
        // The fourth dish, with i = 3, lands 0.75 above the placement point.
        const Vec3 target = destination + UP * (DISH_STACK_SPACING * static_cast<float>(i));
        // A dish from the pool may be anywhere and turned any way, so both are reset before the
        // jump begins.
        dish->SetPosition(origin);
        dish->SetRotation(NO_TURN);
        const float seconds = DISH_JUMP_SECONDS_PER_METRE * glm::distance(origin, target);
        Sequence()
            .Append(Tween::Jump(*dish, target, DISH_JUMP_HEIGHT, 1, seconds).Eased(Ease::LINEAR))
            .Append(SquashOnLanding(*dish));
    }
    return stack;
}
