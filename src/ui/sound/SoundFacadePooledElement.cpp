#include "ui/sound/SoundFacadePooledElement.h"

#include <utility>

#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"

REGISTER(SoundFacadePooledElement)

Ref<SoundSource> SoundFacadePooledElement::LoadAudio(Request request,
                                                     std::function<void(SoundFacadePooledElement&)> onCompleted,
                                                     bool isModified) {
    _playing = std::move(request);
    _onCompleted = std::move(onCompleted);
    const Ref<SceneObject> followed = _playing.trackableTransform;
    SetPosition(followed ? followed->Position() : _playing.position);

    if (isModified && !_playing.spawnBehaviour->_pRetrigger()) {
        _playing.spawnBehaviour->OnSoundContinue(*_audioSource);
        return _audioSource;
    }
    _audioSource->clip = _playing.soundEffectInfo->GetClip();
    _audioSource->group = _playing.soundEffectInfo->mixer;
    _audioSource->isLoop = _playing.isLoop;
    _audioSource->priority = _pPriority();
    _startedPlaying = false;
    _startTime = Clock::RealTime() + _playing.delay;
    if (_playing.delay == 0) StartPlaying();
    return _audioSource;
}

void SoundFacadePooledElement::StartPlaying() {
    _startedPlaying = true;
    _playing.soundEffectInfo->ApplyTo(*_audioSource);
    _audioSource->Stop();
    _audioSource->Play();
    _playing.spawnBehaviour->OnSoundPlay(*_audioSource);
}

void SoundFacadePooledElement::UpdateElement() {
    if (Clock::RealTime() < _startTime) return;
    if (_startTime >= 0 && !_startedPlaying) return StartPlaying();
    if (_audioSource->IsPlaying()) return;

    // Back to the pool first: whoever is told may play the next sound through this very element.
    const Completion onCompletedBespoke = std::exchange(_playing.onCompletedBespoke, {});
    const auto soundEffectInfo = _playing.soundEffectInfo;
    std::exchange(_onCompleted, {})(*this);
    Guarded("the end of a sound", [&] { onCompletedBespoke(*soundEffectInfo); });
}

void SoundFacadePooledElement::LateUpdateElement() {
    if (const Ref<SceneObject> followed = _playing.trackableTransform) SetPosition(followed->Position());
}

void SoundFacadePooledElement::Stop() {
    _audioSource->Stop();
    if (!_startedPlaying) _startTime = NEVER_STARTS;
}

void SoundFacadePooledElement::OnHijack() {
    _audioSource->Stop();
    _playing.onCompletedBespoke = {};
    _startedPlaying = false;
}
