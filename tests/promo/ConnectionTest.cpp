/*
 * Runs the game against a local test server and checks the campaign client from the bytes it sends
 * up to the state the game sees. The connection tests start single requests and study their
 * completions, request bodies and error lines. The facade tests launch the game, often several
 * times on the same device, and check what is saved, refreshed and reported. A request must finish
 * before the next can start, so the helpers wait for the network to fall quiet. The last test uses
 * the shipped game, where no request may be sent.
 */
#include <fmt/format.h>

#include "platform/io/Preferences.h"
#include "platform/services/Device.h"
#include "platform/services/WebLink.h"
#include "promo/models/OstrevoCampaignHistoryInternal.h"
#include "promo/models/OstrevoCampaignInternal.h"
#include "promo/models/OstrevoCampaignReward.h"
#include "promo/text/TextBible.h"
#include "promo/web/OstrevoWeb.h"
#include "tests/promo/PromoTest.h"
#include "tests/support/GameRun.h"

// Gives the three kinds of request one common shape, so that a test can loop over them and compare
// their outcomes.
class ConnectionTest : public PromoTest {
protected:
    enum class Kind { CAMPAIGN, CLAIM, HISTORY };
    // Holds the latest completion and how many there have been; zero calls means that the request
    // is still open.
    struct Outcome {
        int calls = 0;
        bool hasModel = false;
        Error error{};
        std::string message;
    };

    /// Starts the request; its completions go into the answer.
    std::shared_ptr<Outcome> Ask(Kind kind, const sdk::OstrevoConnect::UserID& userID = "player-77") {
        // Shared with the completion, which may come inside the call or long after this method has
        // returned.
        const auto outcome = std::make_shared<Outcome>();
        const auto note = [outcome](const auto& model, Error error, const std::string& message) {
            *outcome = {outcome->calls + 1, static_cast<bool>(model), error, message};
        };
        // The campaign's completion has one argument more than the others; it is dropped here to
        // fit the common shape.
        const auto noteCampaign = [note](auto model, auto, Error error, auto text) { note(model, error, text); };
        sdk::OstrevoConnect& connection = Connection();
        if (kind == Kind::CAMPAIGN) connection.RequestCampaign(userID, {connection, noteCampaign}, "");
        // A claim is made for the campaign the facade holds now, so the game has to have been
        // started.
        if (kind == Kind::CLAIM) connection.ClaimCampaignPrize(userID, Facade::_pCampaign(), {connection, note});
        if (kind == Kind::HISTORY) connection.RequestCampaignHistory(userID, {connection, note});
        return outcome;
    }
    // Waits for the first completion, then runs on for a moment so that a wrongly repeated one
    // would be counted as well.
    Outcome Finish(const std::shared_ptr<Outcome>& outcome) {
        EXPECT_TRUE(Await([&] { return outcome->calls > 0; }));
        app->RunFor(0.1);
        EXPECT_EQ(outcome->calls, 1);
        return *outcome;
    }
    // Writes a scene with a different key for each environment, so that a body shows which one was
    // used. The file must exist before the launch reads it.
    void StartWithKeys() {
        const Files::Path scene = device.folder / "keys.json";
        Files::Write(scene, R"({"objects": [{"InitialisationFacade": {}, "children": [{"template": "campaigns",
            "OstrevoConnectInternal": {"_campaignKeyTest": "test-secret", "_campaignKeyProduction": "live-secret"}}]}]})");
        Launch({540, 960}, scene.string());
        ASSERT_TRUE(Await(&Facade::_pIsInitialized));
    }
};

