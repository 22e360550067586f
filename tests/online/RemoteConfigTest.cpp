#include "online/RemoteConfigFacade.h"

#include "OnlineTest.h"
#include "core/startup/InitialisationFacade.h"
#include "online/DownloadRequest.h"
#include "online/OnlineLinks.h"
#include "online/TruskBuildInfo.h"
#include "platform/frame/Clock.h"
#include "platform/io/DateTime.h"
#include "platform/io/Preferences.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "ui/localisation/LocalisationFacade.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using TovixEngine::BaaS::RemoteConfigFacade;

namespace {

/// Starts the services from a scene, with a shipped configuration. What is in force tells where it came from.
class RemoteConfigTest : public OnlineTest {
protected:
    RemoteConfigTest() {
        OnlineLinks::isFirstLaunch = [] { return isFirstLaunch; };
        isFirstLaunch = false;
        Files::Write(game / "texts/shipped.json", R"({"APIVersion": 1, "Source": "shipped"})");
        Serve("streams.json", R"({"Streams": [{"StreamID": "TEST"}]})");
        ServeConfig("server");
    }
    ~RemoteConfigTest() override {
        OnlineLinks::isFirstLaunch = nullptr;
        OnlineLinks::showDebugPage = nullptr;
    }

    void ServeConfig(std::string_view source, std::string_view more = "", const std::string& folder = "") {
        Serve(folder + "balancing.json", fmt::format(R"({{"APIVersion": 1, "Source": "{}"{}}})", source, more));
    }
    /// Answers where the values come from; none when start-up is still held after a second more than it may wait.
    std::string Start(std::string_view fields = "") {
        Restart();
        if (!now.IsNone()) DateTime::UseClock([this] { return now; });
        Resources::AddFolder(game);
        TruskBuildInfo::Initialize("VERSION=5\nBAMBOO_VERSION=100");
        const std::string root = server ? server->Address() : deadAddress;
        deadAddress = root;
        Files::Write(game / "scenes/start.json", fmt::format(R"({{"objects": [
            {{"name": "Startup", "InitialisationFacade": {{"_orderByNumberPrefix": true}}}},
            {{"name": "1 Connectivity", "InternetCheckFacade": {{}}, "InitialisationProxy": {{"_targetScript": "."}},
              "ConnectivityVerifier": {{"_probeAddress": "{0}/streams.json", "_expectedText": "Streams", "_waitSeconds": 0.3}}}},
            {{"name": "2 Configuration", "InitialisationProxy": {{"_targetScript": "2 Configuration/Client"}}, "children": [
              {{"name": "Client", "RemoteConfigFacade": {{"_clientApiVersion": 1, "_useStaticConfig": true,
                "_staticConfigJson": "shipped", "_remoteFilesServerRoot": "{0}", "_initWaitTimeout": 0.3,
                "_useRemoteConfig": true {1}}}}}]}}]}})",
                                                             root, fields));
        EXPECT_TRUE(Scenes::Load("start"));
        readyCount = finishCount = 0;
        InitialisationFacade& runner = *InitialisationFacade::_pInstance();
        RemoteConfigFacade::_OnConfigDataReady->Add(runner, [this] { ++readyCount; });
        runner._pOnFinished().Add(runner, [this] { ++finishCount; });
        const double begin = Clock::RealTime();
        RunUntil([this] { return finishCount > 0; }, 1.1);
        seconds = Clock::RealTime() - begin;
        app->RunFor(0.05, 0.002);
        EXPECT_LE(readyCount, 1);
        EXPECT_LE(finishCount, 1);
        EXPECT_EQ(RemoteConfigFacade::_pIsConfigDataReady(), readyCount == 1);
        return finishCount == 0 ? "" : Config().GetConfigDataSection("Source").AsText("nothing");
    }
    static RemoteConfigFacade& Config() { return *RemoteConfigFacade::_pInstance(); }

    static inline bool isFirstLaunch;

    const Files::Path game = device / "game";
    std::string deadAddress;
    DateTime now;
    int readyCount = 0;
    int finishCount = 0;
    double seconds = 0;
};

TEST_F(RemoteConfigTest, TakesTheBestThatThereIs) {
    const auto port = server->Port();
    server.reset();
    deadAddress = fmt::format("http://127.0.0.1:{}", port);
    EXPECT_EQ(Start(), "shipped");
    server.emplace(served, port);
    EXPECT_EQ(Start(), "server");
    ServeConfig("newer");
    server.reset();
    EXPECT_EQ(Start(), "server");  // the copy
    EXPECT_EQ(readyCount, 1);
    EXPECT_EQ(Start(R"(, "_useRemoteConfig": false)"), "shipped");
    EXPECT_EQ(Start(R"(, "_useRemoteConfig": false, "_useStaticConfig": false)"), "nothing");
    EXPECT_EQ(readyCount, 1);
    server.emplace(served, port);
    EXPECT_EQ(Start(), "newer");
}

