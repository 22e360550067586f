/*
 * Feeds pointer, key, text and wheel events into the UI and checks which element answers, with
 * what value and at what scroll position. PressTest hands out buttons that append their name to
 * one shared string; Clicks() taps a place, lets time pass and takes that string away, so an
 * expectation reads as the list of buttons that clicked. ScrollTest adds a list whose rows are
 * such buttons and reads its offset from the content's frame. The tests run app frames between
 * feeding an event and reading what it did.
 */
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Interface.h"
#include "platform/ui/Mask.h"
#include "platform/ui/PressReceiver.h"
#include "platform/ui/RichText.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/Slider.h"
#include "platform/ui/TextField.h"
#include "platform/ui/Toggle.h"
#include "platform/ui/ToggleGroup.h"
#include "tests/platform/ui/UiTest.h"

class PressTest : public UiTest {
protected:
    Button& MakeButton(const char* name, Rect frame, SceneObject& parent) {
        auto& button = Make<Button>(name, frame, parent);
        // The lambda keeps the bare pointer and reads it on a click, so the name has to outlive
        // the button. String literals do.
        button._onClick.Add(button, [this, name] { clicks += name; });
        return button;
    }
    Button& MakeButton(const char* name, Rect frame) { return MakeButton(name, frame, canvas->Object()); }
    // Returns the names of the buttons that clicked since the last call, in order, and empties the
    // record. An empty result says that no button clicked, not whether some other element took the
    // press.
    std::string Clicks(Vec2 place) {
        Tap(place);
        // The next one is no second half of a double tap.
        app.RunFor(0.5);
        return std::exchange(clicks, "");
    }
    std::string clicks;
};

TEST_F(PressTest, TheTopmostElementTakesThePress) {
    MakeButton("a", {0, 0, 300, 300});
    auto& board = Make<Image>("Board", {100, 0, 300, 300});
    // Frames count from the parent, so on the canvas b covers 200 to 350 across and 0 to 150 down.
    // At (250, 50) it lies over both the board and a.
    auto& inner = MakeButton("b", {100, 0, 150, 150}, board.Object());
    EXPECT_EQ(Clicks({50, 50}), "a");
    EXPECT_EQ(Clicks({150, 50}), "") << "the board has no use for it, but lies above";
    EXPECT_EQ(Clicks({250, 50}), "b");

    board.SetTakesPresses(false);
    // This place is on a and on the board but below b, so with the board out of the way a is next.
    EXPECT_EQ(Clicks({150, 250}), "a");
    inner.SetInteractable(false);
    EXPECT_EQ(Clicks({250, 50}), "") << "a control that does not respond still takes the press";

    // A canvas that sorts itself leaves the order of the tree.
    inner.SetInteractable(true);
    // Full size and last in the tree, so c covers the others as long as its canvas does not sort
    // itself.
    auto& raised = MakeButton("c", {0, 0, 1080, 1920}).Object().Add<Canvas>();
    EXPECT_EQ(Clicks({250, 50}), "c");
    raised.SetSorting(true);
    raised.SetSortingOrder(-1);
    EXPECT_EQ(Clicks({250, 50}), "b");
    // The layer counts before the order: c is on top again although its order is still -1.
    raised.SetSortingLayer("TopMain");
    EXPECT_EQ(Clicks({250, 50}), "c");
    // d has a sorting canvas of its own, yet it goes away together with the canvas above it in the
    // tree.
    MakeButton("d", {0, 0, 1080, 1920}, raised.Object()).Object().Add<Canvas>().SetSorting(true);
    raised.SetEnabled(false);
    EXPECT_EQ(Clicks({250, 50}), "b") << "a canvas that is switched off hides its object";
    canvas->SetEnabled(false);
    EXPECT_EQ(Clicks({250, 50}), "") << "and so does the topmost one";
}

