/*
 * Checks three parts of the interface: a scrolling list that keeps elements just for its visible
 * window, the focus that a direction pad moves between elements, and analog sticks and pedals. The
 * list tests move the content and read from ListOwner which indices are filled. The focus tests
 * feed plain rectangles to a navigator through fake screens, so geometry and depth alone decide.
 * The stick and pedal tests set input, advance and compare values or events.
 */
#include <deque>
#include <map>

#include "platform/input/InputAxes.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"
#include "platform/ui/Mask.h"
#include "platform/ui/ScrollView.h"
#include "tests/platform/ui/UiTest.h"
#include "ui/input/AnalogButton.h"
#include "ui/input/AnalogDpad.h"
#include "ui/input/DpadUI.h"
#include "ui/widgets/ScrollingPooledListBase.h"

namespace {
using TovixEngine::DpadUI;
using TovixEngine::ScrollingPooledListBase;

// Plays the list's owner and watches over its contract: indices are in range, none is filled twice
// without being released, and a release names the element that was filled. Fills and releases are
// also written down in order, so "-1+8" means that 1 was released before 8 was filled.
struct ListOwner : Component, ScrollingPooledListBase::IOwner {
    int _pElementCount() const override { return count; }
    void InitialiseElementUI(SceneObject& element, int index) override {
        EXPECT_TRUE(index >= 0 && index < count) << index;
        EXPECT_TRUE(shown.emplace(index, element).second) << index;
        calls += fmt::format("+{}", index);
        // Comes last, when the element is already recorded, because the callback may change the
        // count and so re-enter the list.
        if (onFilled) onFilled(index);
    }
    void UninitialiseElementUI(SceneObject& element, int index) override {
        EXPECT_EQ(shown[index].Get(), &element);
        shown.erase(index);
        calls += fmt::format("-{}", index);
    }
    std::string Window() const {
        // The map is sorted, so its first key is the lowest index shown: indices 1 to 7 read "7
        // from 1".
        return shown.empty() ? "" : fmt::format("{} from {}", shown.size(), shown.begin()->first);
    }

    int count = 20;
    std::map<int, Ref<SceneObject>> shown;
    std::string calls;
    std::function<void(int index)> onFilled;
};
// Lets the templates in the test data carry this component; Open finds it on the copied list.
REGISTER(ListOwner)

class PooledListTest : public UiTest {
protected:
    PooledListTest() { Resources::AddFolder("tests/ui/widgets/data"); }
    void Open(const char* name) {
        list = SceneObject::Copy(*Resources::Template(name), &canvas->Object()).Get<ScrollingPooledListBase>();
        owner = list->Get<ListOwner>();
        content = list->_pScrollRect()->Content();
    }
    void MoveContentTo(Vec2 position) {
        // Cleared before the move, so the calls hold just what this move caused.
        owner->calls.clear();
        content->SetAnchoredPosition(position);
        app.Frame(0.001);
    }
    void SetCount(int count) {
        owner->count = count;
        list->OnElementCountChanged();
    }

