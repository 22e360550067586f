/*
 * Registers the joint, and gives back its count when a Protection ends.
 */
#include "toolbox/physics/PhysicsJoint.h"

#include "platform/object/Registration.h"
#include "toolbox/physics/RigidBody.h"

REGISTER(PhysicsJoint)

PhysicsJoint::Protection::~Protection() {
    if (_joint) --_joint->_protections;
}