TEST_F(PressTest, GroupsAndReceiversKeepPressesAway) {
    // From back to front the tree holds behind, panel and front, all on the same square. The name
    // that comes back shows how far a press got.
    MakeButton("behind", {0, 0, 400, 400});
    UiRect& panel = Box("Panel", {0, 0, 400, 400});
    auto& group = panel.Object().Add<CanvasGroup>();
    auto& receiver = panel.Object().Add<PressReceiver>();
    MakeButton("front", {0, 0, 400, 400}, panel.Object());

    group.SetAlpha(0);
    EXPECT_EQ(Clicks({200, 200}), "front");
    // The press stops here without a click: front no longer responds, and behind does not get it
    // either.
    group.SetInteractable(false);
    EXPECT_EQ(Clicks({200, 200}), "");
    group.SetInteractable(true);
    // Switching off the receiver takes the panel's children out of the press, too: front is on top
    // and interactable, but behind clicks.
    receiver.SetEnabled(false);
    EXPECT_EQ(Clicks({200, 200}), "behind");
    receiver.SetEnabled(true);
    // Unlike SetInteractable(false), this lets the press go on to what lies behind.
    group.SetTakesPresses(false);
    EXPECT_EQ(Clicks({200, 200}), "behind");
}

TEST_F(PressTest, SmallControlsAreEasyToHit) {
    // It covers 200 to 260 across. A press at 170 is 30 units beside it and still counts, one at
    // 150 is 50 units away and does not. The press at 295 is nearer to it than that, but lies 5
    // units inside the big one, which wins.
    MakeButton("small", {200, 200, 60, 60});
    MakeButton("big", {290, 150, 200, 200});
    EXPECT_EQ(Clicks({170, 230}), "small");
    EXPECT_EQ(Clicks({295, 230}), "big") << "a press on a control is no miss";
    EXPECT_EQ(Clicks({150, 230}), "");
    auto& view = Make<Mask>("View", {0, 1000, 300, 300});
    // On the canvas this button begins at y = 1310, while the mask ends at 1300. The press at 1320
    // is inside the button's frame but outside the mask.
    MakeButton("hidden", {0, 310, 100, 100}, view.Object());
    EXPECT_EQ(Clicks({50, 1320}), "") << "what a mask cuts off takes no presses";
}

TEST_F(PressTest, TurnedAndGrownElementsAreHitWhereTheyAreSeen) {
    auto& button = MakeButton("a", {400, 400, 400, 100});
    // Turned about its middle at (600, 450) and stretched to a length of 600, the button stands
    // upright: 550 to 650 across, 150 to 750 down. (600, 170) hits it there; (450, 450) is inside
    // the frame it had before.
    button.Object().SetLocalEuler({0, 0, 90});
    button.Object().SetLocalScale({1.5f, 1, 1});
    EXPECT_EQ(Clicks({600, 170}), "a");
    EXPECT_EQ(Clicks({450, 450}), "");
}

TEST_F(PressTest, PressesGoThroughWhatOnlyListens) {
    auto& area = Make<Image>("Globe", {0, 0, 500, 500});
    area.SetLetsPressesThrough(true);
    // Here y goes up, unlike in Tap(): 1800 of 1920 is 120 below the top edge, which is inside the
    // image.
    const HitTester::Hits hits = Interface::HitTest({100, 1800});
    EXPECT_FALSE(hits.object);
    ASSERT_EQ(hits.passed.size(), 1u);
    EXPECT_EQ(hits.passed[0]->Name(), "Globe");
}

TEST_F(PressTest, ButtonGoesDownAndForgetsAFingerThatLeaves) {
    auto& button = MakeButton("a", {0, 0, 200, 200});
    Feed(DisplayEvent::Kind::POINTER_DOWN, {100, 100});
    app.RunFor(0.1);
    EXPECT_EQ(button.PressAmount(), 1);
    EXPECT_EQ(Control::Selected(), Ref<Control>(button));
    // Off and on again with no frame between, so the press has to be dropped by the switch itself
    // and not by a later update.
    button.Object().SetActive(false);
    button.Object().SetActive(true);
    EXPECT_EQ(button.PressAmount(), 0) << "it was switched off under the finger";
    Feed(DisplayEvent::Kind::POINTER_UP, {600, 600});
    app.RunFor(0.1);
    EXPECT_EQ(clicks, "");
    Tap({900, 900});
    EXPECT_FALSE(Control::Selected()) << "a press elsewhere ends the selection";
}

