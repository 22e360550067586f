/*
 * Tests how analytics events and global parameters travel from the facade to its backends, and
 * what the game's own reports contain. Listener stands in for a backend and writes each call down
 * as a short text, so whole sequences can be compared. The later tests load the real backends from
 * a scene or run the whole game and read the events file instead. Backends must be in the facade's
 * list before OnStartInitialising, and events sent directly before start-up ends are dropped while
 * queued ones are kept.
 */
#include <gmock/gmock.h>

#include "platform/frame/App.h"
#include "platform/io/Preferences.h"
#include "platform/io/Text.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "services/ads/ProjectAdFacade.h"
#include "services/analytics/AnalyticsFacade.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "services/analytics/backends/AnalyticsSystemBase.h"
#include "services/analytics/backends/AnalyticsSystem_GameAnalytics.h"
#include "services/lifecycle/SessionFacade.h"
#include "services/purchasing/PurchaseFacade.h"
#include "tests/support/GameRun.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Pair;
using testing::SizeIs;
using testing::StartsWith;
using namespace GameDefines;
using namespace TovixEngine::Analytics;
using Report = ProjectAnalyticsFacade;

namespace {

/// What the attribution service got under this name.
std::vector<Json> Recorded(std::string_view event) {
    // The file holds one JSON object per line with service, event and details. A missing file is
    // read as empty text. Lines of earlier launches on the same device are included.
    std::vector<Json> details;
    const std::string file = Files::Read(Files::PersistentFolder() / "events.jsonl").value_or("");
    for (const std::string_view text : Text::Split(Text::Trim(file), '\n')) {
        const Json line = Json::Parse(text);
        if (line["service"].AsText() == "attribution" && line["event"].AsText() == event)
            details.push_back(line["details"]);
    }
    return details;
}

// A backend that keeps a list of what it is told. A single value appears as "n=2", a whole set as
// "all" with its JSON, and an event as its name with its JSON. The test chooses how global data is
// handed over and whether start-up is slow.
class Listener final : public AnalyticsSystemBase {
public:
    std::string_view _pSystemID() const override { return "Listener"; }
    EGlobalDataHandling _pGlobalDataHandling() const override { return handling; }
    bool Initialise(Callback<> onComplete) override {
        finish = onComplete;
        // True tells the facade that start-up goes on, and the facade then waits until the test
        // calls finish.
        return isSlow;
    }
    void SetGlobalData(const std::string& key, const EventValue& value) override {
        heard.push_back(key + "=" + value.ToString());
    }
    void SetAllGlobalData(const EventData& all) override { heard.push_back("all" + all.ToJson().ToJson()); }
    bool CustomEvent(const std::string& id, const EventData* data) override {
        // An event without data is noted by its name alone, so it can be told from one with an
        // empty set, noted as "first{}".
        heard.push_back(id + (data ? data->ToJson().ToJson() : ""));
        return true;
    }

    EGlobalDataHandling handling = EGlobalDataHandling::NONE;
    bool isSlow = false;
    Callback<> finish;
    std::vector<std::string> heard;
};

class AnalyticsTest : public testing::Test {
protected:
    AnalyticsTest() {
        // The list of backends is reached through the class's field information. The cast has to
        // match the type the field is declared with, or the push would write into something else.
        const FieldInfo& field = *ClassInfo::Of(facade)->Field("_mainEventSystems");
        static_cast<std::vector<Ref<SceneObject>>*>(field.address(&facade))->push_back(listener.Object());
    }

