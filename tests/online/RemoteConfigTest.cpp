/*
 * Runs whole start-ups against a local server and checks which configuration ends up in force: a
 * fresh download, the stored copy of an earlier one, or the shipped text. Each configuration
 * carries a Source member that Start hands back, so a test can tell them apart. Files on the
 * device and preferences last from one Start to the next within a test, and many tests rely on
 * that by starting several times. Later tests also call the version and segment steps directly, in
 * the order init, process, choose.
 */
#include "online/RemoteConfigFacade.h"

#include "OnlineTest.h"
#include "core/startup/InitialisationFacade.h"
#include "online/DownloadRequest.h"
#include "online/TruskBuildInfo.h"
#include "platform/frame/Clock.h"
#include "platform/io/DateTime.h"
#include "platform/io/Preferences.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "tests/support/DebugPages.h"
#include "ui/localisation/LocalisationFacade.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using TovixEngine::BaaS::RemoteConfigFacade;

namespace {

/// Starts the services from a scene, with a shipped configuration. What is in force tells where it came from.
class RemoteConfigTest : public OnlineTest {
protected:
    // No list of versions or segments is served here; a test that needs one adds it.
    RemoteConfigTest() {
        Files::Write(game / "texts/shipped.json", R"({"APIVersion": 1, "Source": "shipped"})");
        Serve("streams.json", R"({"Streams": [{"StreamID": "TEST"}]})");
        ServeConfig("server");
    }

    // The extra members follow Source, so they have to begin with a comma. A member given twice
    // counts with its later value, which is how a test replaces the APIVersion of 1. The folder is
    // joined directly to the file name and needs its closing slash.
    void ServeConfig(std::string_view source, std::string_view more = "", const std::string& folder = "") {
        Serve(folder + "balancing.json", fmt::format(R"({{"APIVersion": 1, "Source": "{}"{}}})", source, more));
    }
    /// Answers where the values come from; none when start-up is still held after a second more than it may wait.
    std::string Start(std::string_view fields = "") {
        // A new run begins here, so the clock, the resource folder and the build info are set up
        // again before the scene loads.
        Restart();
        if (!now.IsNone()) DateTime::UseClock([this] { return now; });
        Resources::AddFolder(game);
        // The stored flag has the opposite sense: 0 marks a first launch.
        Preferences::SetInt("FLC_HDFL", !isFirstLaunch);
        // Limits in the served files are compared with this version 5 and build 100.
        TruskBuildInfo::Initialize("VERSION=5\nBAMBOO_VERSION=100");
        // Once the server is gone its last address is still used. The name of a stored copy is
        // made from the URL, so another address would not find the copy.
        const std::string root = server ? server->Address() : deadAddress;
        deadAddress = root;
        // The connectivity check may wait 0.3 seconds and the configuration another 0.3. The extra
        // fields come last in the client's object, so they replace the defaults before them, as
        // with "_useRemoteConfig": false.
        Files::Write(game / "scenes/start.json", fmt::format(R"({{"objects": [
            {{"name": "Startup", "InitialisationFacade": {{"_orderByNumberPrefix": true}}}},
            {{"name": "First launch", "FirstLaunchChecker": {{}}}},
            {{"name": "1 Connectivity", "InternetCheckFacade": {{}}, "InitialisationProxy": {{"_targetScript": "."}},
              "ConnectivityVerifier": {{"_probeAddress": "{0}/streams.json", "_expectedText": "Streams", "_waitSeconds": 0.3}}}},
            {{"name": "2 Configuration", "InitialisationProxy": {{"_targetScript": "2 Configuration/Client"}}, "children": [
              {{"name": "Client", "RemoteConfigFacade": {{"_clientApiVersion": 1, "_useStaticConfig": true,
                "_staticConfigJson": "shipped", "_remoteFilesServerRoot": "{0}", "_initWaitTimeout": 0.3,
                "_useRemoteConfig": true {1}}}}}]}}]}})",
                                                             root, fields));
        EXPECT_TRUE(Scenes::Load("start"));
        // The counters start afresh and the listeners are added before a frame runs, so they count
        // the events of this start alone.
        readyCount = finishCount = 0;
        InitialisationFacade& runner = *InitialisationFacade::_pInstance();
        RemoteConfigFacade::_OnConfigDataReady->Add(runner, [this] { ++readyCount; });
        runner._pOnFinished().Add(runner, [this] { ++finishCount; });
        const double begin = Clock::RealTime();
        RunUntil([this] { return finishCount > 0; }, 1.1);
        seconds = Clock::RealTime() - begin;
        // A few more frames give a wrongly repeated event the time to show up in the counts.
        app->RunFor(0.05, 0.002);
        EXPECT_LE(readyCount, 1);
        EXPECT_LE(finishCount, 1);
        EXPECT_EQ(RemoteConfigFacade::_pIsConfigDataReady(), readyCount == 1);
        // An empty answer means that start-up was held, and "nothing" that it finished without a
        // Source in force.
        return finishCount == 0 ? "" : Config().GetConfigDataSection("Source").AsText("nothing");
    }
    static RemoteConfigFacade& Config() { return *RemoteConfigFacade::_pInstance(); }

    bool isFirstLaunch = false;

    const Files::Path game = device / "game";
    // Start fills this from the server; a test whose first start has no server has to set it
    // beforehand.
    std::string deadAddress;
    // While this is none, the usual clock stays in use.
    DateTime now;
    int readyCount = 0;
    int finishCount = 0;
    double seconds = 0;
};

