#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "platform/ui/Sprite.h"
#include "screens/PopupScreen.h"

class RichText;
class Slider;
class Toggle;

/// Volumes, vibration, language, and the pages that every game must show.
class ScreenOverlaySettings final : public WithInstance<ScreenOverlaySettings, PopupScreen> {
public:
    void OnClickUpdateMusicSlider();
    void OnClickUpdateFXSlider();
    void OnClickVibrateBtn();
    /// The page with all languages, or back to the others.
    void OnClickChangeLanguageBtn(bool showPanel);
    void OnClickLanguageBtn(const std::string& languageCode);
    void OnClickTermsBtn();
    void OnClickPrivacyBtn();
    /// The café is renamed in the style overlay.
    void OnClickEditCafeName() {}

    void OnUpdate() override;

protected:
    void OnShowScreen() override;

private:
    static constexpr const char* TERMS_URL_NODE = "TERMS_URL";
    static constexpr const char* PRIVACY_URL_NODE = "PRIVACY_URL";
    static constexpr const char* LOCALISED_BACK_NODE = "TERMS_BACK";
    static constexpr const char* LOCALISED_TERMS_TITLE_NODE = "TERMS_TITLE";
    static constexpr const char* LOCALISED_PRIVACY_TITLE_NODE = "PRIVACY_TITLE";
    /// In the order of _languageButtonText.
    static constexpr std::array<std::string_view, 13> LANGUAGES = {"EN", "FR", "IT", "DE", "ES",     "ES_MX", "PTBR",
                                                                   "TR", "RU", "KO", "JA", "ZHHANS", "ZHHANT"};

    void ShowPage(bool isLanguagePage);
    void UpdateIcons();
    Button& LanguageButton(std::size_t index) const;
    void HideMissingLanguages();
    void MarkLanguage();
    static void OpenPage(const char* addressNode, const char* titleNode);

    Ref<Slider> _musicVolSlider, _FXVolSlider;
    Ref<RichText> _versionText;
    Ref<SceneObject> _vibrateRow;
    /// Only shows the state: the whole row is the button.
    Ref<Toggle> _vibrateSwitch;
    Ref<SceneObject> _settingsPanel, _languagePanel;
    /// One that is heard, one that is muted.
    std::vector<Ref<SceneObject>> _musicVolumeIcons, _sfxVolumeIcons;
    /// On the buttons, whose faces tell which one is the player's.
    std::vector<Ref<RichText>> _languageButtonText;
    Sprite _chosenLanguage, _otherLanguage;

    FIELDS(PopupScreen, _musicVolSlider, _FXVolSlider, _versionText, _vibrateRow, _vibrateSwitch, _settingsPanel,
           _languagePanel, _musicVolumeIcons, _sfxVolumeIcons, _languageButtonText, _chosenLanguage, _otherLanguage)
    HANDLERS(OnClickUpdateMusicSlider, OnClickUpdateFXSlider, OnClickVibrateBtn, OnClickChangeLanguageBtn,
             OnClickLanguageBtn, OnClickTermsBtn, OnClickPrivacyBtn, OnClickEditCafeName)
};
