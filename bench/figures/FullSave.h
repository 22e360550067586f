#pragma once

#include "platform/io/Files.h"
#include "tests/support/TestDevice.h"

/// A device with the game that WriteFullSave has left in the folder, an hour after it was last played.
struct FullSaveDevice : TestDevice {
    explicit FullSaveDevice(const Files::Path& save);
};

/// Keeps the seasonal café open. For the options of a run.
void OpenSeason();