TEST_F(RemoteConfigTest, TheShippedGameNeedsNoServer) {
    Restart();
    Resources::AddFolder(game);
    Files::Write(game / "scenes/first.json", R"({"objects": [
        {"name": "Startup", "InitialisationFacade": {"_orderByNumberPrefix": true}},
        {"name": "1 Connectivity", "template": "connectivity"},
        {"name": "2 Configuration", "template": "remote-config"},
        {"name": "3 Time", "template": "internet-time"}]})");
    ASSERT_TRUE(Scenes::Load("first"));
    EXPECT_TRUE(RunUntil([] { return RemoteConfigFacade::_pIsConfigDataReady(); }));
    EXPECT_TRUE(Config().GetConfigDataSection("GameData").IsArray());
    app->RunFor(0.05, 0.002);
    EXPECT_TRUE(InitialisationFacade::_pInstance()->_pHasFinished());
    EXPECT_EQ(log.Count(Log::Level::ERROR), 0) << log.Problems();
}

TEST_F(RemoteConfigTest, UsesCopiesOnlyWhileTheServerAllowsIt) {
    server->Answer("/balancing.json", {.headers = {{"Cache-Control", "max-age=3600"}}}, 1);
    EXPECT_EQ(Start(), "server");
    server->Answer("/balancing.json", {.status = 500});
    EXPECT_EQ(Start(), "server");
    now = DateTime::UtcNow() + TimeSpan::FromHours(2);
    EXPECT_EQ(Start(), "shipped");
    server->Forget("/balancing.json");
    EXPECT_EQ(Start(), "server");
}

TEST_F(RemoteConfigTest, NeverWaitsLongForAServer) {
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
        {"/versions.json", {.stallAfter = 0}, "server"},
    };
    for (const auto& [path, reply, source] : cases) {
        server->Answer(path, reply);
        EXPECT_EQ(Start(), source) << path;
        EXPECT_LT(seconds, 0.9) << path;
        server->Forget(path);
    }
    // What came too late serves the next start.
    server->Answer("/balancing.json", {.bytesPerSecond = 25});
    EXPECT_EQ(Start(), "server");
    const Files::Path copy = device / DownloadRequest::GenerateFileNameFromURL(server->Address("/balancing.json"));
    EXPECT_TRUE(RunUntil([&] { return Files::Read(copy).value_or("").find("newer") != std::string::npos; }));
    server.reset();
    EXPECT_EQ(Start(), "newer");
}

TEST_F(RemoteConfigTest, PassesOverFilesThatAreNoConfiguration) {
    for (const char* text : {"{\"APIVersion\": 1, \"Source\": \"ser", "{\"APIVersion\": 1, \"Source\": \"server\"",
                             "<html>Log in</html>", "{}", "[1]", "", "{\"a\": \xff\xfe"}) {
        Serve("balancing.json", text);
        Serve("localisation.txt", text);
        EXPECT_EQ(Start(R"(, "_useRemoteText": true)"), "shipped") << text;
        EXPECT_EQ(readyCount, 1) << text;
    }
    ServeConfig("server");
    EXPECT_EQ(Start(), "server");
    Serve("balancing.json", "<html>Log in</html>");
    EXPECT_EQ(Start(), "server");  // the last good one
    EXPECT_EQ(log.Count(Log::Level::EXCEPTION), 0);
    EXPECT_EQ(log.Count(Log::Level::ERROR), 0) << log.Problems();

    Serve("localisation.txt", R"({"localisation": {"HELLO": {"EN": "Hi"}}})");
    Start(R"(, "_useRemoteText": true, "_useRemoteConfig": false)");
    EXPECT_EQ(LocalisationFacade::Instance()->GetString("HELLO", "EN"), "Hi");
}

TEST_F(RemoteConfigTest, RefusesConfigurationForOtherVersionsOfTheGame) {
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
        EXPECT_EQ(warning ? log.Count(Log::Level::WARNING, warning) : 1, 1) << log.Problems();
    }
}

TEST_F(RemoteConfigTest, FindsTheFilesMeantForThisDevice) {
    Serve("versions.json",
          R"({"Versions": [{"VersionID": 3, "VersionName": "Three", "AndroidMinVersion": 5}, {"VersionID": 1}]})");
    Serve("versions/v3/segments.json", R"({"Segments": [{"SegmentID": "B"}]})");
    ServeConfig("B", R"(, "ConfigMajorVersion": 1, "ConfigMinorVersion": 4)", "versions/v3/segments/B/");
    ServeConfig("version 3", "", "versions/v3/");
    EXPECT_EQ(Start(R"(, "_useSegmentation": true)"), "B");
    EXPECT_EQ(Config().BuildFullConfigID(), "LIVE-3-B-1.4");
    EXPECT_EQ(Start(), "version 3");
    EXPECT_EQ(Config().BuildFullConfigID(), "LIVE-3-DEFAULT-0.0");
    EXPECT_EQ(Preferences::GetInt("RCM_VRID"), 3);
    EXPECT_EQ(Preferences::GetText("RCM_SID"), "B");
    Config().SetUseSegmentation(true);
    EXPECT_EQ(Start(), "B");
}

