#include "ui/sound/SoundController.h"

#include <algorithm>
#include <cmath>

#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "services/ads/AdFacade.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "ui/sound/SoundFacade.h"

REGISTER(SoundController)

namespace {
constexpr float QUIETEST = 0.001f;
constexpr int MUTE_PRIORITY = 10;
}  // namespace

void SoundController::OnCreate() {
    WithInstance::OnCreate();
    if (!IsInstance()) return;
    TovixEngine::Ads::AdFacade::_OnBeginFullScreenAd->Add<&SoundController::OnBeginFullScreenAd>(*this);
    TovixEngine::Ads::AdFacade::_OnEndFullScreenAd->Add<&SoundController::OnEndFullScreenAd>(*this);
    OnApplicationPauseManager::RegisterOnPauseCallBack<&SoundController::Save>(*this);
    OnApplicationPauseManager::RegisterOnSaveCallBack<&SoundController::Save>(*this);
}

void SoundController::OnDestroy() {
    if (IsInstance())
        SoundFacade::RequestMuteChannel(SoundFacade::eVolumeChannels::MASTER, false, *this, MUTE_PRIORITY);
    WithInstance::OnDestroy();
}

void SoundController::OnStartInitialising() {
    _initialisationState = InitialisationState::INITIALISING;
    Load();
    JoinSecondMusicVolume();
    SetMusicVolume(_musicVolume);
    SetSFXVolume(_sfxVolume);
    _initialisationState = InitialisationState::FINISHED;
}

void SoundController::Load() {
    const auto load = [](const char* key) {
        const float volume = SaveManager::HasKey(key) ? SaveManager::LoadField<float>(key) : 1.0f;
        if (!std::isnan(volume)) return volume;
        Log::Warning("A saved volume is no number", key);
        return 1.0f;
    };
    _musicVolume = load(SAVE_PREFS_MUSIC_VOLUME);
    _sfxVolume = load(SAVE_PREFS_SFX_VOLUME);
}

// Older saves have another one, in the channel of the music. Whoever had turned it down finds that here.
void SoundController::JoinSecondMusicVolume() {
    constexpr auto MUSIC = SoundFacade::eVolumeChannels::MUSIC_MASTER;
    const float second = SoundFacade::GetVolumeLevel(MUSIC);
    if (second <= 0) return;  // no mixer
    _musicVolume = std::min(_musicVolume, second);
    SoundFacade::SetVolumeLevel(MUSIC, 1);
}

void SoundController::Save() {
    // Before they are loaded, the volumes here are not the player's.
    if (_initialisationState != InitialisationState::FINISHED) return;
    SaveManager::SaveField(SAVE_PREFS_MUSIC_VOLUME, _musicVolume);
    SaveManager::SaveField(SAVE_PREFS_SFX_VOLUME, _sfxVolume);
}

bool SoundController::IsSoundFacadeValid() const {
    if (SoundFacade::_pExists()) return true;
    Log::Error("Sound Facade instance not set.");
    return false;
}

void SoundController::SetMusicVolume(float volume) { SetVolume(MIXER_MUSIC_VOLUME, volume, _musicVolume); }
void SoundController::SetSFXVolume(float volume) { SetVolume(MIXER_SFX_MASTER_VOLUME, volume, _sfxVolume); }

void SoundController::SetVolume(const char* parameter, float volume, float& kept) {
    if (!IsSoundFacadeValid()) return;
    kept = std::clamp(volume, QUIETEST, 1.0f);
    // The natural logarithm: these sliders fall faster than the channels of the facade.
    if (const Ref<SoundMixer> mixer = SoundFacade::_pInstance()->_pMixer())
        mixer->SetLevel(parameter, 20 * std::log(kept));
}

void SoundController::PlayMusic() {
    if (_isMusicPlaying) return;
    if (SoundFacade::_pExists()) SoundFacade::_pInstance()->PlayMusic("MUSIC_CAFE", 0, false);
    _isMusicPlaying = true;
}

void SoundController::OnBeginFullScreenAd() {
    Log::Info(std::string(DEBUG_LOG_PREFIX) + "Mute sound for full screen ad");
    SoundFacade::RequestMuteChannel(SoundFacade::eVolumeChannels::MASTER, true, *this, MUTE_PRIORITY);
}

void SoundController::OnEndFullScreenAd() {
    Log::Info(std::string(DEBUG_LOG_PREFIX) + "Unmute sound after full screen ad");
    SoundFacade::RequestMuteChannel(SoundFacade::eVolumeChannels::MASTER, false, *this, MUTE_PRIORITY);
}
