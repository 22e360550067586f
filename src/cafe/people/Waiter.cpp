/*
 * Runs a waiter as a small loop: each character update lets a queued job replace idleness or a
 * stroll, starts a stroll if nothing is in hand, then updates the current job. A job reports its
 * end through OnJobFinish, which either clears _currentJob or, after a payment, goes straight on
 * to carrying the money away. _currentJob is the state that these steps share. The rest switches
 * what the hands hold: order pad, money bag and tray.
 */
#include "cafe/people/Waiter.h"

#include <utility>

#include "cafe/jobs/JobController.h"
#include "cafe/jobs/PayBillJob.h"
#include "cafe/jobs/TakeMoneyToCollectionPointJob.h"
#include "cafe/jobs/TakeOrderJob.h"
#include "cafe/jobs/WanderJob.h"
#include "cafe/people/IKControl.h"
#include "economy/buffs/CafeSpeedController.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/walking/PathfindingAgent.h"
#include "platform/walking/WalkingGround.h"
#include "platform/world/ModelRenderer.h"
#include "tutorial/FtueController.h"

REGISTER(Waiter)

namespace {
// A fixed world direction, so the pad flies the same way whichever way the waiter is facing.
constexpr Vec3 PAD_TOSS = FORWARD * 4.0f;
constexpr float PAD_TOSS_HEIGHT = 6;
constexpr float PAD_TOSS_SECONDS = 0.75f;
}  // namespace

// ---- life

void Waiter::OnCreate() {
    Character::OnCreate();
    if (_orderObj) {
        _orderObj->SetActive(false);
        // The rest pose is noted here because TossOrderPad takes the pad off its parent, and
        // ShowOrderPad needs all three values to put it back.
        _orderOriginalRotation = _orderObj->LocalRotation();
        _orderOriginalPosition = _orderObj->LocalPosition();
        _orderParent = _orderObj->Parent();
    }
    RemoveMoneyBag();
    _renderer = Object().GetBelow<ModelRenderer>();
}

void Waiter::OnStart() {
    Character::OnStart();
    RegisterWithController();
}

void Waiter::OnDisable() {
    Character::OnDisable();
    ForceStopJob();
}

void Waiter::OnDestroy() {
    UnregisterFromController();
    Character::OnDestroy();
}

void Waiter::SetMoveSpeed() {
    if (!_agent || !CafeSpeedController::_pInstance()) return;
    // That lesson needs a table to be kept waiting.
    if (FtueController::IsModuleRunning(FtueModuleBase::EModuleType::HAPPINESS_2)) return _agent->_pMaxSpeed(0);
    _agent->_pMaxSpeed(BASE_MOVE_SPEED);
    AddSpeedBoostModifier();
}

// ---- jobs

void Waiter::OnCharacterUpdate() {
    Character::OnCharacterUpdate();
    if (!WalkingGround::Active()) return;
    // A stroll counts as idle and gives way to queued work. Any other job keeps its place until it
    // finishes or is stopped.
    if (!_currentJob || dynamic_cast<WanderJob*>(_currentJob.get())) TakeQueuedJob();
    if (!_currentJob) StartJob(std::make_shared<WanderJob>());
    // The local copy keeps the job alive through its own OnUpdate, since OnJobFinish may reset
    // _currentJob in the middle of that call.
    if (const std::shared_ptr<JobBase> job = _currentJob) job->OnUpdate();
}

void Waiter::TakeQueuedJob() {
    const auto queue = JobController::_pInstance();
    const std::shared_ptr<JobBase> job = queue ? queue->GetJob() : nullptr;
    if (!job) return;
    if (_currentJob) _currentJob->OnFinish();
    StartJob(job);
}

void Waiter::StartJob(std::shared_ptr<JobBase> job) {
    // Set before OnStart, so that a job which finishes at once is already the current one when
    // OnJobFinish looks at it.
    _currentJob = job;
    job->OnStart(*this, {}, Callback<>::To<&Waiter::OnJobFinish>(*this));
}

void Waiter::OnJobFinish() {
    // The job that has just ended is still in _currentJob here, and its type decides what follows.
    // After PayBillJob the money is carried away before the queue is asked again.
    if (!IsWorkingTakePaymentJobAtTable()) return _currentJob.reset();
    ShowMoneyBag(true);
    StartJob(std::make_shared<TakeMoneyToCollectionPointJob>());
}

void Waiter::ForceStopJob() {
    if (_currentJob) _currentJob->OnFinish();
    _currentJob.reset();
}

bool Waiter::IsWorkingTakeOrderJobAtTable() const {
    const auto* job = dynamic_cast<const TakeOrderJob*>(_currentJob.get());
    return job && job->_pJobStage() != TakeOrderJob::EJobStage::WALK_TO_KITCHEN_WITH_ORDER;
}

bool Waiter::IsWorkingTakePaymentJobAtTable() const { return dynamic_cast<const PayBillJob*>(_currentJob.get()); }

// ---- what the hands hold

void Waiter::SetOrderVisualObj(bool isActive) {
    if (!_orderObj) return;
    if (isActive) {
        ShowOrderPad();
    } else {
        TossOrderPad();
    }
    if (_ikControl) _ikControl->SetIkActive(isActive, true);
}

void Waiter::ShowOrderPad() {
    // The last toss may still be in the air.
    Tween::KillAllOf(*_orderObj);
    _orderObj->SetActive(true);
    // The parent comes before the turn and position, because both are relative to it.
    _orderObj->SetParent(_orderParent.Get());
    _orderObj->SetLocalRotation(_orderOriginalRotation);
    _orderObj->SetLocalPosition(_orderOriginalPosition);
}

void Waiter::TossOrderPad() {
    // Without a parent the pad no longer moves with the waiter while it is in the air.
    _orderObj->SetParent(nullptr);
    Tween::Jump(*_orderObj, _pPosition() + PAD_TOSS, PAD_TOSS_HEIGHT, 1, PAD_TOSS_SECONDS)
        .Eased(Ease::LINEAR)
        .OnComplete(*_orderObj, [pad = _orderObj] { pad->SetActive(false); });
}

void Waiter::ShowMoneyBag(bool isShown) {
    if (_moneyBagObj) _moneyBagObj->SetActive(isShown);
}

void Waiter::CarryTray(bool isCarrying) {
    if (_trayObj) _trayObj->SetActive(isCarrying);
    if (_ikControl) _ikControl->SetIkActive(isCarrying, false);
}
