/*
 * Registers the group; its toggles set and clear the chosen one.
 */
#include "platform/ui/ToggleGroup.h"

#include "platform/object/Registration.h"
#include "platform/ui/Toggle.h"

REGISTER(ToggleGroup)
