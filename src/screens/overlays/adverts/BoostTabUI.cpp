#include "screens/overlays/adverts/BoostTabUI.h"

#include "platform/object/Registration.h"

REGISTER(BoostTabUI)
