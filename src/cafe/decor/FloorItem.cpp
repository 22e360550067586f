/*
 * Registers the floor type; its behaviour comes from SurfaceItem.
 */
#include "cafe/decor/FloorItem.h"

#include "platform/object/Registration.h"

REGISTER(FloorItem)