TEST_F(RemoteConfigTest, TakesTheBestThatThereIs) {
    // The port is kept so that a later server has the same address, and with it the same stored
    // copy.
    const auto port = server->Port();
    server.reset();
    deadAddress = fmt::format("http://127.0.0.1:{}", port);
    EXPECT_EQ(Start(), "shipped");
    server.emplace(served, port);
    EXPECT_EQ(Start(), "server");
    // Written after the last download, so the stored copy still says "server".
    ServeConfig("newer");
    server.reset();
    EXPECT_EQ(Start(), "server");  // the copy
    EXPECT_EQ(readyCount, 1);
    // Switching the download off also leaves the stored copy aside.
    EXPECT_EQ(Start(R"(, "_useRemoteConfig": false)"), "shipped");
    EXPECT_EQ(Start(R"(, "_useRemoteConfig": false, "_useStaticConfig": false)"), "nothing");
    // The ready event comes even when no source gave any data.
    EXPECT_EQ(readyCount, 1);
    server.emplace(served, port);
    EXPECT_EQ(Start(), "newer");
}

TEST_F(RemoteConfigTest, TheShippedGameNeedsNoServer) {
    Restart();
    Resources::AddFolder(game);
    // The templates are used with their own settings, apart from the names that give the order.
    Files::Write(game / "scenes/first.json", R"({"objects": [
        {"name": "Startup", "InitialisationFacade": {"_orderByNumberPrefix": true}},
        {"name": "1 Connectivity", "template": "connectivity"},
        {"name": "2 Configuration", "template": "remote-config"},
        {"name": "3 Time", "template": "internet-time"}]})");
    ASSERT_TRUE(Scenes::Load("first"));
    EXPECT_FALSE(Http::IsAnyOpen()) << "it asks nobody unless it is told to";
    EXPECT_TRUE(RunUntil([] { return RemoteConfigFacade::_pIsConfigDataReady(); }));
    EXPECT_TRUE(Config().GetConfigDataSection("GameData").IsArray());
    app->RunFor(0.05, 0.002);
    EXPECT_TRUE(InitialisationFacade::_pInstance()->_pHasFinished());
    EXPECT_EQ(log.Count(Log::Level::ERROR), 0) << log.Problems();
}

TEST_F(RemoteConfigTest, UsesCopiesOnlyWhileTheServerAllowsIt) {
    // The reply sets just a header, and the body still comes from the served file. The copy may
    // now be used for an hour.
    server->Answer("/balancing.json", {.headers = {{"Cache-Control", "max-age=3600"}}}, 1);
    EXPECT_EQ(Start(), "server");
    server->Answer("/balancing.json", {.status = 500});
    EXPECT_EQ(Start(), "server");
    // Two hours are more than the 3600 seconds allowed, and the server still fails, so the shipped
    // text is what remains.
    now = DateTime::UtcNow() + TimeSpan::FromHours(2);
    EXPECT_EQ(Start(), "shipped");
    server->Forget("/balancing.json");
    EXPECT_EQ(Start(), "server");
}

