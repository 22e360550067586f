/*
 * Runs a table's turns of taking orders and payments. Arriving guests queue a turn; when none is
 * running, the tile takes the next from the queue, posts a job for the waiters and starts a timer
 * that only runs down once a waiter is there. Buffs and unhappy guests change its pace, and taps
 * are passed on to it. At the end the guests change state, listeners are told, the list is emptied
 * and the tile becomes free for the next turn.
 */
#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "cafe/CafeController.h"
#include "cafe/CafeSound.h"
#include "cafe/JobSpeed.h"
#include "cafe/bubbles/EmojiBubble.h"
#include "cafe/bubbles/Popup.h"
#include "cafe/jobs/JobController.h"
#include "cafe/jobs/PayBillJob.h"
#include "cafe/jobs/TakeOrderJob.h"
#include "cafe/people/Customer.h"
#include "cafe/tables/Tile.h"
#include "core/collections/CollectionExtensions.h"
#include "economy/buffs/CafeSpeedController.h"
#include "economy/happiness/HappinessController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/FeatureController.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/frame/Clock.h"
#include "platform/world/ParticleEffect.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "tutorial/FtueController.h"

namespace {

constexpr float POPUP_REMOVE_SECONDS = 0.25f;
constexpr int CASH_BURSTS = 5;
// There is a wait after each of the five bursts, so the whole effect takes about half a second.
constexpr float SECONDS_BETWEEN_CASH_BURSTS = 0.1f;
constexpr float CASH_BURST_SCALE = 0.35f;

std::string GuestCountText(int count) { return fmt::format("x{}", count); }

bool IsAnyUnhappy(const Tile::Customers& customers) {
    return std::ranges::any_of(customers, [](const Ref<Customer>& customer) {
        return customer && HappinessController::IsCustomerUnhappy(customer->_pId());
    });
}

// Takes the list by value: a change of state may lead to changes in the tile's own list while this
// loop is running.
void SwitchAll(Tile::Customers customers, Character::EState state) {
    for (const Ref<Customer>& customer : customers) {
        if (customer) customer->SwitchState(state);
    }
}

}  // namespace

// The countdown first, so that the next turn starts in the frame in which the last one ends.
void Tile::OnUpdate() {
    CafeAreaBase::OnUpdate();
    UpdateTimedEvent();
    TryUpdateState();
}

// ---- queueing and starting turns

void Tile::AddOrderingCustomer(Ref<Customer> customer) {
    // If an ordering turn is already running or queued, nothing is added and the guest joins that
    // one.
    QueueState(EState::ORDERING);
    // The event is raised only when the guest is new to the list, so a repeated call does not
    // announce the same guest twice.
    if (CollectionExtensions::AddOnce(_customersOrdering, customer))
        _OnCustomerOrderingStarted->Raise(*this, *customer);
    // While the turn is merely queued no bubble is shown from here.
    if (_currentState == EState::ORDERING && !_emojiBub) ShowEmojiBubble();
    ShowAmountOnPopup(EState::ORDERING, _pNumOrderingCustomers());
}

void Tile::AddPayingCustomer(Ref<Customer> customer) {
    QueueState(EState::PAYING);
    CollectionExtensions::AddOnce(_customersPaying, customer);
    ShowAmountOnPopup(EState::PAYING, _pNumPayingCustomers());
}

// Keeps each kind of turn in the queue at most once and never beside a running turn of the same
// kind. Turns are served in the order in which they were queued.
void Tile::QueueState(EState state) {
    if (_currentState == state || std::ranges::find(_queuedStates, state) != _queuedStates.end()) return;
    _queuedStates.push_back(state);
}

void Tile::TryUpdateState() {
    if (_currentState != EState::NULL_ || _queuedStates.empty()) return;
    const Ref<JobController> jobs = JobController::_pInstance();
    // Checked before the queue is touched, so that without a job controller the turn stays queued
    // and is tried again at the next update.
    if (!jobs) return;
    _currentState = _queuedStates.front();
    _queuedStates.pop_front();
    if (_currentState == EState::ORDERING) {
        // The dish is chosen before the job is posted and the change announced, so both find it in
        // place.
        AssignRandomCafeMenuItem();
        jobs->AddJob(std::make_shared<TakeOrderJob>(this));
    } else {
        jobs->AddJob(std::make_shared<PayBillJob>(this));
    }
    // This only sets the time. UpdateTimedEvent leaves it alone until OnWaiterTakingOrderOrPayment
    // has been called.
    _eventTimer.Start(static_cast<float>(_jobTime));
    _OnStateChanged.Raise(_currentState);
}

