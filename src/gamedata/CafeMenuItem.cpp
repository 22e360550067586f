#include "gamedata/CafeMenuItem.h"

#include "platform/object/Registration.h"

REGISTER(CafeMenuItem)
