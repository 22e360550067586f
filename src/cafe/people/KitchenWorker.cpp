/*
 * Takes one order at a time through the kitchen or the bar as a state machine: walk to the store
 * room, draw stock, find a free station, walk there, cook, then wander until StartWork brings the
 * next order. SwitchState runs what a state does once on entry, OnCharacterUpdate what it does in
 * each frame, and the update methods choose the next state. Until OnStart has set _kitchen, both
 * stop after the base class call. _order and _workstation link the steps, so they must be set
 * before the states that read them are entered.
 */
#include "cafe/people/KitchenWorker.h"

#include <fmt/format.h>

#include <algorithm>

#include "cafe/CafeController.h"
#include "cafe/JobSpeed.h"
#include "cafe/UnlockableSequence.h"
#include "cafe/jobs/Order.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/kitchen/StoreRoomController.h"
#include "cafe/kitchen/WorkStation.h"
#include "cafe/people/IKControl.h"
#include "economy/buffs/CafeSpeedController.h"
#include "economy/goals/GoalsController.h"
#include "flow/GameController.h"
#include "gamedata/FeatureController.h"
#include "gamedata/GameData.h"
#include "platform/animation/Animator.h"
#include "platform/base/Random.h"
#include "platform/object/Registration.h"
#include "platform/walking/PathfindingAgent.h"
#include "platform/world/Camera.h"
#include "platform/world/ModelRenderer.h"
#include "screens/hud/ScreenCafeRoot.h"

REGISTER(KitchenWorker)

void KitchenWorker::OnCreate() {
    Character::OnCreate();
    _renderer = Object().GetBelow<ModelRenderer>();
    const GameData& data = *GameController::_pGameData();
    _moveSpeed = IsAtBar() ? data._pBaristaMoveSpeed() : data._pChefMoveSpeed();
    // PickUpItems resets all items to this one scale, so they are expected to share the first
    // item's size.
    if (!_foodItems.empty()) _foodItemScale = _foodItems.front()->LocalScale();
    for (const Ref<SceneObject>& item : _foodItems) item->SetActive(false);
}

void KitchenWorker::OnStart() {
    Character::OnStart();
    RegisterWithController();
    // Must be set before the switch below, since SwitchState skips the entry actions without a
    // kitchen.
    _kitchen = IsAtBar() ? Ref<KitchenBase>(Bar::_pInstance()) : Ref<KitchenBase>(Kitchen::_pInstance());
    // The station may have handed over an order between the hiring and this first frame.
    SwitchState(_order ? EState::WALK_TO_STORE_ROOM : EState::IDLE);
}

void KitchenWorker::OnDestroy() {
    Character::OnDestroy();
    UnregisterFromController();
}

// Reads _order without a check, so StartWork must have handed one over first.
int KitchenWorker::NumCustomers() const { return static_cast<int>(_order->_pCustomers().size()); }

void KitchenWorker::StartWork(const std::shared_ptr<Order>& order) {
    _isAngry = false;
    _order = order;
    SwitchState(EState::WALK_TO_STORE_ROOM);
}

void KitchenWorker::SwitchState(EState state) {
    Character::SwitchState(state);
    // The base class has been told of the state by now; only the entry action is dropped. For an
    // order given before OnStart, that action runs when OnStart switches state again.
    if (!_kitchen || !StoreRoomController::_pInstance() || !ScreenCafeRoot::_pInstance()) return;
    switch (state) {
        case EState::IDLE:
            return StartIdle();
        case EState::WANDERING:
            return StartWandering();
        case EState::ANGRY:
            return StartAngry();
        case EState::WALK_TO_STORE_ROOM:
            return StartWalkToStoreRoom();
        case EState::FIND_CLOSEST_WORK_STATION:
            return PickUpItems();
        case EState::WALK_TO_WORK_STATION:
            return SetDestination(_workstation->_pWorkPosition());
        case EState::DO_WORK:
            return StartCooking();
        default:
            return;
    }
}

