#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"
#include "platform/sound/SoundSource.h"

/// What a request to play a group does when that group plays already. This one starts another sound.
/// One instance of each behaviour serves all, by its name.
class SoundSpawnBehaviourBase {
public:
    MEMBER_ENUM(CREATION_BEHAVIOUR, CREATE_NEW = 0, MODIFY_THEN_CREATE_IF_NONE_EXIST = 1, ALWAYS_MODIFY = 2)

    virtual ~SoundSpawnBehaviourBase() = default;

    virtual std::string _pBehaviourName() const { return "SoundSpawnBehaviourBase"; }
    virtual CREATION_BEHAVIOUR _pCreationBehaviour() const { return CREATION_BEHAVIOUR::CREATE_NEW; }
    /// Whether a sound that is modified begins again.
    virtual bool _pRetrigger() const { return true; }
    virtual void OnSoundPlay(SoundSource& /*source*/) const {}
    /// A request came while the sound went on.
    virtual void OnSoundContinue(SoundSource& /*source*/) const {}

    static void Register() { Register(std::make_shared<SoundSpawnBehaviourBase>()); }
    /// An unknown name gets this one.
    static std::shared_ptr<const SoundSpawnBehaviourBase> Find(std::string_view name);

protected:
    /// Takes the place of one with the same name.
    static void Register(std::shared_ptr<const SoundSpawnBehaviourBase> behaviour);

private:
    static inline PerRun<std::map<std::string, std::shared_ptr<const SoundSpawnBehaviourBase>, std::less<>>>
        _allBehaviours;
};