TEST_F(ConnectionTest, SendsTheBodiesThatTheServiceExpects) {
    StartWithKeys();
    // Goes through Json so that quotes or backslashes in the model name are escaped as in the
    // body.
    const std::string facts = fmt::format(R"("model":{},"platform":"linux")", Json(Device::Current().model).ToJson());
    // Read after the start, when the identifier the game sends is in the preferences.
    const std::string rest = fmt::format(R"("advertising_id":"{}","sdk_version":"2.1.0","language":"en")",
                                         Preferences::GetText("AdvertisingId"));
    // An empty user id is left out of the body altogether, and without further settings the
    // production key is sent.
    Finish(Ask(Kind::CAMPAIGN, ""));
    EXPECT_EQ(LastBody(), "{" + facts + R"(,"key":"live-secret",)" + rest + "}");
    EXPECT_THAT(server.Requests().back().headers,
                testing::Contains(HttpHeader{"Content-Type", "application/json; charset=utf-8"}));

    Connection().environment(sdk::OstrevoConnect::OstrevoEnvironment::Test);
    // Needs no completion. Its country is remembered: the next request passes an empty one and
    // still sends "SE".
    Connection().RequestCampaign("someone", nullptr, "SE");
    // Another request before this one has finished would be refused as busy.
    Await([] { return !Connection().networkActive(); });
    Finish(Ask(Kind::CAMPAIGN));
    EXPECT_EQ(LastBody(),
              R"({"user_id":"player-77",)" + facts + R"(,"key":"test-secret",)" + rest + R"(,"country":"SE"})");
    Finish(Ask(Kind::CLAIM));
    EXPECT_EQ(LastBody(), R"({"user_id":"player-77","campaign_id":"coffee-break","key":"test-secret",)"
                          R"("sdk_version":"2.1.0","language":"en"})");
    // A missing id, unlike an empty one, is sent as null, and the request ends in an error without
    // a problem line in the log.
    EXPECT_EQ(Finish(Ask(Kind::HISTORY, std::nullopt)).error, Error::GetHistoryError);
    EXPECT_EQ(LastBody(), R"({"user_id":null,"key":"test-secret","sdk_version":"2.1.0","language":"en"})");
    EXPECT_EQ(log.Problems(), "");
}

// Sends each bad reply to each kind of request, 13 times 3 cases, and expects the same outcome:
// the kind's own error, no model, and one short line in the log.
TEST_F(ConnectionTest, EveryBadAnswerGivesOneErrorLineWithoutSecretsAndOneCompletion) {
    StartWithKeys();
    const std::string enormous(100000, '<');
    // Each entry pairs a text the error line must contain with the reply that causes it. Keys and
    // user ids are masked as ***, while line breaks and escape characters become spaces, so a
    // reply cannot start a log line of its own. An empty text stands for any error line.
    const std::pair<const char*, HttpServer::Reply> ANSWERS[] = {
        {"HTTP: 500 no ***, ***", {.status = 500, .body = "no live-secret, player-77"}},
        {"HTTP: 502 a info: b  [2J", {.status = 502, .body = "a\ninfo: b \x1B[2J" + std::string(100000, 'x')}},
        {"HTTP: 403", {.status = 403, .body = R"({"user_id" : "new-secret"})"}},
        {"NetworkError", {.status = 204, .body = ""}},
        {"NetworkError", {.raw = ""}},
        {"Unreadable", {.status = 200, .body = R"({"user_id": "new-secret", "data": {)"}},
        {"Unreadable", {.status = 200, .body = "[1]"}},
        {"Unreadable", {.status = 200, .body = R"({"status": "SUCCESS", "data": [7]})"}},
        {"Unreadable", {.status = 200, .body = std::string(100000, '[')}},
        {"is too long",
         {.status = 200,
          .body = fmt::format(R"({{"data": {{"a": {{"campaign_id": "{0}"}}, "campaign_id": "{0}"}}}})", enormous)}},
        {"longer than", {.status = 200, .body = std::string(2 << 20, ' ') + "{}"}},
        {"NetworkError", {.status = 200, .body = "{}", .stallAfter = 0}},
        {"", {.status = 307, .headers = {{"Location", server.Address("/elsewhere")}}}}};
    const std::tuple<Kind, const char*, Error> REQUESTS[] = {{Kind::CAMPAIGN, CAMPAIGN, Error::GetCampaignError},
                                                             {Kind::CLAIM, CLAIM, Error::ClaimCampaignError},
                                                             {Kind::HISTORY, HISTORY, Error::GetHistoryError}};
    for (const auto& [kind, path, error] : REQUESTS) {
        for (const auto& [line, reply] : ANSWERS) {
            SCOPED_TRACE(fmt::format("{}: {}", path, line));
            // Errors are counted for each case, so lines of the case before must go.
            log.Clear();
            // The short limit keeps a stalled reply from holding up the test; the others get ample
            // time.
            Http::Limits().silentSeconds = reply.stallAfter ? 0.1 : 30;
            server.Answer(path, reply, 1);
            const Outcome outcome = Finish(Ask(kind));
            EXPECT_EQ(outcome.error, error);
            EXPECT_FALSE(outcome.hasModel);
            EXPECT_EQ(Errors(), 1);
            EXPECT_EQ(Errors(line), 1) << log.Problems();
            // Some bodies are 100000 characters or longer, so this holds only if the quoted part
            // is cut short.
            EXPECT_LT(log.Problems().size() + outcome.message.size(), 5000U);
            EXPECT_THAT(log.Problems() + outcome.message, testing::Not(testing::ContainsRegex("secret|player-77")));
        }
    }
    // A redirect is reported as an error and not followed.
    EXPECT_EQ(RequestsFor("/elsewhere"), 0);
}

