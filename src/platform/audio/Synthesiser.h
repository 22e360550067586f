#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/audio/SoundRecipe.h"

/// Samples as a sound device takes them, the channels interleaved.
struct SoundSamples {
    static constexpr int RATE = 44100;

    int channels = 1;
    std::vector<std::int16_t> values;

    double Seconds() const { return static_cast<double>(values.size()) / channels / RATE; }
};

/// Plays an effect into memory. All are made equally loud, but for their own volume. The same recipe gives the same
/// samples. Safe on any thread.
SoundSamples Synthesise(const SoundRecipe& recipe);

/// Plays a tune piece by piece, round after round, so that nobody waits for its end or has to keep it. The recipe must
/// last as long. Safe on any thread, but on one at a time.
class TunePlayer {
public:
    explicit TunePlayer(const SoundRecipe& recipe, double fromSeconds = 0);
    ~TunePlayer();

    SoundSamples Next(double seconds);

private:
    const SoundRecipe& _recipe;
    std::unique_ptr<class Performance> _performance;
};
