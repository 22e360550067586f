#include "screens/overlays/settings/ScreenSettings.h"

#include "online/TruskBuildInfo.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/RichText.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Toggle.h"
#include "screens/Elements.h"

REGISTER(ScreenSettings)

void ScreenSettings::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    Elements::SetText(_txtVersion, TruskBuildInfo::_pBundleVersion());
    Elements::SetText(_txtDate, TruskBuildInfo::_pBuildDate());
    if (!SoundFacade::_pExists()) return;
    ShowChannel(Channel::MASTER, _toggleMuteMaster, _slideVolumeMaster);
    ShowChannel(Channel::MUSIC_MASTER, _toggleMuteMusic, _slideVolumeMusic);
    ShowChannel(Channel::SFX_GAME, _toggleMuteSfx, _slideVolumeSfx);
    ShowChannel(Channel::SFX_GUI, _toggleMuteGui, _slideVolumeGui);
}

void ScreenSettings::ShowChannel(Channel channel, const Ref<Toggle>& toggle, const Ref<Slider>& slider) {
    const bool isMuted = SoundFacade::IsChannelMutedByUser(channel);
    if (toggle) toggle->SetOn(!isMuted);
    if (!slider) return;
    slider->SetValue(SoundFacade::GetVolumeLevel(channel));
    slider->SetInteractable(!isMuted);
}

void ScreenSettings::OnTicked(Channel channel, bool isOn, const Ref<Slider>& slider) {
    if (!SoundFacade::_pExists()) return;
    SoundFacade::UserMuteChannel(channel, !isOn);
    if (slider) slider->SetInteractable(isOn);
}

void ScreenSettings::OnSlide(Channel channel, float volume) {
    if (SoundFacade::_pExists()) SoundFacade::SetVolumeLevel(channel, volume);
}

void ScreenSettings::OnBtnExit() {
    if (_pIsShowing()) EndFlow();
}
