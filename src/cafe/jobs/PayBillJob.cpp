/*
 * Runs a waiter's visit to a paying table in two stages. Arrival at the table ends the walk and
 * tells the table that the waiter is there. From then on each update only turns the waiter towards
 * the table, until the table's own event calls OnFinish.
 */
#include "cafe/jobs/PayBillJob.h"

#include <utility>

#include "cafe/people/Character.h"
#include "cafe/tables/Tile.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"

PayBillJob::PayBillJob(Ref<Tile> tile) : JobBase(tile) {
    if (const auto balance = GameController::_pGameData()) _priority = balance->_pPayBillPriority();
}

void PayBillJob::OnStart(Character& character, Callback<> onStart, Callback<> onFinish) {
    Initialise(character, std::move(onStart), std::move(onFinish));
    if (!_tile) return;
    _tile->_OnFinishPaying.Add<&PayBillJob::OnTableFinishingPaying>(*this);
    SwitchStage(EJobStage::WALKING_TO_ORDER_POINT);
}

void PayBillJob::OnUpdate() {
    if (IsUnderWay() && _tile) UpdateStage();
}

void PayBillJob::OnFinish() {
    if (_tile && _character) {
        // The amount is handed over before the base class finishes the job, so whatever follows
        // the finish already finds it on the character.
        _character->_pMoneyAmount(_tile->_pIncome());
        _tile->_OnFinishPaying.Remove<&PayBillJob::OnTableFinishingPaying>(*this);
    }
    JobBase::OnFinish();
}

void PayBillJob::SwitchStage(EJobStage stage) {
    if (!_character) return;
    _jobStage = stage;
    if (stage == EJobStage::WALKING_TO_ORDER_POINT) {
        WalkToTable(*_tile);
    } else {
        _tile->OnWaiterTakingOrderOrPayment();
    }
}

void PayBillJob::UpdateStage() {
    if (_jobStage == EJobStage::TAKING_PAYMENT) {
        FaceTable(*_tile, Character::TURN_SPEED);
    } else if (_character->_pIsAtDestination()) {
        SwitchStage(EJobStage::TAKING_PAYMENT);
    }
}

void PayBillJob::OnTableFinishingPaying() { OnFinish(); }