    TestDevice device;
    LogCapture log;
    App app;
    AnalyticsFacade& facade = SceneObject::Make("Analytics").Add<AnalyticsFacade>();
    // Made as a child of the facade's object, so it has to be declared after the facade.
    Listener& listener = SceneObject::Make("Backend", &facade.Object()).Add<Listener>();
};

TEST_F(AnalyticsTest, HandsOverGlobalParametersAsEachBackendWants) {
    // With NONE the global values are merged into the event, and the global n=2 wins over the
    // event's own 7. SET_ONE gets each change by itself and a removal as "gone=". SET_ALL gets the
    // whole set at the start and once more before the event, with the three calls in between
    // gathered into one. REQUEST is told nothing beforehand and sees only the event's own data.
    const std::pair<EGlobalDataHandling, std::vector<std::string>> cases[] = {
        {EGlobalDataHandling::NONE, {R"(tap{"n":2})"}},
        {EGlobalDataHandling::SET_ONE, {"gone=1", "n=2", "gone=", R"(tap{"n":7})"}},
        {EGlobalDataHandling::SET_ALL, {R"(all{"gone":1})", R"(all{"n":2})", R"(tap{"n":7})"}},
        {EGlobalDataHandling::REQUEST, {R"(tap{"n":7})"}}};
    for (const auto& [handling, expected] : cases) {
        // Takes away what the previous round left behind. The list is cleared afterwards, so this
        // resetting does not show up in the expected calls.
        facade.SetGlobalData("n", {});
        facade.SetGlobalData("gone", 1);
        listener.heard.clear();
        listener.handling = handling;
        facade.OnStartInitialising();
        facade.SetGlobalData("n", 2);
        // Setting the same value again must not be passed on: SET_ONE expects "n=2" just once.
        facade.SetGlobalData("n", 2);
        facade.SetGlobalData("gone", {});
        const EventData own{{"n", 7}};
        facade.CustomEvent("tap", &own);
        EXPECT_EQ(listener.heard, expected) << EnumText(handling);
    }
}

TEST_F(AnalyticsTest, WaitsForItsBackendsAndThenEmptiesTheQueueOneByOne) {
    listener.isSlow = true;
    facade.OnStartInitialising();
    // Sent directly during start-up, this event is lost with an error, while the next two wait in
    // the queue.
    facade.CustomEvent("lost");
    AnalyticsFacade::SendOrQueueCustomEvent("first");
    AnalyticsFacade::SendOrQueueCustomEvent("second");
    EXPECT_EQ(facade.OnUpdateInitialising(), InitialisationState::INITIALISING);
    EXPECT_THAT(listener.heard, IsEmpty());
    listener.finish();
    // With the backend ready, the queue still has to be emptied one event per update, so start-up
    // is finished only at the second call.
    EXPECT_EQ(facade.OnUpdateInitialising(), InitialisationState::INITIALISING);
    EXPECT_EQ(facade.OnUpdateInitialising(), InitialisationState::FINISHED);
    EXPECT_THAT(listener.heard, ElementsAre("first{}", "second{}"));
    EXPECT_EQ(log.Count(Log::Level::ERROR, "is not initialized: lost"), 1);
}

TEST_F(AnalyticsTest, ReportsGainsAndWholeSpendsOnly) {
    facade.OnStartInitialising();
    Report::OnMoneyAdded(5, EAddCurrencyReason::IDLE_MONEY);
    Report::OnGoldAdded(2.5, EAddCurrencyReason::OFFERWALL);
    Report::SpendCurrencyEvent& spend = Report::_pSpendCurrencyEvent();
    spend.BeginSetup(Report::ECurrencyType::GOLD, 0, EDeductCurrencyReason::FREE_MONEY);
    // A spend of 0 is not sent, and the failed check leaves the shared event free for the next
    // setup.
    EXPECT_FALSE(spend.CheckSend());
    spend.BeginSetup(Report::ECurrencyType::MONEY, 1.5, EDeductCurrencyReason::TABLE_UPGRADE);
    // Level 0 counts as a real value and appears in the report.
    spend._pUpgradeLevel(0);
    // A second setup is refused while one is open and changes nothing in it: the report below
    // still speaks of 1.5 MONEY.
    EXPECT_FALSE(spend.BeginSetup(Report::ECurrencyType::GOLD, 9, EDeductCurrencyReason::FREE_MONEY));
    EXPECT_TRUE(spend.CheckSend());
    // Sending closes the setup, so the same spend cannot be reported twice.
    EXPECT_FALSE(spend.CheckSend());
    // The 5 money added at the top is missing here on purpose: of the two gains only the gold is
    // reported.
    EXPECT_THAT(listener.heard,
                ElementsAre(R"(GoldGained{"Placement":"AD","AmountGained":2.5})",
                            R"(CashSpent{"currency":"MONEY","amount":1.5,"reason":"TABLE_UPGRADE","level":0})"));
}

TEST_F(AnalyticsTest, CountsAdvertsAndCatchesUpOnMilestones) {
    // 19 videos are stored and two of the three below are rewarded, which makes 21. The milestones
    // 10, 15 and 20 are therefore all behind and each is reported, and 25 is stored as the next
    // one.
    Preferences::SetInt("PANF_RVWTD", 19);
    // A negative count is taken as 0, so the one interstitial below brings the total to 1.
    Preferences::SetInt("PANF_IWTD", -4);
    facade.OnStartInitialising();
    SceneObject::Make("Game analytics").Add<Report>().OnStartInitialising();
    for (const bool isRewarded : {false, true, true}) ProjectAdFacade::_OnRewardVideoFinished->Raise(isRewarded);
    ProjectAdFacade::_OnInterstitialFinished->Raise();
    EXPECT_THAT(listener.heard,
                ElementsAre(StartsWith(R"(AdvertMilestone{"AdsWatched":10,)"), HasSubstr(R"("AdsWatched":15,)"),
                            HasSubstr(R"("AdsWatched":20,)"), HasSubstr("interstitialAd")));
    EXPECT_EQ(Preferences::GetInt("PANF_NAM"), 25);

    TovixEngine::SessionFacade::_OnBeginSession->Raise();
    // The totals survive the new session, while the count for the session starts again at 0.
    EXPECT_THAT(facade._pGlobalData().ToTexts(),
                IsSupersetOf({Pair("RewardedAdvertsToDate", "21"), Pair("RewardedAdvertsSession", "0"),
                              Pair("InterstitialsWatchedToDate", "1"), Pair("sessionsPlayed", "1"),
                              Pair("RemoteConfigID", "no_config")}));
    EXPECT_THAT(facade._pGlobalData().ToTexts()["custom_user_id"], SizeIs(36));
}

TEST(UnusedBackendsTest, HoldUpNoStartAndRefuseEveryEvent) {
    const TestDevice device;
    const LogCapture log;
    App app;
    Resources::AddFolder(device.folder);
    // Seven backends are built from a scene and listed by the names of their objects, so the
    // facade finds them as it would in the game.
    Files::Write(device.folder / "scenes/backends.json", R"({"objects": [{"name": "Analytics",
        "AnalyticsFacade": {"_mainEventSystems": ["A", "B", "C", "D", "E", "F", "G"]}, "children": [
            {"name": "A", "AnalyticsSystem_Adjust": {"_envInternal": "PRODUCTION"}},
            {"name": "B", "AnalyticsSystem_Amplitude": {}},
            {"name": "C", "AnalyticsSystem_AppsFlyer": {}, "TovixAppsFlyerTrackerCallbacks": {}},
            {"name": "D", "AnalyticsSystem_Firebase": {}},
            {"name": "E", "AnalyticsSystem_Flurry": {}},
            {"name": "F", "AnalyticsSystem_GameAnalytics": {}},
            {"name": "G", "AnalyticsSystem_PublisherKit": {}}]}]})");
    Scenes::Load("backends");
    AnalyticsFacade& facade = *AnalyticsFacade::_pInstance();
    facade.SetGlobalData("n", 1);
    facade.OnStartInitialising();
    // One frame must be enough for start-up. Otherwise the event below would be logged as an error
    // and not as the warning that no backend took it.
    app.Frame(0.03);
    facade.CustomEvent("tap");
    EXPECT_EQ(log.Count(Log::Level::WARNING, "7 analytics systems did not process the event: tap"), 1);
    EXPECT_EQ(log.Count(Log::Level::ERROR, ""), 0) << log.Problems();

    // Empty parts are left out together with their colon, and a part of 20 characters is cut to
    // 16.
    EXPECT_EQ(AnalyticsSystem_GameAnalytics::GetDesignEventName({"a", "", "12345678901234567890"}),
              "a:1234567890123456");
}