TEST_F(RemoteConfigTest, NeverWaitsLongForAServer) {
    // Leaves a copy that says "server", so the cases below can tell it from the "newer" on the
    // server.
    EXPECT_EQ(Start(), "server");
    ServeConfig("newer");
    const struct {
        const char* path;
        HttpServer::Reply reply;
        const char* source;
    } cases[] = {
        {"", {.raw = "", .stallAfter = 0}, "server"},
        {"/balancing.json", {.stallAfter = 3}, "server"},
        {"/balancing.json", {.bytesPerSecond = 20}, "server"},
    };
    for (const auto& [path, reply, source] : cases) {
        server->Answer(path, reply);
        EXPECT_EQ(Start(), source) << path;
        // The two waits of 0.3 seconds add up to 0.6; the rest is slack.
        EXPECT_LT(seconds, 0.9) << path;
        server->Forget(path);
    }
    // What came too late serves the next start.
    server->Answer("/balancing.json", {.bytesPerSecond = 25});
    // The body has 36 bytes, about 1.4 seconds at this speed, so it cannot arrive within the 0.3
    // allowed.
    EXPECT_EQ(Start(), "server");
    const Files::Path copy = device / DownloadRequest::GenerateFileNameFromURL(server->Address("/balancing.json"));
    // The download goes on after start-up has finished, and its result replaces the copy on the
    // device.
    EXPECT_TRUE(RunUntil([&] { return Files::Read(copy).value_or("").find("newer") != std::string::npos; }));
    server.reset();
    EXPECT_EQ(Start(), "newer");
}

TEST_F(RemoteConfigTest, ASlipInAFileIsOneExactErrorLine) {
    const Files::Path shipped = game / "texts/shipped.json";
    const std::string onlyShipped = R"(, "_useRemoteConfig": false)";
    // Comments of both kinds are allowed in a configuration file.
    Files::Write(shipped, "// Who writes it may explain.\n{\"Source\": /* here, too */ \"shipped\"}");
    EXPECT_EQ(Start(onlyShipped), "shipped");
    EXPECT_EQ(log.Count(Log::Level::ERROR), 0) << log.Problems();

    const char* const withoutComma = "{\n  \"Source\": \"slip\"\n  \"APIVersion\": 1\n}";
    const auto expectLineAbout = [&](const std::string& file) {
        EXPECT_EQ(log.Count(Log::Level::ERROR), 1) << log.Problems();
        EXPECT_THAT(log.Problems(), HasSubstr("line 3, column 3: expected ',' or '}'"));
        EXPECT_THAT(log.Problems(), HasSubstr(file));
        // Cleared so that the next start's errors are counted alone.
        log.Clear();
    };
    Serve("balancing.json", withoutComma);
    EXPECT_EQ(Start(), "shipped");
    expectLineAbout(server->Address("/balancing.json"));
    Files::Write(shipped, withoutComma);
    // With the download off and the shipped file broken there is nothing left to use, yet start-up
    // still finishes.
    EXPECT_EQ(Start(onlyShipped), "nothing");
    expectLineAbout(shipped.string());
}

TEST_F(RemoteConfigTest, PassesOverFilesThatAreNoConfiguration) {
    // There is no good copy yet, so each of these texts has to lead to the shipped one. The second
    // lacks nothing but its closing brace.
    for (const char* text : {"{\"APIVersion\": 1, \"Source\": \"ser", "{\"APIVersion\": 1, \"Source\": \"server\"",
                             "<html>Log in</html>", "{}", "[1]", "", "{\"a\": \xff\xfe"}) {
        Serve("balancing.json", text);
        Serve("localisation.txt", text);
        EXPECT_EQ(Start(R"(, "_useRemoteText": true)"), "shipped") << text;
        EXPECT_EQ(readyCount, 1) << text;
    }
    ServeConfig("server");
    EXPECT_EQ(Start(), "server");
    // This is well-formed and would count as a configuration, but its Source alone is 2097152
    // characters long.
    const std::string huge = R"({"APIVersion": 1, "Source": ")" + std::string(2 << 20, 'x') + R"("})";
    for (const char* text : {"<html>Log in</html>", "{}", "null", "404 page not found", huge.c_str()}) {
        Serve("balancing.json", text);
        // A bad download must not replace the stored copy from the good start before. The message
        // shows the first 20 characters, because one text is huge.
        EXPECT_TRUE(Start() == "server") << "the last good one is lost to " << std::string_view(text).substr(0, 20);
    }
    EXPECT_EQ(log.Count(Log::Level::EXCEPTION), 0);
    // Both counts are equal when no other kind of error was logged.
    EXPECT_EQ(log.Count(Log::Level::ERROR), log.Count(Log::Level::ERROR, "Passed over a file: ")) << log.Problems();

    Serve("localisation.txt", R"({"localisation": {"HELLO": {"EN": "Hi"}}})");
    // Texts are downloaded even when the configuration is not.
    Start(R"(, "_useRemoteText": true, "_useRemoteConfig": false)");
    EXPECT_EQ(LocalisationFacade::Instance()->GetString("HELLO", "EN"), "Hi");
}