TEST_F(RemoteConfigTest, ChoosesTheHighestVersionThatThisDeviceMayTake) {
    const char* const list = R"({"Versions": [
        {"VersionID": 3, "VersionName": "c", "AndroidMinVersion": 0, "CleanInstallOrUpgradeFrom": 2},
        {"VersionID": 2, "VersionName": "b", "AndroidMinVersion": 0, "CleanInstallOnly": true},
        {"VersionID": 4, "VersionName": "d", "AndroidMinVersion": 6},
        {"VersionID": 5, "VersionName": "e", "CleanInstallOrUpgradeFrom": 1, "CleanInstallOnly": true},
        "f",
        {"VersionID": 1, "VersionName": "a", "AndroidMinVersion": -1}]})";
    const struct {
        bool isFirstLaunch;
        std::optional<int> stored;
        int expected;
    } cases[] = {{true, {}, 3}, {false, 3, 3}, {false, 2, 3}, {false, 1, 1}, {false, {}, 1}, {false, 9, 1}};
    Start(R"(, "_useRemoteConfig": false)");
    RemoteConfigFacade& config = Config();
    for (const auto& c : cases) {
        isFirstLaunch = c.isFirstLaunch;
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
    EXPECT_THAT(config.GetVersionIds(), ElementsAre(0, 1, 2, 3, 4));
}

TEST_F(RemoteConfigTest, DrawsASegmentOnceAndByWeight) {
    Start(R"(, "_useRemoteConfig": false, "_useSegmentation": true)");
    RemoteConfigFacade& config = Config();
    const auto read = [&](const char* list) {
        config.InitSegmentation();
        config.ProcessSegmentData(Json::Parse(list));
        config.InitCurrentSegment();
    };
    read(
        R"({"Segments": [{"SegmentID": "A", "Chance": 1}, {"SegmentID": "B", "Chance": 3, "Platform": "ANDROID"}, {"SegmentID": "C"},
             {"SegmentID": "D", "Chance": 0}, {"SegmentID": "E", "Chance": 9, "Platform": "iOS"}]})");
    EXPECT_THAT(config.GetSegmentIds(), ElementsAre("A", "B", "C"));
    std::map<std::string, int> drawn;
    for (int i = 0; i < 4000; ++i) ++drawn[config.AssignSegmentId()];
    EXPECT_NEAR(drawn["A"], 1000, 150);
    EXPECT_EQ(drawn["A"] + drawn["B"], 4000);

    config.SetCurrentSegmentId("A");
    for (int i = 0; i < 20; ++i) {
        read(R"({"Segments": [{"SegmentID": "B", "Chance": 1000}, {"SegmentID": "A", "Chance": 1}]})");
        EXPECT_EQ(config._pCurrentSegmentId(), "A");
    }
    read(R"({"Segments": [{"SegmentID": "B"}]})");
    EXPECT_EQ(Preferences::GetText("RCM_SID"), "B");
    read(R"({"Segments": [{"SegmentID": "E", "Platform": "iOS"}]})");
    EXPECT_EQ(config._pCurrentSegmentId(), "DEFAULT");
    EXPECT_FALSE(Preferences::HasKey("RCM_SID"));
}

TEST_F(RemoteConfigTest, OffersItsSwitchesToDevelopers) {
    static std::optional<DebugPage> page;
    OnlineLinks::showDebugPage = [](const DebugPage& shown) { page = shown; };
    Start();
    const auto labels = [] {
        std::vector<std::string> texts;
        for (const DebugPage::Button& button : page->buttons) texts.push_back(button.text());
        return texts;
    };
    EXPECT_THAT(labels(), ElementsAre("ForceUpdate", "Disable config download", "Enable text download",
                                      "Enable segmentation", "Forget segment", "Set stream: LIVE", "Set stream: TEST"));
    EXPECT_EQ(page->infoText(),
              "Current stream ID: 'LIVE'\r\nCurrent version ID: -1 (0)\r\nCurrent segment ID: '' ('DEFAULT')");
    page->buttons[1].onPress();
    page->buttons[6].onPress();
    EXPECT_EQ(labels()[1], "Enable config download");
    EXPECT_EQ(Preferences::GetInt("RCM_URC", 1), 0);
    EXPECT_EQ(Preferences::GetText("RCM_STID"), "TEST");
    EXPECT_EQ(Start(), "shipped");
    page.reset();
}

}  // namespace
