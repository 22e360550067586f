/*
 * Plays a customer at the store and compares one list of lines with what should have happened. The
 * listener writes each answer of the store into the diary's list, where the diary itself notes
 * "pause" and "resume", so the order of both is checked together. A restart makes a new app and a
 * new diary but keeps the device's files. The listener must therefore be connected anew each time,
 * and purchases that come back can only come from those files.
 */
#include "platform/input/Pointers.h"
#include "platform/io/NumberText.h"
#include "platform/io/Preferences.h"
#include "platform/scene/Resources.h"
#include "platform/services/Store.h"
#include "tests/platform/services/ServicesTest.h"

namespace {
using testing::ElementsAre;

// Borrows the list of the current diary, so each restart needs a new Buyer.
struct Buyer final : StoreListener {
    explicit Buyer(std::vector<std::string>& lines) : lines(lines) {}
    void OnStoreConnected() override { lines.push_back("connected"); }
    void OnStoreConnectionFailed(PurchaseOutcome reason) override { lines.push_back("refused: " + EnumText(reason)); }
    // The answer false leaves the purchase open, and the store delivers it again at a later
    // connection.
    bool OnProductDelivered(const StoreProduct& product) override {
        lines.push_back("got " + product.id);
        // Leaves without destructors and before the store has its answer, so nothing is tidied up
        // or saved on the way out.
        if (dies) std::_Exit(7);
        return isDone;
    }
    void OnPurchaseFailed(const StoreProduct& product, PurchaseOutcome reason) override {
        lines.push_back(product.id + ": " + EnumText(reason));
    }
    std::vector<std::string>& lines;
    bool isDone = true, dies = false;
};

class StoreTest : public ServicesTest {
protected:
    StoreTest() { Connect(); }

    void Connect() {
        Resources::AddFolder("tests/platform/services/data");
        // The fixture keeps the listener alive; letting go of this pointer is enough to end the
        // calls.
        buyer = std::make_shared<Buyer>(diary->lines);
        Store::Current().Connect(buyer, {{"gold", ProductKind::CONSUMABLE},
                                         {"crown", ProductKind::NON_CONSUMABLE},
                                         {"unknown", ProductKind::CONSUMABLE}});
    }
    void RestartAndConnect() {
        Restart();
        Connect();
        app->RunFor(1);
    }
    // Asks for the product and lets 1.5 s pass, enough for a scripted purchase to end.
    void Buy(const std::string& id) {
        Store::Current().Buy(id);
        app->RunFor(1.5);
    }
    // Leaves the list empty, so the next expectation sees only what came later.
    std::vector<std::string> TakeLines() { return std::exchange(diary->lines, {}); }

    std::shared_ptr<Buyer> buyer;
};

TEST_F(StoreTest, KnowsWhatItSells) {
    // Connecting takes some frames; until then nothing is known.
    EXPECT_FALSE(Store::Current().Find("gold"));
    app->RunFor(1);
    EXPECT_THAT(TakeLines(), ElementsAre("connected"));
    // Three products were asked for, but "unknown" is not on sale.
    ASSERT_EQ(Store::Current().Products().size(), 2u);
    const StoreProduct& crown = *Store::Current().Find("crown");
    EXPECT_EQ(crown.price, "12.50");
    EXPECT_EQ(crown.PriceText(), "$12.50");
    DisplayLocale::Use({.decimalSeparator = ",", .priceForm = "{X} {Y}"});
    EXPECT_EQ(crown.PriceText(), "12,50 $");
    EXPECT_EQ(crown.currencyCode, "USD");
}

TEST_F(StoreTest, EveryPurchaseEndsOnce) {
    app->RunFor(1);
    TakeLines();
    // Goes through the table of outcomes, so a new one is tested without a change here. Only
    // BOUGHT delivers; USER_CANCELLED, for example, ends as "gold: USER_CANCELLED".
    for (const EnumTable::Member& outcome : TableOf<PurchaseOutcome>().Members()) {
        SCOPED_TRACE(outcome.text);
        PlayerScript::Next(static_cast<PurchaseOutcome>(outcome.value));
        Buy("gold");
        const std::string end = outcome.text == "BOUGHT" ? "got gold" : "gold: " + std::string(outcome.text);
        EXPECT_THAT(TakeLines(), ElementsAre("pause", "resume", end));
    }
    Buy("unknown");
    // No "pause" comes first: the store refuses before a page opens.
    EXPECT_THAT(TakeLines(), ElementsAre("unknown: PRODUCT_UNAVAILABLE"));
    // No frame runs between the two requests, so the crown is still pending when gold is asked
    // for. Gold is refused at once, and the crown ends later.
    Store::Current().Buy("crown");
    Buy("gold");
    EXPECT_THAT(TakeLines(), ElementsAre("gold: EXISTING_PURCHASE_PENDING", "pause", "resume", "got crown"));
    Buy("crown");
    EXPECT_THAT(TakeLines(), ElementsAre("crown: DUPLICATE_TRANSACTION"));
}

TEST_F(StoreTest, CanBePressedWhileTheGameTakesNoPresses) {
    // With a player present the page waits for a press instead of following the script.
    PlayerScript::SetPlayerPresent(true);
    app->RunFor(1);
    TakeLines();
    Pointers::SetEnabled(false);
    Store::Current().Buy("gold");
    ASSERT_TRUE(RunUntilModalOpens());
    EXPECT_TRUE(PressFirst());
    EXPECT_THAT(TakeLines(), ElementsAre("pause", "resume", "got gold"));
    // The page takes presses of its own and leaves the game's switch as it was.
    EXPECT_FALSE(Pointers::IsEnabled());

    Store::Current().Buy("gold");
    ASSERT_TRUE(RunUntilModalOpens());
    Input::Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = "Escape"});
    app->Frame(0.02);
    EXPECT_THAT(TakeLines(), ElementsAre("pause", "resume", "gold: USER_CANCELLED"));
    EXPECT_FALSE(Input::HasBackGoneDown()) << "the game goes back, too";
}

