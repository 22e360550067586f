#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/jobs/JobCounter.h"
#include "persistence/DevicePrefsValue.h"
#include "platform/base/PerRun.h"
#include "platform/io/SystemLanguage.h"
#include "platform/object/Event.h"
#include "platform/object/Ref.h"
#include "platform/object/Referable.h"
#include "ui/localisation/LocalisationNode.h"

/// All texts of the game, from data/texts/localisation.json and from patches that arrive while it runs, in the language
/// that the player chose, or else that of the device.
///
///     LocalisationFacade::Instance()->GetString("SHARED_BTN_OK")
class LocalisationFacade final : public LocalisationNode, public Referable {
public:
    static constexpr bool DO_DEBUG = true;
    static constexpr const char* SAVE_KEY_FORCE_LANGUAGE = "LFFL";

    // For looking at screens: every text twice as long, or in a colour that tells it from texts outside the table.

    static inline PerRun<bool> DO_DOUBLE_TEXT;
    static inline PerRun<bool> DO_OVERRIDE_TEXT_COLOUR;
    /// Only the debug page knows of it.
    static inline PerRun<bool> SHOW_LOCALISATION_NODES;
    static constexpr std::string_view OVERRIDE_COLOUR = "C90020";
    static constexpr std::string_view OVERRIDE_TEMPLATE = "[{0}]{1}[-]";

    /// Made, with the table read, when first asked for.
    static Ref<LocalisationFacade> Instance();
    LocalisationFacade();

    /// Raised when texts may have changed.
    static Event<>& _pOnTextRefresh() { return _onTextRefresh; }

    const std::string& language() const { return __language; }
    /// Only one of the available languages.
    void language(const std::string& code);
    /// The player's choice, kept for later runs. An empty code goes back to the device's language.
    void ForceLanguage(const std::string& code);
    /// Where a text is missing in the player's language.
    static std::string _pDefaultLanguage();
    const std::vector<std::string>& availableLanguages();

    /// A document of the form of the table's file: it adds texts and replaces single ones.
    void ApplyPatch(const Json& patchData);
    /// Patches between these two are applied together.
    void BeginPatches() { _patchJobs.BeginJob(); }
    void EndPatches() { _patchJobs.EndJob(); }

    void Reinitialize() { Initialise(_localisationTable); }

    /// A page for trying languages. The game does not add it.
    void AddDebugMenu();
    /// Makes the page anew, with the languages that there are now.
    void RefreshDebugMenu();

    // No language of the table is written from right to left.

    static bool _pIsRightToLeftLanguage() { return false; }
    static std::string FixRightToLeftText(std::string text, int /*maxCharsPerLine*/, bool /*isIgnoreNumbers*/) {
        return text;
    }

private:
    void Initialise(Json document);
    void ApplyPatchData();
    void SetDefaultLanguage();
    void _language(std::string code);
    std::string GetLanguageCode(SystemLanguage systemLanguage);
    std::string GetLanguageCode(std::string code);

    static inline PerRun<std::unique_ptr<LocalisationFacade>> _instance;
    static inline PerRun<bool> _sIsDebugMenuAdded;
    static inline PerRun<Event<>> _onTextRefresh;
    static inline PerRun<std::string> _defaultLanguage;

    TovixEngine::JobCounter _patchJobs{[this] { ApplyPatchData(); }};
    std::string __language;
    std::optional<std::vector<std::string>> _cachedAvailableLanguages;
    Json _localisationTable;
    /// All patches so far, merged: the table is read anew with every change of the player's choice.
    Json _localisationPatchData;
    TovixEngine::DevicePrefsValue<std::string> _forcedLanguage;
};
