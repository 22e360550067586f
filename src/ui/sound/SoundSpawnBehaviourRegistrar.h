#pragma once

#include <algorithm>

#include "ui/sound/SoundSpawnBehaviourBase.h"

/// The sound that plays already begins again.
class SoundSpawnBehaviourRetrigger : public SoundSpawnBehaviourBase {
public:
    std::string _pBehaviourName() const override { return "SoundSpawnBehaviourRetrigger"; }
    CREATION_BEHAVIOUR _pCreationBehaviour() const override {
        return CREATION_BEHAVIOUR::MODIFY_THEN_CREATE_IF_NONE_EXIST;
    }

    static void Register() { SoundSpawnBehaviourBase::Register(std::make_shared<SoundSpawnBehaviourRetrigger>()); }
};

/// The sound that plays already gets louder.
class SoundSpawnBehaviourIncreaseExistingVolume : public SoundSpawnBehaviourBase {
public:
    std::string _pBehaviourName() const override { return "SoundSpawnBehaviourIncreaseExistingVolume"; }
    CREATION_BEHAVIOUR _pCreationBehaviour() const override {
        return CREATION_BEHAVIOUR::MODIFY_THEN_CREATE_IF_NONE_EXIST;
    }
    bool _pRetrigger() const override { return false; }
    void OnSoundContinue(SoundSource& source) const override { source.volume = std::min(source.volume + 0.1f, 1.0f); }

    static void Register() {
        SoundSpawnBehaviourBase::Register(std::make_shared<SoundSpawnBehaviourIncreaseExistingVolume>());
    }
};

/// The sound that plays already gets higher.
class SoundSpawnBehaviourIncreasePitch : public SoundSpawnBehaviourBase {
public:
    std::string _pBehaviourName() const override { return "SoundSpawnBehaviourIncreasePitch"; }
    CREATION_BEHAVIOUR _pCreationBehaviour() const override {
        return CREATION_BEHAVIOUR::MODIFY_THEN_CREATE_IF_NONE_EXIST;
    }
    bool _pRetrigger() const override { return false; }
    void OnSoundContinue(SoundSource& source) const override {
        source.pitch = std::min(source.pitch + 0.1f, SoundSettings::MAX_PITCH);
    }

    static void Register() { SoundSpawnBehaviourBase::Register(std::make_shared<SoundSpawnBehaviourIncreasePitch>()); }
};

/// Makes the behaviours known.
class SoundSpawnBehaviourRegistrar {
public:
    static void Register() {
        SoundSpawnBehaviourBase::Register();
        SoundSpawnBehaviourRetrigger::Register();
        SoundSpawnBehaviourIncreaseExistingVolume::Register();
        SoundSpawnBehaviourIncreasePitch::Register();
    }
};
