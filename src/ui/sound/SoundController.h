#pragma once

#include "core/singletons/WithInstance.h"
#include "core/startup/InitialisationProxy.h"
#include "platform/base/PerRun.h"

/// The two volumes of the settings, for music and effects, kept with the saved game. It needs the sound facade, whose
/// start-up job comes first.
class SoundController final : public WithInstance<SoundController>, public InitialisationProxy::ITarget {
public:
    static constexpr float _pMusicMaxVolume() { return MUSIC_MAX_VOLUME; }
    static constexpr float _pSfxMaxVolume() { return SFX_MAX_VOLUME; }
    float GetMusicVolumeSliderValue() const { return _musicVolume; }
    float GetSFXVolumeSliderValue() const { return _sfxVolume; }
    /// From 0 to 1.
    void SetMusicVolume(float volume);
    void SetSFXVolume(float volume);
    /// Logs an error when there is none.
    bool IsSoundFacadeValid() const;

    void Save();
    void Load();

    /// The café's music, unless it was started here before.
    static void PlayMusic();

    /// A full-screen advert brings its own sound.
    void OnBeginFullScreenAd();
    void OnEndFullScreenAd();

    InitialisationState _pInitialisationState() const override { return _initialisationState; }
    void _pInitialisationState(InitialisationState state) override { _initialisationState = state; }
    void OnStartInitialising() override;
    InitialisationState OnUpdateInitialising() override { return _initialisationState; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    static constexpr const char* DEBUG_LOG_PREFIX = "[SoundController] ";
    static constexpr const char* SAVE_PREFS_MUSIC_VOLUME = "SOUND_MV";
    static constexpr const char* SAVE_PREFS_SFX_VOLUME = "SOUND_SFXV";
    static constexpr const char* MIXER_MUSIC_VOLUME = "MusicVolume";
    static constexpr const char* MIXER_SFX_MASTER_VOLUME = "SFXMaster";
    static constexpr float MUSIC_MAX_VOLUME = 1;
    static constexpr float SFX_MAX_VOLUME = 1;

    void JoinSecondMusicVolume();
    void SetVolume(const char* parameter, float volume, float& kept);

    static inline PerRun<bool> _isMusicPlaying;

    float _musicVolume = 1;
    float _sfxVolume = 1;
    InitialisationState _initialisationState = InitialisationState::WAITING_TO_START;

    FIELDS(Component)
};
