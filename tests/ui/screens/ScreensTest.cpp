/*
 * Drives the screen facade with pages that write down when they show, go and get the back key, so
 * that a test can compare whole sequences of events. Pages without a Mover change within the call,
 * while pages with one need frames, and the tests pick running times that end before, during or
 * after a movement. Covered are flows, shared layers, overlays, the back key, darkening, input
 * blocking and the panel animations. Last, thousands of random steps check that no flow, movement
 * or input block is left behind.
 */
#include <gmock/gmock.h>

#include <random>

#include "core/singletons/Facades.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/input/Pointers.h"
#include "platform/object/Registration.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/TextField.h"
#include "ui/screens/BackButtonHandler.h"
#include "ui/screens/IScreenTweener.h"
#include "ui/screens/ScreenAnimation.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenFacade.h"
#include "ui/screens/ScreenFlow.h"
#include "ui/screens/ScreenInOutAnimation.h"
#include "ui/screens/Screen_DarkenOverlay.h"
#include "ui/screens/UIInputBlocker.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
// Pages and callbacks write to the same list, so the order of its entries is the order in which
// things happened across both.
std::vector<std::string> calls;

// A screen that reports its own events. It notes "shows" after the base class has done its part
// and "gone" before it, so whatever the base class sets off on leaving, such as an end callback,
// is listed after "gone".
class Page : public ScreenBase {
public:
    bool takesBackKey = false;
    FIELDS(ScreenBase)

protected:
    void OnShowScreen() override {
        ScreenBase::OnShowScreen();
        calls.push_back(Name() + " shows");
    }
    void OnScreenExitComplete() override {
        calls.push_back(Name() + " gone");
        ScreenBase::OnScreenExitComplete();
    }
    void OnDeviceBackButtonPressed(bool& isHandled) override {
        calls.push_back(Name() + " back");
        // The press is noted even if it is not taken, so a test can see who was asked. Leaving
        // isHandled alone tells the caller that the key is still open.
        if (!takesBackKey) return;
        isHandled = true;
        EndFlow();
    }
};
REGISTER(Page)

/// A movement of given length.
class Mover final : public Component, public IScreenTweener {
public:
    float in = 0.3f, out = 0.3f;
    bool isBlocking = true;
    bool _pIsAutoTweenIn() const override { return true; }
    bool _pIsAutoTweenOut() const override { return true; }
    float _pAutoTweenInDuration() const override { return in; }
    float _pAutoTweenOutDuration() const override { return out; }
    bool _pIsAutoTweenOutBlocking() const override { return isBlocking; }
    // Nothing really moves: the begin and end calls do nothing and no movement is ever reported.
    // The durations are all that a screen can go by.
    bool _pIsTweeningIn() const override { return false; }
    bool _pIsTweeningOut() const override { return false; }
    void BeginAutoTweenIn() override {}
    void BeginAutoTweenOut() override {}
    void ForceEndTween() override {}
};

class ScreensTest : public testing::Test {
protected:
    ScreensTest() {
        calls.clear();
        SceneObject& root = SceneObject::Make("Interface");
        // Kept inactive until the facade has its canvas and its limit of flows, so that it does
        // not start without them.
        root.SetActive(false);
        Canvas& canvas = SceneObject::Make("Canvas", &root).Add<Canvas>();
        canvasObject = canvas.Object();
        root.Add<BackButtonHandler>();
        ScreenFacade& screens = root.Add<ScreenFacade>();
        // The fields are reached through the class information by name. The address comes without
        // a type, so each cast has to match the field's declared type exactly.
        const ClassInfo* info = ClassInfo::Find("ScreenFacade");
        *static_cast<int*>(info->Field("_screenFlowCountMax")->address(&screens)) = 8;
        *static_cast<Ref<Canvas>*>(info->Field("_uiMainCanvas")->address(&screens)) = canvas;
        root.SetActive(true);
        facade = screens;
    }
    // Seconds of -2, the default, mean no Mover at all, so the page comes and goes within the
    // call. Any greater value becomes the length of both the way in and the way out.
    Page& MakePage(const char* name, int depth = 0, float seconds = -2) {
        SceneObject& object = SceneObject::Make(name, canvasObject.Get());
        // The page starts hidden and gets its depth while inactive; the facade activates it when
        // it is shown.
        object.SetActive(false);
        Page& page = object.Add<Page>();
        const ClassInfo* info = ClassInfo::Find("ScreenBase");
        *static_cast<int*>(info->Field("_uiScreenDepth")->address(&page)) = depth;
        if (seconds > -2) {
            Mover& mover = object.Add<Mover>();
            mover.in = mover.out = seconds;
        }
        return page;
    }
    // Keeps the pointer and not a copy of the text, so pass literals, which outlive any callback.
    static Callback<> Note(const char* what) {
        return Callback<>::Unowned([what] { calls.push_back(what); });
    }
    // Hands the list over and leaves an empty one, so the next check sees what has happened since.
    static std::vector<std::string> Take() { return std::exchange(calls, {}); }

