#include "ui/sound/SoundFacade.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "core/helpers/SceneObjectExtensions.h"
#include "core/maths/Easing.h"
#include "gamedata/GlobalDefines.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Routine.h"
#include "platform/io/Preferences.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/scene/Scenes.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "ui/sound/SoundSpawnBehaviourRegistrar.h"

REGISTER(SoundFacade)

/// One channel: its level, and who wants it silent.
class SoundFacade::MixerGroupVolume {
public:
    MixerGroupVolume() = default;
    MixerGroupVolume(const MixerGroupVolume&) = delete;
    MixerGroupVolume& operator=(const MixerGroupVolume&) = delete;

    bool _pMute() const { return _requestedMute || _userMute; }
    void RequestMute(bool wantMute, const Identity& requester, int priority) {
        _muteRequests.RequestState(wantMute, requester, priority, true);
    }

    bool _userMute = false;
    float _volume = 1;

private:
    bool _requestedMute = false;
    BooleanStateRequests _muteRequests{[this](bool mute) { _requestedMute = mute; }, [this] { return _requestedMute; },
                                       false, BooleanStateRequests::ERequestField::SOURCE};
};

SoundFacade::SoundFacade() = default;
SoundFacade::~SoundFacade() = default;

double SoundFacade::_pRealTime() const { return Clock::RealTime(); }

// ---- life

void SoundFacade::OnCreate() {
    InitialisationObject::OnCreate();
    for (int channel = 0; channel < static_cast<int>(eVolumeChannels::NUM_CHANNELS); ++channel)
        _volumes[static_cast<eVolumeChannels>(channel)] = std::make_unique<MixerGroupVolume>();
    ObjectRegistry::KeepForever(Object());
    StartRoutine(FollowListenerTarget());
    OnApplicationPauseManager::RegisterOnSaveCallBack<&SoundFacade::SaveLevels>(*this);
}

void SoundFacade::startInitialising() {
    if (_currentState == InitialisationState::INITIALISING) return;
    _currentState = InitialisationState::INITIALISING;
    Initialise();
    _currentState = InitialisationState::FINISHED;
}

void SoundFacade::Initialise() {
    Log::Info("Initialising Sound Facade");
    _instance = this;
    SoundSpawnBehaviourRegistrar::Register();
    _oneShotPool = std::make_unique<SoundFacadePool>(Object(), _oneShotPoolSize, "OneShot");
    _loopingPool = std::make_unique<SoundFacadePool>(Object(), _loopingPoolSize, "Looping");
    _asMusic1 = MakeMusicSource("Music1", _mixerGroupMusicTrack1);
    _asMusic2 = MakeMusicSource("Music2", _mixerGroupMusicTrack2);

    const Ref<SceneObject> listener = Object().Find("Listener");
    _listener =
        Extensions::EnsureComponent<SoundListener>(listener ? *listener : SceneObject::Make("Listener", &Object()));

    if (_mixerGroupMusicTrack1.empty()) Log::Error("mixerMusicTrack1 has not been set on SoundFacade");
    if (_mixerGroupMusicTrack2.empty()) Log::Error("mixerMusicTrack2 has not been set on SoundFacade");
    for (const SoundFacadeMusicInfo& music : _music)
        _musicLookup[music.musicGroupName] = std::make_shared<const SoundFacadeMusicInfo>(music);
    for (const SoundFacadeSoundEffectInfo& effect : _soundEffectGroups)
        _sfxLookup[effect.soundGroupName] = std::make_shared<const SoundFacadeSoundEffectInfo>(effect);
    SetMixerLevel(MIXER_PARAM_VOL_MUSIC1, VOLUME_DB_MIN);
    SetMixerLevel(MIXER_PARAM_VOL_MUSIC2, VOLUME_DB_MIN);
    if (_saveLevels) LoadLevels();
    _initialised = true;
}

SoundSource& SoundFacade::MakeMusicSource(const std::string& name, const std::string& group) {
    SoundSource& source = SceneObject::Make(name, &Object()).Add<SoundSource>();
    source.isLoop = true;
    source.group = group;
    source.priority = std::numeric_limits<int>::max();
    return source;
}

void SoundFacade::OnUpdate() {
    InitialisationObject::OnUpdate();
    if (!_initialised) return;
    UpdateMusicFade();
    UpdateGameSfxFade();
    _oneShotPool->UpdateUsedElements();
    _loopingPool->UpdateUsedElements();
    if (!_debugReportPoolStatus) return;
    Log::Info(_oneShotPool->ReportPools());
    _debugReportPoolStatus = false;
}

