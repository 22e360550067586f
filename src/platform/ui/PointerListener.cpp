/*
 * Registers the listener, whose handlers each raise the matching event.
 */
#include "platform/ui/PointerListener.h"

#include "platform/object/Registration.h"

REGISTER(PointerListener)
