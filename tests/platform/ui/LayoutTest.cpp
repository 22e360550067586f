/*
 * Checks where rectangles end up when parents, children, texts or windows change size. Most tests
 * build a small tree with the helpers of UiTest, set fields as a scene file would, and compare
 * frames within the parent, measured from its upper left corner with y downwards. Layout groups do
 * their work in a frame, so a test runs one before it looks, unless it asks for the layout at
 * once. Anchors and anchored positions count y upwards instead, which explains the signs in the
 * numbers.
 */
#include "platform/input/Screen.h"
#include "platform/object/Registration.h"
#include "platform/ui/AspectFitter.h"
#include "platform/ui/ColumnLayout.h"
#include "platform/ui/ContentFitter.h"
#include "platform/ui/LayoutElement.h"
#include "platform/ui/PageWidth.h"
#include "platform/ui/RichText.h"
#include "platform/ui/RowLayout.h"
#include "platform/ui/SafeArea.h"
#include "platform/ui/UiCamera.h"
#include "tests/platform/ui/UiTest.h"

using testing::ElementsAre;

namespace {
/// Sets a field as a scene file would.
template <class T>
void Write(T& component, std::string_view field, std::string_view json) {
    // Fields written here need no references or handlers, so those wishes are dropped; a value
    // that cannot be read fails the test.
    struct Reader final : FieldReader {
        void Want(WantedReference) override {}
        void Want(std::string, BoundHandler&) override {}
        void Problem(std::string_view text) override { ADD_FAILURE() << text; }
    } reader;
    const FieldInfo* info = ClassInfo::Of(component)->Field(field);
    ASSERT_TRUE(info) << field;
    info->type->Read(info->address(&component), Json::Parse(json), reader);
    // The value went straight into memory past the setters, so the component has to be told before
    // it acts on it.
    component.OnFieldsChanged();
}
}  // namespace

class LayoutTest : public UiTest {
protected:
    // Frames in the order of the siblings. Inactive children are left out, as a layout passes over
    // them too; each active child must have a UiRect.
    std::vector<Rect> FramesIn(const SceneObject& parent) {
        std::vector<Rect> frames;
        for (const SceneObject* child : parent.Children()) {
            if (child->IsActive()) frames.push_back(FrameOf(*UiRect::Find(*child)));
        }
        return frames;
    }
};

// Each case gives the frame in a parent of 400x300 and again after it has grown to 1000x600.
TEST_F(LayoutTest, AnchorsHoldWhileTheParentGrows) {
    struct Case {
        const char *anchors, *frame;
        Rect before, after;
    };
    // Where both anchors of an axis meet, the frame holds an offset and a size: at BOTTOM_RIGHT x
    // is 400 - 50 = 350 and y is 300 - 60 = 240. Where they lie apart, the size is added to the
    // room between them: ACROSS_TOP is 400 - 20 = 380 wide. Free anchors count from below, so 0 to
    // 0.5 is the lower half, from y = 150 down to 300.
    const Case cases[] = {
        {"\"TOP_LEFT\"", "[10, 20, 30, 40]", {10, 20, 30, 40}, {10, 20, 30, 40}},
        {"\"BOTTOM_RIGHT\"", "[-50, -60, 50, 60]", {350, 240, 50, 60}, {950, 540, 50, 60}},
        {"\"MIDDLE\"", "[-50, -10, 100, 20]", {150, 140, 100, 20}, {450, 290, 100, 20}},
        {"\"ACROSS_TOP\"", "[10, 5, -20, 50]", {10, 5, 380, 50}, {10, 5, 980, 50}},
        {"\"DOWN_RIGHT\"", "[-40, 10, 40, -20]", {360, 10, 40, 280}, {960, 10, 40, 580}},
        {"\"ALL\"", "[0, 0, 0, 0]", {0, 0, 400, 300}, {0, 0, 1000, 600}},
        {"[0.25, 0, 0.75, 0.5]", "[0, 0, 0, 0]", {100, 150, 200, 150}, {250, 300, 500, 300}},
    };
    for (const Case& test : cases) {
        // The frame must come out the same whichever pivot is set.
        for (const char* pivot : {"[0.5, 0.5]", "[0, 1]"}) {
            // A new parent for each round, since the last one has been resized.
            UiRect& parent = Box("Parent", {100, 100, 400, 300});
            auto& child = SceneObject::Make("Child", &parent.Object()).Add<UiRect>();
            Write(child, "_anchors", test.anchors);
            Write(child, "_pivot", pivot);
            Write(child, "_frame", test.frame);
            EXPECT_EQ(FrameOf(child), test.before) << test.anchors << pivot;
            parent.SetSize({1000, 600});
            EXPECT_EQ(FrameOf(child), test.after) << test.anchors << pivot;
        }
    }
}

