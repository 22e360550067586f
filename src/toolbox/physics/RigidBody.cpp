/*
 * Registers the body as a component, and adds no behaviour.
 */
#include "toolbox/physics/RigidBody.h"

#include "platform/object/Registration.h"

REGISTER(RigidBody)
