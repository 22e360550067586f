#pragma once

#include "platform/audio/SoundEngine.h"

/// The sounds of the run. They follow the real time of the frames and pause with the app.
class Sounds {
public:
    static SoundEngine& Engine();
    /// Makes the sounds heard. Without this, or without a device, all goes on in silence.
    static void OpenDevice();

    /// The app went to the background, or came back.
    static void SetPaused(bool isPaused);
};