TEST_F(LayoutTest, WhoeverMovesTheObjectMovesTheRectangle) {
    UiRect& parent = Box("Parent", {0, 0, 400, 400});
    UiRect& child = Box("Child", {0, 0, 100, 100}, parent.Object());
    // The middle of the parent, which stays in place when the parent grows about it.
    const Vec3 there = parent.Object().Position();
    child.Object().SetPosition(there);
    // The pivot of the child now lies 200 right of the parent's upper left corner and 200 below
    // it, hence the minus in y.
    EXPECT_NEAR(child.AnchoredPosition().x, 200, 0.01);
    EXPECT_NEAR(child.AnchoredPosition().y, -200, 0.01);
    parent.SetSize({600, 600});  // about its middle; the child holds on to the corner
    // Still 200 from the corner, less half the child's size of 100.
    EXPECT_EQ(FrameOf(child), Rect(150, 150, 100, 100));

    // A copy keeps its place, unless it is told another one.
    UiRect& copy = *SceneObject::Copy(child.Object(), &parent.Object()).Get<UiRect>();
    EXPECT_EQ(FrameOf(copy), Rect(150, 150, 100, 100));
    UiRect& moved = *SceneObject::Copy(child.Object(), there, NO_TURN, &parent.Object()).Get<UiRect>();
    // The old middle is now at 300 of 600, so the frame begins at 300 - 50 = 250.
    EXPECT_EQ(FrameOf(moved), Rect(250, 250, 100, 100));

    // Below another parent it stays where it was on the screen, or where it was in its parent.
    UiRect& other = Box("Other", {500, 500, 300, 300});
    const Rect before = child.ScreenRect();
    // Without a word about what to keep, the place on the screen is kept and the frame changes.
    child.Object().SetParent(&other.Object());
    app.Frame(0.02);
    EXPECT_NEAR(child.ScreenRect().x, before.x, 0.01);
    copy.Object().SetParent(&other.Object(), SceneObject::Keep::LOCAL_TRANSFORM);
    app.Frame(0.02);
    EXPECT_EQ(FrameOf(copy), Rect(150, 150, 100, 100));
}

// Each case writes some fields of a fresh row and compares the frames of both children after one
// frame.
TEST_F(LayoutTest, LinesShareTheirRoom) {
    struct Case {
        const char* what;
        std::vector<std::pair<const char*, const char*>> fields;
        std::vector<Rect> frames;
    };
    // Two children of 100x50 and 60x80 in 400x200; the second one wishes for 120x40 and needs at least 50.
    const Case cases[] = {
        {"as they are", {{"_spacing", "10"}}, {{0, 0, 100, 50}, {110, 0, 60, 80}}},
        {"in the middle", {{"_spacing", "10"}, {"_alignment", "\"MIDDLE\""}}, {{115, 75, 100, 50}, {225, 60, 60, 80}}},
        {"at the end",
         {{"_alignment", "\"BOTTOM_RIGHT\""}, {"_padding", "[1, 2, 30, 40]"}},
         {{210, 110, 100, 50}, {310, 80, 60, 80}}},
        {"as they wish", {{"_sizesWidth", "true"}, {"_sizesHeight", "true"}}, {{0, 0, 0, 0}, {0, 0, 120, 40}}},
        {"all the room",
         {{"_sizesWidth", "true"}, {"_fillsWidth", "true"}, {"_sizesHeight", "true"}, {"_fillsHeight", "true"}},
         {{0, 0, 140, 200}, {140, 0, 260, 200}}},
        {"too little room", {{"_sizesWidth", "true"}, {"_padding", "[0, 0, 330, 0]"}}, {{0, 0, 0, 50}, {0, 0, 70, 80}}},
    };
    // In the middle: 100 + 10 + 60 = 170, so the line starts at (400 - 170) / 2 = 115. At the end:
    // 400 - 30 - 160 = 210, and the lower edges lie at 200 - 40 = 160. A plain box wishes for
    // nothing and shrinks to 0 once the row sizes it. All the room: 400 - 120 leaves 280, so each
    // child gets 140 on top of its wish. Too little room: 400 - 330 leaves 70, which B takes, as
    // it lies between its least 50 and its wish of 120.
    for (const Case& test : cases) {
        auto& row = Make<RowLayout>("Row", {0, 0, 400, 200});
        Box("A", {0, 0, 100, 50}, row.Object());
        auto& element = Make<LayoutElement>("B", {0, 0, 60, 80}, row.Object());
        Write(element, "_preferredSize", "[120, 40]");
        Write(element, "_minSize", "[50, -1]");
        for (const auto& [field, json] : test.fields) Write(row, field, json);
        app.Frame(0.02);
        EXPECT_EQ(FramesIn(row.Object()), test.frames) << test.what;
    }
}

