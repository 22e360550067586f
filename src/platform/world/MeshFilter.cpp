/*
 * Registers a component that carries a mesh and has no behaviour.
 */
#include "platform/world/MeshFilter.h"

#include "platform/object/Registration.h"

REGISTER(MeshFilter)