void Tile::AssignRandomCafeMenuItem() {
    const GameDefines::ECafe cafe = GameController::_pCurrentCafe();
    // That lesson shows the kitchen.
    const bool needsFood = FtueController::IsModuleRunning(FtueModuleBase::EModuleType::GAME_LOOP);
    _menuItem = needsFood ? InventoryController::GetFoodMenuItem(cafe) : InventoryController::GetRandomMenuItem(cafe);
    SetTableMenuItemVisual(true);
}

void Tile::OnWaiterTakingOrderOrPayment() {
    // This flag releases the countdown and lets taps count; it is cleared at the end of each turn.
    _isWaiterTakingOrderOrPayment = true;
    if (_tilePopup) return;
    if (_currentState == EState::ORDERING) {
        SetupAndShowPopup(EState::ORDERING, _pNumOrderingCustomers());
    } else {
        SetupAndShowPopup(EState::PAYING, _pNumPayingCustomers());
    }
}

// ---- bubbles

void Tile::ShowEmojiBubble() {
    // Without a café screen there is no bubble, and the turn goes on without one.
    if (const Ref<ScreenCafeRoot> screen = ScreenCafeRoot::_pInstance()) _emojiBub = screen->DisplayEmojiBubble();
    if (_emojiBub) _emojiBub->Setup(this, Position(), Callback<>::To<&Tile::OnEmojiBubblePressed>(*this));
}

void Tile::SetupAndShowPopup(EState type, int amount) {
    if (const Ref<ScreenCafeRoot> screen = ScreenCafeRoot::_pInstance()) _tilePopup = screen->DisplayPopup();
    if (!_tilePopup) return;
    const auto popupType = type == EState::ORDERING ? Popup::EPopupType::ORDERING : Popup::EPopupType::PAYING;
    _tilePopup->Setup(this, Position(), popupType, Callback<>::To<&Tile::OnPopupPressed>(*this),
                      GuestCountText(amount));
    _tilePopup->Show();
}

// The turn is compared because guests may queue to pay while others are ordering; their number
// must not appear on the ordering popup.
void Tile::ShowAmountOnPopup(EState turn, int amount) {
    if (_tilePopup && _currentState == turn) _tilePopup->UpdatePopupAmountText(GuestCountText(amount));
}

// The popup takes precedence over the bubble; with neither, the result is the zero point.
Vec3 Tile::_pTapEmojiPosUI() const {
    if (_tilePopup) return _tilePopup->_pTapPosition();
    return _emojiBub ? _emojiBub->_pTapPosition() : Vec3(0);
}

// The two flags choose which lists are searched. With the happiness feature off nobody counts as
// unhappy.
bool Tile::HasUnhappyCustomers(bool orderers, bool payers) const {
    if (!FeatureController::IsFeatureHappiness()) return false;
    return (orderers && IsAnyUnhappy(_customersOrdering)) || (payers && IsAnyUnhappy(_customersPaying));
}

// Goes by what is on display, not by the guests themselves: a visible bubble is enough, while a
// popup must also be marked unhappy.
bool Tile::HasActivelyUnhappyCustomers() const {
    if (_emojiBub && _emojiBub->_pShown()) return true;
    return _tilePopup && _tilePopup->_pIsShowing() && _tilePopup->_pUnhappy();
}

// ---- the countdown

void Tile::UpdateTimedEvent() {
    if (_currentState == EState::NULL_ || !_isWaiterTakingOrderOrPayment || !CafeSpeedController::_pInstance()) return;
    UpdateJobTimeTappablePopups();
    // Comes after this frame's time has been taken off, so a turn can end in the same frame in
    // which its time runs out.
    if (_eventTimer.CatchUpWithTaps(_tilePopup)) OnEventTimerEnd();
}

void Tile::UpdateJobTimeTappablePopups() {
    const auto jobTime = static_cast<float>(_jobTime);
    const float angryTime = GameController::_pGameData()->_pHappinessFillDurationAngry();
    // Stretches the job to the angry time: with a job time of 4 and an angry time of 10, each
    // second takes off 0.4, so the 4 last 10 seconds. Jobs that are already as long are excluded,
    // as the ratio would speed them up. Buffs do not apply meanwhile.
    if (jobTime < angryTime && HasActivelyUnhappyCustomers()) {
        _eventTimer.RunDown(Clock::Delta() * jobTime / angryTime);
        return;
    }
    using Buff = GameDefines::EMenuItemBuffType;
    const Buff buff = _currentState == EState::ORDERING ? Buff::ORDER_SPEED : Buff::PAYMENT_SPEED;
    _eventTimer.RunDown(Clock::Delta() * JobSpeedBuff(buff));
}

float Tile::JobSpeedBuff(GameDefines::EMenuItemBuffType buffType) { return JobSpeed::FromDishes(buffType); }