    Ref<ScrollingPooledListBase> list;
    Ref<ListOwner> owner;
    Ref<UiRect> content;
};

TEST_F(PooledListTest, OnlyTheWindowExistsAndScrollingSwapsItsEnds) {
    Open("vertical-list");
    // Twenty rows of 100 with a gap of 10 take 20 * 110 = 2200.
    EXPECT_EQ(content->Size(), Vec2(300, 2200));
    EXPECT_TRUE(list->_pScrollRect()->Viewport().Get<Mask>());
    MoveContentTo({0, 250});
    // 250 / 110 puts row 2 at the upper edge, and one spare row is kept before it, so the window
    // starts at 1.
    EXPECT_EQ(owner->Window(), "7 from 1");
    // Row 3 begins at 3 * 110 = 330, plus half a gap of 5.
    EXPECT_EQ(FrameOf(*owner->shown[3]->Get<UiRect>()), (Rect{1, 335, 297, 100}));
    MoveContentTo({0, 360});
    // Row 3 is now at the edge and the window starts at 2. One row leaves and one enters; those in
    // between are not touched.
    EXPECT_EQ(owner->calls, "-1+8");
    MoveContentTo({0, 1700});
    // 1700 / 110 puts row 15 at the edge, so the window starts at 14 and ends with the last row,
    // 19.
    EXPECT_EQ(owner->Window(), "6 from 14");
    EXPECT_EQ(content->Object().GetAllBelow<UiRect>().size(), 1u + 6) << "the others are switched off";
    // Pulled beyond the start, as an elastic scroll does; the first index must not become
    // negative.
    MoveContentTo({0, -300});
    EXPECT_EQ(owner->Window(), "7 from 0");
    // After all this scrolling over twenty rows there are still just eight children, since
    // released ones are used again.
    EXPECT_EQ(content->Object().ChildCount(), 8);
}

TEST_F(PooledListTest, AHorizontalOneIsDraggedAndHidesThroughCanvases) {
    Open("horizontal-list");
    app.Frame(0.02);
    // Also strays 50 units sideways, which must not move the content off its axis.
    Drag({480, 150}, {20, 100});
    EXPECT_EQ(content->Size(), Vec2(2200, 300));
    EXPECT_NEAR(content->AnchoredPosition().y, 0, 0.01);
    EXPECT_FALSE(owner->shown.contains(0));
    EXPECT_EQ(FrameOf(*owner->shown.at(7)->Get<UiRect>()), (Rect{774, 1, 100, 297}));

    list->DestroyAllActiveElementUIs();
    EXPECT_EQ(owner->Window(), "");
    for (const SceneObject* element : content->Object().Children())
        EXPECT_TRUE(element->IsActive() && !element->Get<Canvas>()->IsEnabled());
}

TEST_F(PooledListTest, TheWindowFollowsTheCountAndTheView) {
    Open("vertical-list");
    for (const auto& [count, window] : {std::pair{3, "3 from 0"}, {0, ""}, {50, "7 from 0"}}) {
        SetCount(count);
        EXPECT_EQ(owner->Window(), window);
    }
    // A height of 0 still leaves the four rows of the step before. At 1500 there would be space
    // for 13 rows, but the window ends at eight.
    for (const auto& [height, window] : {std::pair{200, "4 from 0"}, {0, "4 from 0"}, {1500, "8 from 0"}}) {
        list->Get<UiRect>()->SetHeight(static_cast<float>(height));
        app.Frame(0.02);
        EXPECT_EQ(owner->Window(), window) << height;
    }

    SetCount(0);
    owner->onFilled = [&](int index) {
        if (index == 1) SetCount(4);
    };
    // Filling index 1 raises the count to 4 while the list is still at work on 2. It must end with
    // all four, and the owner's checks fail if the nested call fills an index twice.
    SetCount(2);
    EXPECT_EQ(owner->Window(), "4 from 0") << "it grew while it was filled";

    // The owner goes while its list lives on. The calls below have nobody to fill or release
    // elements for and simply have to return.
    SceneObject::Destroy(*owner);
    app.RunFor(0.1);
    list->OnElementCountChanged();
    list->DestroyAllActiveElementUIs();
}

// ---- focus

struct Spot : DpadUI::IElement {
    Spot(DpadUI::IScreen& screen, Rect rect, int depth) : screen(screen), rect(rect), depth(depth) {}
    DpadUI::IScreen* _pScreen() const override { return &screen; }
    Rect _pRect() const override { return rect; }
    int _pDepth() const override { return depth; }
    bool _pIsVisible() const override { return isVisible; }
    void RefreshRect() override {}
    void OnGainedFocus() override { notices += "gained "; }
    void OnLostFocus() override { notices += "lost "; }

    // Shared by spots and screens so that the order of notices between them can be seen. It
    // outlives a test, hence the clearing before use.
    static inline std::string notices;
    DpadUI::IScreen& screen;
    Rect rect;
    int depth;
    bool isVisible = true;
};

struct SpotScreen : DpadUI::IScreen {
    Spot* Add(Rect rect, int elementDepth = 0) { return &spots.emplace_back(*this, rect, elementDepth); }
    int _pElementCount() const override { return static_cast<int>(spots.size()); }
    DpadUI::IElement* GetElement(int index) const override { return &spots.at(index); }
    DpadUI::IElement* _pInitialFocusElement() const override { return initial; }
    int _pDepth() const override { return depth; }
    bool _pIsBlocking() const override { return isBlocking; }
    bool _pIsScrollingHorizontal() const override { return scrollsAcross; }
    bool _pIsScrollingVertical() const override { return false; }
    bool GetBlockingElementDepth(int& found) const override {
        // Writes 0 when no element blocks, so the return value alone tells whether the depth means
        // anything.
        found = blockingElement.value_or(0);
        return blockingElement.has_value();
    }
    void OnElementGainedFocus(DpadUI::IElement&) override { Spot::notices += "screen-gained "; }
    void OnElementLostFocus(DpadUI::IElement&) override { Spot::notices += "screen-lost "; }