TEST_F(PressTest, CanvasInTheWorldIsHitThroughTheCamera) {
    // 19.2 units on 1920 pixels make 100 pixels a unit, and the origin is in the middle of the
    // screen at (540, 960). A canvas at (2, 3) therefore has its middle at (740, 660).
    Interface::SetWorldView({.position = {0, 0, -10}, .isOrthographic = true, .height = 19.2f});
    auto& stand = SceneObject::Make("Stand").Add<Canvas>();
    stand.SetMode(Canvas::Mode::WORLD);
    stand.Object().SetPosition({2, 3, 0});
    stand.Object().SetLocalScale(Vec3(0.01f));  // a unit is a pixel here, too
    stand.Rectangle().SetSize({200, 100});
    // The canvas covers 640 to 840 across and the button its right half, from 740. The press at
    // 790 hits the button; the one at 650 is on the canvas but beside it.
    MakeButton("world", {100, 0, 100, 100}, stand.Object());
    EXPECT_EQ(Clicks({540 + 200 + 50, 960 - 300}), "world");
    EXPECT_EQ(Clicks({540 + 200 - 90, 960 - 300}), "");
    // Where both are hit, the canvas on the screen comes before the one in the world.
    MakeButton("screen", {0, 0, 1080, 1920});
    EXPECT_EQ(Clicks({540 + 200 + 50, 960 - 300}), "screen");
}

// ---- controls with a value

TEST_F(PressTest, OfSeveralTogglesOneIsOn) {
    auto& group = Make<ToggleGroup>("Group", {0, 0, 10, 10});
    std::vector<Toggle*> toggles;
    std::string changes;
    for (const char* name : {"a", "b"}) {
        auto& toggle = Make<Toggle>(name, {200.0f * static_cast<float>(toggles.size()), 0, 200, 200});
        // The field is found by its name and its address carries no type, so the cast below has to
        // name exactly the type the field was declared with.
        const FieldInfo* field = ClassInfo::Of(toggle)->Field("_group");
        *static_cast<Ref<ToggleGroup>*>(field->address(&toggle)) = group;
        toggle._onChanged.Add(toggle,
                              [&changes, name](bool isOn) { changes += std::string(name) + (isOn ? "+" : "-"); });
        toggles.push_back(&toggle);
    }
    Tap({100, 100});
    Tap({300, 100});
    // First the old toggle reports that it is off, then the new one that it is on.
    EXPECT_EQ(changes, "a+a-b+");
    // b is on already, and within its group a second tap does not turn it off.
    Tap({300, 100});
    toggles[1]->SetOn(true);
    EXPECT_EQ(changes, "a+a-b+") << "neither is a change";
    EXPECT_EQ(group.Chosen(), Ref<Toggle>(*toggles[1]));
}

TEST_F(PressTest, SliderFollowsTheFinger) {
    auto& slider = Make<Slider>("Volume", {100, 100, 400, 100});
    int changes = 0;
    slider._onChanged.Add(slider, [&](float) { ++changes; });
    slider.SetRange(0, 10);
    // A value beyond the range ends at its limit: 50 becomes 10.
    slider.SetValue(50);
    EXPECT_EQ(slider.Value(), 10);
    // The slider spans 100 to 500 across, so a finger at 200 is a quarter of the way: 0.25 * 10 =
    // 2.5.
    Drag({300, 150}, {200, 150});
    EXPECT_NEAR(slider.Value(), 2.5, 0.01);
    const int before = changes;
    slider.SetValue(slider.Value());
    slider.SetInteractable(false);
    // Index 0 puts the button before the slider in the tree and so beneath it. A slider that does
    // not respond lets the press through, whereas a button in that state keeps it.
    MakeButton("behind", {0, 0, 600, 300}).Object().SetSiblingIndex(0);
    EXPECT_EQ(Clicks({400, 150}), "behind") << "now it is only a picture";
    EXPECT_EQ(changes, before);
}

