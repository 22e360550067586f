/*
 * Checks the smaller services one by one: offers, reviews, web pages and links, the social
 * network, the record of events, notifications and device facts. Most tests fix an outcome in
 * PlayerScript, call a service and let the app's time run, since answers come in a later frame and
 * not within the call. Where a page covers the game, "pause" and "resume" in the diary frame it.
 * Restart stands between two steps where something has to be kept on the device.
 */
#include <unistd.h>

#include "platform/scene/Resources.h"
#include "platform/services/Device.h"
#include "platform/services/EventRecord.h"
#include "platform/services/LocalNotifications.h"
#include "platform/services/ModalPage.h"
#include "platform/services/Offerwall.h"
#include "platform/services/SocialNetwork.h"
#include "platform/services/StoreGoods.h"
#include "platform/services/StoreReview.h"
#include "platform/services/WebBrowser.h"
#include "platform/services/WebLink.h"
#include "platform/ui/paint/Painter.h"
#include "tests/platform/services/ServicesTest.h"

namespace {
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST_F(ServicesTest, ShippedGoodsHavePrices) {
    const Ref<StoreGoods> shelf = Resources::Asset<StoreGoods>("store-goods");
    ASSERT_TRUE(shelf);
    EXPECT_FALSE(shelf->prices.empty());
    for (const auto& [id, price] : shelf->prices) {
        EXPECT_THAT(price, testing::MatchesRegex("[0-9]+\\.[0-9][0-9]")) << id;
    }
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(ServicesTest, TheOfferwallPaysOnce) {
    Offerwall& wall = Offerwall::Current();
    // No answer of the wall in this test gives -1, so a callback that never ran would be noticed.
    int balance = -1;
    std::string failure;
    wall.onGetCurrencyBalanceResponse.Add(Owner(*diary), [&](const std::string&, int now) { balance = now; });
    wall.onSpendCurrencyResponse.Add(Owner(*diary), [&](const std::string&, int now) { balance = now; });
    wall.onSpendCurrencyFailure.Add(Owner(*diary), [&](const std::string& why) { failure = why; });
    EXPECT_FALSE(wall.CreatePlacement("shop")) << "it is not connected yet";
    app->RunFor(1);
    // Connected by now, and still no placement without a name.
    EXPECT_FALSE(wall.CreatePlacement(""));
    const auto placement = wall.CreatePlacement("shop");
    placement->onContentDismiss.Add(Owner(*diary), [&] { diary->Write("dismissed"); });
    placement->onRequestFailure.Add(Owner(*diary), [&](const std::string&) { diary->Write("no offers"); });

    // Holds for one request; the second request below finds offers.
    PlayerScript::Next(OfferwallOutcome::NO_OFFERS);
    placement->RequestContent();
    app->RunFor(2);
    EXPECT_FALSE(placement->IsContentReady());
    placement->RequestContent();
    ASSERT_TRUE(app->RunUntil([&] { return placement->IsContentReady(); }));
    placement->ShowContent();
    // Showing uses the content up, so another request would be needed to show it again.
    EXPECT_FALSE(placement->IsContentReady());
    app->RunFor(2);
    EXPECT_THAT(diary->lines, ElementsAre("no offers", "pause", "resume", "dismissed"));

    wall.GetCurrencyBalance();
    app->RunFor(0.1);
    EXPECT_EQ(balance, 10);
    // The balance is 10 and both calls want 10. The first brings it to 0, the second has to fail
    // and leave it there.
    wall.SpendCurrency(10);
    wall.SpendCurrency(10);
    app->RunFor(0.1);
    EXPECT_EQ(balance, 0);
    EXPECT_NE(failure, "");
}

TEST_F(ServicesTest, TheOfferwallMayBeOutOfReach) {
    // Set before the wall is first used here, so that the attempt to connect meets this outcome.
    PlayerScript::Next(OfferwallOutcome::OUT_OF_REACH);
    Offerwall::Current().onConnectFailure.Add(Owner(*diary), [&] { diary->Write("not connected"); });
    app->RunFor(1);
    EXPECT_THAT(diary->lines, ElementsAre("not connected"));
    EXPECT_FALSE(Offerwall::Current().CreatePlacement("shop"));
}

TEST_F(ServicesTest, AReviewNeedsAFreshRequest) {
    StoreReview& store = StoreReview::Current();
    // Demands that no operation is finished when its call returns, then runs the app until it is.
    // Returns a copy, so the result outlives the shared operation.
    const auto wait = [&](const std::shared_ptr<const ReviewOperation>& operation) {
        EXPECT_FALSE(operation->isDone);
        EXPECT_TRUE(app->RunUntil([&] { return operation->isDone; }));
        return *operation;
    };
    const ReviewOperation request = wait(store.RequestReviewFlow());
    EXPECT_EQ(request.error, "");
    // Succeeds although no page was shown: success tells that the flow ended, not that the player
    // reviewed anything.
    EXPECT_EQ(wait(store.LaunchReviewFlow(request.flow)).error, "");
    EXPECT_THAT(diary->lines, IsEmpty()) << "nobody asked for its page";
    // The same flow a second time: it was used up above, so a fresh request is needed.
    EXPECT_EQ(wait(store.LaunchReviewFlow(request.flow)).error, "REVIEW_FAILED");

    PlayerScript::Next(ReviewOutcome::REVIEWED);
    // The inner wait finishes the request first, and its flow then goes into the launch. Only now
    // does a page appear, seen as one pause and one resume.
    EXPECT_EQ(wait(store.LaunchReviewFlow(wait(store.RequestReviewFlow()).flow)).error, "");
    EXPECT_THAT(diary->lines, ElementsAre("pause", "resume"));

    PlayerScript::Next(ReviewOutcome::REQUEST_REFUSED);
    EXPECT_EQ(wait(store.RequestReviewFlow()).error, "REQUEST_REFUSED");
    PlayerScript::Next(ReviewOutcome::REVIEW_FAILED);
    EXPECT_EQ(wait(store.LaunchReviewFlow(wait(store.RequestReviewFlow()).flow)).error, "REVIEW_FAILED");
}

TEST_F(ServicesTest, ThePageOfTheBrowserOpensOnce) {
    WebBrowser& browser = WebBrowser::Current();
    browser.Open({"https://example.com/terms", "Terms"});
    // A second call while the page is open must not queue another one, or there would be two
    // pauses.
    browser.Open({"https://example.com/terms", "Terms"});
    EXPECT_TRUE(browser.IsOpen());
    app->RunFor(3);
    EXPECT_FALSE(browser.IsOpen());
    EXPECT_THAT(diary->lines, ElementsAre("pause", "resume"));
}

TEST_F(ServicesTest, OnlyWebAddressesAreOpened) {
    // Accepted are http and https in either case, with something behind the slashes and no blank
    // or line break. The text "--help" is among the refused because a program that is handed it
    // would take it for an option.
    const std::pair<const char*, bool> cases[] = {
        {"https://example.com/a?b=c&d=%20#e", true},
        {"HTTP://example.com", true},
        {"https://", false},
        {"file:///etc/passwd", false},
        {"javascript:alert(1)", false},
        {"--help", false},
        {"https://example.com/ --help", false},
        {"https://example.com/\n", false},
        {"", false},
    };
    for (const auto& [address, isSafe] : cases) EXPECT_EQ(WebLink::IsSafe(address), isSafe) << address;
    WebLink::Open("file:///etc/passwd");
    // A refused address leaves one error line and no line about opening anything.
    EXPECT_EQ(log.Count(Log::Level::ERROR), 1);
    EXPECT_EQ(log.Count(Log::Level::INFO), 0);
}

TEST_F(ServicesTest, NoShellReadsAnAddress) {
    // What the device would start, it starts from the path: here, something that notes what it was given.
    const Files::Path opener = device / "xdg-open", seen = device / "seen";
    // Notes the number of arguments and then each of them, with a bar after each. The text goes to
    // a second file that is renamed at the end, so once the expected name exists its content is
    // complete.
    Files::Write(opener,
                 fmt::format("#!/bin/sh\nprintf '%s|' \"$#\" \"$@\" > {0}.new && mv {0}.new {0}\n", seen.string()));
    std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
    const std::string path = getenv("PATH");
    // The folder comes first in the path, so this opener is found before any that is installed.
    // The old value is put back below.
    setenv("PATH", (device.string() + ":" + path).c_str(), 1);
    PlayerScript::SetPlayerPresent(true);
    // Full of signs that mean something to a shell. If one read it, the touch would run and leave
    // the file "harm", with ${IFS} serving as the blank.
    const std::string address = "https://example.com/?a=1&b=$(touch${IFS}" + (device / "harm").string() + ");\"'`x`";
    WebLink::Open(address);
    // The opener runs as a process of its own, so this polls for up to 200 times 10 milliseconds,
    // two seconds.
    for (int i = 0; i < 200 && !Files::Exists(seen); ++i) usleep(10'000);
    setenv("PATH", path.c_str(), 1);
    // One argument, unchanged: neither the & nor the quotes may have split or shortened it.
    EXPECT_EQ(Files::Read(seen), "1|" + address + "|");
    EXPECT_FALSE(Files::Exists(device / "harm"));
}

TEST_F(ServicesTest, NobodyLogsIn) {
    SocialNetwork& network = SocialNetwork::Current();
    const auto note = [&](const char* line) { return Callback<>(*diary, [this, line] { diary->Write(line); }); };
    network.Initialise(note("initialised"));
    // The call has returned, but the answer waits for the next frame.
    EXPECT_FALSE(network.IsInitialised());
    app->Frame(0.02);
    EXPECT_TRUE(network.IsInitialised());
    network.LogInWithReadPermissions({"email"}, note("over"));
    app->RunFor(2);
    // The caller hears of the end after the game has resumed, not while the page still covers it.
    EXPECT_THAT(diary->lines, ElementsAre("initialised", "pause", "resume", "over"));
    EXPECT_FALSE(network.IsLoggedIn() || network.AccessToken());
    // Without a login a request must still be answered, with an error.
    std::string error;
    network.Get("me", Callback<const SocialNetwork::Reply&>(*diary, [&](const auto& reply) { error = reply.error; }));
    app->Frame(0.02);
    EXPECT_NE(error, "");
}

TEST_F(ServicesTest, EventsAreOneLineEach) {
    Json details = Json::Object();
    details.Set("level", 3);
    EventRecord::Add("statistics", "level up", details);
    // The second event is written after a restart and must be appended; a file begun anew would
    // have lost the first line.
    Restart();
    SocialNetwork::Current().LogAppEvent("open", {}, nullptr);
    const std::string text = Files::Read(device / "events.jsonl").value_or("");
    const auto end = text.find('\n');
    ASSERT_NE(end, std::string::npos);
    EXPECT_EQ(Json::Parse(text.substr(0, end))["details"]["level"].AsInt(), 3);
    EXPECT_EQ(Json::Parse(text.substr(end + 1))["event"].AsText(), "open");
}

TEST_F(ServicesTest, TheRecordOfEventsDoesNotGrowWithTheLengthOfARun) {
    // Twelve texts of one mebibyte each make 12 mebibytes, and the file must stay below 6, so
    // older events have to give way.
    for (int i = 0; i < 12; ++i) EventRecord::Add("statistics", std::string(1 << 20, 'x'));
    EXPECT_LT(std::filesystem::file_size(device / "events.jsonl"), 6u << 20);
}

TEST_F(ServicesTest, NotificationsWaitUntilTheyAreCancelled) {
    LocalNotifications& notifications = LocalNotifications::Current();
    notifications.Register({"reminders", "Reminders", "", NotificationImportance::LOW});
    notifications.Send({.title = "Come back", .fireTime = DateTime::Of(2026, 12, 18), .channel = "reminders"});
    // Same title and channel as the one before, but still counted as a second notification and not
    // as its replacement.
    notifications.Send({.title = "Come back", .fireTime = DateTime::Of(2026, 12, 19), .channel = "reminders"});
    // The channel was not registered, so this one is dropped with a warning and the count stays at
    // two.
    notifications.Send({.title = "Lost", .channel = "nowhere"});
    EXPECT_EQ(notifications.All().size(), 2u);
    EXPECT_EQ(log.Count(Log::Level::WARNING, "nowhere"), 1);
    notifications.CancelAll();
    EXPECT_TRUE(notifications.All().empty());
}

TEST_F(ServicesTest, TheDeviceHasFactsAndOneIdentifier) {
    EXPECT_GT(Device::Current().processors, 0);
    EXPECT_GT(Device::Current().memory, 0);
    EXPECT_NE(Device::Current().operatingSystem, "");
    Device::SetClipboard("code");
    EXPECT_EQ(Device::Clipboard(), "code");

    std::vector<std::string> ids;
    for (int i = 0; i < 2; ++i) {
        Device::RequestAdvertisingId(Callback<const std::string&, const std::string&>(
            *diary, [&](const std::string& id, const std::string& error) { ids.push_back(id + error); }));
        // Nothing has arrived within the call: in the first round the list holds 0 entries here
        // and 1 after the frame.
        EXPECT_EQ(ids.size(), static_cast<std::size_t>(i));
        app->Frame(0.02);
        ASSERT_EQ(ids.size(), static_cast<std::size_t>(i) + 1);
        // The second round asks after a restart, so equal ids show that the id is kept and not
        // drawn anew.
        Restart();
    }
    EXPECT_EQ(ids[0], ids[1]);
    EXPECT_EQ(ids[0].size(), 36u);
}

TEST_F(ServicesTest, TheScriptKnowsOutcomesByTheirTexts) {
    EXPECT_TRUE(PlayerScript::Next("PAYMENT_DECLINED"));
    // The whole text must match; the beginning of a known outcome is refused and sets nothing.
    EXPECT_FALSE(PlayerScript::Next("PAYMENT"));
    EXPECT_EQ(PlayerScript::Take<PurchaseOutcome>(), PurchaseOutcome::PAYMENT_DECLINED);
    // The scripted outcome was used up by the line before, so the usual one comes back. With a
    // player present there is none, because the player decides.
    EXPECT_EQ(PlayerScript::Take<PurchaseOutcome>(), PurchaseOutcome::BOUGHT);
    PlayerScript::SetPlayerPresent(true);
    EXPECT_EQ(PlayerScript::Take<PurchaseOutcome>(), std::nullopt);
}

TEST_F(ServicesTest, APageCoversTheGameWhileItIsOpen) {
    const auto display = Display::Open({.title = "test", .width = 540, .height = 960, .isOffscreen = true});
    if (!display) GTEST_SKIP() << "nothing can be drawn here";
    Painter painter;
    // Draws a blue background, then whatever page is open on top, and returns the colour of one
    // pixel. Without a page the blue remains.
    const auto middle = [&] {
        painter.Begin(540, 960);
        painter.Draw(Shape{.rect = {0, 0, 540, 960}, .fill = Colour::Hex(0x0000FF)});
        ModalPage::Paint(painter);
        painter.End();
        const Picture picture = display->Read();
        display->Present(false);
        // Row 480, column 60, with 540 pixels to a row and 4 bytes to a pixel: byte 1037040. The
        // first three bytes are the colour.
        const std::uint8_t* pixel = &picture.pixels[(480 * 540 + 60) * 4];
        return std::vector<int>(pixel, pixel + 3);
    };
    EXPECT_EQ(middle(), (std::vector<int>{0, 0, 255}));
    ModalPage::Open({.title = "Title", .text = "Text", .buttons = {{"Close"}}}, 0, {});
    app->RunFor(0.5);
    ASSERT_TRUE(app->IsModalOpen());
    // The background has no red, so a high first value can come only from the page.
    EXPECT_GT(middle()[0], 240) << "the board is not there";
    // Nobody presses the button; the page closes by itself in this time and the blue is back.
    app->RunFor(1);
    EXPECT_EQ(middle(), (std::vector<int>{0, 0, 255}));
}
}  // namespace
