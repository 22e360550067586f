#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/jobs/BooleanStateRequests.h"
#include "core/startup/InitialisationObject.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Routine.h"
#include "platform/sound/SoundListener.h"
#include "platform/sound/SoundMixer.h"
#include "ui/sound/SoundFacadeMusicInfo.h"
#include "ui/sound/SoundFacadePool.h"

/// All that the game lets be heard: effects by the names of their groups, two tracks of music that fade into each
/// other, and the volumes. It begins as a start-up job and stays for the whole run:
///
///     if (SoundFacade::_pExists()) SoundFacade::_pInstance()->PlayOneShotSFX("POP");
class SoundFacade final : public InitialisationObject {
public:
    MEMBER_ENUM(eVolumeChannels, MASTER = 0, MUSIC_MASTER = 1, SFX_MASTER = 2, SFX_GUI = 3, SFX_GAME = 4,
                NUM_CHANNELS = 5)
    /// Which track of music is heard, or is becoming so.
    MEMBER_ENUM(eMusicState, NONE = 0, TRACK1 = 1, TRACK2 = 2)

    using Completion = SoundFacadePooledElement::Completion;
    using AudioSources = SoundFacadePool::AudioSources;

    static constexpr float VOLUME_DB_MIN = -80;
    static constexpr float VOLUME_DB_MAX = 0;
    static constexpr float VOLUME_SCALAR_MIN = 0.0001f;
    static constexpr float VOLUME_SCALAR_MAX = 1;
    static constexpr const char* MIXER_PARAM_VOL_MUSIC1 = "Music1Volume";
    static constexpr const char* MIXER_PARAM_VOL_MUSIC2 = "Music2Volume";
    static constexpr const char* MIXER_PARAM_VOL_MUSIC_MASTER = "MusicMasterVolume";
    static constexpr const char* MIXER_PARAM_VOL_SFX_MASTER = "SFXMaster";
    static constexpr const char* MIXER_PARAM_VOL_SFX_GAME = "SFXGameVolume";
    static constexpr const char* MIXER_PARAM_VOL_SFX_GUI = "SFXGUIVolume";
    static constexpr const char* MIXER_PARAM_VOL_MASTER = "MasterVolume";
    static constexpr const char* PREFS_KEY_PREFIX_MUTE = "sfm_";
    static constexpr const char* PREFS_KEY_PREFIX_VOLUME = "sfv_";

    SoundFacade();
    ~SoundFacade() override;

    /// From its start-up on.
    static bool _pExists() { return static_cast<bool>(_pInstance()); }
    static Ref<SoundFacade> _pInstance() { return _instance; }
    /// Seconds, whatever the game's time does.
    double _pRealTime() const;

    // ---- effects

    static constexpr std::string_view DEFAULT_SPAWN_BEHAVIOUR = "SoundSpawnBehaviourBase";

    /// Empty when nothing plays: for an unknown group, for one asked for too soon after the last time, and when too
    /// much plays already. The completion comes when the sound is over or stopped, not when another one takes its
    /// place.
    Ref<SoundSource> PlayOneShotSFX(std::string_view soundGroupID, float delay = 0, Completion onCompleted = {},
                                    std::string tagName = {},
                                    std::string_view spawnBehaviour = DEFAULT_SPAWN_BEHAVIOUR);
    Ref<SoundSource> PlayOneShotSFX(std::string_view soundGroupID, Vec3 position, float delay = 0,
                                    Completion onCompleted = {}, std::string tagName = {},
                                    std::string_view spawnBehaviour = DEFAULT_SPAWN_BEHAVIOUR);
    Ref<SoundSource> PlayOneShotSFX(std::string_view soundGroupID, SceneObject& followTarget, float delay = 0,
                                    Completion onCompleted = {}, std::string tagName = {},
                                    std::string_view spawnBehaviour = DEFAULT_SPAWN_BEHAVIOUR);
    Ref<SoundSource> PlayLoopingSFX(std::string_view soundGroupID, float delay = 0, Completion onCompleted = {},
                                    std::string tagName = {},
                                    std::string_view spawnBehaviour = DEFAULT_SPAWN_BEHAVIOUR);
    Ref<SoundSource> PlayLoopingSFX(std::string_view soundGroupID, Vec3 position, float delay = 0,
                                    Completion onCompleted = {}, std::string tagName = {},
                                    std::string_view spawnBehaviour = DEFAULT_SPAWN_BEHAVIOUR);
    Ref<SoundSource> PlayLoopingSFX(std::string_view soundGroupID, SceneObject& followTarget, float delay = 0,
                                    Completion onCompleted = {}, std::string tagName = {},
                                    std::string_view spawnBehaviour = DEFAULT_SPAWN_BEHAVIOUR);

    /// For what makes no sound of its own: taps, unless an effect has begun in this frame.
    void TapIfSilent();

    void StopAllLoopingAudio();
    void StopAllLoopingAudioByGroupName(std::string_view soundGroupID);
    void StopAllLoopingAudioByClipName(std::string_view clipName);
    void StopAllLoopingAudioByTag(std::string_view tagName);
    void StopAllLoopingAudioByTrackedTransform(const SceneObject& transform);
    void StopLoopingAudioByAudioSource(Ref<SoundSource> audioSource);

