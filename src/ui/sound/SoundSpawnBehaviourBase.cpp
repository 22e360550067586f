#include "ui/sound/SoundSpawnBehaviourBase.h"

#include <fmt/format.h>

#include "platform/base/Log.h"

void SoundSpawnBehaviourBase::Register(std::shared_ptr<const SoundSpawnBehaviourBase> behaviour) {
    (*_allBehaviours)[behaviour->_pBehaviourName()] = std::move(behaviour);
}

std::shared_ptr<const SoundSpawnBehaviourBase> SoundSpawnBehaviourBase::Find(std::string_view name) {
    if (const auto found = _allBehaviours->find(name); found != _allBehaviours->end()) return found->second;
    Log::Error(fmt::format("There is no spawn behaviour \"{}\"", name));
    return std::make_shared<SoundSpawnBehaviourBase>();
}
