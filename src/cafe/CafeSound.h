#pragma once

#include <string_view>

#include "ui/sound/SoundFacade.h"

/// Plays one sound of the group, where there is sound at all.
inline void PlayCafeSound(std::string_view soundGroup, float delay = 0) {
    if (SoundFacade::_pExists()) SoundFacade::_pInstance()->PlayOneShotSFX(soundGroup, delay);
}
