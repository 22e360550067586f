#pragma once

#include "platform/audio/SoundDevice.h"

/// The loudspeakers of the machine.
class OpenAlDevice {
public:
    /// Null when there are none, or they are taken.
    static std::unique_ptr<SoundDevice> Open();
};
