#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "ui/sound/SoundFacadeSoundEffectInfo.h"
#include "ui/sound/SoundSpawnBehaviourBase.h"

/// One of the sources that the effects are played through. Its pool updates it.
class SoundFacadePooledElement final : public Component {
public:
    using Completion = Callback<const SoundFacadeSoundEffectInfo&>;

    /// A sound to play. One that modifies what the element plays already may leave it playing.
    struct Request {
        float delay = 0;
        Completion onCompletedBespoke;
        std::string tag;
        Vec3 position{0};
        Ref<SceneObject> trackableTransform;
        std::shared_ptr<const SoundFacadeSoundEffectInfo> soundEffectInfo;
        std::shared_ptr<const SoundSpawnBehaviourBase> spawnBehaviour;
        bool isLoop = false;
    };
    Ref<SoundSource> LoadAudio(Request request, std::function<void(SoundFacadePooledElement&)> onCompleted,
                               bool isModified);
    void UpdateElement();
    void LateUpdateElement();
    /// It counts as over from the next update on, also when it had not begun.
    void Stop();
    /// Another sound takes it over: nobody is told of the end of this one.
    void OnHijack();

    Ref<SoundSource> _pAudioSource() const { return _audioSource; }
    void _pAudioSource(Ref<SoundSource> source) { _audioSource = source; }
    const std::shared_ptr<const SoundFacadeSoundEffectInfo>& _pSoundEffectInfo() const {
        return _playing.soundEffectInfo;
    }
    const std::string& _pTag() const { return _playing.tag; }
    void _pTag(std::string tag) { _playing.tag = std::move(tag); }
    Ref<SceneObject> _pTrackableTransform() const { return _playing.trackableTransform; }
    int _pPriority() const { return _playing.soundEffectInfo ? _playing.soundEffectInfo->poolPriority : 0; }

private:
    static constexpr double NEVER_STARTS = -1;

    void StartPlaying();

    Ref<SoundSource> _audioSource;
    Request _playing;
    std::function<void(SoundFacadePooledElement&)> _onCompleted;
    double _startTime = 0;
    bool _startedPlaying = false;

    FIELDS(Component, _audioSource)
};