void SoundFacade::OnLateUpdate() {
    InitialisationObject::OnLateUpdate();
    if (!_initialised) return;
    _oneShotPool->LateUpdateUsedElements();
    _loopingPool->LateUpdateUsedElements();
    PlaceListener();
}

void SoundFacade::OnAppPause(bool isPaused) {
    InitialisationObject::OnAppPause(isPaused);
    // The system may end the app in the background without another word.
    if (isPaused) SaveLevels();
}

void SoundFacade::OnDestroy() {
    InitialisationObject::OnDestroy();
    SaveLevels();
}

// ---- the listener

Routine SoundFacade::FollowListenerTarget() {
    while (true) {
        co_await EndOfFrame();
        PlaceListener();
    }
}

void SoundFacade::PlaceListener() {
    const Ref<SceneObject> target = _audioListenerFollowTransform;
    if (!target || !_listener) return;
    _listener->SetPosition(target->Position());
    _listener->Object().SetRotation(target->Rotation());
}

// ---- effects

Ref<SoundSource> SoundFacade::Play(Kind kind, std::string_view soundGroupID, std::string_view spawnBehaviour,
                                   SoundFacadePooledElement::Request request) {
    const auto group = _sfxLookup.find(soundGroupID);
    if (group == _sfxLookup.end()) {
        Log::Error(fmt::format("No SFX with Group ID Key: {}", soundGroupID));
        return {};
    }
    const double begins = _pRealTime() + static_cast<double>(request.delay);
    const auto [last, isFirst] = _sfxTimes.try_emplace(group->first, begins);
    // The last one may still wait for its delay.
    if (!isFirst && std::abs(begins - last->second) < static_cast<double>(group->second->leastInterval)) return {};
    last->second = begins;
    request.soundEffectInfo = group->second;
    request.spawnBehaviour = SoundSpawnBehaviourBase::Find(spawnBehaviour);
    request.isLoop = kind == Kind::LOOPING;

    using enum SoundSpawnBehaviourBase::CREATION_BEHAVIOUR;
    SoundFacadePool& pool = request.isLoop ? *_loopingPool : *_oneShotPool;
    const auto behaviour = request.spawnBehaviour->_pCreationBehaviour();
    Ref<SoundFacadePooledElement> element;
    if (behaviour != CREATE_NEW) element = pool.GetExistingElementByGroupName(soundGroupID);
    const bool isModified = static_cast<bool>(element);
    if (!element && behaviour != ALWAYS_MODIFY) element = pool.GetFreeElement(group->second->poolPriority);
    if (!element) {
        if (request.isLoop) Log::Error("No free elements!");
        return {};
    }
    return element->LoadAudio(
        std::move(request), [&pool](SoundFacadePooledElement& over) { pool.ReturnToPool(over); }, isModified);
}

Ref<SoundSource> SoundFacade::PlayOneShotSFX(std::string_view soundGroupID, float delay, Completion onCompleted,
                                             std::string tagName, std::string_view spawnBehaviour) {
    return PlayOneShotSFX(soundGroupID, Vec3(0), delay, std::move(onCompleted), std::move(tagName), spawnBehaviour);
}
Ref<SoundSource> SoundFacade::PlayOneShotSFX(std::string_view soundGroupID, Vec3 position, float delay,
                                             Completion onCompleted, std::string tagName,
                                             std::string_view spawnBehaviour) {
    return Play(Kind::ONE_SHOT, soundGroupID, spawnBehaviour,
                {delay, std::move(onCompleted), std::move(tagName), position});
}
Ref<SoundSource> SoundFacade::PlayOneShotSFX(std::string_view soundGroupID, SceneObject& followTarget, float delay,
                                             Completion onCompleted, std::string tagName,
                                             std::string_view spawnBehaviour) {
    return Play(Kind::ONE_SHOT, soundGroupID, spawnBehaviour,
                {delay, std::move(onCompleted), std::move(tagName), Vec3(0), followTarget});
}
Ref<SoundSource> SoundFacade::PlayLoopingSFX(std::string_view soundGroupID, float delay, Completion onCompleted,
                                             std::string tagName, std::string_view spawnBehaviour) {
    return PlayLoopingSFX(soundGroupID, Vec3(0), delay, std::move(onCompleted), std::move(tagName), spawnBehaviour);
}
Ref<SoundSource> SoundFacade::PlayLoopingSFX(std::string_view soundGroupID, Vec3 position, float delay,
                                             Completion onCompleted, std::string tagName,
                                             std::string_view spawnBehaviour) {
    return Play(Kind::LOOPING, soundGroupID, spawnBehaviour,
                {delay, std::move(onCompleted), std::move(tagName), position});
}
Ref<SoundSource> SoundFacade::PlayLoopingSFX(std::string_view soundGroupID, SceneObject& followTarget, float delay,
                                             Completion onCompleted, std::string tagName,
                                             std::string_view spawnBehaviour) {
    return Play(Kind::LOOPING, soundGroupID, spawnBehaviour,
                {delay, std::move(onCompleted), std::move(tagName), Vec3(0), followTarget});
}