TEST_F(LayoutTest, GridBreaksIntoRows) {
    // The class is looked up by its registered name, as a scene file names it.
    const auto grid = SceneObject::Make("Grid", &canvas->Object()).Add(*ClassInfo::Find("GridLayout"));
    // Exactly three cells and two gaps: 3 * 100 + 2 * 20 = 340. A fourth cell would need 460 and
    // goes to the next row.
    UiRect::Of(grid->Object()).SetSize({340, 500});
    Write(*grid, "_cellSize", "[100, 50]");
    Write(*grid, "_spacing", "[20, 10]");
    Write(grid->Object().Add<ContentFitter>(), "_height", "\"PREFERRED\"");
    // The size of 7x7 must give way to the size of the cells.
    for (const char* name : {"A", "B", "C", "D"}) Box(name, {0, 0, 7, 7}, grid->Object());
    app.Frame(0.02);
    EXPECT_THAT(FramesIn(grid->Object()),
                ElementsAre(Rect(0, 0, 100, 50), Rect(120, 0, 100, 50), Rect(240, 0, 100, 50), Rect(0, 60, 100, 50)));
    // Two rows and one gap: 50 + 10 + 50.
    EXPECT_EQ(UiRect::Of(grid->Object()).Height(), 110);
}

TEST_F(LayoutTest, ListFollowsItsChildren) {
    auto& list = Make<ColumnLayout>("List", {0, 0, 300, 10});
    // As it comes, the fitter follows the content in height and leaves the width alone.
    list.Object().Add<ContentFitter>();
    std::vector<UiRect*> rows;
    for (const char* name : {"A", "B", "C"}) rows.push_back(&Box(name, {0, 0, 300, 100}, list.Object()));
    // The upper edges in the order the rows were made, not that of the siblings, and the height of
    // the list at the end.
    const auto tops = [&] {
        std::vector<float> all;
        for (const UiRect* row : rows) all.push_back(FrameOf(*row).y);
        all.push_back(list.Rectangle().Height());
        return all;
    };
    app.Frame(0.02);
    EXPECT_THAT(tops(), ElementsAre(0, 100, 200, 300));
    rows[0]->Object().SetActive(false);
    rows[2]->Object().SetSiblingIndex(0);
    app.Frame(0.02);
    // C leads at 0 and B follows at 100. A is inactive and merely keeps its old 0, and the list is
    // two rows high.
    EXPECT_THAT(tops(), ElementsAre(0, 100, 0, 200));

    // What was destroyed in this frame no longer counts when the layout is done at once.
    SceneObject::Destroy(rows[2]->Object());
    rows[0]->Object().SetActive(true);
    rows[1]->SetHeight(50);
    list.Rectangle().RebuildLayout();
    // A fills 0 to 100 and B the 50 below it, which makes 150. The place of the destroyed C does
    // not matter.
    EXPECT_THAT(tops(), ElementsAre(0, 100, testing::_, 150));
}

