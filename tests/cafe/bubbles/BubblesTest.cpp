/*
 * Checks the popups, speech lines and amounts that float over the café: where they appear, which
 * of them takes a tap, and when they go back to their pools. Popups are tied to a job that counts
 * its taps, and the tests tap at the pixel to which the camera projects a world point. Lines are
 * tested for staying on the screen, for not covering one another and for following their place as
 * the camera moves. Frames are run after most changes, since positions, fades and removals need
 * time.
 */
#include "cafe/ITimedEvent.h"
#include "cafe/areas/AdGuy.h"
#include "cafe/areas/WorldTaps.h"
#include "cafe/bubbles/Dialogue.h"
#include "cafe/bubbles/DialogueData.h"
#include "cafe/bubbles/EmojiBubble.h"
#include "cafe/tables/Tile.h"
#include "flow/camera/CameraController.h"
#include "platform/input/Screen.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/UiCamera.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "screens/hud/PaymentUI.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "tests/cafe/kitchen/BackOfHouseTest.h"

namespace {

// A job whose progress never changes, so the picture can be checked exactly: the ring shows what
// is left, 1 - 0.75 = 0.25, and the boost part shows 0.5 as it is. A boost only counts the tap.
class QuarterDoneJob final : public Component, public ITimedEvent {
public:
    float _pEventTimeNormalised() const override { return 0.75f; }
    float _pBoostedTimeNormalised() const override { return 0.5f; }
    void BoostEventTime() override { ++taps; }

