#pragma once

#include <atomic>
#include <cstdint>
#include <vector>

#include "platform/audio/SoundRecipe.h"

/// Samples as a sound device takes them, the channels interleaved.
struct SoundSamples {
    static constexpr int RATE = 44100;

    int channels = 1;
    std::vector<std::int16_t> values;

    double Seconds() const { return static_cast<double>(values.size()) / channels / RATE; }
};

/// Plays a recipe into memory. The same recipe gives the same samples. Safe on any thread; once "stop" is set, it
/// answers early with whatever there is.
SoundSamples Synthesise(const SoundRecipe& recipe, const std::atomic<bool>& stop);
