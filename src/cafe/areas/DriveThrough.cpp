/*
 * Registers DriveThrough, which adds no behaviour of its own to LockedArea.
 */
#include "cafe/areas/DriveThrough.h"

#include "platform/object/Registration.h"

REGISTER(DriveThrough)