TEST_F(LayoutTest, BoxGrowsWithItsText) {
    auto& row = Make<RowLayout>("Tag", {0, 0, 10, 80});
    Write(row, "_padding", "[20, 0, 30, 0]");
    Write(row, "_sizesWidth", "true");
    Write(row.Object().Add<ContentFitter>(), "_width", "\"PREFERRED\"");
    auto& text = Make<RichText>("Amount", {0, 0, 10, 80}, row.Object());
    // Lays out the row at once; no frame has run when the width is read below.
    text.SetTextAndRebuildParentLayout("18");
    const float narrow = row.Rectangle().Width();
    // The padding adds 20 on the left and 30 on the right.
    EXPECT_NEAR(narrow, text.PreferredSize().x + 50, 0.01);
    text.SetText("18,400");
    // A plain SetText leaves the parent as it is until the next frame.
    EXPECT_EQ(row.Rectangle().Width(), narrow);
    app.Frame(0.02);
    EXPECT_GT(row.Rectangle().Width(), narrow + 30);
    // The text is already "18" when the next call sets it, so a short cut for equal texts would
    // leave the row wide.
    text.SetText("18");
    text.SetTextAndRebuildParentLayout("18");
    EXPECT_EQ(row.Rectangle().Width(), narrow) << "the same text rebuilds, too";

    // A wrapped text makes its rectangle as high as the width asks for.
    auto& sentence = Make<RichText>("Sentence", {0, 0, 300, 10});
    sentence.SetFit(RichText::Fit::WRAP);
    sentence.Object().Add<ContentFitter>();
    sentence.SetText("A sentence that is much too long for one line of this width.");
    app.Frame(0.02);
    EXPECT_EQ(sentence.Rectangle().Width(), 300);
    EXPECT_GT(sentence.Rectangle().Height(), 3 * 40);
}

TEST_F(LayoutTest, AspectFitterKeepsTheForm) {
    UiRect& parent = Box("Parent", {0, 0, 400, 100});
    auto& fitter = Make<AspectFitter>("Picture", {0, 0, 50, 50}, parent.Object());
    Write(fitter, "_aspect", "2");
    // The width stays and the height follows: 50 / 2 = 25, without waiting for a frame.
    EXPECT_EQ(fitter.Rectangle().Size(), Vec2(50, 25));
    Write(fitter, "_way", "\"INSIDE\"");
    // The height of 100 is the limit, so the width is 200 and (400 - 200) / 2 = 100 stays free on
    // either side.
    EXPECT_EQ(FrameOf(fitter.Rectangle()), Rect(100, 0, 200, 100));
    parent.SetSize({400, 400});
    EXPECT_EQ(FrameOf(fitter.Rectangle()), Rect(0, 100, 400, 200));
    Write(fitter, "_way", "\"AROUND\"");
    // Covering a height of 400 takes a width of 800, which sticks out by 200 on both sides.
    EXPECT_EQ(FrameOf(fitter.Rectangle()), Rect(-200, 0, 800, 400));
}

TEST_F(LayoutTest, ACanvasThatSortsKeepsItsSizeWhileItWaitsOutsideTheInterface) {
    UiRect& bubble = Box("Bubble", {0, 0, 150, 150});
    bubble.Object().Add<Canvas>().SetSorting(true);
    bubble.Object().SetActive(false);
    bubble.Object().SetParent(&SceneObject::Make("Pool"));
    // Active below the pool it has no canvas above it, yet it must not take the size of the window
    // as the outermost canvas does.
    bubble.Object().SetActive(true);
    bubble.Object().SetParent(&canvas->Object());
    EXPECT_EQ(bubble.Size(), Vec2(150, 150));
}