TEST_F(RemoteConfigTest, RefusesConfigurationForOtherVersionsOfTheGame) {
    // Limits equal to the device's own version and build are met. Data with a lower APIVersion
    // lets start-up finish but raises no ready event, while a higher one, or an unmet minimum,
    // holds it. A limit that is not given shows as -1 in the warning.
    const struct {
        const char* members;
        const char* warning;
        bool isHeld;
    } cases[] = {
        {R"(, "AndroidMinVersion": 5, "AndroidMinBuild": 100)", nullptr, false},
        {R"(, "APIVersion": 0)", "OnApiVersionMismatch: client=1, data=0", false},
        {R"(, "APIVersion": 2)", "OnApiVersionMismatch: client=1, data=2", true},
        {R"(, "AndroidMinVersion": 6)", "OnMinVersionViolation: version=5, minVersion=6, build=100, minBuild=-1", true},
        {R"(, "AndroidMinBuild": 101)", "OnMinVersionViolation: version=5, minVersion=-1, build=100, minBuild=101",
         true},
    };
    for (const auto& [members, warning, isHeld] : cases) {
        ServeConfig("server", members);
        log.Clear();
        EXPECT_EQ(Start(), isHeld ? "" : "server") << members;
        EXPECT_EQ(readyCount, warning ? 0 : 1) << members;
        // Without an expected warning this compares 1 with 1 and passes.
        EXPECT_EQ(warning ? log.Count(Log::Level::WARNING, warning) : 1, 1) << log.Problems();
    }
}

TEST_F(RemoteConfigTest, OnlyAFreshAnswerHoldsTheStart) {
    for (const char* members : {R"(, "APIVersion": 2)", R"(, "AndroidMinVersion": 6)"}) {
        // Takes away the error reply of the round before, so that the refused file really is
        // downloaded.
        server->Forget("/balancing.json");
        ServeConfig("server", members);
        EXPECT_EQ(Start(), "");
        server->Answer("/balancing.json", {.status = 500});
        // The server now fails, so no fresh answer asks for a newer game. Start-up goes on with
        // the shipped text instead of being held again.
        EXPECT_EQ(Start(), "shipped");
        EXPECT_EQ(readyCount, 1);
    }
}

TEST_F(RemoteConfigTest, WhatStartUpHadNoTimeToAskForServesTheNextStart) {
    // The list of versions begins its answer and stalls, which uses up the time start-up has for
    // the configuration.
    server->Answer("/versions.json", {.stallAfter = 0});
    EXPECT_EQ(Start(), "shipped");
    EXPECT_LT(seconds, 0.9);
    const Files::Path copy = device / DownloadRequest::GenerateFileNameFromURL(server->Address("/balancing.json"));
    EXPECT_TRUE(RunUntil([&] { return Files::Exists(copy); }, 2));
    // The late download is stored but does not change the values in force during this run.
    EXPECT_EQ(Config().GetConfigDataSection("Source").AsText(), "shipped");
    EXPECT_EQ(Start(), "server");
}

