#pragma once

#include "platform/base/Enum.h"
#include "platform/object/Component.h"

/// Says, as it is created, whether the screen may go dark while nobody touches it.
class SetScreenSleepTimeout final : public Component {
public:
    MEMBER_ENUM(ESleepTimeout, NEVER_SLEEP = -1, SYSTEM_SETTING = -2)

    void OnCreate() override;

private:
    ESleepTimeout _sleepTimeout = ESleepTimeout::SYSTEM_SETTING;

    FIELDS(Component, _sleepTimeout)
};
