#include "ui/sound/SoundFacadeMusicInfo.h"

#include "platform/base/Random.h"
#include "platform/sound/Sounds.h"

namespace {
const std::string& AnyOf(const std::vector<std::string>& clips) {
    return clips[static_cast<std::size_t>(Random::Range(0, static_cast<int>(clips.size())))];
}
}  // namespace

std::string SoundFacadeMusicInfo::GetClip() const {
    if (!audioClips.empty()) return AnyOf(audioClips);
    if (resourceLoadedAudioClips.empty()) return {};
    const std::string& name = AnyOf(resourceLoadedAudioClips);
    return Sounds::Engine().HasClip(name) ? name : std::string();
}