void SoundFacade::TapIfSilent() {
    const auto isNow = [now = _pRealTime()](const auto& groupTime) { return groupTime.second == now; };
    if (std::ranges::none_of(_sfxTimes, isNow)) PlayOneShotSFX(GlobalDefines::AUDIOGROUP_SFX_INTERACT);
}

void SoundFacade::StopAllLoopingAudio() { _loopingPool->StopAll(); }
void SoundFacade::StopAllLoopingAudioByGroupName(std::string_view soundGroupID) {
    _loopingPool->StopAllByGroupName(soundGroupID);
}
void SoundFacade::StopAllLoopingAudioByClipName(std::string_view clipName) {
    _loopingPool->StopAllByClipName(clipName);
}
void SoundFacade::StopAllLoopingAudioByTag(std::string_view tagName) { _loopingPool->StopAllByTag(tagName); }
void SoundFacade::StopAllLoopingAudioByTrackedTransform(const SceneObject& transform) {
    _loopingPool->StopAllByTransform(transform);
}
void SoundFacade::StopLoopingAudioByAudioSource(Ref<SoundSource> audioSource) {
    if (audioSource) _loopingPool->StopByAudioSource(*audioSource);
}

Ref<SoundSource> SoundFacade::GetPlayingAudioSourceByTag(std::string_view tagName) const {
    const Ref<SoundSource> source = _oneShotPool->FindActiveAudioSourceByTag(tagName);
    return source ? source : _loopingPool->FindActiveAudioSourceByTag(tagName);
}
Ref<SoundSource> SoundFacade::GetPlayingAudioSourceByClipName(std::string_view clipName) const {
    const Ref<SoundSource> source = _oneShotPool->FindActiveAudioSource(clipName);
    return source ? source : _loopingPool->FindActiveAudioSource(clipName);
}
void SoundFacade::GetAllPlayingAudioSourcesByTag(std::string_view tagName, AudioSources& list) const {
    _oneShotPool->FindActiveAudioSourcesByTag(tagName, list, true);
    _loopingPool->FindActiveAudioSourcesByTag(tagName, list, false);
}
void SoundFacade::GetAllPlayingAudioSourcesByClipName(std::string_view clipName, AudioSources& list) const {
    list.clear();
    _oneShotPool->FindActiveAudioSources(clipName, list);
    _loopingPool->FindActiveAudioSources(clipName, list);
}

// ---- music

void SoundFacade::PlayMusic(std::string_view soundGroupID, float crossFadeTime, bool allowRetrigger) {
    const auto group = _musicLookup.find(soundGroupID);
    if (group == _musicLookup.end()) {
        Log::Error(fmt::format("No Music with Group ID Key: {}", soundGroupID));
        return;
    }
    // While the music fades out, nothing is audible that could go on.
    if (group->second == _currentMusicGroup && _currentMusicState != eMusicState::NONE && !allowRetrigger) return;
    _currentMusicGroup = group->second;

    const bool isFirst = _currentMusicState != eMusicState::TRACK1;
    SoundSource& next = isFirst ? *_asMusic1 : *_asMusic2;
    SoundSource& previous = isFirst ? *_asMusic2 : *_asMusic1;
    next.Stop();
    next.clip = _currentMusicGroup->GetClip();
    next.volume = _currentMusicGroup->volume;
    next.pan = _currentMusicGroup->pan;
    next.Play();
    _currentMusicState = isFirst ? eMusicState::TRACK1 : eMusicState::TRACK2;
    if (crossFadeTime > 0) {
        _music1FadeStartDB = MixerLevel(MIXER_PARAM_VOL_MUSIC1);
        _music2FadeStartDB = MixerLevel(MIXER_PARAM_VOL_MUSIC2);
        _musicFade = {true, _pRealTime(), crossFadeTime};
    } else {
        previous.volume = 0;
        previous.Stop();
        SetMusicLevels(VOLUME_DB_MAX, VOLUME_DB_MIN);
    }
}