    // A deque keeps its elements in place when one is added at the end; the pointers from Add,
    // which the navigator holds too, would not survive a growing vector. Mutable because
    // GetElement is const but hands out a changeable element.
    mutable std::deque<Spot> spots;
    Spot* initial = nullptr;
    int depth = 0;
    bool isBlocking = false, scrollsAcross = false;
    std::optional<int> blockingElement;
};

class FocusTest : public UiTest {
protected:
    // Showing takes two steps, and a test that cares for the time between them calls them itself.
    void Show(SpotScreen& screen) {
        navigator.OnShowScreen(&screen);
        navigator.OnShowScreenComplete(screen);
    }
    DpadUI navigator{"Test"};
};

TEST_F(FocusTest, WhatLiesCloseToTheDirectionBeatsWhatIsNear) {
    // Beside a square from (100, 500) to (200, 600).
    const auto at = [](float degrees, float distance) {
        // The angle is measured from straight right at the square's corner (200, 600), so 0
        // degrees lies exactly in the direction of the push.
        const float angle = glm::radians(degrees);
        return Rect{200 + distance * std::cos(angle), 600 + distance * std::sin(angle), 10, 10};
    };
    // The wanted number is an index into the screen, where 0 is the square itself and means that
    // the focus stays. In "close", 5 degrees at 500 beats 30 degrees at 20; in "nearer", 2 and 8
    // degrees are alike enough for distance to decide. In "earlier" both are equally far, so the
    // first added wins. 55 degrees is still allowed, 70 is not. A spot at 2000 is out of reach
    // unless the screen scrolls that way.
    const struct {
        const char* what;
        std::vector<Rect> others;
        int wanted;
        bool scrollsAcross = false;
    } cases[] = {{"close", {at(30, 50), at(5, 500), at(30, 20)}, 2},
                 {"nearer", {at(2, 500), at(8, 100)}, 2},
                 {"earlier", {{300, 590, 10, 10}, {300, 540, 10, 10}}, 1},
                 {"allowed", {at(70, 20), at(55, 300)}, 2},
                 {"none", {at(70, 20), {0, 550, 10, 10}}, 0},
                 {"overlapping", {{120, 545, 10, 10}, {170, 545, 10, 10}}, 2},
                 {"outside", {at(0, 2000)}, 0},
                 {"scrolled to", {at(0, 2000)}, 1, true}};
    for (const auto& c : cases) {
        SpotScreen screen;
        screen.scrollsAcross = c.scrollsAcross;
        screen.Add({100, 500, 100, 100});
        for (const Rect& other : c.others) screen.Add(other);
        Show(screen);
        navigator.ChangeFocus({0, 0});
        // A slight push is enough: the direction counts, not its length.
        navigator.ChangeFocus({0.2f, 0});
        EXPECT_EQ(navigator._pFocusElement(), screen.GetElement(c.wanted)) << c.what;
        // The screen dies with this turn of the loop, so the navigator has to let go of it first
        // or keep a dangling pointer.
        navigator.OnExitScreen(screen);
        navigator.OnExitScreenComplete(&screen);
    }
    navigator.ChangeFocus({1, 0});
    EXPECT_EQ(log.Count(Log::Level::WARNING, "[DpadUI:Test] Cannot change focus because no current focus"), 1);
    log.Clear();
}

TEST_F(FocusTest, ScreensAndElementsInFrontTakeTheFocusAway) {
    SpotScreen page, popup;
    Spot* low = page.Add({0, 0, 10, 10});
    page.initial = page.Add({100, 0, 10, 10});
    Show(page);
    EXPECT_EQ(navigator._pFocusElement(), page.initial);

    popup.depth = 1;
    popup.isBlocking = true;
    Spot* yes = popup.Add({500, 0, 10, 10});
    navigator.OnShowScreen(&popup);
    // A blocking screen takes the focus from the page as soon as it starts to show, but gets its
    // own only once it is complete.
    EXPECT_EQ(navigator._pFocusElement(), nullptr);
    navigator.OnShowScreenComplete(popup);
    navigator.ChangeFocus({-1, 0});
    EXPECT_EQ(navigator._pFocusElement(), yes);
    navigator.OnExitScreen(popup);
    navigator.OnExitScreenComplete(&popup);
    // The focus returns to the page's first element, not to the initial one it had before the
    // popup.
    EXPECT_EQ(navigator._pFocusElement(), low);
    EXPECT_EQ(navigator._pActiveScreenCount(), 1);

    Spot::notices.clear();
    navigator._pOnFocusElementChanged.Add(*canvas,
                                          [&](auto* from, auto*) { Spot::notices += from == low ? "told" : ""; });
    Spot* high = page.Add({200, 0, 10, 10}, 5);
    // Puts elements below depth 5 out of reach, which takes the focus from low, at depth 0, and
    // leaves high as the one candidate.
    page.blockingElement = 5;
    navigator.OnScreenLayoutChanged(page, true);
    EXPECT_EQ(navigator._pFocusElement(), high);
    // The old side is told before the new one, the element before its screen, and outside
    // listeners last, when the change is complete.
    EXPECT_EQ(Spot::notices, "lost screen-lost gained screen-gained told");
    high->isVisible = false;
    navigator.OnScreenLayoutChanged(page);
    // The only element in front is hidden and the others are still blocked, so nothing has the
    // focus.
    EXPECT_EQ(navigator._pFocusElement(), nullptr);

    navigator.OnShowScreen(nullptr);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "[DpadUI:Test] Expected screen to have IScreen"), 1);
    log.Clear();
}