    App app;
    LogCapture log;
    Ref<SceneObject> canvasObject;
    Ref<ScreenFacade> facade;
};

TEST_F(ScreensTest, WithoutMovementsAllIsOverWithinTheCall) {
    Page &a = MakePage("a"), &b = MakePage("b");
    // No frame is run in this test. Each callback must have come by the time the call returns, and
    // a has to be gone before b shows.
    facade->ShowScreen(a, true, true, Note("a shown"));
    facade->ShowScreen(b, false, true, Note("b shown"));
    EXPECT_THAT(Take(), ElementsAre("a shows", "a shown", "a gone", "b shows", "b shown"));
    EXPECT_FALSE(a.Object().IsActive());
    facade->ShowPreviousScreen(Note("back"));
    EXPECT_THAT(Take(), ElementsAre("b gone", "a shows", "back"));
    // With no earlier screen left the callback still comes, so a caller that waits for it is not
    // stuck, and a stays where it is.
    facade->ShowPreviousScreen(Note("nothing before"));
    EXPECT_THAT(Take(), ElementsAre("nothing before"));
    EXPECT_EQ(facade->_pCurrentLocation(), "a");
}

TEST_F(ScreensTest, AScreenMayCloseItselfAsItIsShown) {
    Page &page = MakePage("page", 1, 0.3f), &layer = MakePage("layer", 2);
    // The complaint about the shared class comes in the first frame, so that frame is run before
    // the log is cleared.
    app.Frame(0.02);
    log.Clear();  // two screens of one class are complained of
    page.AddLayer(layer);
    // The page ends its flow from within its own showing. After that neither "shown" nor the
    // layer's "layer shows" may come, but "ended" must.
    page._pOnShowScreen.Add(page, [&] { page.EndFlow(); });
    facade->ShowPopupOverlay(page, Note("shown"), Note("ended"));
    app.RunFor(1);
    EXPECT_THAT(Take(), testing::UnorderedElementsAre("page shows", "page gone", "ended"));
    EXPECT_FALSE(page._pIsShowing() || layer._pIsShowing() || facade->_pMoreThanOneFlowActive());

    // With the listener gone the same page and layer open normally, which shows that the flow
    // broken off before left nothing behind.
    page._pOnShowScreen.Clear();
    facade->ShowPopupOverlay(page);
    app.RunFor(1);
    EXPECT_TRUE(page._pIsShowing() && layer._pIsShowing());
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(ScreensTest, InATextFieldTheBackKeyOnlyLeavesTheField) {
    Page& page = MakePage("page");
    page.takesBackKey = true;
    auto& field = SceneObject::Make("Name", &page.Object()).Add<TextField>();
    facade->ShowPopupOverlay(page);
    const auto pressBack = [&] {
        Input::Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = "Escape"});
        Input::Feed({.kind = DisplayEvent::Kind::KEY_UP, .key = "Escape"});
        app.RunFor(0.1);
    };
    const Ref<BackButtonHandler> handler = facade->Get<BackButtonHandler>();
    // Two rounds, as the handler and the field both look at the same key press and either may get
    // its update first. The page has to stay open in both orders.
    for (int round = 0; round < 2; ++round) {
        field.BeginEditing();
        pressBack();
        EXPECT_TRUE(page._pIsShowing() && !field.IsEditing()) << round;
        // Now the field gets its update before the handler does.
        handler->SetEnabled(false);
        handler->SetEnabled(true);
    }
    // No field is being edited any more, so now the press reaches the page, which closes itself.
    pressBack();
    EXPECT_FALSE(page._pIsShowing());
}

