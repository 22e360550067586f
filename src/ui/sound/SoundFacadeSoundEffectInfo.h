#pragma once

#include <string>
#include <vector>

#include "platform/object/ClassRegistry.h"
#include "platform/sound/SoundSource.h"

/// A group of sounds that stand for the same thing, and how they are played.
struct SoundFacadeSoundEffectInfo {
    std::string soundGroupName;
    std::vector<std::string> audioClips;
    /// The mixer group decides which volume it follows.
    std::string mixer;
    /// When its pool is full, it may take the place of a sound with a lower one.
    int poolPriority = 0;
    /// When it is asked for again sooner than this, it is not heard again. Seconds.
    float leastInterval = 0;
    float volume = 1;
    float pitch = 1;
    float pan = 0;
    float space = 0;
    /// For places with an echo of their own. There are none.
    float reverbZoneMix = 1;
    float dopplerLevel = 0;
    SoundRolloff rolloffMode = SoundRolloff::LOGARITHMIC;
    float minDistance = 1;
    float spread = 0;
    float maxDistance = 500;
    RECORD(soundGroupName, audioClips, mixer, poolPriority, leastInterval, volume, pitch, pan, space, reverbZoneMix,
           dopplerLevel, rolloffMode, minDistance, spread, maxDistance)

    /// One of the clips at random; empty when there are none.
    std::string GetClip() const { return Sounds::AnyOf(audioClips); }
    /// Everything but the clip.
    void ApplyTo(SoundSource& source) const;
};