// ---- sticks and pedals

using AnalogTest = UiTest;

TEST_F(AnalogTest, AStickPressesFromItsThresholdOn) {
    AnalogDpad pad;
    std::string told;
    pad._pOnJustPressedUp.Add(*canvas, [&] { told += "+up"; });
    pad._pOnJustReleasedUp.Add(*canvas, [&] { told += "-up"; });
    pad._pOnJustPressedDown.Add(*canvas, [&] { told += "+down"; });
    pad._pOnJustPressedLeft.Add(*canvas, [&] { told += "+left"; });
    // The threshold of 0.9 itself counts as pressed, 0.89 does not. Going on to 1 is no second
    // press. The last step crosses over in one update, so up is released before down and left are
    // pressed.
    const std::pair<Vec2, const char*> steps[] = {
        {{0, 0.89f}, ""}, {{0, 0.9f}, "+up"}, {{0, 1}, ""}, {{-1, -0.9f}, "-up+down+left"}};
    for (const auto& [stick, wanted] : steps) {
        InputAxes::SetStick("Horizontal", stick.x);
        InputAxes::SetStick("Vertical", stick.y);
        pad.OnUpdate();
        // Exchange empties the string, so each step is compared with its own events alone.
        EXPECT_EQ(std::exchange(told, ""), wanted);
    }
    EXPECT_TRUE(pad._pIsJustReleasedUp() && pad._pIsJustPressedLeft() && !pad._pIsPressedRight());
}

TEST_F(AnalogTest, APedalRisesAndFallsUnlessItsOppositeIsHeld) {
    Resources::AddFolder("tests/ui/widgets/data");
    const auto pedals =
        SceneObject::Copy(*Resources::Template("pedals"), &canvas->Object()).GetAllBelow<TovixEngine::AnalogButton>();
    TovixEngine::AnalogButton &go = *pedals[0], &brake = *pedals[1];
    app.Frame(0.02);
    Feed(DisplayEvent::Kind::POINTER_DOWN, {100, 100});
    // Steps of 1/16 are exact in binary, so four of them make 0.25 without rounding. The value
    // gains 2 a second and thus stands at 0.5.
    app.RunFor(0.25, 0.0625);
    EXPECT_NEAR(go._pValue(), 0.5, 1e-3);
    app.RunFor(1);
    EXPECT_EQ(go._pValue(), 1);
    Feed(DisplayEvent::Kind::POINTER_UP, {100, 100});
    // It falls more slowly than it rises: 0.4 in half a second, or 0.8 a second, leaves 0.6.
    app.RunFor(0.5, 0.0625);
    EXPECT_NEAR(go._pValue(), 0.6, 1e-3);

    brake.OnPressed();
    brake.OnReleased();
    EXPECT_EQ(brake._pValue(), 1) << "a toggle without a time";
    app.Frame(0.02);
    // What is left of go does not fade out while its opposite is held; it drops from 0.6 to 0
    // within one frame.
    EXPECT_EQ(go._pValue(), 0);
    // The release above changed nothing; for a toggle it is the second press that turns it off.
    brake.OnPressed();
    EXPECT_EQ(brake._pValue(), 0);
}
}  // namespace
