/*
 * Fills and drives a popup with two panels, one for volumes and vibration and one for languages.
 * Opening it copies the state of the sound, haptic and localisation services into the widgets, and
 * the handlers write changes back to those services. UpdateIcons works from the sliders, so they
 * have to be filled before it runs.
 */
#include "screens/overlays/settings/ScreenOverlaySettings.h"

#include <algorithm>

#include "online/TruskBuildInfo.h"
#include "platform/object/Registration.h"
#include "platform/services/Device.h"
#include "platform/services/WebBrowser.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Toggle.h"
#include "screens/Elements.h"
#include "ui/haptics/HapticManager.h"
#include "ui/localisation/LocalisationFacade.h"
#include "ui/sound/SoundController.h"
#include "ui/sound/SoundFacade.h"

REGISTER(ScreenOverlaySettings)

namespace {
/// A volume never gets lower than this; for the player it is silence.
constexpr float SILENCE = 0.001f;
constexpr auto MUSIC = SoundFacade::eVolumeChannels::MUSIC_MASTER;

// At or below SILENCE the slider goes to exactly 0: 0.001 is shown as 0, 0.002 as it is.
// UpdateIcons relies on this, since it compares with 0.
void ShowVolume(const Ref<Slider>& slider, float volume) { slider->SetValue(volume <= SILENCE ? 0 : volume); }

void ShowIcon(const std::vector<Ref<SceneObject>>& icons, bool isMuted) {
    // Guards the two indexes below; a list of another size keeps its icons as they are.
    if (icons.size() != 2) return;
    icons[0]->SetActive(!isMuted);
    icons[1]->SetActive(isMuted);
}
}  // namespace

void ScreenOverlaySettings::OnShowScreen() {
    PopupScreen::OnShowScreen();
    // Each opening starts on the settings panel, not on the languages.
    ShowPage(false);
    if (const Ref<SoundController> sound = SoundController::_pInstance()) {
        ShowVolume(_musicVolSlider, sound->GetMusicVolumeSliderValue());
        ShowVolume(_FXVolSlider, sound->GetSFXVolumeSliderValue());
    }
    Elements::SetActive(_vibrateRow, Device::Current().canVibrate);
    _vibrateSwitch->SetOn(HapticManager::IsActive());
    Elements::SetText(_versionText, "v. " + TruskBuildInfo::_pBundleVersion());
    UpdateIcons();
    HideMissingLanguages();
}

// ---- volumes and vibration

void ScreenOverlaySettings::OnUpdate() {
    PopupScreen::OnUpdate();
    // The page with all volumes lies above this one, and also changes the music's.
    if (const Ref<SoundController> sound = SoundController::_pInstance())
        ShowVolume(_musicVolSlider, sound->GetMusicVolumeSliderValue());
    UpdateIcons();
}

void ScreenOverlaySettings::OnClickUpdateMusicSlider() {
    if (const Ref<SoundController> sound = SoundController::_pInstance()) {
        const float volume = _musicVolSlider->Value();
        // Who moves it wants to hear it, though it was muted on that page.
        if (volume > 0 && volume != sound->GetMusicVolumeSliderValue()) SoundFacade::UserMuteChannel(MUSIC, false);
        // Stored only after the comparison above, which needs the old volume to tell a real move
        // from a call with an unchanged value. The latter leaves the player's mute alone.
        sound->SetMusicVolume(volume);
    }
    UpdateIcons();
}

void ScreenOverlaySettings::OnClickUpdateFXSlider() {
    if (const Ref<SoundController> sound = SoundController::_pInstance()) sound->SetSFXVolume(_FXVolSlider->Value());
    UpdateIcons();
}

void ScreenOverlaySettings::UpdateIcons() {
    // Music shows as muted for either of two reasons, a slider at 0 or the player's mute of the
    // channel; the effects go by their slider alone.
    ShowIcon(_musicVolumeIcons, _musicVolSlider->Value() == 0 || SoundFacade::IsChannelMutedByUser(MUSIC));
    ShowIcon(_sfxVolumeIcons, _FXVolSlider->Value() == 0);
}

void ScreenOverlaySettings::OnClickVibrateBtn() {
    PlaySound("INTERACT");
    HapticManager::ToggleVibrate();
    // Read back from HapticManager instead of flipped here, so the switch shows the state that is
    // in force.
    _vibrateSwitch->SetOn(HapticManager::IsActive());
}

// ---- languages

void ScreenOverlaySettings::ShowPage(bool isLanguagePage) {
    _settingsPanel->SetActive(!isLanguagePage);
    _languagePanel->SetActive(isLanguagePage);
    if (isLanguagePage) MarkLanguage();
}

void ScreenOverlaySettings::OnClickChangeLanguageBtn(bool showPanel) {
    ShowPage(showPanel);
    PlaySound("INTERACT");
}

void ScreenOverlaySettings::OnClickLanguageBtn(const std::string& languageCode) {
    LocalisationFacade::Instance()->ForceLanguage(languageCode);
    // Has to follow ForceLanguage, because the mark is set from the current language.
    MarkLanguage();
    PlaySound("INTERACT");
}

// The list holds labels, so the button is searched for upwards from the label's object. Each label
// needs a Button above it, and index must be below the size of the list.
Button& ScreenOverlaySettings::LanguageButton(std::size_t index) const {
    return *_languageButtonText[index]->Object().GetAbove<Button>();
}

void ScreenOverlaySettings::HideMissingLanguages() {
    const std::vector<std::string>& known = LocalisationFacade::Instance()->availableLanguages();
    // Labels and codes are matched by index alone; the loop ends with the shorter list.
    for (std::size_t i = 0; i < std::min(_languageButtonText.size(), LANGUAGES.size()); ++i) {
        const bool isKnown = std::ranges::find(known, LANGUAGES[i]) != known.end();
        LanguageButton(i).Object().SetActive(isKnown);
    }
}

void ScreenOverlaySettings::MarkLanguage() {
    // DE gives 3, so the fourth button gets the chosen sprite. A language that is not in the list
    // gives 13, which matches none of up to 13 labels.
    const auto chosen = std::ranges::find(LANGUAGES, LocalisationFacade::Instance()->language()) - LANGUAGES.begin();
    for (std::size_t i = 0; i < _languageButtonText.size(); ++i) {
        const bool isChosen = static_cast<std::ptrdiff_t>(i) == chosen;
        LanguageButton(i).Get<Image>()->SetSprite(isChosen ? _chosenLanguage : _otherLanguage);
    }
}

// ---- pages of the web

void ScreenOverlaySettings::OnClickTermsBtn() { OpenPage(TERMS_URL_NODE, LOCALISED_TERMS_TITLE_NODE); }
void ScreenOverlaySettings::OnClickPrivacyBtn() { OpenPage(PRIVACY_URL_NODE, LOCALISED_PRIVACY_TITLE_NODE); }

void ScreenOverlaySettings::OpenPage(const char* addressNode, const char* titleNode) {
    WebBrowser& browser = WebBrowser::Current();
    // While a page is open, another tap does nothing and makes no sound.
    if (browser.IsOpen()) return;
    PlaySound("INTERACT");
    browser.Open(
        {.address = Localise(addressNode), .title = Localise(titleNode), .back = Localise(LOCALISED_BACK_NODE)});
}