TEST_F(ConnectionTest, TakesOneRequestAtATimeAndRefusesAnExpiredClaimFirst) {
    Start();
    // Left unfinished on purpose: while it is open, the requests below must be refused.
    const auto first = Ask(Kind::HISTORY);
    for (const Kind kind : {Kind::CAMPAIGN, Kind::CLAIM, Kind::HISTORY})
        EXPECT_EQ(Ask(kind)->error, Error::BusyTryAgain);
    // Moves the device's clock past the end of the campaign. The first request is still open, yet
    // the claim is told of the expiry and not that the connection is busy, so the expiry is
    // checked first.
    device.now += TimeSpan::FromDays(7) + TimeSpan::FromSeconds(1);
    EXPECT_EQ(Ask(Kind::CLAIM)->message, "campaign expired");
    EXPECT_TRUE(Finish(first).hasModel);
    // Two requests from the start and the first history request: a refused one never reaches the
    // server.
    EXPECT_EQ(server.Requests().size(), 3U);
}

TEST_F(ConnectionTest, AReplyWithoutDataHasNoModelNotTheOneBefore) {
    Start();
    for (const Kind kind : {Kind::CLAIM, Kind::HISTORY, Kind::CAMPAIGN}) {
        // The reply with data comes first, so a model kept from it would show up in the one
        // without.
        for (const bool hasData : {true, false}) {
            service.settings.hasData = hasData;
            const Outcome outcome = Finish(Ask(kind));
            EXPECT_EQ(outcome.hasModel, hasData);
            EXPECT_EQ(outcome.error, Error::NoError);
        }
    }
}

TEST_F(ConnectionTest, OnlyClaimAndHistoryHeedTheStatus) {
    Start();
    Json envelope = Success(service.Campaign());
    // Everything else in the reply stays as in a success, so the status alone makes the
    // difference.
    envelope.Set("status", "FAILURE");
    AnswerOnce(CAMPAIGN, envelope);
    EXPECT_EQ(Finish(Ask(Kind::CAMPAIGN)).error, Error::NoError);
    AnswerOnce(CLAIM, envelope);
    // The failed claim still hands over the model and the service's message along with the error.
    const Outcome claim = Finish(Ask(Kind::CLAIM));
    EXPECT_EQ(std::tuple(claim.error, claim.hasModel, claim.message),
              std::tuple(Error::ClaimCampaignError, true, "Fine"));
}

