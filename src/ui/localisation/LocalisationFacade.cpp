#include "ui/localisation/LocalisationFacade.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "core/json/JsonExtensions.h"
#include "core/singletons/Facades.h"
#include "debug/menu/TovixDebugMenuManager.h"
#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"
#include "platform/scene/Resources.h"
#include "platform/services/Device.h"
#include "platform/ui/paint/Fonts.h"

namespace {
constexpr const char* DEBUG_PAGE_TITLE = "LOCALISATION FACADE";
constexpr std::string_view TABLE = "localisation";
/// In order of preference.
constexpr const char* _sDefaultLanguages[] = {"EN", "EN_UK"};

void Note(std::string_view message) {
    if (LocalisationFacade::DO_DEBUG) Log::Info(fmt::format("LocalisationFacade: {}", message));
}

Json ReadTable() {
    const auto text = Resources::Text(TABLE);
    if (!text) {
        Log::Error("There is no table of texts", TABLE);
        return {};
    }
    try {
        return Extensions::LoadJson(*text);
    } catch (const JsonError& problem) {
        Log::Error(fmt::format("The table of texts cannot be read: {}", problem.what()), TABLE);
        return {};
    }
}

/// Devices say "ZH" and "PT", where the table has only variants of these languages.
std::string VariantOf(const std::string& code) {
    if (code == "PT") return "PTBR";
    if (code == "ZH") return PresentSystemLanguage() == SystemLanguage::ChineseTraditional ? "ZHHANT" : "ZHHANS";
    return code;
}

/// What a language does not say for itself stays neutral.
DisplayLocale NumberFormOf(const Json& texts, const std::string& code) {
    DisplayLocale form;
    const auto read = [&](std::string_view key, std::string& part) {
        if (const Json text = texts[key][code]) part = text.AsText();
    };
    read("NUMBER_DECIMAL_SEPARATOR", form.decimalSeparator);
    read("NUMBER_GROUP_SEPARATOR", form.groupSeparator);
    read("NUMBER_PERCENT", form.percentForm);
    read("NUMBER_PRICE", form.priceForm);
    return form;
}
}  // namespace

Ref<LocalisationFacade> LocalisationFacade::Instance() {
    if (!*_instance) {
        _instance = std::make_unique<LocalisationFacade>();
        Facades<LocalisationFacade>::Register(**_instance);
        (*_instance)->Initialise(ReadTable());
    }
    return **_instance;
}

LocalisationFacade::LocalisationFacade()
    : _forcedLanguage(SAVE_KEY_FORCE_LANGUAGE, Preferences::GetText, Preferences::SetText, "") {}

void LocalisationFacade::Initialise(Json document) {
    _localisationTable = std::move(document);
    _localisation = _localisationTable[TABLE];
    _cachedAvailableLanguages.reset();
    ApplyPatchData();
    if (_defaultLanguage->empty()) SetDefaultLanguage();
    Note("Default language code [" + _pDefaultLanguage() + "].");
    Log::Warning("[LocalisationFacade] Precise Locale plugin not found!");
    const std::string code = GetLanguageCode(PresentSystemLanguage());
    _language(code.empty() ? _pDefaultLanguage() : VariantOf(code));
}

void LocalisationFacade::_language(std::string code) {
    if (code == __language) return;
    __language = std::move(code);
    Fonts::SetLanguage(__language);
    DisplayLocale::Use(NumberFormOf(_localisation, __language));
    _onTextRefresh->Raise();
}

void LocalisationFacade::language(const std::string& code) {
    if (std::ranges::find(availableLanguages(), code) != availableLanguages().end()) {
        _language(code);
    } else {
        Note("Cannot set language to '" + code + "' because it is not in available list of languages");
    }
}

void LocalisationFacade::ForceLanguage(const std::string& code) {
    if (code.empty()) {
        _forcedLanguage.Delete();
    } else {
        _forcedLanguage._pValue(code);
    }
    Preferences::Flush();
    Reinitialize();
}

std::string LocalisationFacade::_pDefaultLanguage() {
    return _defaultLanguage->empty() ? _sDefaultLanguages[0] : *_defaultLanguage;
}

void LocalisationFacade::SetDefaultLanguage() {
    for (const char* code : _sDefaultLanguages) {
        if (std::ranges::find(availableLanguages(), code) == availableLanguages().end()) continue;
        _defaultLanguage = code;
        Note(fmt::format("[LocalisationFacade] Setting default language to '{}'", code));
        return;
    }
    Log::Warning("[LocalisationFacade] Failed to set a valid default language");
}

const std::vector<std::string>& LocalisationFacade::availableLanguages() {
    static const std::vector<std::string> NONE;
    if (!_cachedAvailableLanguages) {
        const Json list = _localisation["Languages"]["list"];
        if (!list) return NONE;
        const std::string codes = list.AsText();
        const auto parts = Text::Split(codes, '|');
        _cachedAvailableLanguages.emplace(parts.begin(), parts.end());
    }
    return *_cachedAvailableLanguages;
}

void LocalisationFacade::ApplyPatch(const Json& patchData) {
    if (!patchData.IsObject()) return;
    BeginPatches();
    _localisationPatchData = Extensions::MergeJsonObjects(_localisationPatchData, patchData[TABLE]);
    EndPatches();
}

void LocalisationFacade::ApplyPatchData() {
    if (!_localisationPatchData) return;
    _localisation = Extensions::MergeJsonObjects(_localisation, _localisationPatchData);
    _cachedAvailableLanguages.reset();
    SetDefaultLanguage();
    _onTextRefresh->Raise();
}