TEST_F(ScreensTest, NextScreenWaitsForTheBlockingWayOut) {
    Page &a = MakePage("a", 0, 0.4f), &b = MakePage("b", 0, 0.3f);
    // The page now has two ways out, 0.4 seconds that block the next screen and 1 second that does
    // not.
    Mover& slow = a.Object().Add<Mover>();
    slow.out = 1;
    slow.isBlocking = false;
    facade->ShowScreen(a, true, true);
    app.RunFor(0.5, 0.1);
    Take();
    facade->ShowScreen(b, false, true, Note("b shown"));
    // Counted from the wish for b: at 0.3 the blocking way out still runs, and at 0.5 it is over
    // and b has begun to come. By 1.3 b has arrived, after about 0.7, and then a has gone, after
    // its full second.
    app.RunFor(0.3, 0.1);
    EXPECT_THAT(Take(), ElementsAre());
    app.RunFor(0.2, 0.1);
    EXPECT_THAT(Take(), ElementsAre("b shows"));
    app.RunFor(0.8, 0.1);
    EXPECT_THAT(Take(), ElementsAre("b shown", "a gone"));
}

TEST_F(ScreensTest, NewWishReplacesTheRunningOne) {
    Page &a = MakePage("a", 0, 0.3f), &b = MakePage("b", 0, 0.3f), &c = MakePage("c", 0, 0.3f);
    facade->ShowScreen(a, true, true);
    app.RunFor(0.5, 0.1);
    Take();
    facade->ShowScreen(b, false, true, Note("b shown"));
    // One frame of 0.1 seconds leaves a in the middle of its 0.3 second way out when c is asked
    // for. The wish for b is dropped altogether: it does not show, and its callback does not come.
    app.Frame(0.1);
    facade->ShowScreen(c, false, true, Note("c shown"));  // while a leaves
    app.RunFor(1, 0.1);
    EXPECT_THAT(Take(), ElementsAre("a gone", "c shows", "c shown"));
    facade->ShowScreen(b, false, true, Note("b shown"));
    // The way out of c takes 0.3 seconds and the way in of b as long again, so at 0.5 b is halfway
    // in. It has shown, but its callback is dropped when a is asked for.
    app.RunFor(0.5, 0.1);
    facade->ShowScreen(a, false, true, Note("a shown"));  // while b comes: it goes at once
    app.RunFor(1, 0.1);
    EXPECT_THAT(Take(), ElementsAre("c gone", "b shows", "b gone", "a shows", "a shown"));
}

TEST_F(ScreensTest, SharedLayersStay) {
    Page &a = MakePage("a"), &b = MakePage("b"), &x = MakePage("x"), &y = MakePage("y"), &z = MakePage("z");
    // Both screens have y. It must neither go nor show again on the change, so it is absent from
    // the expected events; x goes with a, and z comes with b.
    a.SetLayers({x, y});
    b.SetLayers({y, z});
    facade->ShowScreen(a, true, true);
    Take();
    facade->ShowScreen(b, true, true);
    EXPECT_THAT(Take(), ElementsAre("a gone", "x gone", "b shows", "z shows"));
    // Taking a layer from a screen that is showing closes the layer at once.
    b.RemoveLayer(z);
    EXPECT_THAT(Take(), ElementsAre("z gone"));
}