void SoundFacade::FadeMusicOut(float fadeTime) {
    _currentMusicState = eMusicState::NONE;
    if (fadeTime > 0) {
        _music1FadeStartDB = MixerLevel(MIXER_PARAM_VOL_MUSIC1);
        _music2FadeStartDB = MixerLevel(MIXER_PARAM_VOL_MUSIC2);
        _musicFade = {true, _pRealTime(), fadeTime};
    } else {
        _asMusic1->volume = _asMusic2->volume = 0;
        SettleMusic();
    }
}

void SoundFacade::SetMusicLevels(float audible, float other) {
    SetMixerLevel(MIXER_PARAM_VOL_MUSIC1, _currentMusicState == eMusicState::TRACK1 ? audible : other);
    SetMixerLevel(MIXER_PARAM_VOL_MUSIC2, _currentMusicState == eMusicState::TRACK2 ? audible : other);
}

void SoundFacade::SettleMusic() {
    SetMusicLevels(VOLUME_DB_MAX, VOLUME_DB_MIN);
    if (_currentMusicState != eMusicState::TRACK1) _asMusic1->Stop();
    if (_currentMusicState != eMusicState::TRACK2) _asMusic2->Stop();
    if (_currentMusicState == eMusicState::NONE) _currentMusicGroup = nullptr;
    _musicFade.isRunning = false;
}

void SoundFacade::UpdateMusicFade() {
    if (!_musicFade.isRunning) return;
    // The old tune goes on until the new one is there.
    if (_asMusic1->IsAwaited() || _asMusic2->IsAwaited()) _musicFade.startTime = _pRealTime();
    const float progress = _musicFade.Progress(_pRealTime());
    if (progress >= 1) return SettleMusic();
    const auto level = [&](eMusicState track, float start) {
        return _currentMusicState == track
                   ? Easing::Ease(Easing::EaseType::EaseOutCircle, progress, 1, start, VOLUME_DB_MAX)
                   : Easing::Ease(Easing::EaseType::EaseInCircle, progress, 1, start, VOLUME_DB_MIN);
    };
    SetMixerLevel(MIXER_PARAM_VOL_MUSIC1, level(eMusicState::TRACK1, _music1FadeStartDB));
    SetMixerLevel(MIXER_PARAM_VOL_MUSIC2, level(eMusicState::TRACK2, _music2FadeStartDB));
}

// ---- fading the game's effects

void SoundFacade::FadeGameSFXOut(float fadeTime, bool resetFadeOnActiveSceneChange) {
    auto& sceneChanged = Scenes::_OnActiveSceneChanged();
    sceneChanged.Remove<&SoundFacade::OnActiveSceneChanged>(*this);
    if (fadeTime > 0) {
        _gameSfxFadeStartDB = MixerLevel(MIXER_PARAM_VOL_SFX_GAME);
        _gameSfxFade = {true, _pRealTime(), fadeTime};
    } else {
        _gameSfxFade.isRunning = false;
        SetMixerLevel(MIXER_PARAM_VOL_SFX_GAME, VOLUME_DB_MIN);
    }
    if (resetFadeOnActiveSceneChange) sceneChanged.Add<&SoundFacade::OnActiveSceneChanged>(*this);
}

void SoundFacade::OnActiveSceneChanged(const std::string&) { ResetGameSFXFade(); }

void SoundFacade::ResetGameSFXFade() {
    Scenes::_OnActiveSceneChanged().Remove<&SoundFacade::OnActiveSceneChanged>(*this);
    _gameSfxFade.isRunning = false;
    SetMixerLevel(MIXER_PARAM_VOL_SFX_GAME, VOLUME_DB_MAX);
}

void SoundFacade::UpdateGameSfxFade() {
    if (!_gameSfxFade.isRunning) return;
    const float progress = _gameSfxFade.Progress(_pRealTime());
    _gameSfxFade.isRunning = progress < 1;
    SetMixerLevel(MIXER_PARAM_VOL_SFX_GAME, progress < 1 ? Easing::Ease(Easing::EaseType::EaseInCircle, progress, 1,
                                                                        _gameSfxFadeStartDB, VOLUME_DB_MIN)
                                                         : VOLUME_DB_MIN);
}

