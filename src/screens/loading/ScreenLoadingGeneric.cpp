/*
 * Registers ScreenLoadingGeneric, which needs no further code here.
 */
#include "screens/loading/ScreenLoadingGeneric.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(ScreenLoadingGeneric)
