/*
 * Takes a routine over by stopping it and starting it here.
 */
#include "core/jobs/CorountineHelper.h"

#include "platform/object/Registration.h"

REGISTER(CorountineHelper)

Routine CorountineHelper::BeginCoroutine(Routine routine) {
    routine.Stop();
    return StartRoutine(std::move(routine));
}