TEST_F(ConnectionTest, GoesOnAfterAnAnswerInsideTheCallAndWithTheOtherFramework) {
    Start();
    // With this framework the request fails. The completion must still come exactly once and leave
    // the connection free for the next request.
    sdk::OstrevoWeb::SetFrameworkType(static_cast<sdk::OstrevoWebFrameworkType>(2));
    EXPECT_EQ(Finish(Ask(Kind::CAMPAIGN)).error, Error::GetCampaignError);
    sdk::OstrevoWeb::SetFrameworkType(sdk::OstrevoWebFrameworkType::Engine);
    EXPECT_TRUE(Finish(Ask(Kind::CAMPAIGN)).hasModel);
}

TEST_F(ConnectionTest, TheWebLayerTellsAnErrorStatusFromAFailure) {
    Start();
    // Sends one request and waits for its answer as text. An empty text means that no answer has
    // come yet.
    const auto send = [&](const std::string& url) {
        std::string text;
        sdk::OstrevoWeb::SendWebRequest(sdk::OstrevoWebRequest::Post(url, "{}"),
                                        {Connection(), [&](const auto& response) { text = response.ToString(); }});
        Await([&] { return !text.empty(); });
        return text;
    };
    // The two bodies lie on either side of the limit: 64 characters are shown whole, while 65 are
    // cut to 64 and marked with dots.
    server.Answer("/64", {.status = 404, .body = std::string(64, 'x')});
    server.Answer("/65", {.status = 200, .body = std::string(65, 'x')});
    // The connection ends after 2 of the 5 characters. The status stays 200, but an error text
    // takes the place of the status text and the partial body is dropped.
    server.Answer("/cut", {.status = 200, .body = "whole", .cutAfter = 2});
    EXPECT_EQ(send(server.Address("/64")), "404 - Not Found - " + std::string(64, 'x'));
    EXPECT_EQ(send(server.Address("/65")), "200 - OK - " + std::string(64, 'x') + "...");
    EXPECT_THAT(send(server.Address("/cut")), testing::MatchesRegex("200 - OK - .+ - "));
    // Refused before anything is sent, hence the status 0. Several contain the loopback address in
    // a place where it is not the host: as the start of a longer name, as a user name before the
    // @, or behind a backslash.
    for (const char* url :
         {"", "/relative", "file:///etc/passwd", "http://example.org/", "http://127.0.0.1.example.org/",
          "http://127.0.0.1@example.org/", "http://example.org\\@127.0.0.1/"}) {
        EXPECT_EQ(send(url), "0 - The address is no secure web address - ") << url;
    }
}

TEST_F(ConnectionTest, ModelsReadEveryValueByItsTextAndDatesAsUniversalTime) {
    // The id comes as a number and is kept as the text "12". A date without a zone counts as
    // universal time, and one with +02:00 is moved back, from 12:00 to 10:00.
    const sdk::OstrevoCampaignInternal campaign(CampaignWith({{"campaign_id", 12},
                                                              {"start_date", "2030-03-04T12:00:00"},
                                                              {"end_date", "2030-03-04T12:00:00+02:00"},
                                                              {"redemption_method", "url_code"},
                                                              {"campaign_promo_image", Json::None()},
                                                              {"campaign_promo_video", "NULL"}}));
    EXPECT_EQ(campaign.id, "12");
    EXPECT_EQ(campaign.start, DateTime::Of(2030, 3, 4, 12).Ticks());
    EXPECT_EQ(campaign.end, DateTime::Of(2030, 3, 4, 10).Ticks());
    EXPECT_EQ(campaign.redemptionMethod, sdk::OstrevoConnect::OstrevoRedemptionMethod::CODE);
    // A JSON null and the text "NULL" both mean that there is no media.
    EXPECT_FALSE(campaign.hasImageMedia() || campaign.hasVideoMedia());
    EXPECT_THROW(sdk::OstrevoCampaignInternal(CampaignWith({{"end_date", "soon"}})), std::runtime_error);

    // The flag is compared as text without regard to case, so "tRuE" counts as true, while the
    // number 1 becomes "1" and does not.
    for (const auto& [flag, isLooping] : {std::pair<Json, bool>{true, true}, {"tRuE", true}, {1, false}}) {
        sdk::OstrevoCampaignInternal(CampaignWith({{"campaign_promo_video_looping", flag}}))
            .GetVideoURL("",
                         sdk::OstrevoConnect::OnVideoGet::Unowned(
                             [expected = isLooping](auto, auto, auto, bool looping) { EXPECT_EQ(looping, expected); }));
    }
}