// ---- volumes

float SoundFacade::MixerLevel(const char* parameter) const {
    return _mixerProject ? _mixerProject->Level(parameter) : 0;
}

void SoundFacade::SetMixerLevel(const std::string& parameter, float decibels) {
    if (_mixerProject) _mixerProject->SetLevel(parameter, decibels);
}

float SoundFacade::ConvertLinearScalarToLogarithmicValue(float scalar) { return 20 * std::log10(scalar); }

std::string SoundFacade::GetMizerGroupNameFromChannelType(eVolumeChannels channel) {
    switch (channel) {
        case eVolumeChannels::MASTER:
            return MIXER_PARAM_VOL_MASTER;
        case eVolumeChannels::MUSIC_MASTER:
            return MIXER_PARAM_VOL_MUSIC_MASTER;
        case eVolumeChannels::SFX_MASTER:
            return MIXER_PARAM_VOL_SFX_MASTER;
        case eVolumeChannels::SFX_GUI:
            return MIXER_PARAM_VOL_SFX_GUI;
        case eVolumeChannels::SFX_GAME:
            return MIXER_PARAM_VOL_SFX_GAME;
        default:
            return "";
    }
}

Ref<SoundFacade> SoundFacade::WithMixer() {
    return _pExists() && _pInstance()->_mixerProject ? _pInstance() : Ref<SoundFacade>();
}

void SoundFacade::ApplyChannelVolume(eVolumeChannels channel) {
    const MixerGroupVolume& volume = *_volumes.at(channel);
    SetMixerLevel(GetMizerGroupNameFromChannelType(channel),
                  volume._pMute() ? VOLUME_DB_MIN : ConvertLinearScalarToLogarithmicValue(volume._volume));
}

void SoundFacade::SetVolumeLevel(eVolumeChannels channel, float volume) {
    const Ref<SoundFacade> facade = WithMixer();
    if (!facade) return;
    if (std::isnan(volume)) return Log::Warning("A volume that is no number is passed over");
    facade->_volumes.at(channel)->_volume = std::clamp(volume, VOLUME_SCALAR_MIN, VOLUME_SCALAR_MAX);
    facade->ApplyChannelVolume(channel);
}

float SoundFacade::GetVolumeLevel(eVolumeChannels channel) {
    const Ref<SoundFacade> facade = WithMixer();
    return facade ? facade->_volumes.at(channel)->_volume : 0;
}

void SoundFacade::UserMuteChannel(eVolumeChannels channel, bool mute) {
    const Ref<SoundFacade> facade = WithMixer();
    if (!facade) return;
    facade->_volumes.at(channel)->_userMute = mute;
    facade->ApplyChannelVolume(channel);
}

bool SoundFacade::IsChannelMutedByUser(eVolumeChannels channel) {
    const Ref<SoundFacade> facade = WithMixer();
    return facade && facade->_volumes.at(channel)->_userMute;
}

void SoundFacade::RequestMuteChannel(eVolumeChannels channel, bool mute, const Identity& requester, int priority) {
    const Ref<SoundFacade> facade = WithMixer();
    if (!facade) return;
    facade->_volumes.at(channel)->RequestMute(mute, requester, priority);
    facade->ApplyChannelVolume(channel);
}

void SoundFacade::LoadLevels() {
    for (const auto& [channel, volume] : _volumes) {
        const std::string number = std::to_string(static_cast<int>(channel));
        if (const std::string key = PREFS_KEY_PREFIX_MUTE + number; Preferences::HasKey(key))
            UserMuteChannel(channel, Preferences::GetInt(key) > 0);
        if (const std::string key = PREFS_KEY_PREFIX_VOLUME + number; Preferences::HasKey(key))
            SetVolumeLevel(channel, Preferences::GetFloat(key));
    }
}

void SoundFacade::SaveLevels() const {
    // Before the start-up they are not loaded yet.
    if (!_saveLevels || !_initialised) return;
    for (const auto& [channel, volume] : _volumes) {
        const std::string number = std::to_string(static_cast<int>(channel));
        Preferences::SetFloat(PREFS_KEY_PREFIX_VOLUME + number, volume->_volume);
        Preferences::SetInt(PREFS_KEY_PREFIX_MUTE + number, volume->_userMute ? 1 : 0);
    }
}
