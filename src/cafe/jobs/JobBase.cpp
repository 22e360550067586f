/*
 * Carries the shared life of a waiter's job: Initialise stores the waiter and both callbacks and
 * announces the start, OnFinish lets go of the waiter and announces the end. In between,
 * IsUnderWay rests on _character alone, as the status values are all equal.
 */
#include "cafe/jobs/JobBase.h"

#include <utility>

#include "cafe/people/Character.h"
#include "cafe/tables/Tile.h"
#include "platform/object/SceneObject.h"

int JobBase::CompareTo(const JobBase& other) const {
    return _priority == other._priority ? 0 : _priority < other._priority ? -1 : 1;
}

void JobBase::Initialise(Character& character, Callback<> onStart, Callback<> onFinish) {
    _OnStart = std::move(onStart);
    _OnFinish = std::move(onFinish);
    _character = character;
    _status = eStatus::WAITING;
    // Comes last, so that the callback meets a job whose waiter is already set.
    _OnStart();
}

void JobBase::OnFinish() {
    // The finish callback may drop the last other pointer to this job, and _status is still
    // written after it.
    const std::shared_ptr<JobBase> keptAlive = shared_from_this();
    // Routines of a job that was stopped early must not touch the waiter's next one.
    _character = {};
    _OnFinish.CallOnce();
    _status = eStatus::DONE;
}

// Uses _character unchecked, so it may run only between Initialise and OnFinish.
void JobBase::WalkToTable(const Tile& tile) const {
    if (const Ref<SceneObject> orderPoint = tile._pOrderPoint()) _character->SetDestination(orderPoint->Position());
}

void JobBase::FaceTable(const Tile& tile, float rotationSpeed) const {
    _character->RotateToTargetPosition(tile.Position(), rotationSpeed);
}