TEST_F(ScreensTest, LayersFollowTheLastWish) {
    Page &a = MakePage("a", 0, 0.3f), &b = MakePage("b", 0, 0.3f), &c = MakePage("c", 0, 0.3f);
    // The way out of x takes time, so it can be caught leaving, while y comes and goes within the
    // call.
    Page &x = MakePage("x", 0, 0.1f), &y = MakePage("y");
    a.SetLayers({x, y});
    b.SetLayers({y});
    c.SetLayers({x});
    facade->ShowScreen(a, true, true);
    app.RunFor(0.5, 0.1);
    facade->ShowScreen(b, true, true);
    // Only a has x, so the wish for b sends it away. The wish for c has to turn it round, and y,
    // which b would have kept, has to go.
    EXPECT_TRUE(x._pIsTweening());
    facade->ShowScreen(c, true, true);  // x had begun to leave
    app.RunFor(1, 0.1);
    EXPECT_TRUE(x._pIsShowing() && !y._pIsShowing());

    facade->ShowScreen(a, true, true);
    // From c to a takes 0.3 seconds out and 0.3 in, so at 0.4 a is still coming. Asking for b now
    // must compare layers with what is really open, or x would be left behind.
    app.RunFor(0.4, 0.1);
    EXPECT_TRUE(a._pIsTweening() && x._pIsShowing());
    facade->ShowScreen(b, true, true);  // a had not come yet, and x had stayed for it
    app.RunFor(1, 0.1);
    EXPECT_TRUE(!x._pIsShowing() && y._pIsShowing());
}

TEST_F(ScreensTest, LayerThatIsOpenElsewhereIsLeftAloneAndKeepsNobodyWaiting) {
    Page &a = MakePage("a", 1), &b = MakePage("b", 2), &shared = MakePage("shared");
    // The layer belongs to the flow that opens it first, which is a's. For b it is reported once
    // as an error and then passed over; b must not wait for it.
    a.AddLayer(shared);
    b.AddLayer(shared);
    facade->ShowScreen(a, true, true);
    facade->ShowPopupOverlay(b, Note("b shown"), Note("b ended"));
    EXPECT_EQ(log.Count(Log::Level::ERROR, "'shared' already has a different screen flow set"), 1);
    EXPECT_THAT(Take(), ElementsAre("a shows", "shared shows", "b shows", "b shown"));
    // Closing b must not take along the layer that a's flow still holds.
    b.EndFlow();
    EXPECT_THAT(Take(), ElementsAre("b gone", "b ended"));
    EXPECT_TRUE(shared._pIsShowing());
    EXPECT_EQ(log.Count(Log::Level::ERROR), 1) << log.Problems();
}

TEST_F(ScreensTest, OverlaysStackByDepthAndGetTheBackKey) {
    Page &root = MakePage("root", 1), &low = MakePage("low", 10), &high = MakePage("high", 20);
    low.takesBackKey = high.takesBackKey = true;
    facade->ShowScreen(root, true, true);
    // The deeper overlay is opened first on purpose. The location still reads root.low.high,
    // following the depths 1, 10 and 20 and not the order of opening.
    facade->ShowPopupOverlay(high, {}, Note("high ended"));
    facade->ShowPopupOverlay(low, Note("low shown"), Note("low ended"));
    EXPECT_EQ(facade->_pCurrentLocation(), "root.low.high");
    EXPECT_TRUE(facade->IsScreenOnTop(high));
    Take();
    const auto pressBack = [&] {
        Input::Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = "Escape"});
        app.Frame(0.02);
        return Take();
    };
    // The key goes to the topmost screen that is open. Once both overlays are closed the root is
    // asked too, but it does not take the key and stays.
    EXPECT_THAT(pressBack(), ElementsAre("high back", "high gone", "high ended"));
    EXPECT_THAT(pressBack(), ElementsAre("low back", "low gone", "low ended"));
    EXPECT_THAT(pressBack(), ElementsAre("root back"));
    EXPECT_FALSE(facade->_pMoreThanOneFlowActive());
}

TEST_F(ScreensTest, OpenOverlayIsRefusedAndClosedOneKeepsOffOtherFlows) {
    Page &a = MakePage("a", 5), &b = MakePage("b", 6);
    facade->ShowPopupOverlay(a, {}, Note("a ended"));
    Take();
    // Twenty tries are more than the 8 flows the facade was given, so a refused request that kept
    // hold of a flow would use them up. Each try logs one error and calls neither callback.
    for (int i = 0; i < 20; ++i) facade->ShowPopupOverlay(a, Note("shown twice"), Note("ended twice"));
    EXPECT_EQ(log.Count(Log::Level::ERROR), 20);
    EXPECT_THAT(Take(), ElementsAre());
    a.EndFlow();
    EXPECT_THAT(Take(), ElementsAre("a gone", "a ended"));
    // Without movements a's flow is free again by now, so the facade can hand it to b.
    facade->ShowPopupOverlay(b);
    a.EndFlow();  // a late call: b may have got the same flow
    EXPECT_TRUE(b._pIsShowing());
    EXPECT_THAT(Take(), ElementsAre("b shows"));
}