void KitchenWorker::OnCharacterUpdate() {
    Character::OnCharacterUpdate();
    if (!_kitchen || !StoreRoomController::_pInstance()) return;
    switch (_state) {
        case EState::WANDERING:
            return UpdateWandering();
        case EState::ANGRY:
            return UpdateAngry();
        case EState::WALK_TO_STORE_ROOM:
            return UpdateWalkToStoreRoom();
        case EState::FIND_CLOSEST_WORK_STATION:
            return UpdateFindWorkStation();
        case EState::WALK_TO_WORK_STATION:
            return UpdateWalkToWorkStation();
        case EState::DO_WORK:
            return UpdateCooking();
        default:
            return;
    }
}

// IDLE lasts only for this call: it picks a new spot and moves on to WANDERING, which comes back
// here on arrival, so a worker without an order keeps strolling.
void KitchenWorker::StartIdle() {
    SetDestination(_kitchen->GetRandomMovePosition());
    SwitchState(EState::WANDERING);
}

void KitchenWorker::StartWandering() {
    _isAngry = false;
    // Cooking and anger switch the agent off; this switches it on again.
    ToggleAgentActive(true);
}

void KitchenWorker::UpdateWandering() {
    if (_isAtDestination) SwitchState(EState::IDLE);
}

void KitchenWorker::StartAngry() {
    _isAngry = true;
    ToggleAgentActive(false);
}

void KitchenWorker::UpdateAngry() {
    FaceCamera();
    const StoreRoomController& store = *StoreRoomController::_pInstance();
    const int stock = IsAtBar() ? store._pNumDrinkItems() : store._pNumFoodItems();
    // Five items in stock keep the worker angry, six end it. Going straight to WANDERING picks no
    // new destination, as IDLE would.
    if (stock >= REMOVE_ANGRY_STATE_STORE_ROOM_COUNT) SwitchState(EState::WANDERING);
}

void KitchenWorker::FaceCamera() {
    const Ref<Camera> camera = CafeController::_pInstance()->_pMainCamera();
    if (camera) RotateToTargetPosition(camera->Position(), ROTATION_SPEED);
}

void KitchenWorker::StartWalkToStoreRoom() {
    const StoreRoomController& store = *StoreRoomController::_pInstance();
    Vec3 place = IsAtBar() ? store._pDrinkcollectionPosition() : store._pFoodcollectionPosition();
    // A collection point at z 10 gives places from 8.5 to 11.5.
    place.z += Random::Range(-COLLECTION_POINT_SPREAD, COLLECTION_POINT_SPREAD);
    SetDestination(place);
}

void KitchenWorker::UpdateWalkToStoreRoom() {
    if (!_isAtDestination) return;
    // Stock is drawn on arrival, in one call for all the customers of the order.
    StoreRoomController::_pInstance()->GetStoreRoomItem(_workArea, NumCustomers());
    SwitchState(EState::FIND_CLOSEST_WORK_STATION);
}

void KitchenWorker::PickUpItems() {
    if (_ikControl) _ikControl->SetIkActive(true);
    for (int i = 0; i < std::ssize(_foodItems); ++i) {
        SceneObject& item = *_foodItems[static_cast<std::size_t>(i)];
        // Three customers show items 0 to 2, which pop in after 0, 0.1 and 0.2 seconds, and the
        // rest are hidden. An order larger than the list shows just the items there are.
        item.SetActive(i < NumCustomers());
        if (!item.IsActive()) continue;
        // The pop-out after the previous order may have left another scale.
        item.SetLocalScale(_foodItemScale);
        if (const Ref<UnlockableSequence> reveal = item.Get<UnlockableSequence>()) {
            reveal->SetUnlockableType(UnlockableSequence::EUnlockableType::MOTION_SCALE_POP_IN);
            reveal->SetDelay(SECONDS_BETWEEN_ITEMS * static_cast<float>(i));
            reveal->PlaySequence();
        }
    }
}

