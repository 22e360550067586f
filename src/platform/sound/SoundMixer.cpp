/*
 * Copies its groups into the sound engine on loading. From then on levels are set and read there,
 * while _groups keeps the loaded values.
 */
#include "platform/sound/SoundMixer.h"

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "platform/sound/Sounds.h"

REGISTER(SoundMixer)

void SoundMixer::OnLoaded() {
    for (const Group& group : _groups) Sounds::Engine().AddGroup(group.name, group.inside, group.decibels);
}

bool SoundMixer::SetLevel(std::string_view group, float decibels) {
    if (Sounds::Engine().SetLevel(group, decibels)) return true;
    Log::Error(fmt::format("The mixer has no group \"{}\".", group), Name());
    return false;
}

// A result of 0 can also be the true level of a group.
float SoundMixer::Level(std::string_view group) const { return Sounds::Engine().Level(group).value_or(0); }