TEST_F(ScreensTest, ClosingAllOfThemPassesNoneOver) {
    for (const char* name : {"a", "b", "c", "d"}) facade->ShowPopupOverlay(MakePage(name, 5));
    // Each EndFlow closes its screen within the call and so changes the set of active screens
    // while it is being walked. None may be skipped because of that.
    facade->ForEachActiveScreen([](ScreenBase& screen) { screen.EndFlow(); });
    EXPECT_FALSE(facade->_pMoreThanOneFlowActive());
}

TEST_F(ScreensTest, DestroyedScreenEndsItsFlow) {
    Page &a = MakePage("a", 1, 0.3f), &b = MakePage("b", 2, 0.3f), &next = MakePage("next", 1, 0.3f);
    facade->ShowScreen(a, true, true);
    facade->ShowPopupOverlay(b, {}, Note("b ended"));
    // Longer than the 0.3 second movements, so both screens have fully arrived before the next
    // step.
    app.RunFor(1);
    facade->ShowScreen(next, false, true);  // a is on its way out
    Take();
    log.Clear();
    // One screen is destroyed on its way out and one while it is open. Both must count as gone:
    // next waits for a, and the caller of b waits for its end callback. The order between the two
    // is left open.
    SceneObject::Destroy(a.Object());
    SceneObject::Destroy(b.Object());
    app.RunFor(1);
    EXPECT_THAT(Take(), testing::UnorderedElementsAre("a gone", "next shows", "b gone", "b ended"));
    EXPECT_EQ(facade->_pCurrentLocation(), "next");
    EXPECT_FALSE(facade->_pIsAnyScreenTweening());
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(ScreensTest, DarkensWhileAnybodyAsksForIt) {
    SceneObject& object = SceneObject::Make("Dark", canvasObject.Get());
    object.SetActive(false);
    Image& image = SceneObject::Make("Image", &object).Add<Image>();
    // The alpha set in the scene is the strength that the fade has to end at, not a fixed value,
    // so 0.6 is expected again below.
    image.SetColour({0, 0, 0, 0.6f});
    Screen_DarkenOverlay& dark = object.Add<Screen_DarkenOverlay>();
    *static_cast<Ref<Image>*>(ClassInfo::Find("Screen_DarkenOverlay")->Field("_darkenImage")->address(&dark)) = image;
    app.Frame(0.1);  // the facade finds it
    SceneObject& button = SceneObject::Make("Button", canvasObject.Get());

    // Objects passed along are kept out of the dark: they get a canvas of their own on another
    // sorting layer, and the matching undarken takes it away. The empty reference in the list has
    // to be passed over.
    Screen_DarkenOverlay::RequestDarken("lesson", {Ref<SceneObject>(), button});
    Screen_DarkenOverlay::RequestDarken("shop");
    EXPECT_EQ(button.Get<Canvas>()->SortingLayer(), "NoDarken");
    app.RunFor(1);
    EXPECT_FLOAT_EQ(image.GetColour().a, 0.6f);
    // Requests are kept by name, so it stays dark for "shop" after "lesson" has let go.
    Screen_DarkenOverlay::RequestUndarken("lesson", {button});
    app.RunFor(1);
    EXPECT_FALSE(button.Get<Canvas>());
    EXPECT_TRUE(dark._pIsShowing());
    // The way out has begun when the same name asks again, so the overlay has to turn round and
    // must not close at the end of its fade.
    Screen_DarkenOverlay::RequestUndarken("shop");
    Screen_DarkenOverlay::RequestDarken("shop");  // wanted again while it fades out
    app.RunFor(1);
    EXPECT_TRUE(dark._pIsShowing());
    Screen_DarkenOverlay::RequestUndarken("shop");
    app.RunFor(1);
    EXPECT_FALSE(dark._pIsShowing());
    EXPECT_FALSE(facade->_pMoreThanOneFlowActive());
}

TEST_F(ScreensTest, InputIsBlockedWhileAnybodyWantsIt) {
    UIInputBlocker::RequestInputBlocked(true, "store", 0);
    // The same name asks twice but lets go once. Input is free again as soon as "advert" lets go
    // too, so names are kept once each and requests are not counted.
    UIInputBlocker::RequestInputBlocked(true, "store", 0);
    UIInputBlocker::RequestInputBlocked(true, "advert", 0);
    UIInputBlocker::RequestInputBlocked(false, "store", 0);
    EXPECT_FALSE(Pointers::IsEnabled());
    UIInputBlocker::RequestInputBlocked(false, "advert", 0);
    EXPECT_TRUE(Pointers::IsEnabled());
}

TEST_F(ScreensTest, SlidesKeepTheirOwnCallbacks) {
    UiRect& first = SceneObject::Make("first", canvasObject.Get()).Add<UiRect>();
    UiRect& second = SceneObject::Make("second", canvasObject.Get()).Add<UiRect>();
    ScreenAnimation &a = first.Object().Add<ScreenAnimation>(), &b = second.Object().Add<ScreenAnimation>();
    // Both slides run at the same time, on different objects. Each has to call its own callback,
    // and the second must not replace the first.
    a.DoAnimation(ScreenAnimation::EAnimationType::SLIDE_OUT_LEFT, Note("a"));
    b.DoAnimation(ScreenAnimation::EAnimationType::SLIDE_OUT_BOTTOM, Note("b"));
    app.RunFor(0.7);
    EXPECT_THAT(Take(), ElementsAre("a", "b"));
    EXPECT_FLOAT_EQ(first.AnchoredPosition().x, -1180);
    EXPECT_LE(second.AnchoredPosition().y, -2020);
}

TEST_F(ScreensTest, FadesAPanelAndWhatLiesBehindIt) {
    CanvasGroup& panel = SceneObject::Make("panel", canvasObject.Get()).Add<CanvasGroup>();
    Image& background = SceneObject::Make("background", canvasObject.Get()).Add<Image>();
    ScreenInOutAnimation& fades = panel.Object().Add<ScreenInOutAnimation>();
    // The two fields are normally filled from scene data, so here they are set by name through the
    // class information.
    const ClassInfo* info = ClassInfo::Find("ScreenInOutAnimation");
    *static_cast<Ref<CanvasGroup>*>(info->Field("_canvasGroup")->address(&fades)) = panel;
    *static_cast<Ref<Image>*>(info->Field("_backgroundImage")->address(&fades)) = background;
    fades.AnimateIn(Note("in"));
    // The panel is made transparent within the call, so it does not flash up in full before the
    // first frame.
    EXPECT_EQ(panel.Alpha(), 0);
    app.RunFor(0.4);
    EXPECT_EQ(panel.Alpha(), 1);
    EXPECT_EQ(background.GetColour(), (Colour{0, 0, 0, 0.5f}));
    fades.AnimateOut(Note("out"));
    app.RunFor(0.4);
    // Neither alpha is below zero, so a sum of 0 means that both have faded out completely.
    EXPECT_EQ(panel.Alpha() + background.GetColour().a, 0);
    EXPECT_THAT(Take(), ElementsAre("in", "out"));
}

TEST(ScreenBaseTest, ColoursFormARing) {
    const Colour red{1, 0, 0}, blue{0, 0, 1};
    // Two colours share the ring, half of it each: 0.25 lies midway from red to blue, 0.5 is blue,
    // and 0.75 lies midway from blue back to red. A progress of 1 is outside the ring and gives
    // white, not red again.
    const std::pair<float, Colour> cases[] = {
        {0, red}, {0.25f, {0.5f, 0, 0.5f}}, {0.5f, blue}, {0.75f, {0.5f, 0, 0.5f}}, {1, {1, 1, 1}}};
    for (const auto& [progress, colour] : cases)
        EXPECT_EQ(ScreenBase::getColourFromArray({red, blue}, progress), colour) << progress;
}

/// Whatever is opened and closed, in whatever order: afterwards nothing is left over.
TEST_F(ScreensTest, RandomOpeningAndClosingLeavesNothingBehind) {
    Page& root = MakePage("root", 0);
    facade->ShowScreen(root, true, true);
    std::vector<Ref<Page>> pages;
    for (int i = 0; i < 10; ++i) {
        // Depths run from 1 to 4, so several pages share one. Pages 0, 3, 6 and 9 have no
        // movement; the others take from 0.05 seconds for page 1 to 0.4 for page 8.
        pages.push_back(
            MakePage(("page" + std::to_string(i)).c_str(), i % 4 + 1, i % 3 == 0 ? -2 : 0.05f * static_cast<float>(i)));
    }
    // A fixed seed gives the same numbers in each run, so a failure can be repeated.
    std::mt19937 random(11);
    int shown = 0, opened = 0, ended = 0;
    // A std::function, since the callbacks open further pages through it. The depth grows with
    // each such call and stops the chain at 3.
    const std::function<void(int)> open = [&](int depth) {
        const Ref<Page> page = pages[random() % pages.size()];
        // Foretells whether the facade will accept the page: it has no flow, or it is already
        // leaving. Refused requests are not counted, as their callbacks must not come.
        const bool isFree =
            !page->_pScreenFlow() || page->_pCurrentTweenType() == ScreenBase::ScreenTweenType::TweenOut;
        if (isFree) ++opened;
        // The callbacks may run many frames later, when this call is over, so page and depth are
        // copied. The counters and the generator are captured by reference, as they live until the
        // end of the test.
        facade->ShowPopupOverlay(page, Callback<>::Unowned([&, depth, page] {
                                     ++shown;
                                     if (random() % 8 == 0) page->EndFlow();
                                     if (depth < 3 && random() % 8 == 0) open(depth + 1);
                                 }),
                                 Callback<>::Unowned([&, depth] {
                                     ++ended;
                                     if (depth < 3 && random() % 4 == 0) open(depth + 1);
                                 }));
    };
    for (int round = 0; round < 5000; ++round) {
        const Ref<Page> page = pages[random() % pages.size()];
        // Opening and closing are equally likely, two in six each. One step in six is a frame, and
        // about one in sixty closes everything but the root.
        switch (random() % 6) {
            case 0:
            case 1:
                open(0);
                break;
            case 2:
            case 3:
                page->EndFlow();
                break;
            case 4:
                if (random() % 10 == 0)
                    facade->ForEachActiveScreen([&](ScreenBase& screen) {
                        // The root is not an overlay and has to be left as the current screen,
                        // which the last check of each block expects.
                        if (&screen != root.Get<Page>().Get()) screen.EndFlow();
                    });
                break;
            default:
                app.Frame(0.05);
                break;
        }
        // Every 500 steps, so ten times in all, everything is closed and checked.
        if (round % 500 != 499) continue;
        // Nobody opens anything any more: all can be closed, and the next round starts from nothing.
        for (int i = 0; i < 50 && facade->_pMoreThanOneFlowActive(); ++i) {
            for (const Ref<Page>& open : pages) {
                if (open->_pIsShowing()) open->EndFlow();
            }
            // One second outlasts the longest movement of 0.4, so each pass lets the pages finish
            // leaving.
            app.RunFor(1, 0.1);
        }
        ASSERT_FALSE(facade->_pMoreThanOneFlowActive()) << "round " << round << ": " << facade->_pCurrentLocation();
        ASSERT_FALSE(facade->_pIsAnyScreenTweening());
        ASSERT_TRUE(Pointers::IsEnabled());
        for (const Ref<Page>& closed : pages) ASSERT_FALSE(closed->Object().IsActive()) << closed->Name();
        ASSERT_EQ(facade->_pCurrentScreen().Get(), &root);
    }
    // Makes sure that the random steps really got pages open, as the checks above would also hold
    // if nothing had ever been shown.
    EXPECT_GT(shown, 500);
    // No flow may report its end twice, so there can be no more ends than accepted openings.
    EXPECT_LE(ended, opened);
}
}  // namespace
