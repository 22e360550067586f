#pragma once

#include <memory>

#include "platform/audio/Synthesiser.h"
#include "platform/base/Maths.h"

/// What can make sounds heard. The engine works the same without one.
class SoundDevice {
public:
    struct Voice {
        float gain = 1;
        float pitch = 1;
        /// Of length 1, from the listener: x right, y up, z forward.
        Vec3 direction{0, 0, 1};
        /// How wide it sounds, in degrees.
        float spread = 0;
        bool isLoop = false;
    };

    virtual ~SoundDevice() = default;

    /// Answers a number for the clip.
    virtual int AddClip(const SoundSamples& samples) = 0;
    /// Answers a number for the voice, or -1 when the device cannot play any more.
    virtual int Start(int clip, double fromSeconds, const Voice& voice) = 0;
    /// Likewise, for a voice that plays what is appended to it, piece by piece. It cannot loop.
    virtual int StartStream(const Voice& voice) = 0;
    virtual void Append(int stream, const SoundSamples& piece) = 0;
    /// How many pieces it has not played to their ends.
    virtual int PiecesLeft(int stream) = 0;
    virtual void Change(int voice, const Voice& changed) = 0;
    /// Without a click. The number is not valid any more.
    virtual void Stop(int voice) = 0;
    virtual void SetPaused(bool isPaused) = 0;
};
