/*
 * Drives the four popups of the loaded scene as a player would, with taps at screen positions and
 * the Escape key, or by calling Show directly, and checks the labels, images and visibility that
 * result. Each popup has one view for each orientation, and the helpers look in the one that the
 * fixture's view member names, so a test has to keep it in step with the view on show. Popups load
 * data and pictures over the network, so Settle has to run between showing one and reading its
 * contents.
 */
#include "platform/input/Input.h"
#include "platform/services/Device.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/video/VideoImage.h"
#include "platform/video/VideoPlayer.h"
#include "promo/models/OstrevoCampaignHistory.h"
#include "promo/models/OstrevoCampaignInternal.h"
#include "promo/models/OstrevoCampaignRewardInternal.h"
#include "promo/popups/OstrevoClaimPopup.h"
#include "promo/popups/OstrevoHistoryPopup.h"
#include "promo/popups/OstrevoPromoPopup.h"
#include "promo/popups/OstrevoTermsPopup.h"
#include "tests/promo/PromoTest.h"

class PopupTest : public PromoTest {
protected:
    static constexpr double SETTLING_SECONDS = 0.7;

    // Set before a test calls Start, so the service's campaign comes without a video. A test that
    // wants one names it through ShowPromo.
    PopupTest() { service.settings.hasVideo = false; }

    static SceneObject& At(const std::string& path) { return *ObjectRegistry::FindObject("Viewer")->Find(path); }
    // For "Promo" and "Title" in portrait this looks up Promo/Portrait/Window/Board/Title below
    // the Viewer. The path has to exist.
    SceneObject& OnBoard(const std::string& popup, const std::string& path) const {
        return At(popup + "/" + view + "/Window/Board/" + path);
    }
    bool IsShown(const std::string& popup) const { return At(popup + "/" + view).IsActiveInScene(); }
    static const std::string& TextOf(const SceneObject& label) { return label.Get<RichText>()->Text(); }
    bool IsSpinning() const { return OnBoard("Promo", "Media/Field/Spinner").Get<Image>()->IsEnabled(); }
    static sdk::OstrevoPromoPopup& Promo() { return *At("Promo").Get<sdk::OstrevoPromoPopup>(); }
    void ShowPromo(std::initializer_list<std::pair<const char*, Json>> changes = {}, Callback<> onClosed = {}) {
        Promo().Show(std::make_shared<sdk::OstrevoCampaignInternal>(CampaignWith(changes)), std::move(onClosed));
    }

    // Await returns at once when nothing is open, so the first frame gives what was just asked for
    // a chance to start. The second does the same for requests that follow from an answer, such as
    // a picture named in a campaign.
    void Settle() {
        app->Frame(FRAME);
        Await([] { return !Http::IsAnyOpen() && !Connection().networkActive(); });
        app->Frame(FRAME);
        Await([] { return !Http::IsAnyOpen(); });
        app->RunFor(SETTLING_SECONDS);
    }
    void Tap(SceneObject& element) {
        const Rect place = UiRect::Of(element).ScreenRect();
        // Pointer positions count y from the opposite edge to ScreenRect. An element at y 100 with
        // a height of 40, on a screen 960 high, is tapped at 960 - 100 - 20 = 840.
        const Vec2 middle{place.x + place.width / 2, Screen::Size().y - place.y - place.height / 2};
        for (const auto kind : {DisplayEvent::Kind::POINTER_DOWN, DisplayEvent::Kind::POINTER_UP}) {
            Input::Feed({.kind = kind, .position = middle});
            app->Frame(FRAME);
        }
        Settle();
    }
    // Unlike Settle, this does not wait for open requests.
    void PressBack() {
        Input::Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = "Escape"});
        Input::Feed({.kind = DisplayEvent::Kind::KEY_UP, .key = "Escape"});
        app->RunFor(SETTLING_SECONDS);
    }

    std::string view = "Portrait";
};

