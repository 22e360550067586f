#include "flow/map/LaplandCafeOnMap.h"

#include "flow/TimedEventController.h"
#include "gamedata/GlobalDefines.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(LaplandCafeOnMap)

void LaplandCafeOnMap::OnCreate() {
    Component::OnCreate();
    Object().SetActive(TimedEventController::IsTimedEventActive(GlobalDefines::LAPLAND_CAFE_EVENT_ID));
}