TEST_F(ConnectionTest, RedeemsByClipboardAndOpensOnlySecurePages) {
    // Takes the place of the system's browser and notes the addresses instead of opening them.
    struct Browser final : WebLink {
        std::vector<std::string> opened;
        void Follow(const std::string& address) override { opened.push_back(address); }
    };
    Start();
    const auto browser = std::make_shared<Browser>();
    WebLink::Replace(browser);
    const auto entry = Facade::_pCampaignHistory()->front();
    // One of the six is opened and "null" silently counts as no address. The other four are
    // errors, among them the last, which has one slash too few.
    for (const char* url : {"https://example.org/a", "null", "http://example.org/", "file:///etc/passwd", "--help",
                            "https:/example.org/player-77"}) {
        entry->redemptionURL = url;
        Connection().RedeemPrizeCode(*entry);
    }
    // The code is on the clipboard although most of the addresses were refused: copying does not
    // depend on the page.
    EXPECT_EQ(Device::Clipboard(), "GIFT-0001");
    EXPECT_THAT(browser->opened, testing::ElementsAre("https://example.org/a"));
    EXPECT_EQ(Errors("no secure web address"), 4);
}

TEST_F(ConnectionTest, TheTextTableKnowsOnlyItsOwnFormAndNamesWhatIsMissing) {
    using L10n::TextBible;
    Start();
    // Rows end with \r\n, so the bare \n in B's text belongs to the cell, and the written-out \n
    // in A's text becomes a line break. B has no English cell, and A has one cell more than the
    // header.
    Files::Write(device.folder / "texts/table.csv", "key,de,en\r\nA,eins\\nzwei,one, two\r\nB,lone\nfeed\r\n");
    Files::Write(device.folder / "templates/table.json", R"({"TextBible": {"_translationCSV": "table"}})");
    Resources::AddFolder(device.folder);
    // Copying the template reads the table, so the files and the folder have to be in place by
    // now.
    SceneObject::Copy(*Resources::Template("table"));
    EXPECT_EQ(Errors("L10n -- **** ["), 3);
    // No language has been chosen yet, and the first column, German, is in use.
    EXPECT_EQ(TextBible::GetTranslation("A"), "eins\nzwei");
    EXPECT_EQ(TextBible::GetTranslation("B"), "lone\nfeed");
    TextBible::SetLanguage("en");
    // An unknown language is refused and English stays, as the next two lines show.
    TextBible::SetLanguage("fr");
    EXPECT_EQ(TextBible::GetTranslation("A"), "one");
    EXPECT_EQ(TextBible::GetTranslation("B"), "**** [en] MISSING: B");
    // An unknown key and an unknown language both give an empty text, unlike a known key whose
    // cell is missing.
    EXPECT_EQ(TextBible::GetTranslation("C") + TextBible::GetTranslation("fr", "A"), "");
    // One from choosing the language, one from asking for a text in it.
    EXPECT_EQ(Errors("L10n -- invalid language: fr"), 2);
    EXPECT_EQ(Errors("L10n -- invalid translation key: C"), 1);
    Connection().language("fr");
    EXPECT_EQ(Errors("Invalid Language"), 1);
    EXPECT_EQ(Connection().language(), "en");
}