TEST_F(RemoteConfigTest, AServerSoSlowThatItLooksOfflineServesTheNextStart) {
    // The 35 bytes of the body take about 0.9 seconds, while the connectivity check waits 0.3, so
    // start-up goes on as if offline.
    server->Answer("/streams.json", {.bytesPerSecond = 40});
    EXPECT_EQ(Start(), "shipped");
    const Files::Path copy = device / DownloadRequest::GenerateFileNameFromURL(server->Address("/balancing.json"));
    // The slow answer still counts when it is complete, and the configuration is then fetched for
    // the next start.
    EXPECT_TRUE(RunUntil([&] { return Files::Exists(copy); }, 5));
    EXPECT_EQ(Start(), "server");
}

TEST_F(RemoteConfigTest, FindsTheFilesMeantForThisDevice) {
    Serve("versions.json",
          R"({"Versions": [{"VersionID": 3, "VersionName": "Three", "AndroidMinVersion": 5}, {"VersionID": 1}]})");
    Serve("versions/v3/segments.json", R"({"Segments": [{"SegmentID": "B"}]})");
    ServeConfig("B", R"(, "ConfigMajorVersion": 1, "ConfigMinorVersion": 4)", "versions/v3/segments/B/");
    ServeConfig("version 3", "", "versions/v3/");
    // The path is built up step by step: version 3 comes from the first list, segment B from the
    // list in that version's folder, and the configuration from the folder of both.
    EXPECT_EQ(Start(R"(, "_useSegmentation": true)"), "B");
    // Stream, version, segment, then major and minor number. Below, the missing numbers show as
    // 0.0.
    EXPECT_EQ(Config().BuildFullConfigID(), "LIVE-3-B-1.4");
    EXPECT_EQ(Start(), "version 3");
    EXPECT_EQ(Config().BuildFullConfigID(), "LIVE-3-DEFAULT-0.0");
    EXPECT_EQ(Preferences::GetInt("RCM_VRID"), 3);
    // The start without segmentation used DEFAULT but left the stored segment alone.
    EXPECT_EQ(Preferences::GetText("RCM_SID"), "B");
    // The switch is remembered on the device, so the next start uses segments without a field that
    // says so.
    Config().SetUseSegmentation(true);
    EXPECT_EQ(Start(), "B");
}

TEST_F(RemoteConfigTest, ChoosesTheHighestVersionThatThisDeviceMayTake) {
    // Version 4 needs game version 6 and this one is 5. Version 5 contradicts itself and "f" is no
    // object, so both are refused with a log line.
    const char* const list = R"({"Versions": [
        {"VersionID": 3, "VersionName": "c", "AndroidMinVersion": 0, "CleanInstallOrUpgradeFrom": 2},
        {"VersionID": 2, "VersionName": "b", "AndroidMinVersion": 0, "CleanInstallOnly": true},
        {"VersionID": 4, "VersionName": "d", "AndroidMinVersion": 6},
        {"VersionID": 5, "VersionName": "e", "CleanInstallOrUpgradeFrom": 1, "CleanInstallOnly": true},
        "f",
        {"VersionID": 1, "VersionName": "a", "AndroidMinVersion": -1}]})";
    // A first launch may take 3, and so may a device that holds 3 or 2. A device with 1 stored,
    // with nothing stored or with the unknown 9 falls back to 1, which sets no condition on the
    // installation.
    const struct {
        bool isFirstLaunch;
        std::optional<int> stored;
        int expected;
    } cases[] = {{true, {}, 3}, {false, 3, 3}, {false, 2, 3}, {false, 1, 1}, {false, {}, 1}, {false, 9, 1}};
    for (const auto& c : cases) {
        // Set before Start, which writes it to the preferences.
        isFirstLaunch = c.isFirstLaunch;
        Start(R"(, "_useRemoteConfig": false)");
        RemoteConfigFacade& config = Config();
        // Done after Start, so that a version stored by then cannot influence the case.
        Preferences::DeleteKey("RCM_VRID");
        if (c.stored) Preferences::SetInt("RCM_VRID", *c.stored);
        log.Clear();
        config.InitVersions();
        config.ProcessVersionData(Json::Parse(list));
        config.InitCurrentVersion();
        EXPECT_EQ(config._pCurrentVersionId(), c.expected);
    }
    EXPECT_THAT(log.Problems(), HasSubstr("Version 'e' can't be CleanInstallOnly AND CleanInstallOrUpgradeFrom\n"));
    EXPECT_THAT(log.Problems(), HasSubstr("Unexpected version data type: String\n"));
    // The list also holds 0, and 4 is in it although this device may not take it.
    EXPECT_THAT(Config().GetVersionIds(), ElementsAre(0, 1, 2, 3, 4));
}

