#include "services/device/SetScreenSleepTimeout.h"

#include "platform/object/Registration.h"
#include "platform/services/Device.h"

REGISTER(SetScreenSleepTimeout)

void SetScreenSleepTimeout::OnCreate() {
    Component::OnCreate();
    Device::SetScreenCanSleep(_sleepTimeout != ESleepTimeout::NEVER_SLEEP);
}
