#pragma once

#include "platform/audio/SoundEngine.h"

/// The sounds of the run. They follow the real time of the frames and pause with the app.
class Sounds {
public:
    static SoundEngine& Engine();
    /// Makes the sounds heard. Without this, or without a device, all goes on in silence.
    static void OpenDevice();

    /// One of them at random; empty when there are none. Draws from a luck of its own: the game's must not depend on
    /// what is heard.
    static std::string AnyOf(const std::vector<std::string>& clips);

    /// The app went to the background, or came back.
    static void SetPaused(bool isPaused);
};