// ---- taps

void Tile::OnPopupPressed() {
    BoostEventTime();
    if (_currentState == EState::PAYING) {
        _OnUserInteractWhilePaying->Raise(*this, _customersPaying);
    } else if (_currentState == EState::ORDERING) {
        _OnUserInteractWhileOrdering->Raise(*this, _customersOrdering);
    }
}

void Tile::BoostEventTime() {
    // Taps made before the waiter has come have no effect on the timer.
    if (_isWaiterTakingOrderOrPayment) _eventTimer.Tap();
}

void Tile::OnEmojiBubblePressed() {
    // The bubble matters only while an ordering turn is still waiting for its waiter.
    if (_currentState != EState::ORDERING || _isWaiterTakingOrderOrPayment) return;
    _OnUserTappedEmojiBubble->Raise(*this, _customersOrdering);
}

// ---- the end of a turn: money, happiness and the waiters all rely on the order of these steps

void Tile::OnEventTimerEnd() {
    // The member is emptied before the call, so anything the call sets off no longer finds the
    // bubble. The popup below is handled the same way.
    if (_emojiBub) std::exchange(_emojiBub, {})->ReturnToPool();
    if (_tilePopup) {
        std::exchange(_tilePopup, {})->Remove(POPUP_REMOVE_SECONDS);
        _OnRemovePopup.Raise();
    }
    if (_currentState == EState::PAYING) {
        OnFinishPaying();
    } else if (_currentState == EState::ORDERING) {
        OnFinishOrdering();
    }
}

void Tile::OnFinishOrdering() {
    // A copy, so that both events report the guests who ordered even if the tile's list changes
    // during the steps between.
    const Customers ordered = _customersOrdering;
    // Must come before the list is cleared, as the number of ordering guests is needed here.
    CafeController::_pNumCustomersServed(CafeController::_pNumCustomersServed() + _pNumOrderingCustomers());
    SwitchAll(ordered, Character::EState::WAITING_FOR_FOOD);
    _OnAnyTileFinishedOrdering->Raise(*this, ordered);
    _OnFinishOrdering.Raise(ordered);
    RemoveAllOrderingCustomers();
    _isWaiterTakingOrderOrPayment = false;
    // Comes last, so the listeners above still see an ordering turn. TryUpdateState, which follows
    // in the same update, can then start the next one.
    _currentState = EState::NULL_;
}

void Tile::OnFinishPaying() {
    SwitchAll(_customersPaying, Character::EState::LEAVE);
    // Raised while the list is still full, because listeners receive the paying guests from it.
    _OnAnyTileFinishedPaying->Raise(*this, _customersPaying);
    RemoveAllPayingCustomers();
    CafeController::OnMealPurchased();
    _isWaiterTakingOrderOrPayment = false;
    _currentState = EState::NULL_;
    // Unlike the end of ordering, this is raised after the state has been reset, so its listeners
    // find the tile free.
    _OnFinishPaying.Raise();
    // The effects are left out while the camera is focused or when there is no café screen; the
    // payment itself is complete by now.
    if (!CameraController::_pIsFocused() && ScreenCafeRoot::_pInstance()) PlayPayoutEffects();
}

void Tile::RemoveAllOrderingCustomers() {
    // Raised before clearing, so that listeners still learn which guests are being dropped; the
    // paying list follows the same order.
    _OnOderingCustomersCleared->Raise(*this, _customersOrdering);
    _customersOrdering.clear();
}

void Tile::RemoveAllPayingCustomers() {
    _OnPayingCustomersCleared->Raise(*this, _customersPaying);
    _customersPaying.clear();
}

void Tile::PlayPayoutEffects() {
    if (_cashExplosionPfx) _cashExplosionPfx->Play();
    Vec3 canvasPoint{0};
    // If the tile has no point on the canvas, only the flying cash is dropped; particles and sound
    // still play.
    if (CafeController::_pInstance()->TryGetCanvasPoint(Position(), canvasPoint)) {
        StartRoutine(SendCashUiToTopBar(canvasPoint));
    }
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_CASH);
}

// The position is passed by value, since the routine goes on after the caller's local variable is
// gone.
Routine Tile::SendCashUiToTopBar(Vec3 pos3d) {
    for (int i = 0; i < CASH_BURSTS; ++i) {
        // Fetched anew for each burst, because the top bar may disappear during the waits; that
        // burst is then skipped.
        if (const Ref<ScreenLayerTopMain> topBar = ScreenLayerTopMain::_pInstance()) {
            topBar->DoCashExplosionFx(pos3d, {}, CASH_BURST_SCALE);
        }
        co_await WaitSeconds(SECONDS_BETWEEN_CASH_BURSTS);
    }
}