TEST_F(LayoutTest, CanvasShowsTheWholeColumnInEveryWindow) {
    UiRect& button = Box("Button", {0, 0, 108, 96});
    UiRect& safe = Make<SafeArea>("Safe", {0, 0, 1, 1}).Rectangle();
    struct Case {
        Vec2 window, units;
    };
    // The smaller of width / 1080 and height / 1920 is the scale, so a column of 1080x1920 units
    // always fits. At 540x1200 that is 0.5 and gives 1080x2400 units; at 320x480 it is 0.25 and
    // gives 1280x1920.
    for (const Case& test : {Case{{1080, 1920}, {1080, 1920}},
                             {{540, 1200}, {1080, 2400}},
                             {{320, 480}, {1280, 1920}},
                             {{3840, 2160}, {3840 / 1.125f, 1920}}}) {
        // The safe area begins at the lower edge and leaves out the upper tenth of the window.
        Screen::Set(test.window, {0, 0, test.window.x, test.window.y * 0.9f});
        app.Frame(0.02);
        EXPECT_NEAR(canvas->Rectangle().Width(), test.units.x, 0.01);
        EXPECT_NEAR(canvas->Rectangle().Height(), test.units.y, 0.01);
        EXPECT_NEAR(safe.Height(), test.units.y * 0.9f, 0.01);
        EXPECT_NEAR(FrameOf(safe).y, test.units.y * 0.1f, 0.6);
        const Rect pixels = button.ScreenRect();
        const float scale = test.window.y / test.units.y;
        EXPECT_NEAR(pixels.x, 0, 0.01);
        // Places on the screen count from below, so the upper edge of a button at the top lies at
        // the window's full height.
        EXPECT_NEAR(pixels.y + pixels.height, test.window.y, 0.01);
        EXPECT_NEAR(pixels.width, 108 * scale, 0.01);
    }
    // The screen is a few metres high, and points of the window find their place on it.
    EXPECT_NEAR(canvas->Object().Scale().y * canvas->Rectangle().Height(), 4.8, 0.001);
    const Vec3 world = *canvas->ToWorld({100, 2000});
    EXPECT_NEAR(canvas->ToPixels(world).x, 100, 0.01);
    EXPECT_NEAR(UiCamera::ToPixels(world).y, 2000, 0.01);
}

TEST_F(LayoutTest, APageIsNoWallInAWideWindow) {
    UiRect& sheet = Make<PageWidth>("Sheet", {0, 330, 0, 40}).Rectangle();
    // Anchored across the whole upper edge, so its own width of 0 would mean as wide as the
    // canvas.
    sheet.SetAnchors({0, 1}, {1, 1});
    struct Case {
        Vec2 window;
        Rect frame;
    };
    // At 540x960 the canvas is 1080 units wide and the sheet sticks out by 40 on each side, 1160
    // in all; the square window gives 1920 + 80 = 2000. At 1280x800 the canvas is 3072 wide, and
    // the sheet stays at 1160 in the middle: (3072 - 1160) / 2 = 956.
    for (const Case& test : {Case{{1280, 800}, {956, 330, 1160, 40}},
                             {{540, 960}, {-40, 330, 1160, 40}},
                             {{768, 1024}, {-40, 330, 1520, 40}},
                             {{1000, 1000}, {-40, 330, 2000, 40}},
                             {{1920, 1080}, {1127, 330, 1160, 40}}}) {
        Screen::Set(test.window);
        app.Frame(0.02);
        EXPECT_EQ(FrameOf(sheet), test.frame) << test.window.x;
    }
}

TEST_F(UiTest, AChildOfAnotherSizeMovesItsNeighbours) {
    auto& column = Make<ColumnLayout>("Column", {0, 0, 400, 900});
    UiRect &first = Box("First", {0, 0, 400, 100}, column.Object()),
           &second = Box("Second", {0, 0, 400, 100}, column.Object());
    app.Frame(0.02);
    // Nobody asks for a layout here; the change of size alone must bring one in the next frame.
    first.SetHeight(250);
    app.Frame(0.02);
    EXPECT_EQ(FrameOf(first).y, 0);
    EXPECT_EQ(FrameOf(second).y, 250);
}

TEST_F(UiTest, BelowANewParentTheLocalPositionCountsOnlyWhenItIsSet) {
    UiRect& board = Box("Board", {100, 100, 600, 400});
    for (const bool isSet : {true, false}) {
        auto& badge = SceneObject::Make("Badge").Add<UiRect>();
        badge.Object().SetParent(&board.Object(), SceneObject::Keep::LOCAL_TRANSFORM);
        if (isSet) badge.Object().SetLocalPosition(Vec3(0));
        app.Frame(0.02);
        // A local position of zero puts the badge's middle on the board's: 600 / 2 - 50 = 250 and
        // 400 / 2 - 50 = 150. Left unset, its middle stays on the upper left corner, which gives
        // -50 for both.
        EXPECT_EQ(FrameOf(badge), isSet ? (Rect{250, 150, 100, 100}) : (Rect{-50, -50, 100, 100}));
    }
}
