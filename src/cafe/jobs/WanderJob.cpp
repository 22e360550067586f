/*
 * Gives the character one random destination at the start and finishes on the first update that
 * finds it there, so each job covers a single walk.
 */
#include "cafe/jobs/WanderJob.h"

#include <utility>

#include "cafe/CafeController.h"
#include "cafe/people/Character.h"

void WanderJob::OnStart(Character& character, Callback<> onStart, Callback<> onFinish) {
    Initialise(character, std::move(onStart), std::move(onFinish));
    if (const auto cafe = CafeController::_pInstance()) character.SetDestination(cafe->GetWaiterRandomMovePosition());
}

void WanderJob::OnUpdate() {
    if (IsUnderWay() && _character->_pIsAtDestination()) OnFinish();
}
