/*
 * Takes a waiter through fetching, carrying and serving one order. Updates watch for arrival and
 * switch the stages, while two routines do the work that spans several frames: LoadTray moves the
 * dishes onto the tray and then sets off for the table, and FinishAfter ends the job once the last
 * dish has had time to leave. Both routines stop when they wake and find the job no longer under
 * way. The waiter's agent is switched off for loading and serving, and on again afterwards.
 */
#include "cafe/jobs/TakeFoodToTableJob.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "cafe/CafeController.h"
#include "cafe/jobs/Order.h"
#include "cafe/kitchen/KitchenBase.h"
#include "cafe/people/Customer.h"
#include "cafe/people/Waiter.h"
#include "cafe/tables/Tile.h"
#include "core/jobs/CorountineHelper.h"
#include "flow/GameController.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/GameData.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Tween.h"

namespace {
// With a frame time of 0.02 a dish moves by at most 0.16.
constexpr float TRAY_LOADING_SPEED = 8;
// Gives a blend factor, not an angle: 0.32 for a frame time of 0.02.
constexpr float TRAY_TURNING_SPEED = 16;
/// From one dish of the stack to the next.
constexpr float STACK_STEP = 0.25f;

/// When the dish with this index leaves the tray.
float HandOutDelay(std::size_t index) { return 0.5f + 0.1f * static_cast<float>(index); }

/// One frame's way. Answers whether the dish is there.
bool MoveDishTowards(SceneObject& dish, Vec3 position, Quat rotation) {
    const Vec3 next = MoveTowards(dish.Position(), position, Clock::Delta() * TRAY_LOADING_SPEED);
    dish.SetPosition(next);
    dish.SetRotation(Blend(dish.Rotation(), rotation, Clock::Delta() * TRAY_TURNING_SPEED));
    // Position alone decides; the turn may still be incomplete when the dish counts as there.
    return IsSamePoint(next, position);
}
}  // namespace

TakeFoodToTableJob::TakeFoodToTableJob(std::shared_ptr<Order> order) : _order(std::move(order)) {
    if (const auto balance = GameController::_pGameData()) _priority = balance->_pFoodToTablePriority();
}

std::shared_ptr<TakeFoodToTableJob> TakeFoodToTableJob::Self() {
    // Works only while a shared pointer owns the job.
    return std::static_pointer_cast<TakeFoodToTableJob>(shared_from_this());
}

void TakeFoodToTableJob::OnStart(Character& character, Callback<> onStart, Callback<> onFinish) {
    Initialise(character, std::move(onStart), std::move(onFinish));
    // OnUpdate does nothing while this is empty, so only a Waiter can advance the job.
    _server = _character.As<Waiter>();
    if (!_order) {
        Log::Error("[TakeFoodToTableJob]  ORDER IS NULL!!");
        return OnFinish();
    }
    SwitchStage(EJobStage::WALK_TO_KITCHEN_TO_GET_FOOD);
}

void TakeFoodToTableJob::OnUpdate() {
    if (IsUnderWay() && _order && _server) UpdateStage();
}

void TakeFoodToTableJob::SwitchStage(EJobStage stage) {
    if (!CafeController::_pExists() || !_character) return;
    _jobStage = stage;
    switch (stage) {
        case EJobStage::WALK_TO_KITCHEN_TO_GET_FOOD:
            // Food at (4, 1, 2) sends the waiter to (4, 1, 0.5).
            return _character->SetDestination(_order->_pOrderPickupPosition() + FOOD_PICK_POSITION_OFFSET);
        case EJobStage::TAKE_FOOD_TO_TABLE:
            return PickUpFood();
        case EJobStage::SERVER_FOOD:
            return MoveFoodToCustomersAndFinishJob();
    }
}

void TakeFoodToTableJob::UpdateStage() {
    const bool hasArrived = _character->_pIsAtDestination();
    switch (_jobStage) {
        case EJobStage::WALK_TO_KITCHEN_TO_GET_FOOD:
            if (hasArrived) SwitchStage(EJobStage::TAKE_FOOD_TO_TABLE);
            return;
        case EJobStage::TAKE_FOOD_TO_TABLE:
            // Arrival alone is not enough: during loading the destination is still the pass, where
            // the waiter already stands. LoadTray sets the flag and the new destination together.
            if (hasArrived && _isCarryingFood) SwitchStage(EJobStage::SERVER_FOOD);
            return;
        case EJobStage::SERVER_FOOD:
            if (const Ref<Tile> table = _order->_pTile()) FaceTable(*table, ROTATION_SPEED);
            return;
    }
}

// ---- at the pass

void TakeFoodToTableJob::PickUpFood() {
    _server->ToggleAgentActive(false);
    _server->CarryTray(true);
    MoveFoodToServer();
    // The spot is free from the start of loading, so the station can place another order there
    // while these dishes are still on their way to the tray.
    if (const Ref<KitchenBase> station = _order->Station())
        station->_pFoodPointUsedIndex().at(static_cast<std::size_t>(_order->_pFoodOnPassIndex())) = 0;
}