TEST(GameAnalyticsTest, ReportsPurchasesUnderOneUserIdFromLaunchToLaunch) {
    TestDevice device;
    for (const bool isRestore : {false, true}) {
        // The run ends with each pass of the loop, so the second pass is a new launch on the same
        // device.
        GameRun run(device);
        ASSERT_TRUE(run.app.RunUntil([] {
            return TovixEngine::Purchasing::PurchaseFacade::_pInstance()->_pInitialisationState() ==
                   InitialisationState::FINISHED;
        }));
        run.app.RunFor(1);
        Report::OnProcessIAP("remove_ads", isRestore);
    }
    const auto ids = Recorded("customUserID"), bought = Recorded("InAppPurchase"), purchases = Recorded("purchase");
    ASSERT_THAT(ids, SizeIs(2));
    // Each launch reports its user ID once, and the second has to take it from what the first one
    // stored.
    EXPECT_EQ(ids[0].AsText(), ids[1].AsText());
    // The second launch only restores the purchase. It gives no second InAppPurchase, while the
    // plain purchase event is recorded for both.
    ASSERT_THAT(bought, SizeIs(1));
    EXPECT_GT(bought[0]["Value"].AsDouble(), 0);
    EXPECT_EQ(bought[0]["sessionsPlayed"].AsInt(), 1);
    ASSERT_THAT(purchases, SizeIs(2));
    EXPECT_EQ(purchases[1]["attributes"]["productID"].AsText(), "remove_ads");
}

}  // namespace
