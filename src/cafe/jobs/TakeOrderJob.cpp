/*
 * Takes a waiter from a table to a station with a new order. Arrival at the table starts the
 * ordering, but it is the table's event, not an update, that builds the Order and begins the
 * second walk. Arrival at the station then queues the order and ends the job.
 */
#include "cafe/jobs/TakeOrderJob.h"

#include <utility>

#include "cafe/CafeController.h"
#include "cafe/jobs/Order.h"
#include "cafe/kitchen/KitchenBase.h"
#include "cafe/people/Waiter.h"
#include "cafe/tables/Tile.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/base/Log.h"

TakeOrderJob::TakeOrderJob(Ref<Tile> tile) : JobBase(tile) {
    if (const auto balance = GameController::_pGameData()) _priority = balance->_pTakeOrderPriority();
}

void TakeOrderJob::OnStart(Character& character, Callback<> onStart, Callback<> onFinish) {
    Initialise(character, std::move(onStart), std::move(onFinish));
    if (!_tile) return;
    _tile->_OnFinishOrdering.Add<&TakeOrderJob::OnTableFinishingOrdering>(*this);
    SwitchStage(EJobStage::WALKING_TO_ORDER_POINT);
}

void TakeOrderJob::OnUpdate() {
    if (IsUnderWay() && _tile) UpdateStage();
}

void TakeOrderJob::SwitchStage(EJobStage stage) {
    if (!_character) return;
    _jobStage = stage;
    if (stage == EJobStage::WALKING_TO_ORDER_POINT) WalkToTable(*_tile);
    if (stage == EJobStage::TAKING_ORDER) _tile->OnWaiterTakingOrderOrPayment();
}

void TakeOrderJob::UpdateStage() {
    if (!CafeController::_pExists()) return;
    // Returns before the arrival check, because the waiter is still at the destination here; going
    // on would finish the job before the table has ordered.
    if (_jobStage == EJobStage::TAKING_ORDER) return FaceTable(*_tile, Character::TURN_SPEED);
    if (!_character->_pIsAtDestination()) return;
    if (_jobStage == EJobStage::WALKING_TO_ORDER_POINT) return SwitchStage(EJobStage::TAKING_ORDER);

    // An order for nobody would only take up a cook and a spot on the pass.
    if (_kitchen && !_order->_pCustomers().empty()) _kitchen->AddOrder(_order);
    ToggleOrderVisualObj(false);
    OnFinish();
}

void TakeOrderJob::OnTableFinishingOrdering(const std::vector<Ref<Customer>>& customersInOrder) {
    // Unsubscribing comes first, so the early return below leaves no handler behind on the table.
    _tile->_OnFinishOrdering.Remove<&TakeOrderJob::OnTableFinishingOrdering>(*this);
    if (!_character) return;
    if (customersInOrder.empty()) Log::Error("[TakeOrderJob]  customer count zero for order.");
    _order = std::make_shared<Order>(_tile, customersInOrder, _tile->_pMenuItem());
    _kitchen = _order->Station();
    // SwitchStage sets no destination for the walk to the station, so it has to be set here.
    if (_kitchen) _character->SetDestination(_kitchen->GetRandomKitchenOrderPoint());
    ToggleOrderVisualObj(true);
    SwitchStage(EJobStage::WALK_TO_KITCHEN_WITH_ORDER);
}

void TakeOrderJob::ToggleOrderVisualObj(bool isActive) {
    if (const Ref<Waiter> waiter = _character.As<Waiter>()) waiter->SetOrderVisualObj(isActive);
}