void TakeFoodToTableJob::MoveFoodToServer() { CorountineHelper::_pInstance()->BeginCoroutine(LoadTray(Self())); }

Routine TakeFoodToTableJob::LoadTray(std::shared_ptr<TakeFoodToTableJob> job) {
    job->_isCarryingFood = false;
    const Ref<Waiter> server = job->_server;
    // A waiter without a carry point has the dishes stacked at its own transform.
    const Ref<SceneObject> tray = server->_pFoodCarryPoint() ? server->_pFoodCarryPoint() : server->_pTransform();
    // Read once, so the loading relies on the waiter standing still.
    Vec3 target = tray->Position();
    const Quat rotation = tray->Rotation();

    // The first dish to be handed out lies on top.
    const std::vector<Ref<SceneObject>> dishes = job->_order->_pFoodStack();
    // The test comes before the decrement, so the unsigned index cannot wrap inside the loop:
    // three dishes give 2, 1, 0, and an empty stack skips the body.
    for (std::size_t i = dishes.size(); i-- > 0;) {
        const Ref<SceneObject> dish = dishes[i];
        if (!dish) continue;
        // A waiter who stood at the pass gets here before the dish has landed.
        Tween::FinishAllOf(*dish);
        for (bool isOnTray = false; !isOnTray;) {
            // A dish that disappears on the way counts as arrived, otherwise this loop would not
            // end.
            isOnTray = !dish || MoveDishTowards(*dish, target, rotation);
            if (isOnTray && dish) dish->SetParent(&server->Object());
            co_await NextFrame();
            if (!job->IsUnderWay()) co_return;
        }
        // An empty entry skips this step and leaves no gap. With three dishes, index 2 lies on the
        // tray itself and index 0 lies 0.5 above it.
        target += UP * STACK_STEP;
    }
    server->ToggleAgentActive(true);
    job->_isCarryingFood = true;
    job->SetTableDestination();
}

void TakeFoodToTableJob::SetTableDestination() {
    if (const Ref<Tile> table = _order->_pTile()) WalkToTable(*table);
}

// ---- at the table

void TakeFoodToTableJob::MoveFoodToCustomersAndFinishJob() {
    _server->ToggleAgentActive(false);
    ReportMissingFood();
    const std::size_t guests = _order->_pCustomers().size();
    // Covers the longer of the two lists, so that surplus dishes are returned and guests without a
    // dish are dealt with too.
    for (std::size_t i = 0; i < std::max(guests, _order->_pFoodStack().size()); ++i) HandOut(i);
    // The guest count as index gives one step more than the last guest's delay: three dishes leave
    // at 0.5, 0.6 and 0.7 seconds, and the job ends at 0.8.
    CorountineHelper::_pInstance()->BeginCoroutine(FinishAfter(Self(), HandOutDelay(guests)));
}

void TakeFoodToTableJob::ReportMissingFood() const {
    if (_order->_pFoodStack().empty()) {
        Log::Error("[TakeFoodToTableJob]  ORDER FOOD STACK IS NULL!!");
    } else if (_order->_pFoodStack().size() < _order->_pCustomers().size()) {
        Log::Error("[TakeFoodToTableJob]  CUSTOMER COUNT IN ORDER NOT EQUAL TO FOOD STACK!!");
    }
}

void TakeFoodToTableJob::HandOut(std::size_t index) {
    using EState = Character::EState;
    // Gives an empty entry past the end of the shorter list.
    const auto entry = [index]<class T>(const std::vector<T>& list) { return index < list.size() ? list[index] : T(); };
    const Ref<Customer> customer = entry(_order->_pCustomers());
    const Ref<SceneObject> dish = entry(_order->_pFoodStack());
    const std::string& name = _order->_pItem()->_pName();

    const bool isWaiting =
        customer && (customer->_pState() == EState::WAITING_FOR_FOOD || customer->_pState() == EState::ANGRY);
    // Serving needs both a waiting guest and a dish. Otherwise whichever of them exists is dealt
    // with below: the dish goes back to the pool and the guest is switched to LEAVE.
    if (isWaiting && dish) return customer->ReceiveOrder(name, dish, HandOutDelay(index));
    if (dish) GameController::ReturnFoodObjToPool(name, *dish);
    if (customer) customer->SwitchState(EState::LEAVE);
}

Routine TakeFoodToTableJob::FinishAfter(std::shared_ptr<TakeFoodToTableJob> job, float seconds) {
    co_await WaitSeconds(seconds);
    if (!job->IsUnderWay()) co_return;
    // The tray and the agent are reset before OnFinish, so that the waiter can walk again when the
    // next job starts.
    job->_server->CarryTray(false);
    job->_server->ToggleAgentActive(true);
    job->OnFinish();
}
