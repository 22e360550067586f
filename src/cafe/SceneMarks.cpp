#include "cafe/SceneMarks.h"

#include "platform/object/Registration.h"

REGISTER(DeliveryTruck)
REGISTER(ObjectRestoreController)