TEST_F(PressTest, TextFieldTakesWhatIsTyped) {
    auto& field = Make<TextField>("Name", {0, 0, 500, 200});
    auto& label = Make<RichText>("Label", {0, 0, 500, 200}, field.Object());
    *static_cast<Ref<RichText>*>(ClassInfo::Of(field)->Field("_label")->address(&field)) = label;
    *static_cast<int*>(ClassInfo::Of(field)->Field("_mostCharacters")->address(&field)) = 8;
    std::vector<std::string> names;
    field._onEnded.Add(field, [&](const std::string& text) { names.push_back(text); });

    const auto type = [&](const char* text) { Input::Feed({.kind = DisplayEvent::Kind::TEXT, .text = text}); };
    const auto press = [&](const char* key) {
        // Down and up arrive ahead of the same frame, and the key has to work all the same.
        Input::Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = key});
        Input::Feed({.kind = DisplayEvent::Kind::KEY_UP, .key = key});
        app.Frame(0.02);
    };
    // No field is selected yet, so this text is dropped and must not turn up in the result below.
    type("lost");
    app.Frame(0.02);
    Tap({100, 100});
    EXPECT_TRUE(Input::IsTextWanted());
    type("Café é");
    app.Frame(0.02);
    // Two presses take away the last "é" and the blank before it. One press removes a whole
    // character, not a byte of its UTF-8 form.
    press("Backspace");
    press("Backspace");
    // "Café" uses 4 of the 8 characters, so 4 of these 10 still fit: "<spr". Counted in bytes
    // there would be less room.
    type("<sprite=0>");
    app.Frame(0.02);
    press("Return");
    EXPECT_EQ(field.Text(), "Café<spr");
    EXPECT_FALSE(Input::IsTextWanted());
    EXPECT_THAT(names, testing::ElementsAre("Café<spr"));

    field.SetText("<link=x>");
    EXPECT_EQ(label.LinkId(0), "") << "a player's text holds no tags";
    // The field is entered and left without any typing, and its listener is called even so.
    Tap({100, 100});
    Tap({900, 900});
    EXPECT_EQ(names.size(), 2u) << "a press elsewhere ends it, too";
}

// ---- lists

class ScrollTest : public PressTest {
protected:
    /// Ten rows of 200 in a view of 600.
    ScrollTest() {
        // Content of 2000 in a view of 600 can move by 1400. Position 1 is the start and 0 the
        // end, so 1400 * (1 - position) units lie above the view.
        view = Make<ScrollView>("View", {0, 0, 500, 600});
        content = Box("Content", {0, 0, 500, 2000}, view->Object());
        view->SetContent(content);
        for (int i = 0; i < 10; ++i) {
            rows.push_back(&MakeButton(NAMES[i], {0, 200.0f * static_cast<float>(i), 500, 200}, content->Object()));
        }
    }
    // How far the list has moved up, in whole units: 0 at its start, 1400 at its end, negative
    // while it is pulled down past its start.
    float Top() const { return -FrameOf(*content).y; }

    static constexpr const char* NAMES[] = {"0", "1", "2", "3", "4", "5", "6", "7", "8", "9"};
    Ref<ScrollView> view;
    Ref<UiRect> content;
    std::vector<Button*> rows;
};

TEST_F(ScrollTest, ListIsDraggedByItsButtons) {
    Feed(DisplayEvent::Kind::POINTER_DOWN, {100, 500});
    app.Frame(0.02);
    for (int i = 1; i <= 20; ++i) {
        // Twenty moves of 15 units make 300. The tolerance above is one such move.
        Feed(DisplayEvent::Kind::POINTER_MOVE, {100, 500.0f - 15 * static_cast<float>(i)});
        app.Frame(0.02);
    }
    EXPECT_NEAR(Top(), 300, 15) << "it sticks to the finger";
    const float atRelease = Top();
    // The row pressed at 500 is still under the finger: 200 in the view plus 300 scrolled is 500
    // in the content. The drag must have taken the press from the button, or it would click now.
    Feed(DisplayEvent::Kind::POINTER_UP, {100, 200});
    app.RunFor(0.5);
    EXPECT_GT(Top(), atRelease + 100) << "and goes on for a while";
    EXPECT_EQ(clicks, "");

    // Two pulls of 490 units, about 163 a frame, drive the list against its start.
    Drag({100, 100}, {100, 590}, 3);
    Drag({100, 100}, {100, 590}, 3);
    app.RunFor(3);
    EXPECT_EQ(Top(), 0) << "from beyond its end it comes back";
    EXPECT_EQ(Clicks({100, 300}), "1");

    view->SetVertical(false);
    Drag({100, 500}, {100, 100});
    app.RunFor(1);
    EXPECT_EQ(Top(), 0);
}

