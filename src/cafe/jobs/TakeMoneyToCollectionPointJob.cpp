/*
 * Sends a waiter to the money drop point and leaves a bag there. OnStart reads the target once,
 * updates wait for arrival, and DropMoney hands over the amount the waiter holds before it
 * finishes the job. A stage change needs a Waiter with an agent and an existing Management;
 * without them the stage stays as it was.
 */
#include "cafe/jobs/TakeMoneyToCollectionPointJob.h"

#include <utility>

#include "cafe/areas/Management.h"
#include "cafe/areas/MoneyCollectionPointController.h"
#include "cafe/people/IKControl.h"
#include "cafe/people/Waiter.h"
#include "platform/object/SceneObject.h"

namespace {
void HoldBag(const Waiter& waiter, bool isHolding) {
    if (const Ref<IKControl> hands = waiter._pIkControl()) hands->SetIkActive(isHolding, true);
}
}  // namespace

void TakeMoneyToCollectionPointJob::OnStart(Character& character, Callback<> onStart, Callback<> onFinish) {
    Initialise(character, std::move(onStart), std::move(onFinish));
    _moneyCollectionPointController = MoneyCollectionPointController::_pInstance();
    if (_moneyCollectionPointController && _moneyCollectionPointController->_pMoneyDropPoint())
        _destination = _moneyCollectionPointController->_pMoneyDropPoint()->Position();
    SwitchStage(EJobStage::WALKING_TO_MONEY_POINT);
}

void TakeMoneyToCollectionPointJob::OnUpdate() {
    if (IsUnderWay() && _moneyCollectionPointController) UpdateStage();
}

void TakeMoneyToCollectionPointJob::UpdateStage() {
    // The stage check keeps a waiter who stands at the point from dropping the bag again in a
    // later update.
    if (_jobStage == EJobStage::WALKING_TO_MONEY_POINT && _character->_pIsAtDestination())
        SwitchStage(EJobStage::DROP_MONEY);
}

void TakeMoneyToCollectionPointJob::SwitchStage(EJobStage stage) {
    const Ref<Waiter> waiter = _character.As<Waiter>();
    if (!waiter || !waiter->_pAgent() || !Management::_pInstance()) return;
    _jobStage = stage;
    if (stage == EJobStage::DROP_MONEY) return DropMoney(*waiter);
    HoldBag(*waiter, true);
    waiter->SetDestination(_destination);
}

void TakeMoneyToCollectionPointJob::DropMoney(Waiter& waiter) {
    waiter.RemoveMoneyBag();
    HoldBag(waiter, false);
    _moneyCollectionPointController->AddMoneyBag(waiter._pHand(), waiter._pMoneyAmount());
    // Comes after AddMoneyBag, so the new bag is already at the point when the manager is asked to
    // collect.
    Management::_pInstance()->TryTriggerManagerCollectMoney();
    OnFinish();
}
