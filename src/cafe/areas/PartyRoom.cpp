/*
 * Registers PartyRoom, whose behaviour comes entirely from LockedArea.
 */
#include "cafe/areas/PartyRoom.h"

#include "platform/object/Registration.h"

REGISTER(PartyRoom)