    int taps = 0;
};

// A lesson that may start at any time and, while active, blocks taps on all popups but its own.
class PopupLesson final : public FtueModuleBase {
public:
    PopupLesson() { _blockPopupTapsExceptFtue = true; }
    EModuleType _pModuleType() const override { return EModuleType::ASSIGN_FOOD; }
    bool CanStart() override { return true; }
};

class BubblesTest : public BackOfHouseTest {
protected:
    static ScreenCafeRoot& Root() { return *ScreenCafeRoot::_pInstance(); }
    static Vec2 OnScreen(Vec3 world) { return Camera::Main()->ToScreen(world); }
    static QuarterDoneJob& NewJob() { return SceneObject::Make("Job").Add<QuarterDoneJob>(); }
    static Popup& PopupFor(QuarterDoneJob& job, Vec3 place, const std::string& text = {}) {
        Popup& popup = *Root().DisplayPopup();
        // The callback is bound to this job, so the job's count tells whether this very popup was
        // pressed.
        popup.Setup(job, place, Popup::EPopupType::PAYING, Callback<>::To<&QuarterDoneJob::BoostEventTime>(job), text);
        return popup;
    }
    static SceneObject& Part(const Popup& popup, const std::string& name) {
        return *popup.Object().Find("Holder/Panel/Face/" + name);
    }
};

TEST_F(BubblesTest, APopupFollowsItsPointAndTakesTapsOnlyWhileItShows) {
    QuarterDoneJob& job = NewJob();
    const Vec3 place{1, 1, 8};
    Popup& popup = PopupFor(job, {0, 0, 12}, "x2");
    // The popup was set up at another point, so the check below fails unless it moves along.
    popup.UpdatePopupWorldPosition(place);
    game->app.RunFor(0.1);
    EXPECT_LT(glm::distance(UiCamera::ToPixels(popup.Position()), OnScreen(place)), 1);
    EXPECT_FALSE(Part(popup, "Ring").IsActiveInScene());

    popup.Show();
    game->app.RunFor(0.5);
    game->TapAt(OnScreen(place));
    EXPECT_EQ(job.taps, 1);
    EXPECT_EQ(Part(popup, "Ring").Get<Image>()->FillAmount(), 0.25f);
    EXPECT_EQ(Part(popup, "Boost").Get<Image>()->FillAmount(), 0.5f);
    EXPECT_TRUE(Part(popup, "Money").IsActive() && Part(popup, "Count").IsActive() && !Part(popup, "Dish").IsActive());

    popup.Remove(0.25f);
    // A popup being removed is still lent for another 0.25 s, but from the call on it must take no
    // more taps.
    game->TapAt(OnScreen(place));
    EXPECT_EQ(job.taps, 1);
    game->app.RunFor(0.3);
    EXPECT_EQ(Lent(ePooledObjects::POPUP), 0);
}

TEST_F(BubblesTest, ACooksRingAndThePromoterLieBetweenTheBarsInTheFirstPictureOfEveryWindow) {
    PlaceOrder(1);
    const Ref<Popup> popup = WaitForPopup();
    // The windows go from tall over square to wide, because the space between the bars changes
    // with the shape.
    for (const Vec2 window : {Vec2(540, 960), Vec2(768, 1024), Vec2(800, 800), Vec2(1280, 720)}) {
        Screen::Set(window);
        game->app.RunFor(0.1);
        const Rect ring = Part(*popup, "Ring").Get<UiRect>()->ScreenRect();
        // Heights grow upwards here: the ring's top must stay under the café's name, and the
        // promoter's tap point must lie above the goals picture.
        EXPECT_LT(ring.y + ring.height, GameRun::Find("ScreenLayerTopMain/Safe/Column/Cafe Name").ScreenRect().y)
            << window.x;
        const Rect counter = GameRun::Find("ScreenLayerMainHUD/Safe/Places/Goals/Stand/Lift/Picture").ScreenRect();
        EXPECT_GT(OnScreen(AdGuy::_pInstance()->_pTapPosition()).y, counter.y + counter.height) << window.x;
    }
}

TEST_F(BubblesTest, WhoTapsOnWhenARingHasGonePressesTheNextRingButNotTheTableBehind) {
    QuarterDoneJob &first = NewJob(), &second = NewJob();
    const Vec3 place = CafeController::_pInstance()->_pTiles().back()->Position();
    const auto tap = [&] { game->TapAt(OnScreen(place)); };
    const auto showAndTap = [&](QuarterDoneJob& job) -> Popup& {
        Popup& popup = PopupFor(job, place);
        popup.Show();
        game->app.RunFor(0.2);
        tap();
        return popup;
    };
    showAndTap(first).Remove(0.25f);
    // This tap comes just after the first ring has begun to go. It must neither count for that job
    // again nor open the table behind, where it would get in the way of the second ring.
    tap();
    Popup& last = showAndTap(second);
    EXPECT_EQ(first.taps, 1);
    EXPECT_EQ(second.taps, 1);

    game->app.RunFor(0.4);
    last.Remove(0.25f);
    game->app.RunFor(0.2);
    // A tap 0.2 s after the removal began is still swallowed, for a player who taps on a little
    // too long. The one more than half a second later reaches the table and opens its panel.
    tap();
    game->app.RunFor(0.5);
    EXPECT_FALSE(WorldTaps::IsAreaPanelShowing());
    tap();
    game->app.RunFor(0.5);
    EXPECT_TRUE(WorldTaps::IsAreaPanelShowing());
}

TEST_F(BubblesTest, OfTwoThatOverlapTheNearerOneIsTappedUnlessALessonWantsTheOther) {
    QuarterDoneJob &near = NewJob(), &far = NewJob();
    Popup &nearPopup = PopupFor(near, {0, 1, 8.5f}), &farPopup = PopupFor(far, {0, 0, 9.5f});
    nearPopup.Show();
    farPopup.Show();
    // The nearer popup has the higher order, so it is drawn on top and takes the tap where the two
    // overlap.
    EXPECT_EQ(nearPopup.Get<Canvas>()->SortingOrder(), -8);
    EXPECT_EQ(farPopup.Get<Canvas>()->SortingOrder(), -10);
    game->app.RunFor(1);
    game->TapAt(OnScreen({0, 1, 8.5f}));
    EXPECT_EQ(near.taps, 1);

    FtueController::_pInstance()->TryInitializeAndAddModule(std::make_shared<PopupLesson>());
    FtueController::_pFtuePopup(farPopup);
    // The block holds only once the lesson is active, so the presses have to wait for that. Then
    // the near popup ignores its press and the far one, which the lesson wants, counts its own.
    SecondsUntil(FtueController::_pIsFtueModuleActive);
    nearPopup.BtnOnPressed();
    farPopup.BtnOnPressed();
    EXPECT_EQ(near.taps, 1);
    EXPECT_EQ(far.taps, 1);
}

TEST_F(BubblesTest, ALineStaysOnTheScreenAsLongAsItsSpeakerIsOnIt) {
    const float width = Screen::Size().x;
    // Two speakers are far outside and two are 5 pixels inside an edge, where a centred line would
    // stick out unless it was pushed in.
    for (const float x : {-300.0f, 5.0f, width - 5, width + 300}) {
        const Ref<Dialogue> speech =
            Root().DisplayDialogueAtUIPosition("The best buns in town!", UiCamera::ToWorld({x, 400}));
        game->app.RunFor(0.1);
        const Rect place = speech->Get<UiRect>()->ScreenRect();
        // Compares two truths: the line lies wholly on the screen exactly when its speaker's point
        // does. Lines of speakers outside are not dragged in.
        EXPECT_EQ(place.x >= 0 && place.x + place.width <= width, x > 0 && x < width) << x;
        speech->Object().SetActive(false);
    }
}

TEST_F(BubblesTest, LinesNeitherCoverEachOtherNorFillTheScreen) {
    for (const Ref<Dialogue>& line : ObjectRegistry::FindAll<Dialogue>()) line->Object().SetActive(false);
    const auto isSaid = [](float height) {
        // The height is a share of the screen, so 2 lies far above its top.
        const Vec3 place = UiCamera::ToWorld(Screen::Size() * Vec2(0.5f, height));
        return Root().DisplayDialogueAtUIPosition("Yum!", place)->Object().IsActive();
    };
    EXPECT_TRUE(isSaid(2)) << "one out of sight does not count";
    EXPECT_TRUE(isSaid(0.3f));
    // This one would cover the line at 0.3, only a hundredth of the screen away.
    EXPECT_FALSE(isSaid(0.31f));
    EXPECT_TRUE(isSaid(0.5f));
    EXPECT_TRUE(isSaid(0.6f));
    // The gap to 0.6 is as wide as the one accepted before, so it is the number of lines that
    // counts: three are visible already.
    EXPECT_FALSE(isSaid(0.7f));
}

TEST_F(BubblesTest, LinesFromCloseUpDoNotCoverEachOtherInTheWideView) {
    const auto lines = [] { return ObjectRegistry::FindAll<Dialogue>(); };
    for (const Ref<Dialogue>& line : lines()) line->Object().SetActive(false);
    const Ref<Camera> camera = Camera::Main();
    const float wide = camera->FieldOfView();
    // With an eighth of the angle the two places are far apart on the screen, and both lines fit.
    camera->SetFieldOfView(wide / 8);
    Root().DisplayDialogueAtWorldPosition("Yum!", {0, 1, 9});
    Root().DisplayDialogueAtWorldPosition("Delicious!", {0, 1, 9.8f});
    EXPECT_EQ(lines().size(), 2);
    // Each step moves the camera by the distance between the two speakers, so one line lands where
    // the other was a frame ago. Judged by old positions they would seem to overlap and one would
    // be lost.
    for (const float way : {-0.8f, 0.8f}) {
        camera->SetPosition(camera->Position() + FORWARD * way);
        game->app.RunFor(0.04);
        EXPECT_EQ(lines().size(), 2) << "one moves to where the other was";
    }
    // In the wide view the same places are close together, so one of the lines has to go.
    camera->SetFieldOfView(wide);
    game->app.RunFor(0.04);
    EXPECT_EQ(lines().size(), 1);
}

TEST_F(BubblesTest, AmountsAndSpeechMoveWithTheirPlaceInTheCafe) {
    const Vec3 place{1, 1, 8};
    Root().DisplayDialogueAtWorldPosition("Yum!", place);
    CafeController::_pInstance()->ShowCashAmountAtWorldPosition(480, place);
    const Ref<Component> shown[] = {ObjectRegistry::Find<Dialogue>(), ObjectRegistry::Find<PaymentUI>()};
    const Vec2 before = OnScreen(place);
    CameraController::_pInstance()->AutoMoveCamera({4, 0, 16});
    game->app.RunFor(0.9);
    // Makes sure that the camera has moved the place by a good distance. Otherwise elements that
    // stood still would pass as well.
    EXPECT_GT(before.y - OnScreen(place).y, 100);
    for (const Ref<Component>& element : shown) {
        // Subtracting where the place is now leaves only the element's own rise, which must be
        // straight up and under 50 pixels.
        const Vec2 risen = UiCamera::ToPixels(element->Position()) - OnScreen(place);
        EXPECT_NEAR(risen.x, 0, 1);
        EXPECT_GT(risen.y, 0);
        EXPECT_LT(risen.y, 50);
    }
}

TEST_F(BubblesTest, LinesFadeByThemselvesAndLeavingTheCafeReturnsEverything) {
    const auto line = Resources::Asset<DialogueData>("dialogue-data")->GetRandomCustomerFeedback();
    ASSERT_TRUE(line && !line->empty());
    const Ref<Dialogue> speech = Root().DisplayDialogueAtUIPosition(*line, Vec3(0));
    EXPECT_NEAR(SecondsUntil([&] { return !speech->Object().IsActive(); }), 2.1, 0.15);

    // One line, one popup and one emoji bubble are out when the café is left, so each of the three
    // pools has something to get back. No frame is run after the event, so they must return at
    // once.
    Root().DisplayDialogueAtWorldPosition(*line, {0, 1, 8});
    PopupFor(NewJob(), {0, 1, 8}).Show();
    Root().DisplayEmojiBubble();
    CafeController::_OnExitCafe->Raise(GameDefines::ECafe::VARI_REREDAR);
    EXPECT_EQ(Lent(ePooledObjects::POPUP) + Lent(ePooledObjects::EMOJI_BUBBLE) + Lent(ePooledObjects::DIALOGUE), 0);
}

}  // namespace
