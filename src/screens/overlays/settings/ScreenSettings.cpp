/*
 * Shows the build's version and date and four sound channels, and passes the player's changes on
 * to the sound services. Opening fills each channel through ShowChannel; later input arrives in
 * OnTicked and OnSlide.
 */
#include "screens/overlays/settings/ScreenSettings.h"

#include "online/TruskBuildInfo.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/RichText.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Toggle.h"
#include "screens/Elements.h"
#include "ui/sound/SoundController.h"

REGISTER(ScreenSettings)

void ScreenSettings::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    Elements::SetText(_txtVersion, TruskBuildInfo::_pBundleVersion());
    Elements::SetText(_txtDate, TruskBuildInfo::_pBuildDate());
    // Version and date are set above this check, so they appear even when there is no sound.
    if (!SoundFacade::_pExists()) return;
    ShowChannel(Channel::MASTER, _toggleMuteMaster, _slideVolumeMaster);
    ShowChannel(Channel::MUSIC_MASTER, _toggleMuteMusic, _slideVolumeMusic);
    ShowChannel(Channel::SFX_GAME, _toggleMuteSfx, _slideVolumeSfx);
    ShowChannel(Channel::SFX_GUI, _toggleMuteGui, _slideVolumeGui);
}

void ScreenSettings::ShowChannel(Channel channel, const Ref<Toggle>& toggle, const Ref<Slider>& slider) {
    const bool isMuted = SoundFacade::IsChannelMutedByUser(channel);
    // The toggle means heard and the flag means muted, hence the negation. A muted channel's
    // slider still shows its volume but cannot be moved.
    if (toggle) toggle->SetOn(!isMuted);
    if (!slider) return;
    slider->SetValue(GetVolume(channel));
    slider->SetInteractable(!isMuted);
}

void ScreenSettings::OnTicked(Channel channel, bool isOn, const Ref<Slider>& slider) {
    if (!SoundFacade::_pExists()) return;
    SoundFacade::UserMuteChannel(channel, !isOn);
    if (slider) slider->SetInteractable(isOn);
}

// The music has one volume, which is also in the game's settings. Each of the others is this page's own.

float ScreenSettings::GetVolume(Channel channel) {
    // Has to pick the same source as OnSlide, or the slider would show another value than the one
    // it sets.
    const Ref<SoundController> settings = SoundController::_pInstance();
    return channel == Channel::MUSIC_MASTER && settings ? settings->GetMusicVolumeSliderValue()
                                                        : SoundFacade::GetVolumeLevel(channel);
}

void ScreenSettings::OnSlide(Channel channel, float volume) {
    if (!SoundFacade::_pExists()) return;
    const Ref<SoundController> settings = SoundController::_pInstance();
    if (channel == Channel::MUSIC_MASTER && settings) {
        settings->SetMusicVolume(volume);
    } else {
        SoundFacade::SetVolumeLevel(channel, volume);
    }
}

void ScreenSettings::OnBtnExit() {
    // A tap that arrives when the screen is not showing must not end the flow.
    if (_pIsShowing()) EndFlow();
}
