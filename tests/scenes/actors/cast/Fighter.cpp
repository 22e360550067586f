/*
 * Moves the fighter straight towards the destination its brain gave last, and turns it that way
 * unless it has a target to face.
 */
#include "tests/scenes/actors/cast/Fighter.h"

#include "actors/moves/MovementSystemBase.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"

REGISTER(Fighter)

bool Fighter::OnBrainGivenDestination(Vec3 position, float speedNorm) {
    _destination = position;
    _speed = Data()._walkSpeed * speedNorm;
    return true;
}

void Fighter::OnUpdate() {
    ActorLogicProject::OnUpdate();
    if (!_pIsAlive() || _pMovementSystem()->_pMoveControllingMovement()) return;
    if (!_pHasTarget()) _pForward(_destination - _pPosition());
    // At 2 metres a second, a frame of 0.02 seconds moves it by 0.04 metres at most.
    _pPosition(MoveTowards(_pPosition(), _destination, _speed * Clock::Delta()));
}