// Looks at the game's side: the saved player and campaign, the scheduled refresh and the change
// event.
class FacadeTest : public PromoTest {
protected:
    /// Counts into `changes`, for this run.
    void CountChanges() {
        // A launch begins a new run, so this has to be called again after each one. The counter
        // itself goes on from run to run.
        Facade::_OnCampaignChanged->Add({}, [this] { ++changes; });
    }
    // Expects the next scheduled request between 59.5 and 60.5 s from now. It has to be called
    // when the last one has just finished, as the time before that would shorten the wait.
    void RefreshOnce() {
        const int before = RequestsFor(CAMPAIGN);
        app->RunFor(59.5, 0.1);
        EXPECT_EQ(RequestsFor(CAMPAIGN), before);
        app->RunUntil([] { return Connection().networkActive(); }, 1, 0.1);
        Await([] { return !Connection().networkActive(); });
        EXPECT_EQ(RequestsFor(CAMPAIGN), before + 1);
    }
    int changes = 0;
};

TEST_F(FacadeTest, RemembersPlayerAndCampaignFromRunToRun) {
    Launch();
    CountChanges();
    Await(&Facade::_pIsInitialized);
    const std::string userID = Preferences::GetText("POstF_UID");
    EXPECT_THAT(LastBody(), testing::StartsWith(R"({"user_id":")" + userID));
    EXPECT_EQ(Preferences::GetText("POstF_CID"), "coffee-break");
    EXPECT_EQ(changes, 1);

    // A second run on the same device, which starts from what the first one saved.
    Launch();
    CountChanges();
    // Asked before initialisation has finished, so the campaign can come only from the save.
    EXPECT_TRUE(Facade::_pHasCampaign());
    Await(&Facade::_pIsInitialized);
    EXPECT_EQ(Facade::_pInstance()->_pUserID(), userID);
    // Still the one change of the first run: receiving the same campaign again is no change.
    EXPECT_EQ(changes, 1);

    Json anonymous = Success(CampaignWith({{"campaign_id", "other"}}));
    // A reply that names no user is rejected as a whole, so its campaign does not replace the one
    // in use.
    anonymous.Remove("user_id");
    AnswerOnce(CAMPAIGN, anonymous);
    RefreshOnce();
    EXPECT_EQ(Errors("No userID returned"), 1);
    EXPECT_EQ(Facade::_pCampaign()->id, "coffee-break");

    service.settings.hasData = false;
    RefreshOnce();
    // The campaign is gone after the first refresh; the second finds nothing new and must not
    // report another change.
    RefreshOnce();
    EXPECT_FALSE(Facade::_pHasCampaign());
    EXPECT_EQ(changes, 2);
    // One for each launch: the scheduled refreshes do not ask for the history.
    EXPECT_EQ(RequestsFor(HISTORY), 2);
}

TEST_F(FacadeTest, AnOddUserIdNeitherSpoilsNorBloatsTheSave) {
    // The length is given because the text contains a zero character, at which it would otherwise
    // end.
    const std::string odd("a\0\n\"=\\b", 7);
    // The odd id is accepted and saved. The enormous one is refused with the single error counted
    // below, and the odd one stays.
    for (const std::string& id : {odd, std::string(100000, 'x')}) {
        Json envelope = Success(service.Campaign());
        envelope.Set("user_id", id);
        AnswerOnce(CAMPAIGN, envelope);
        Start();
    }
    Launch();
    // Read directly after the launch, so the id comes from the save and has survived its special
    // characters.
    EXPECT_EQ(Facade::_pInstance()->_pUserID(), odd);
    EXPECT_EQ(Errors(), 1) << log.Problems();
}

TEST_F(FacadeTest, TheRefreshWaitsForItsSwitch) {
    Start();
    Facade::_enableScheduledRefresh() = false;
    // More than two refresh periods, with no request beyond the one from the start.
    app->RunFor(130, 0.1);
    EXPECT_EQ(RequestsFor(CAMPAIGN), 1);
    Facade::_enableScheduledRefresh() = true;
    // The refresh has long been due, so the first frame after switching it on sends it without
    // another wait.
    app->Frame(FRAME);
    EXPECT_TRUE(Connection().networkActive());
}

TEST_F(FacadeTest, AClaimIsInTheHistoryWhenItIsReported) {
    Start();
    std::string lastCode;
    Facade::ClaimCampaignPrize({Connection(), [&](auto reward) {
                                    // The history must already end with the new entry when the
                                    // completion runs, as a listener may show it at once.
                                    lastCode = Facade::_pCampaignHistory()->back()->redemptionCode;
                                    EXPECT_EQ(reward->redemptionCode, lastCode);
                                }});
    EXPECT_TRUE(Await([&] { return lastCode == "COFFEE-0001"; }));
}

TEST_F(FacadeTest, GetsReadyWhenTheServiceFailsAndThenClaimsNothing) {
    // Set before the start, so both the campaign and the history request fail, and the game must
    // get ready all the same.
    service.settings.manner.status = 500;
    Start();
    EXPECT_EQ(Errors("[ProjectOstrevoFacade] RequestCampaign.OnRequestCampaignComplete: Error: GetCampaignError: "), 1);
    EXPECT_EQ(Errors("Error: GetHistoryError: Internal Server Error"), 1);
    int nothings = 0;
    // Without a campaign nothing is sent: the completion gets an empty reward inside the call,
    // which is why no wait follows.
    Facade::ClaimCampaignPrize({Connection(), [&](auto reward) { nothings += !reward; }});
    EXPECT_EQ(nothings, 1);
    EXPECT_EQ(Errors("ClaimCampaignError: no campaign"), 1);
}

TEST_F(FacadeTest, StartUpWaitsTenSecondsAtMostAndTheAnswerStillCounts) {
    // Keeps the completion and never answers, so that the test decides when the reply arrives.
    struct Silence final : sdk::IOstrevoWebFramework {
        OnResponse waiting;
        void SendWebRequest(const sdk::OstrevoWebRequest&, OnResponse callback) override { waiting = callback; }
    };
    Launch();
    const auto silence = std::make_shared<Silence>();
    // Replaced before the first frames run, so that the start-up request goes to it.
    sdk::OstrevoWeb::Framework() = silence;
    app->RunFor(9.5);
    EXPECT_EQ(Facade::_pInstance()->_pInitialisationState(), InitialisationState::INITIALISING);
    app->RunFor(1);
    // The state is finished after the time limit, but the facade does not count as initialised,
    // since no answer has come.
    EXPECT_EQ(Facade::_pInstance()->_pInitialisationState(), InitialisationState::FINISHED);
    EXPECT_EQ(Errors("OnUpdateInitialising: Timed out"), 1);
    EXPECT_FALSE(Facade::_pIsInitialized());

    // The working framework is back before the late answer is delivered, so that requests made
    // after it are answered.
    sdk::OstrevoWeb::SetFrameworkType(sdk::OstrevoWebFrameworkType::Ostrevo);
    silence->waiting({200, "OK", Success(service.Campaign()).ToJson()});
    EXPECT_TRUE(Await(&Facade::_pIsInitialized));
    EXPECT_TRUE(Facade::_pCampaign());
}

TEST(ShippedCampaigns, AskNobody) {
    struct Spy final : sdk::IOstrevoWebFramework {
        // Any request at all fails the test and names its address.
        void SendWebRequest(const sdk::OstrevoWebRequest& request, OnResponse) override { FAIL() << request.Url; }
    };
    TestDevice device;
    // The spy is installed through the run's own set-up function, so that it can catch requests
    // from the start on.
    GameRun game(device, {540, 960}, [] { sdk::OstrevoWeb::Framework() = std::make_shared<Spy>(); });
    game.GoToCafe();
    EXPECT_TRUE(ProjectOstrevoFacade::_pIsInitialized());
    EXPECT_FALSE(ProjectOstrevoFacade::_pHasCampaign());
}