TEST_F(PopupTest, APlayerGoesThroughAllFourInBothOrientations) {
    for (const auto& [name, size] : {std::pair{"Portrait", Vec2(540, 960)}, {"Landscape", Vec2(960, 540)}}) {
        // The assignment inside the macro also switches the helpers to this orientation's view.
        SCOPED_TRACE(view = name);
        Start(size);
        Tap(At("Menu/Show campaign"));
        EXPECT_EQ(TextOf(OnBoard("Promo", "Title")), "Coffee Break");
        EXPECT_TRUE(OnBoard("Promo", "Media/Field/Picture").Get<Image>()->IsActiveAndEnabled());
        EXPECT_FALSE(IsSpinning());
        Tap(OnBoard("Promo", "Terms"));
        EXPECT_THAT(TextOf(OnBoard("Terms", "List/Content/Text")), testing::StartsWith("This campaign is made up"));
        // Back has to close the topmost popup alone, here the terms above the promotion.
        PressBack();
        EXPECT_TRUE(IsShown("Promo") && !IsShown("Terms"));
        Tap(OnBoard("Promo", "OK"));

        Tap(At("Menu/Claim prize"));
        EXPECT_EQ(TextOf(OnBoard("Claim", "Title")), "You have won!");
        // IsActive asks about the link object itself, so it must be switched off and not merely
        // lie below something hidden.
        EXPECT_TRUE(OnBoard("Claim", "Code").IsActiveInScene() && !OnBoard("Claim", "Link").IsActive());
        Tap(OnBoard("Claim", "Redeem"));
        EXPECT_EQ(Device::Clipboard(), "COFFEE-0001");
        Tap(At("Claim/" + view + "/Window/Rail/Close"));

        Tap(At("Menu/Show history"));
        const SceneObject& rows = OnBoard("History", "List/Content");
        ASSERT_EQ(rows.ChildCount(), 3);
        Tap(*rows.Child(1).Find("Redeem"));
        EXPECT_EQ(Device::Clipboard(), "GIFT-0002");
        Tap(*rows.Child(2).Find("Terms"));
        EXPECT_TRUE(IsShown("Terms"));
        PressBack();
        PressBack();
        EXPECT_FALSE(IsShown("Promo") || IsShown("Claim") || IsShown("History") || IsShown("Terms"));
    }
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(PopupTest, ShowingTwiceOrAgainFromTheCloseLeavesAWorkingPopup) {
    Start();
    int closes = 0;
    // The first close shows the popup again from within its own callback, and only the close of
    // that second showing counts.
    ShowPromo({}, {Promo(), [&] { ShowPromo({}, {Promo(), [&] { ++closes; }}); }});
    for (int times = 0; times < 2; ++times) sdk::OstrevoMediaPopup::OnShowTerms("Twice", nullptr);
    Settle();
    // The first press closes the terms, for which one press must do although they were shown
    // twice. The second closes the promotion, whose callback opens it again, so it is still shown
    // below.
    PressBack();
    PressBack();
    EXPECT_TRUE(IsShown("Promo"));
    Promo().Hide();
    Settle();
    EXPECT_FALSE(IsShown("Promo"));
    EXPECT_EQ(closes, 1);

    SceneObject::Destroy(At("Terms"));
    app->Frame(FRAME);
    // Without a terms popup the callback has to run within this call, as no close will ever come
    // to trigger it. No frame runs before the check.
    sdk::OstrevoMediaPopup::OnShowTerms("Nowhere", {Promo(), [&] { ++closes; }});
    EXPECT_EQ(closes, 2);
    EXPECT_EQ(Errors("Need to include the OstrevoTermsPopup in the scene!"), 1);
    EXPECT_EQ(log.Count(Log::Level::EXCEPTION), 0);
}

TEST_F(PopupTest, APictureForAnEarlierShowingIsDroppedAndTheSpinnerTurnsOn) {
    Start();
    ShowPromo();
    // Replaces a showing whose picture is still on its way. This one has no picture, so if the
    // spinner stopped, the late one would have been accepted.
    ShowPromo({{"campaign_promo_image", ""}});
    Settle();
    EXPECT_TRUE(IsSpinning());
    const SceneObject& spinner = OnBoard("Promo", "Media/Field/Spinner");
    const Quat before = spinner.LocalRotation();
    app->Frame(0.1);
    // The turn between the two frames, brought into the range from -180 to 180, so that 330
    // degrees reads as -30. In 0.1 seconds that is a speed of 300 degrees a second.
    EXPECT_NEAR(std::remainder(ToEuler(spinner.LocalRotation() * glm::inverse(before)).z, 360), -30, 0.1);

    ShowPromo({{"campaign_promo_video", server.Address("/film")}});
    // The server is polled only in frames, so an answer set after the showing is still in time.
    // These bytes are no video, and playing them after the hiding would log an error.
    server.Answer("/film", {.body = "film"});
    Promo().Hide();
    Settle();
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(PopupTest, AVideoIsTriedFromTheCacheThenOnceFromItsAddress) {
    if (Video().empty()) GTEST_SKIP() << "ffmpeg is not installed";
    Start();
    const HttpServer::Reply good{.body = Video()}, rotten{.body = "rotten"}, missing{.status = 404};
    // The first request downloads into the cache, and the second plays from the address. In
    // /second-try the download arrives but cannot be decoded, which logs one error, and the
    // address then works: two requests, one error, playing. With /cached the file plays and the
    // address is never asked.
    const struct {
        std::string path;
        HttpServer::Reply download, stream;
        int requests, errors;
        bool plays;
    } CASES[] = {{"/cached", good, missing, 1, 0, true},
                 {"/second-try", rotten, good, 2, 1, true},
                 {"/never", rotten, rotten, 2, 2, false},
                 {"/not-cached", missing, rotten, 2, 2, false}};
    const SceneObject& video = OnBoard("Promo", "Media/Field/Video");
    for (const auto& [path, download, stream, requests, errors, plays] : CASES) {
        SCOPED_TRACE(path);
        log.Clear();
        server.Answer(path, download, 1);
        server.Answer(path, stream);
        ShowPromo({{"campaign_promo_video", server.Address(path)}});
        // The spinner has to stop in the cases that never play as well.
        EXPECT_TRUE(Await([&] { return !IsSpinning(); }));
        EXPECT_EQ(video.Get<VideoPlayer>()->IsPlaying(), plays);
        EXPECT_EQ(video.Get<VideoImage>()->IsEnabled(), plays);
        PressBack();
        EXPECT_FALSE(video.Get<VideoPlayer>()->RenderTarget());
        EXPECT_EQ(RequestsFor(path), requests);
        EXPECT_EQ(Errors(), errors) << log.Problems();
    }
}

TEST_F(PopupTest, TagsInTheServicesTextsAreShownAsTheyStand) {
    Start();
    const char* const tagged = "<link=a></link>";
    // One object carries the members of a campaign, a prize and a history entry, so that it can be
    // fed to all the popups.
    const Json data = CampaignWith({{"campaign_name", tagged},
                                    {"campaign_description", tagged},
                                    {"terms_and_conditions", tagged},
                                    {"winning_message", tagged},
                                    {"prize_name", tagged},
                                    {"redemption_code", tagged},
                                    {"code", tagged},
                                    {"prize_image", server.Address("/logo.png")},
                                    {"claim_timestamp", "2030-01-01"},
                                    {"end_date", "9999-12-31T23:59:59"}});
    Json entries = Json::Array();
    entries.Add(data);
    const auto campaign = std::make_shared<sdk::OstrevoCampaignInternal>(data);
    for (const Vec2 size : {Vec2(540, 960), Vec2(960, 540)}) {
        Screen::Set(size);
        Settle();
        Promo().Show(campaign, nullptr);
        Promo().OnShowTerms();
        At("Claim").Get<sdk::OstrevoClaimPopup>()->Show(
            std::make_shared<sdk::OstrevoCampaignRewardInternal>(campaign, data), nullptr);
        // Serves one request only, so it is set again for each orientation.
        AnswerOnce(HISTORY, Success(entries));
        At("History").Get<sdk::OstrevoHistoryPopup>()->Show("player-77", nullptr);
        Settle();
    }
    int labels = 0;
    for (const auto& label : ObjectRegistry::FindObject("Viewer")->GetAllBelow<RichText>(SceneObject::Which::ALL)) {
        // A label that holds link=a but not <link shows the service's text with its opening
        // bracket made harmless. Inactive labels are searched too, which covers the views of both
        // orientations.
        labels += label->Text().find("link=a") != std::string::npos;
        EXPECT_THAT(label->Text(), testing::Not(testing::HasSubstr("<link"))) << label->Object().Path();
    }
    // Without this count the loop would also pass if the texts had never reached the labels.
    EXPECT_EQ(labels, 15);
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(PopupTest, APrizeOnTheWebShowsNoCode) {
    Start();
    const Json prize = Json::Parse(R"({"redemption_method": "URL_CODE_DYNAMIC"})");
    At("Claim").Get<sdk::OstrevoClaimPopup>()->Show(
        std::make_shared<sdk::OstrevoCampaignRewardInternal>(Facade::_pCampaign(), prize), nullptr);
    EXPECT_TRUE(OnBoard("Claim", "Link").IsActiveInScene() && !OnBoard("Claim", "Code").IsActive());
}

TEST_F(PopupTest, TheHistoryUsesItsRowsAgainAndKeepsTheOrientationOfItsOpening) {
    Start();
    auto& popup = *At("History").Get<sdk::OstrevoHistoryPopup>();
    popup.Show("player-77", nullptr);
    popup.Show("player-77", nullptr);
    // Turned while the popup is open. OnBoard still looks in the portrait view, so the rows must
    // be found there.
    Screen::Set({960, 540});
    Settle();
    EXPECT_EQ(RequestsFor(HISTORY), 2);
    const std::vector<SceneObject*> rows = OnBoard("History", "List/Content").Children();
    // Both showings sent a request, but the rows must come from one answer: two, not four.
    ASSERT_EQ(rows.size(), 2U);
    const DateTime end = (device.now + TimeSpan::FromDays(6)).ToLocal();
    EXPECT_EQ(TextOf(*rows[1]->Find("Front/Texts/Description")), "A pot of green tea\nUntil " + end.ToTimeText() +
                                                                     " - " + end.ToDateText() +
                                                                     "\nYour code: <#C8402F>GIFT-0002</color>");
    EXPECT_THAT(TextOf(*rows[0]->Find("Front/Texts/Description")), testing::Not(testing::HasSubstr("GIFT")));
    EXPECT_TRUE(rows[0]->Find("Front/Logo/Picture")->Get<Image>()->IsActiveAndEnabled());
    EXPECT_FALSE(rows[1]->Find("Front/Logo")->IsActive());

    // The kept rows belong to the portrait view, so the screen turns back before the popup opens
    // again.
    Screen::Set({540, 960});
    PressBack();
    // The entries come as an object this time, not an array, and have to be read just the same.
    Json entries = Json::Object();
    // The braces in the prize's name must not be taken for a placeholder when the description is
    // put together.
    entries.Set("only", CampaignWith({{"claim_timestamp", "2030-01-01"}, {"prize_name", "{1} cups"}}));
    AnswerOnce(HISTORY, Success(entries));
    popup.Show("player-77", nullptr);
    Settle();
    // Compares pointers, so the rows must be the same objects. With one entry the second row is
    // switched off, not destroyed.
    EXPECT_EQ(OnBoard("History", "List/Content").Children(), rows);
    EXPECT_THAT(TextOf(*rows[0]->Find("Front/Texts/Description")), testing::StartsWith("{1} cups\n"));
    EXPECT_TRUE(rows[0]->IsActive() && !rows[1]->IsActive());

    service.settings.isJsonBroken = true;
    popup.Show("player-77", nullptr);
    Settle();
    EXPECT_FALSE(rows[0]->IsActive() || OnBoard("History", "Spinner").Get<Image>()->IsEnabled());
    EXPECT_EQ(Errors(), 1);
}