    Ref<SoundSource> GetPlayingAudioSourceByTag(std::string_view tagName) const;
    Ref<SoundSource> GetPlayingAudioSourceByClipName(std::string_view clipName) const;
    void GetAllPlayingAudioSourcesByTag(std::string_view tagName, AudioSources& list) const;
    void GetAllPlayingAudioSourcesByClipName(std::string_view clipName, AudioSources& list) const;

    // ---- music

    static constexpr float MUSIC_CROSS_FADE_SECONDS = 1;
    /// Without allowRetrigger, a group that plays already goes on.
    void PlayMusic(std::string_view soundGroupID, float crossFadeTime, bool allowRetrigger);
    void FadeMusicOut(float fadeTime);
    /// The effects of the game, not those of its buttons.
    void FadeGameSFXOut(float fadeTime, bool resetFadeOnActiveSceneChange);
    void ResetGameSFXFade();

    // ---- volumes: without a facade or its mixer, these do nothing and answer 0 and false

    /// From 0 to 1.
    static void SetVolumeLevel(eVolumeChannels channel, float volume);
    static float GetVolumeLevel(eVolumeChannels channel);
    static void UserMuteChannel(eVolumeChannels channel, bool mute);
    static bool IsChannelMutedByUser(eVolumeChannels channel);
    /// The channel is silent until everyone who asked for it has withdrawn.
    static void RequestMuteChannel(eVolumeChannels channel, bool mute, const Identity& requester, int priority);
    static float ConvertLinearScalarToLogarithmicValue(float scalar);
    static std::string GetMizerGroupNameFromChannelType(eVolumeChannels channel);

    Ref<SoundMixer> _pMixer() const { return _mixerProject; }

    // ---- the listener

    /// The player hears from where this object is.
    static void MakeAudioListenerTrackTransform(Ref<SceneObject> transform) {
        _audioListenerFollowTransform = transform;
    }
    static Ref<SceneObject> _pAudioListenerFollowTransform() { return _audioListenerFollowTransform; }

    void OnCreate() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnAppPause(bool isPaused) override;
    void OnDestroy() override;

    /// After the camera, which the listener may follow, and before the sources tell where they are.
    static constexpr int LATE_ORDER = 500;

protected:
    void startInitialising() override;

private:
    class MixerGroupVolume;
    struct Fade {
        bool isRunning = false;
        double startTime = 0;
        float duration = 0;
        /// 0 to 1 and beyond.
        float Progress(double now) const {
            return static_cast<float>((now - startTime) / static_cast<double>(duration));
        }
    };

    void Initialise();
    Routine FollowListenerTarget();
    void PlaceListener();

    enum class Kind { ONE_SHOT, LOOPING };
    Ref<SoundSource> Play(Kind kind, std::string_view soundGroupID, std::string_view spawnBehaviour,
                          SoundFacadePooledElement::Request request);

    SoundSource& MakeMusicSource(const std::string& name, const std::string& group);
    /// The levels of the audible track and of the other one.
    void SetMusicLevels(float audible, float other);
    void SettleMusic();
    void UpdateMusicFade();
    void UpdateGameSfxFade();
    void OnActiveSceneChanged(const std::string& scene);

    /// 0 without a mixer.
    float MixerLevel(const char* parameter) const;
    void SetMixerLevel(const std::string& parameter, float decibels);
    static Ref<SoundFacade> WithMixer();
    void ApplyChannelVolume(eVolumeChannels channel);
    void LoadLevels();
    void SaveLevels() const;

    static inline PerRun<Ref<SoundFacade>> _instance;
    static inline PerRun<Ref<SceneObject>> _audioListenerFollowTransform;

    bool _saveLevels = false;
    Ref<SoundMixer> _mixerProject;
    std::string _mixerGroupMusicTrack1;
    std::string _mixerGroupMusicTrack2;
    int _oneShotPoolSize = 32;
    int _loopingPoolSize = 16;
    std::vector<SoundFacadeMusicInfo> _music;
    std::vector<SoundFacadeSoundEffectInfo> _soundEffectGroups;
    bool _debugReportPoolStatus = false;

    std::map<std::string, std::shared_ptr<const SoundFacadeMusicInfo>, std::less<>> _musicLookup;
    std::map<std::string, std::shared_ptr<const SoundFacadeSoundEffectInfo>, std::less<>> _sfxLookup;
    /// When each group of effects began last.
    std::map<std::string, double, std::less<>> _sfxTimes;
    std::map<eVolumeChannels, std::unique_ptr<MixerGroupVolume>> _volumes;

    eMusicState _currentMusicState = eMusicState::NONE;
    Ref<SoundSource> _asMusic1;
    Ref<SoundSource> _asMusic2;
    std::shared_ptr<const SoundFacadeMusicInfo> _currentMusicGroup;
    Fade _musicFade;
    float _music1FadeStartDB = 0;
    float _music2FadeStartDB = 0;
    Fade _gameSfxFade;
    float _gameSfxFadeStartDB = 0;

    Ref<SoundListener> _listener;
    bool _initialised = false;
    std::unique_ptr<SoundFacadePool> _oneShotPool;
    std::unique_ptr<SoundFacadePool> _loopingPool;

    FIELDS(InitialisationObject, _saveLevels, _mixerProject, _mixerGroupMusicTrack1, _mixerGroupMusicTrack2,
           _oneShotPoolSize, _loopingPoolSize, _music, _soundEffectGroups, _debugReportPoolStatus)
};
