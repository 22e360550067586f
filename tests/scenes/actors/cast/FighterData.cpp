/*
 * Registers the data type whose fields are listed in its header.
 */
#include "tests/scenes/actors/cast/FighterData.h"

#include "platform/object/Registration.h"

REGISTER(FighterData)
