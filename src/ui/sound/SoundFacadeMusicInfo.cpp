#include "ui/sound/SoundFacadeMusicInfo.h"

#include "platform/sound/Sounds.h"

std::string SoundFacadeMusicInfo::GetClip() const {
    if (!audioClips.empty()) return Sounds::AnyOf(audioClips);
    const std::string name = Sounds::AnyOf(resourceLoadedAudioClips);
    return Sounds::Engine().HasClip(name) ? name : std::string();
}