TEST_F(RemoteConfigTest, DrawsASegmentOnceAndByWeight) {
    Start(R"(, "_useRemoteConfig": false, "_useSegmentation": true)");
    RemoteConfigFacade& config = Config();
    // Clears the segments, reads the list and then settles on one: the stored segment if it is
    // still listed, otherwise a new draw.
    const auto read = [&](const char* list) {
        config.InitSegmentation();
        config.ProcessSegmentData(Json::Parse(list));
        config.InitCurrentSegment();
    };
    read(
        R"({"Segments": [{"SegmentID": "A", "Chance": 1}, {"SegmentID": "B", "Chance": 3, "Platform": "ANDROID"}, {"SegmentID": "C"},
             {"SegmentID": "D", "Chance": 0}, {"SegmentID": "E", "Chance": 9, "Platform": "iOS"}]})");
    // C stays although it gives no chance. D drops out with a chance of 0, and E because it is
    // meant for another platform.
    EXPECT_THAT(config.GetSegmentIds(), ElementsAre("A", "B", "C"));
    std::map<std::string, int> drawn;
    for (int i = 0; i < 4000; ++i) ++drawn[config.AssignSegmentId()];
    // A has one part in four, so 1000 of 4000 draws are expected. The standard deviation is about
    // 27, so a correct draw hardly ever strays by 150.
    EXPECT_NEAR(drawn["A"], 1000, 150);
    // C is listed but not drawn beside segments that have a chance.
    EXPECT_EQ(drawn["A"] + drawn["B"], 4000);

    config.SetCurrentSegmentId("A");
    for (int i = 0; i < 20; ++i) {
        // A new draw would give B about 1000 times out of 1001, so keeping A twenty times means
        // that the stored segment was used.
        read(R"({"Segments": [{"SegmentID": "B", "Chance": 1000}, {"SegmentID": "A", "Chance": 1}]})");
        EXPECT_EQ(config._pCurrentSegmentId(), "A");
    }
    // A is gone from the list, so a new segment is chosen and stored. B is the sole candidate and
    // is taken even without a chance.
    read(R"({"Segments": [{"SegmentID": "B"}]})");
    EXPECT_EQ(Preferences::GetText("RCM_SID"), "B");
    // No segment is left for this platform: DEFAULT applies and the stored choice is deleted.
    read(R"({"Segments": [{"SegmentID": "E", "Platform": "iOS"}]})");
    EXPECT_EQ(config._pCurrentSegmentId(), "DEFAULT");
    EXPECT_FALSE(Preferences::HasKey("RCM_SID"));
}

TEST_F(RemoteConfigTest, OffersItsSwitchesToDevelopers) {
    Start();
    const auto& pages = TovixDebugMenuManager::RootMenus();
    ASSERT_EQ(std::ranges::count(pages, "REMOTE CONFIG", &TovixDebugMenu::_debugMenuName), 1);
    // Relies on the page being the last one in the list of root menus.
    TovixDebugMenu& page = *pages.back();
    page.Show(0);
    EXPECT_THAT(LabelsOf(page),
                ElementsAre("...", "Refresh Info", "ForceUpdate", "Disable config download", "Enable text download",
                            "Enable segmentation", "Forget segment", "Set stream: LIVE", "Set stream: TEST"));
    EXPECT_EQ(page.ShownText(),
              "Current stream ID: 'LIVE'\r\nCurrent version ID: -1 (0)\r\nCurrent segment ID: '' ('DEFAULT')");
    PressButton(page, "Disable config download");
    PressButton(page, "Set stream: TEST");
    // The fourth label now offers the opposite action.
    EXPECT_EQ(LabelsOf(page)[3], "Enable config download");
    // The fallback of 1 makes sure that the 0 was really stored.
    EXPECT_EQ(Preferences::GetInt("RCM_URC", 1), 0);
    EXPECT_EQ(Preferences::GetText("RCM_STID"), "TEST");
    // The stored switch wins over the scene, which still asks for the remote configuration.
    EXPECT_EQ(Start(), "shipped");
}

}  // namespace