void KitchenWorker::PutDownItems() {
    if (_ikControl) _ikControl->SetIkActive(false);
    for (const Ref<SceneObject>& item : _foodItems) {
        const Ref<UnlockableSequence> reveal = item->Get<UnlockableSequence>();
        if (!item->IsActive() || !reveal) continue;
        reveal->SetUnlockableType(UnlockableSequence::EUnlockableType::MOTION_SCALE_POP_OUT);
        reveal->SetDelay(0);
        // Switching off is left to the callback, so that the item can still be seen while it pops
        // out.
        reveal->PlaySequence({*this, [item] { item->SetActive(false); }});
    }
}

void KitchenWorker::UpdateFindWorkStation() {
    // Asked again in every frame until a station is free; until then _workstation is null and the
    // worker faces the camera.
    _workstation = _kitchen->GetFreeWorkStation(Position());
    if (!_workstation) return FaceCamera();
    // Claimed before the walk, not on arrival, so that it counts as taken meanwhile. FinishCooking
    // gives it back.
    _workstation->SetIsInUse(true);
    SwitchState(EState::WALK_TO_WORK_STATION);
}

void KitchenWorker::UpdateWalkToWorkStation() {
    if (_isAtDestination) SwitchState(EState::DO_WORK);
}

void KitchenWorker::StartCooking() {
    _hasPlayerSpedUpCooking = false;
    ToggleAgentActive(false);
    PutDownItems();
    _workstation->ToggleWorkingPfx(true);
    if (_animator) _animator->SetBool(IS_COOKING, true);
    // The prep value serves as the job's length in seconds. Buffs do not change this length but
    // the pace at which UpdateCooking runs it down.
    StartJob(static_cast<float>(_kitchen->_pPrepSpeed()));
    const Ref<Popup> popup = ShowJobPopup(Popup::EPopupType::COOKING, fmt::format("x{0}", NumCustomers()));
    if (popup) _OnShowPopup->Raise(*popup);
}

void KitchenWorker::UpdateCooking() {
    RotateToTargetPosition(_workstation->_pWorkPosition(), ROTATION_SPEED);
    if (AdvanceJob(ApplyJobSpeedBuffs())) FinishCooking();
}

void KitchenWorker::FinishCooking() {
    RemovePopup();
    _order->OnOrderCooked(Position() + UP);
    _workstation->SetIsInUse(false);
    if (_animator) _animator->SetBool(IS_COOKING, false);
    // The station is let go here, but _order is kept: _pOrder answers the last order until
    // StartWork replaces it.
    _workstation = nullptr;
    SwitchState(EState::IDLE);
}

float KitchenWorker::ApplyJobSpeedBuffs() const {
    return JobSpeed::FromDishesAndFrenzy(GameDefines::EMenuItemBuffType::COOK_SPEED);
}

void KitchenWorker::OnJobBoosted() {
    // The goal hears of one speed-up per cooking job, however often the player taps; the event
    // below is raised for each tap that counted.
    if (!_hasPlayerSpedUpCooking) {
        _hasPlayerSpedUpCooking = true;
        GoalsController::OnSpeedUpCooking();
    }
    _OnJobTimeBoosted->Raise(*this);
}

void KitchenWorker::SetMoveSpeed() {
    if (!_agent || !CafeSpeedController::_pInstance()) return;
    if (FeatureController::IsFeatureSpeedBoostMeter()) {
        // A _moveSpeed of 2.5 at café speed level 2 gives 2.5 * 3 = 7.5, which is held to 6.
        _agent->_pMaxSpeed(std::min(_moveSpeed * CafeSpeedFactor(), MAX_SPEED));
    } else {
        // Here chefs and baristas start from the same speed, and _moveSpeed plays no part.
        _agent->_pMaxSpeed(BASE_MOVE_SPEED);
        AddSpeedBoostModifier();
    }
}