TEST_F(ScrollTest, PositionHoldsUntilTheContentIsThere) {
    // Shorter than the view, the content has no room to scroll, so the view has to remember the
    // position it is given.
    content->SetHeight(100);
    view->SetVerticalPosition(0.25f);
    EXPECT_EQ(view->VerticalPosition(), 0.25f);
    // With the pivot at the upper edge, new height is added at the bottom.
    content->SetPivot({0.5f, 1});
    content->SetHeight(2000);
    app.Frame(0.02);
    // Position 0.25 leaves 0.75 of the 1400 units above the view, which is 1050. The tolerance
    // covers the rounding in FrameOf().
    EXPECT_NEAR(Top(), 0.75 * 1400, 0.6);
    EXPECT_NEAR(view->VerticalPosition(), 0.25, 0.001);

    // Once more while the whole list is switched off.
    view->Object().SetActive(false);
    view->SetNormalisedPosition({0, 0});
    app.Frame(0.02);
    view->Object().SetActive(true);
    app.Frame(0.02);
    EXPECT_NEAR(Top(), 1400, 0.6);

    content->SetHeight(300);
    EXPECT_EQ(view->NormalisedPosition(), Vec2(0, 1)) << "content that is shorter than the view";
    app.RunFor(2);
    // Content of 300 in a view of 600 may rest at the top (0), at the bottom (-300) or between,
    // but it has to stay wholly in view.
    EXPECT_GE(Top(), -300);
    EXPECT_LE(Top(), 0);
}

TEST_F(ScrollTest, GoesToAnElement) {
    // The row is brought to the middle of the view: its own middle is at 1100, less half the view,
    // 300, makes 800. For the last row that would be 1600, which is limited to 1400 and so gives
    // position 0.
    EXPECT_NEAR(view->PositionOf(rows[5]->Rectangle()).y, 1 - 800 / 1400.0, 0.001);
    EXPECT_NEAR(view->PositionOf(rows[9]->Rectangle()).y, 0, 0.001);
    view->ScrollTo(rows[5]->Rectangle(), 0.2f);
    app.RunFor(0.1);
    EXPECT_GT(Top(), 0);
    EXPECT_LT(Top(), 800);
    app.RunFor(0.2);
    EXPECT_NEAR(Top(), 800, 0.6);
    // A positive wheel goes back towards the start.
    Input::Feed({.kind = DisplayEvent::Kind::WHEEL, .position = {100, 100}, .wheel = 1});
    app.Frame(0.02);
    EXPECT_LT(Top(), 800);
}

TEST_F(ScrollTest, EndOfADragThatNeverBeganIsHarmless) {
    view->OnDragEnd({});
    // No drag has begun, so there is no starting point, and a move must not shift the content.
    view->OnDrag({.position = {100, 100}});
    app.Frame(0.02);
    EXPECT_EQ(Top(), 0);
}

TEST_F(UiTest, ARowInAListLeavesVerticalDragsAndTheWheelToTheList) {
    // Both views have 8000 units to go, 9000 of content less 1000 of view: the list downwards, the
    // row sideways.
    auto& list = Make<ScrollView>("List", {0, 0, 1000, 1000});
    list.SetContent(Box("Page", {0, 0, 1000, 9000}, list.Object()));
    auto& row = Make<ScrollView>("Row", {0, 0, 1000, 3000}, list.Content()->Object());
    row.SetContent(Box("Cards", {0, 0, 9000, 3000}, row.Object()));
    row.SetHorizontal(true);
    row.SetVertical(false);

    // 300 up against 20 sideways, so the list takes it although the row lies on top. 300 / 8000 =
    // 0.0375 brings the list to about 0.96.
    Drag({500, 800}, {480, 500});
    // Were the list still gliding, its own movement would mix with that of the wheel.
    list.StopMoving();
    const float dragged = list.VerticalPosition();
    EXPECT_LT(dragged, 0.97f);
    Input::Feed({.kind = DisplayEvent::Kind::WHEEL, .position = {500, 500}, .wheel = -1});
    app.Frame(0.02);
    const float wheeled = list.VerticalPosition();
    EXPECT_LT(wheeled, dragged - 0.01f);
    EXPECT_NEAR(row.HorizontalPosition(), 0, 1e-5);

    Drag({800, 500}, {500, 480});
    EXPECT_GT(row.HorizontalPosition(), 0.03f);
    EXPECT_EQ(list.VerticalPosition(), wheeled);
}
