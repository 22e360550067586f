#include <algorithm>
#include <utility>

#include <fmt/format.h>

#include "cafe/CafeController.h"
#include "cafe/JobSpeed.h"
#include "cafe/people/Customer.h"
#include "cafe/tables/Seat.h"
#include "cafe/tables/Tile.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Sequence.h"
#include "platform/ui/Image.h"
#include "platform/world/ParticleEffect.h"

namespace {
constexpr float SERVED_FOOD_HEIGHT = 1;
/// How far a dish reaches down from its origin: served, it stands on the table top.
constexpr float DISH_FOOT_DEPTH = 0.34f;
/// A dish without any height would flicker in the table top.
constexpr float FLATTEST_DISH = 0.05f;
constexpr float FOOD_JUMP_HEIGHT = 1.5f;
constexpr float FOOD_JUMP_SECONDS = 0.25f;
constexpr float FOOD_VANISH_SECONDS = 1;
constexpr float CANVAS_POP_SECONDS = 0.25f;

}  // namespace

// ---- the food arrives

void Customer::ReceiveOrder(const std::string& foodItem, Ref<SceneObject> foodObj, float delay) {
    if (!CafeController::_pExists() || !GameController::_pCurrentCafeData() || !foodObj) return;
    _foodObj = foodObj;
    _foodItem = foodItem;
    _isFoodOnTable = false;
    if (_tile) {
        ThrowFoodOntoTable(delay);
    } else {
        const std::string seat = _seat && _seat->_pTransform() ? _seat->_pTransform()->Path() : "";
        Log::Error(fmt::format("{} CUSTOMER TILE NULL! STATE: {} SEAT: {}", DEBUG_LOG_PREFIX, EnumText(_state), seat));
    }
    SwitchState(EState::EATING);
}

void Customer::ThrowFoodOntoTable(float delay) {
    const Vec3 place = FoodPosition();
    Quat rotation = _tile->Object().Rotation();
    rotation.y = LookRotation(_tile->Position() - place).y;
    Sequence()
        .Wait(delay)
        .Append(Tween::Jump(*_foodObj, place, FOOD_JUMP_HEIGHT, 1, FOOD_JUMP_SECONDS).Eased(Ease::LINEAR))
        .Join(Tween::Rotate(*_foodObj, glm::normalize(rotation), FOOD_JUMP_SECONDS))
        .OnComplete(*this, [this, food = _foodObj] {
            food->SetParent(nullptr);
            _isFoodOnTable = true;
            // The guest may have changed seats while it flew.
            MoveFood();
        });
}

Vec3 Customer::FoodPosition() const { return (_pPosition() + _tile->Position()) * 0.5f + UP * SERVED_FOOD_HEIGHT; }

void Customer::MoveFood() {
    if (!_foodObj || !_tile || !_isFoodOnTable) return;
    const Vec3 place = FoodPosition(), table = _tile->Position();
    _foodObj->SetPosition(place);
    _foodObj->SetForward({table.x - place.x, 0, table.z - place.z});
    ShrinkFood(_foodObj->LocalScale().y);
}

// ---- eating

void Customer::StartEating() {
    if (!_tile) return SwitchState(EState::LEAVE);
    _eatTimer = _eatingTime = static_cast<float>(_tile->_pEatingTime());
    PopInStateCanvas();
    SetAnimatorBool(IS_EATING, true);
    HoldInHand(_bite, true);
    if (_eatingPfx) _eatingPfx->Play();
}

void Customer::UpdateEating() {
    FaceTable();
    _eatTimer -= JobSpeed::FromDishesAndFrenzy(GameDefines::EMenuItemBuffType::EATING_SPEED) * Clock::Delta();
    const float left = _eatingTime > 0 ? _eatTimer / _eatingTime : 0;
    ShowProgress(1 - left);
    if (_foodObj) ShrinkFood(left);
    if (_eatTimer <= 0) FinishEating();
}

void Customer::ShrinkFood(float share) {
    Vec3 scale = _foodObj->LocalScale();
    scale.y = std::max(share, FLATTEST_DISH);
    _foodObj->SetLocalScale(scale);
    if (!_isFoodOnTable || !_tile) return;
    // It shrinks from the top: its foot stays on the table. There it has no parent.
    Vec3 place = _foodObj->LocalPosition();
    place.y = _tile->Position().y + SERVED_FOOD_HEIGHT - DISH_FOOT_DEPTH * (1 - scale.y);
    _foodObj->SetLocalPosition(place);
}

void Customer::FinishEating() {
    ClearAwayFood();
    if (_tile) _tile->OnCustomerFinishEating();
    SwitchState(EState::PAYING);
}

void Customer::ClearAwayFood() {
    if (!_foodObj) return;
    Tween::FinishAllOf(*_foodObj);
    // Once in its pool it may be served to somebody else: the customer must not move it any more.
    const Ref<SceneObject> food = std::exchange(_foodObj, {});
    Tween::Scale(*food, 0, FOOD_VANISH_SECONDS).OnComplete(*food, [food, name = _foodItem] {
        GameController::ReturnFoodObjToPool(name, *food);
    });
}

// ---- the progress bar

void Customer::PopInStateCanvas() {
    if (CameraController::_pIsFocused() || !_stateCanvasObj) return;
    _stateCanvasObj->SetActive(true);
    if (!_stateRect) return;
    _stateRect->SetLocalScale(Vec3(0));
    Tween::Scale(*_stateRect, 1, CANVAS_POP_SECONDS);
}

void Customer::ShowProgress(float progress) {
    if (!_stateProgressBar || CameraController::_pIsFocused()) return;
    if (_stateCanvasObj && !_stateCanvasObj->IsActive()) {
        _stateCanvasObj->SetActive(true);
        // It did not pop in when the meal began under a focused camera, and is as small as it last popped out.
        if (_stateRect) _stateRect->SetLocalScale(Vec3(1));
    }
    _stateProgressBar->SetFillAmount(progress);
}

void Customer::PopOutStateCanvas() {
    if (_stateRect)
        Tween::Scale(*_stateRect, 0, CANVAS_POP_SECONDS).OnComplete(Callback<>::To<&Customer::HideStateCanvas>(*this));
}

void Customer::HideStateCanvas() {
    if (_stateCanvasObj) _stateCanvasObj->SetActive(false);
}
