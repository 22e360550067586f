/*
 * Declares a page with a mute toggle and a volume slider for each of four sound channels. The
 * inline handlers only add their channel, and for a toggle also its slider, before they call
 * OnTicked or OnSlide, so the rules for a channel are written once.
 */
#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/ScreenBaseProject.h"
#include "ui/sound/SoundFacade.h"

// Names are enough here, as the class only holds Refs to these types; the .cpp includes them in
// full.
class RichText;
class Slider;
class Toggle;

/// The volume of each channel, and which build this is. Whatever its template leaves out is passed over.
class ScreenSettings final : public WithInstance<ScreenSettings, ScreenBaseProject, KeepInstance::LAST> {
public:
    // A channel is heard while its toggle is on.

    void OnTickedMuteMaster(bool isOn) { OnTicked(Channel::MASTER, isOn, _slideVolumeMaster); }
    void OnTickedMuteMusic(bool isOn) { OnTicked(Channel::MUSIC_MASTER, isOn, _slideVolumeMusic); }
    void OnTickedMuteSfx(bool isOn) { OnTicked(Channel::SFX_GAME, isOn, _slideVolumeSfx); }
    void OnTickedMuteGui(bool isOn) { OnTicked(Channel::SFX_GUI, isOn, _slideVolumeGui); }
    // The slide handlers pass the volume on as it comes, without scaling or limits.
    void OnSlideVolumeMaster(float volume) { OnSlide(Channel::MASTER, volume); }
    void OnSlideVolumeMusic(float volume) { OnSlide(Channel::MUSIC_MASTER, volume); }
    void OnSlideVolumeSfx(float volume) { OnSlide(Channel::SFX_GAME, volume); }
    void OnSlideVolumeGui(float volume) { OnSlide(Channel::SFX_GUI, volume); }
    void OnBtnExit();

protected:
    void OnShowScreen() override;

private:
    using Channel = SoundFacade::eVolumeChannels;

    // These four are static because channel and widgets come in as arguments; they touch no member
    // of the screen.
    static void ShowChannel(Channel channel, const Ref<Toggle>& toggle, const Ref<Slider>& slider);
    static float GetVolume(Channel channel);
    // The slider must be the one of the same channel, since it is locked while that channel is
    // muted.
    static void OnTicked(Channel channel, bool isOn, const Ref<Slider>& slider);
    static void OnSlide(Channel channel, float volume);

    Ref<RichText> _txtVersion, _txtDate;
    Ref<Toggle> _toggleMuteMaster, _toggleMuteMusic, _toggleMuteSfx, _toggleMuteGui;
    Ref<Slider> _slideVolumeMaster, _slideVolumeMusic, _slideVolumeSfx, _slideVolumeGui;

    FIELDS(ScreenBaseProject, _txtVersion, _txtDate, _toggleMuteMaster, _toggleMuteMusic, _toggleMuteSfx,
           _toggleMuteGui, _slideVolumeMaster, _slideVolumeMusic, _slideVolumeSfx, _slideVolumeGui)
    HANDLERS(OnTickedMuteMaster, OnTickedMuteMusic, OnTickedMuteSfx, OnTickedMuteGui, OnSlideVolumeMaster,
             OnSlideVolumeMusic, OnSlideVolumeSfx, OnSlideVolumeGui, OnBtnExit)
};