TEST_F(StoreTest, TheSecondHalfOfADoubleTapNeitherBuysNorReachesTheGameAfterwards) {
    // Finds the goods at every place, so a tap that gets past the page is counted.
    struct Shelf final : HitTester {
        Hits HitTest(Vec2) override { return {.object = object}; }
        Ref<SceneObject> object;
    } shelf;
    class Goods final : public Component {
    public:
        void OnPointerClick(const PointerEvent&) override { ++clicks; }
        int clicks = 0;
    };
    Goods& goods = SceneObject::Make("Goods").Add<Goods>();
    shelf.object = goods.Object();
    Pointers::Add(shelf, Pointers::Place::WORLD);
    PlayerScript::SetPlayerPresent(true);
    app->RunFor(1);
    Store::Current().Buy("gold");
    // A slow game shows the page some frames after it has opened.
    app->SetFrameDrawn(false);
    ASSERT_TRUE(RunUntilModalOpens());
    app->RunFor(0.3);
    app->SetFrameDrawn(true);
    // Eight taps of two frames each take 0.32 s, which is still too soon after the page was first
    // drawn.
    for (int y = 480; y < 960; y += 60) Tap({270, static_cast<float>(y)});
    EXPECT_TRUE(app->IsModalOpen()) << "it has only just come into sight";

    app->RunFor(0.5);
    float y = 10;
    for (; app->IsModalOpen() && y < 960; y += 20) Tap({270, y});
    // The loop has added 20 once more after the tap that closed the page, so this is the same
    // place again.
    Tap({270, y - 20});
    EXPECT_EQ(goods.clicks, 0);
    app->RunFor(0.5);
    Tap({270, y - 20});
    EXPECT_EQ(goods.clicks, 1);
    // The tester is a local of this test, so it is taken out before it goes.
    Pointers::Remove(shelf);
}

TEST_F(StoreTest, ComesAgainWhenTheGameDiesBeforeItIsSaved) {
    // The exit test below runs its block in a child process. The parent puts its own game away
    // first and learns of the purchase through the files alone.
    Stop();
    EXPECT_EXIT(
        {
            RestartAndConnect();
            buyer->dies = true;
            Buy("gold");
        },
        testing::ExitedWithCode(7), "");
    RestartAndConnect();
    // An open purchase is delivered before the connection is reported.
    EXPECT_THAT(TakeLines(), ElementsAre("got gold", "connected"));
    RestartAndConnect();
    EXPECT_THAT(TakeLines(), ElementsAre("connected"));
}

TEST_F(StoreTest, KeepsItsRecordWhileTheGameCannotSave) {
    const LogCapture errors;
    app->RunFor(1);
    Buy("crown");
    // A folder that is not empty stands where the preferences are to be written, so saving fails
    // until it is removed.
    std::filesystem::create_directories(device / "preferences.txt.new/in the way");
    Preferences::SetInt("GOLD", 100);
    Buy("gold");
    // The game stops before the way is cleared, so even a save at its end fails. Gold then comes
    // again although the listener had accepted it; the crown, saved earlier, does not.
    Stop();
    std::filesystem::remove_all(device / "preferences.txt.new");
    RestartAndConnect();
    EXPECT_THAT(TakeLines(), ElementsAre("got gold", "connected"));
}

TEST_F(StoreTest, BringsBackWhatWasBoughtForGoodToANewInstallation) {
    app->RunFor(1);
    Buy("crown");
    Buy("gold");
    buyer->isDone = false;
    Buy("gold");
    RestartAndConnect();
    EXPECT_THAT(TakeLines(), ElementsAre("got gold", "connected"));
    // Without preferences the device is like new: the crown returns because it is NON_CONSUMABLE,
    // while gold that was used up does not.
    Preferences::DeleteAll();
    RestartAndConnect();
    EXPECT_THAT(TakeLines(), ElementsAre("got crown", "connected"));
}

TEST_F(StoreTest, MayBeOutOfReach) {
    // Set before the first frame, so the outcome meets the connection and not a purchase.
    PlayerScript::Next(PurchaseOutcome::PURCHASING_UNAVAILABLE);
    app->RunFor(1);
    EXPECT_THAT(TakeLines(), ElementsAre("refused: PURCHASING_UNAVAILABLE"));
}

TEST_F(StoreTest, NobodyIsToldOnceTheListenerIsGone) {
    app->RunFor(1);
    TakeLines();
    Store::Current().Buy("gold");
    buyer.reset();
    app->RunFor(2);
    EXPECT_THAT(TakeLines(), ElementsAre("pause", "resume"));
    RestartAndConnect();
    // The purchase nobody heard of was kept and goes to the next listener.
    EXPECT_THAT(TakeLines(), ElementsAre("got gold", "connected"));
}
}  // namespace
