/*
 * Hands its object to ObjectPoolProject under _type, whether or not it was borrowed there.
 */
#include "core/pools/ReturnToPoolHelper.h"

#include "core/pools/ObjectPoolProject.h"
#include "platform/object/Registration.h"

REGISTER(ReturnToPoolHelper)

void ReturnToPoolHelper::OnParticleSystemStopped() { ObjectPoolProject::ReturnObjectToPool(_type, Object()); }
