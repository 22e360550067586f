/*
 * Registers the asset type, whose values and rules are in the header.
 */
#include "economy/buffs/BuffModifier.h"

#include "platform/object/Registration.h"

REGISTER(BuffModifier)
