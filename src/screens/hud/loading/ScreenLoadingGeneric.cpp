#include "screens/hud/loading/ScreenLoadingGeneric.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(ScreenLoadingGeneric)