std::string LocalisationFacade::GetLanguageCode(SystemLanguage systemLanguage) {
    using enum SystemLanguage;
    if (const std::string forced = _forcedLanguage._pValue(); !forced.empty()) return GetLanguageCode(forced);
    if (systemLanguage == Spanish && Device::Current().region == "MX") return "ES_MX";
    constexpr std::pair<SystemLanguage, const char*> CODES[] = {
        {Arabic, "AR"},
        {Chinese, "ZH"},
        {ChineseSimplified, "ZH"},
        {ChineseTraditional, "ZH"},
        {Czech, "CS"},
        {Danish, "DA"},
        {Dutch, "NL"},
        {Finnish, "FI"},
        {French, "FR"},
        {German, "DE"},
        {Greek, "EL"},
        {Hungarian, "HU"},
        {Italian, "IT"},
        {Japanese, "JA"},
        {Korean, "KO"},
        {Norwegian, "NB"},
        {Polish, "PL"},
        {Portuguese, "PT"},
        {Romanian, "RO"},
        {Russian, "RU"},
        {SerboCroatian, "HR"},
        {Spanish, "ES"},
        {Swedish, "SV"},
        {Turkish, "TR"},
        {Ukrainian, "UA"},
    };
    const auto code = std::ranges::find(CODES, systemLanguage, [](const auto& pair) { return pair.first; });
    if (code != std::end(CODES)) return code->second;
    if (systemLanguage == Unknown) Log::Warning("[LocalisationFacade] GetLanguageCode: Unknown system language");
    Log::Warning("[LocalisationFacade] GetLanguageCode: Unexpected system language: " + EnumText(systemLanguage));
    return _pDefaultLanguage();
}

std::string LocalisationFacade::GetLanguageCode(std::string code) {
    if (const std::string forced = _forcedLanguage._pValue(); !forced.empty()) code = forced;
    if (code.empty()) return "";
    Note("Language code received [" + code + "]");
    constexpr std::pair<std::string_view, const char*> CODES[] = {
        {"ar", "AR"},         {"ae", "AE"},          {"bp", "BP"},         {"cs", "CS"},          {"da", "DA"},
        {"dan", "DA"},        {"de", "DE"},          {"deu", "DE"},        {"ger", "DE"},         {"gsw", "DE"},
        {"gmh", "DE"},        {"gem", "DE"},         {"goh", "DE"},        {"nds", "DE"},         {"el", "EL"},
        {"ell", "EL"},        {"gre", "EL"},         {"es", "ES"},         {"spa", "ES"},         {"lad", "ES"},
        {"fi", "FI"},         {"fr", "FR"},          {"fra", "FR"},        {"fre", "FR"},         {"hi", "HI"},
        {"hr", "HR"},         {"hu", "HU"},          {"it", "IT"},         {"ita", "IT"},         {"ja", "JA"},
        {"jp", "JA"},         {"ko", "KO"},          {"nb", "NB"},         {"no", "NB"},          {"nn", "NB"},
        {"nl", "NL"},         {"nld", "NL"},         {"dut", "NL"},        {"dum", "NL"},         {"pl", "PL"},
        {"pt", "PT"},         {"por", "PT"},         {"ptbr", "PTBR"},     {"ro", "RO"},          {"ru", "RU"},
        {"sv", "SV"},         {"tr", "TR"},          {"ua", "UA"},         {"zh", "ZH"},          {"zhsi", "ZH"},
        {"zhhans", "ZHHANS"}, {"zh-hans", "ZHHANS"}, {"zhhant", "ZHHANT"}, {"zh-hant", "ZHHANT"},
    };
    std::ranges::transform(code, code.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 'a' - 'A') : c; });
    const auto parts = Text::Split(code, '_');
    const auto found = std::ranges::find(CODES, parts[0], [](const auto& pair) { return pair.first; });
    std::string result = found == std::end(CODES) ? _pDefaultLanguage() : found->second;
    if (result == "ES" && parts.size() > 1 && parts[1] == "mx") result = "ES_MX";
    Note("Language code returned [" + result + "]");
    return result;
}

void LocalisationFacade::AddDebugMenu() {
    if (std::exchange(*_sIsDebugMenuAdded, true)) return;
    const auto page = std::make_shared<TovixDebugMenu>(DEBUG_PAGE_TITLE);
    const auto addToggle = [&page](PerRun<bool>& flag, const char* whileOn, const char* whileOff) {
        page->AddButton([&flag, whileOn, whileOff] { return *flag ? whileOn : whileOff; }, [&flag] { flag = !*flag; });
    };
    addToggle(SHOW_LOCALISATION_NODES, "SHOW LOCALISED TEXT", "SHOW LOCALISATION NODES");
    addToggle(DO_OVERRIDE_TEXT_COLOUR, "NORMAL TEXT COLOUR", "OVERRIDE TEXT COLOUR");

    const auto languages = std::make_shared<TovixDebugMenu>("LANGUAGES");
    languages->AddButton("System", [] { Instance()->ForceLanguage({}); });
    for (const std::string& code : availableLanguages())
        languages->AddButton(code, [code] { Instance()->ForceLanguage(code); });
    page->AddButton(languages);

    page->AddInfoTextFunction([] { return "Lang: " + Instance()->language(); }, false);
    TovixDebugMenuManager::RegisterRootDebugMenu(page);
}

void LocalisationFacade::RefreshDebugMenu() {
    TovixDebugMenuManager::UnregisterRootDebugMenu(DEBUG_PAGE_TITLE);
    _sIsDebugMenuAdded = false;
    AddDebugMenu();
}
