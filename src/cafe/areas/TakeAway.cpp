/*
 * Registers TakeAway, which takes its tap handling from LockedArea.
 */
#include "cafe/areas/TakeAway.h"

#include "platform/object/Registration.h"

REGISTER(TakeAway)
