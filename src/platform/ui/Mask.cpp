/*
 * Registers the mask, which merely holds its radius and role.
 */
#include "platform/ui/Mask.h"

#include "platform/object/Registration.h"

REGISTER(Mask)
