/*
 * Runs the localisation against a small table in a temporary folder, with a new App for each start
 * of the game. The tests look texts up, change the device's or the player's language, patch the
 * table while it runs, and watch labels in a scene follow. A start keeps the folder as it is, so
 * calling Start again within a test stands for a restart with the player's earlier choice still
 * there. The device is German unless a test changes it after Start.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/io/Files.h"
#include "platform/io/NumberText.h"
#include "platform/object/SceneObject.h"
#include "platform/scene/Resources.h"
#include "platform/services/Device.h"
#include "platform/ui/RichText.h"
#include "platform/ui/paint/Fonts.h"
#include "ui/localisation/LocalisationFacade.h"
#include "ui/localisation/TovixNGUILocalize.h"

namespace {
// The gaps are deliberate: ONLY_EN has to fall back to English, ONLY_FR has neither German nor
// English to offer, and ES_MX is listed without having a title. Separators are given for DE alone.
constexpr std::string_view TABLE = R"({"localisation": {
    "Languages": {"list": "EN|FR|DE|ES_MX"},
    "NUMBER_DECIMAL_SEPARATOR": {"DE": ","}, "NUMBER_GROUP_SEPARATOR": {"DE": "."},
    "UI": {"TITLE": {"EN": "Title", "FR": "Titre", "DE": "Titel"}, "ONLY_EN": {"EN": "Only"}, "ONLY_FR": {"FR": "Seul"}}
}})";

class LocalisationTest : public testing::Test {
protected:
    LocalisationTest() {
        Files::Write(_folder / "texts/localisation.json", TABLE);
        Start();
    }
    ~LocalisationTest() override {
        // The app goes first, so that it is no longer running when its folder is switched back and
        // deleted.
        _app.reset();
        Files::SetPersistentFolder(_before);
        std::filesystem::remove_all(_folder);
    }

    /// The next start of the game on a German device.
    void Start() {
        // Assigning the new app alone would construct it while the old one still lives, so the old
        // one is destroyed beforehand.
        _app.reset();
        Files::SetPersistentFolder(_folder);
        _app = std::make_unique<App>();
        Resources::AddFolder(_folder);
        UseSystemLanguage(SystemLanguage::German);
    }
    static std::string Get(std::string_view key) { return LocalisationFacade::Instance()->GetString(key); }
    // Returns the language that came out of it, which may differ from the code asked for. An empty
    // code gives up the player's choice and goes back to the device's language.
    static std::string Forced(const std::string& code) {
        LocalisationFacade::Instance()->ForceLanguage(code);
        return LocalisationFacade::Instance()->language();
    }

    // Initialised before the constructor's body runs, so it holds the folder that was set before
    // Start replaces it.
    const Files::Path _before = Files::PersistentFolder();
    // The process id keeps test processes that run side by side out of each other's files.
    const Files::Path _folder = std::filesystem::temp_directory_path() / fmt::format("texts-{}", getpid());
    LogCapture _log;
    std::unique_ptr<App> _app;
};

TEST_F(LocalisationTest, FindsTextsInThePlayersLanguage) {
    EXPECT_EQ(Get("UI/TITLE"), "Titel");
    EXPECT_EQ(Get("UI.TITLE"), "Titel");
    EXPECT_EQ(Get("UI/ONLY_EN"), "Only");
    // The key exists but has no text in German or English. That gives INVALID, whereas an unknown
    // key gives an empty text.
    EXPECT_EQ(Get("UI/ONLY_FR"), "INVALID");
    for (const char* key : {"", "UI/NONE", "NONE/TITLE", "/", "UI/TITLE/EN/DEEPER"}) EXPECT_EQ(Get(key), "") << key;
    EXPECT_EQ(LocalisationFacade::Instance()->GetNode("UI")->GetString("TITLE", "FR"), "Titre");
    EXPECT_FALSE(LocalisationFacade::Instance()->GetNode("NONE"));
}

TEST_F(LocalisationTest, TakesTheDevicesLanguageOrEnglish) {
    EXPECT_EQ(LocalisationFacade::Instance()->language(), "DE");
    Start();
    UseSystemLanguage(SystemLanguage::English);
    EXPECT_EQ(LocalisationFacade::Instance()->language(), "EN");
    // English is not among the expected system languages, so EN comes from the fallback and leaves
    // one warning.
    EXPECT_EQ(_log.Count(Log::Level::WARNING, "GetLanguageCode: Unexpected system language: English"), 1);
    LocalisationFacade::Instance()->language("FR");
    // RU is not in the table's list, so the setter ignores it and FR from the line before stays.
    LocalisationFacade::Instance()->language("RU");
    EXPECT_EQ(Get("UI/TITLE"), "Titre");
}

TEST_F(LocalisationTest, FindsTheVariantOfTheDevicesLanguage) {
    using enum SystemLanguage;
    // The region picks the variant: Spanish becomes ES_MX in MX but plain ES in ES. Portuguese
    // gives PTBR even in PT, and Chinese without a region gives ZHHANS. Several of these are not
    // in the table's list, which does not hold ForceLanguage back.
    const std::tuple<SystemLanguage, const char*, const char*> devices[] = {
        {Portuguese, "PT", "PTBR"}, {Chinese, "", "ZHHANS"},  {ChineseSimplified, "CN", "ZHHANS"},
        {Spanish, "ES", "ES"},      {Spanish, "MX", "ES_MX"}, {ChineseTraditional, "TW", "ZHHANT"},
    };
    for (const auto& [spoken, region, language] : devices) {
        UseSystemLanguage(spoken);
        Device::Current().region = region;
        EXPECT_EQ(Forced(""), language);
    }
}

TEST_F(LocalisationTest, NumbersAndLettersFollowTheLanguage) {
    Forced("DE");
    EXPECT_EQ(DisplayLocale::Current().Number(1234.5, 2), "1.234,50");
    Forced("ZHHANT");
    // The table has no separators for this language, so the English ones come out.
    EXPECT_EQ(DisplayLocale::Current().Number(1234.5, 2), "1,234.50");
    EXPECT_EQ(Fonts::Shape(U"骨").front().face, Fonts::CHINESE_TRADITIONAL);
}

TEST_F(LocalisationTest, KeepsThePlayersChoice) {
    const std::pair<const char*, const char*> codes[] = {
        {"es_MX", "ES_MX"},    {"es_CL", "ES"},      {"es_AR", "ES"}, {"pt_BR", "PTBR"},   {"PTBR", "PTBR"},
        {"zh-hant", "ZHHANT"}, {"ZHHANS", "ZHHANS"}, {"EN", "EN"},    {"something", "EN"}, {"FR", "FR"},
    };
    // Case and separators do not matter, an unknown region falls back to the plain language, and
    // an unknown code to EN. FR has to stay last, because the restart below expects it as the
    // player's choice.
    for (const auto& [code, language] : codes) EXPECT_EQ(Forced(code), language) << code;
    Start();
    EXPECT_EQ(Get("UI/TITLE"), "Titre");
    EXPECT_EQ(Forced(""), "DE");
    Start();
    EXPECT_EQ(Get("UI/TITLE"), "Titel");
}

TEST_F(LocalisationTest, TakesPatchesWhileItRuns) {
    int refreshes = 0;
    LocalisationFacade& texts = *LocalisationFacade::Instance();
    LocalisationFacade::_pOnTextRefresh().Add(Owner(), [&] { ++refreshes; });
    const auto patch = [](std::string_view entries) {
        // Doubled braces are how fmt writes a single one, and the pair in the middle takes the
        // entries: {"A": 1} becomes {"localisation": {"A": 1}}.
        LocalisationFacade::Instance()->ApplyPatch(Json::Parse(fmt::format(R"({{"localisation": {}}})", entries)));
    };
    patch(R"({"UI": {"TITLE": {"DE": "Neuer Titel"}}})");
    EXPECT_EQ(refreshes, 1);
    EXPECT_EQ(Get("UI/TITLE"), "Neuer Titel");
    // The patch brought a German title alone; the French one beside it is kept.
    EXPECT_EQ(texts.GetString("UI/TITLE", "FR"), "Titre");

    // Patches between Begin and End are held back: NEW is still unknown after the second one, and
    // both together cause a single refresh, from 1 to 2.
    texts.BeginPatches();
    patch(R"({"Languages": {"list": "RU|EN_UK"}})");
    patch(R"({"NEW": {"EN_UK": "Brand new"}})");
    EXPECT_EQ(Get("NEW"), "");
    texts.EndPatches();
    EXPECT_EQ(refreshes, 2);
    // The patched list replaces the old one and is not added to it.
    EXPECT_THAT(texts.availableLanguages(), testing::ElementsAre("RU", "EN_UK"));
    EXPECT_EQ(Get("NEW"), "Brand new");
    // A patch that is not an object is passed over without a refresh.
    texts.ApplyPatch(Json(5));
    EXPECT_EQ(refreshes, 2);

    Forced("fr");
    EXPECT_EQ(Get("NEW"), "Brand new") << "a patch outlives the player's change";
}

TEST_F(LocalisationTest, LivesWithoutATable) {
    // In turn an empty file, one cut off, one that is broken, and valid JSON without any texts.
    for (const char* text : {"", "{\"localisation\":", "[broken", "{}"}) {
        Files::Write(_folder / "texts/localisation.json", text);
        Start();
        EXPECT_EQ(Get("UI/TITLE"), "") << text;
    }
}

TEST_F(LocalisationTest, TextsOnTheScreenFollowTheLanguage) {
    const auto make = [](const std::string& key, bool isActive) -> TovixNGUILocalize& {
        SceneObject& object = SceneObject::Make("Label");
        // The object stays inactive until the key is set, so the component does not become active
        // without it.
        object.SetActive(false);
        object.Add<RichText>().SetText("from the scene");
        auto& text = object.Add<TovixNGUILocalize>();
        text.key = key;
        object.SetActive(isActive);
        return text;
    };
    TovixNGUILocalize &title = make("UI/TITLE", true), &unknown = make("UI/NONE", true), &none = make("", true),
                      &hidden = make("UI/TITLE", false);
    EXPECT_EQ(title._pUIText(), "Titel");
    EXPECT_EQ(unknown._pUIText(), "UI/NONE");
    EXPECT_EQ(none._pUIText(), "from the scene");
    EXPECT_EQ(hidden._pUIText(), "from the scene");
    // Assigning by hand works on an inactive object. A change of language does not reach it, so it
    // keeps "Titel" until it is activated and then catches up.
    hidden.AssignTextFromKey();
    EXPECT_EQ(hidden._pUIText(), "Titel");

    Forced("FR");
    EXPECT_EQ(title._pUIText(), "Titre");
    EXPECT_EQ(hidden._pUIText(), "Titel");
    hidden.Object().SetActive(true);
    EXPECT_EQ(hidden._pUIText(), "Titre");
    EXPECT_EQ(_log.Count(Log::Level::ERROR), 1) << _log.Problems();
}
}  // namespace
