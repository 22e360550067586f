#pragma once

#include <string>
#include <vector>

#include "platform/object/ClassRegistry.h"

/// A group of tunes for the same occasion.
struct SoundFacadeMusicInfo {
    std::string musicGroupName;
    std::vector<std::string> audioClips;
    /// Used when there are no clips: names that may turn out to be missing.
    std::vector<std::string> resourceLoadedAudioClips;
    float volume = 1;
    float pan = 0;
    RECORD(musicGroupName, audioClips, resourceLoadedAudioClips, volume, pan)

    /// One of them at random; empty when there is none.
    std::string GetClip() const;
};
