/*
 * Registers the component that turns pointer clicks into a bindable event.
 */
#include "cafe/areas/TapTarget.h"

#include "platform/object/Registration.h"

REGISTER(TapTarget)
