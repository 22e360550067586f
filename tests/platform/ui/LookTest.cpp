/*
 * Paints the interface into an offscreen picture and reads single pixels back to see what lies on
 * top, what is cut off and how colours mix. The picture has 270x480 pixels for a canvas of
 * 1080x1920 units, so one pixel stands for four units. A test changes objects, calls Paint and
 * asks At for a colour. Paint runs no frame of the app, so whatever needs one has to run it first.
 * Where nothing can be drawn, the tests are skipped.
 */
#include <epoxy/gl.h>

#include "platform/object/Registration.h"
#include "platform/render/Display.h"
#include "platform/scene/Resources.h"
#include "platform/ui/Button.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Gui.h"
#include "platform/ui/Interface.h"
#include "platform/ui/Mask.h"
#include "platform/ui/Slider.h"
#include "platform/ui/UiParticles.h"
#include "platform/ui/paint/Painter.h"
#include "platform/world/Camera.h"
#include "platform/world/ModelRenderer.h"
#include "platform/world/WorldView.h"
#include "tests/platform/ui/UiTest.h"

namespace {
/// A panel as those who make the game write them.
class Panel final : public Component {
public:
    int pressed = 0;
    bool isEnabled = true;
    std::string name = "Ana";
    Vec2 scrolled{0};

    void OnGui() override {
        Gui::SetEnabled(isEnabled);
        // Adds 1 for a press and 0 otherwise. The markup in the label is to appear as plain text.
        pressed += Gui::Button({100, 100, 200, 100}, "<b>", {.background = {0, 0, 1, 1}, .isRich = false});
        name = Gui::TextField({100, 300, 400, 80}, name);
        scrolled = Gui::BeginList({100, 500, 400, 200}, scrolled, {400, 600});
        // Counts by ten, so that one number tells both buttons apart. It fills 400 to 600 of the
        // content and is out of sight until the list, 200 high, has been scrolled.
        pressed += 10 * Gui::Button({0, 400, 400, 200}, "last");
        Gui::End();
        Gui::End();  // one too many is harmless
    }
    FIELDS(Component)
};
REGISTER(Panel)
}  // namespace

/// Looks at what is painted.
class LookTest : public UiTest {
protected:
    void SetUp() override {
        // The display comes first, because the painter needs its graphics context.
        display = Display::Open({.width = 270, .height = 480, .isOffscreen = true});
        if (!display) GTEST_SKIP() << "nothing can be drawn here";
        painter = std::make_unique<Painter>();
    }
    // Clears to black first, so a place where nothing was painted reads as 0.
    void Paint() {
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        painter->Begin(270, 480);
        Interface::Paint(*painter);
        painter->End();
        picture = display->Read();
    }
    /// 0xRRGGBB, at a place in canvas units.
    unsigned At(Vec2 place) const {
        // Rows run from the top with four bytes per pixel, the fourth of which is left out. The
        // place {250, 300} is column 62 of row 75, byte (75 * 270 + 62) * 4 = 81248.
        const std::uint8_t* pixel = &picture.pixels[static_cast<std::size_t>(
            (static_cast<int>(place.y) / 4 * 270 + static_cast<int>(place.x) / 4) * 4)];
        return static_cast<unsigned>(pixel[0]) << 16 | static_cast<unsigned>(pixel[1]) << 8 | pixel[2];
    }
    Image& Plain(const char* name, Rect frame, Colour colour, SceneObject& parent) {
        auto& image = Make<Image>(name, frame, parent);
        image.SetSprite(white);
        image.SetColour(colour);
        return image;
    }

    // Declared before the painter and so destroyed after it, while the painter may still need the
    // context.
    std::unique_ptr<Display> display;
    std::unique_ptr<Painter> painter;
    Picture picture;
    // Plain white, so that an image shows exactly the colour it is given.
    Sprite white = [] {
        struct Reader final : FieldReader {
            void Want(WantedReference) override {}
            void Want(std::string, BoundHandler&) override {}
            void Problem(std::string_view) override {}
        } reader;
        Sprite sprite;
        ValueTypeOf<Sprite>().Read(&sprite, Json::Parse(R"({"fill": "#FFFFFF"})"), reader);
        return sprite;
    }();
};

TEST_F(LookTest, PaintsInOrderCutAndFaded) {
    auto& view = Make<Mask>("View", {0, 0, 400, 400});
    auto& group = view.Object().Add<CanvasGroup>();
    Plain("Red", {200, 200, 400, 400}, {1, 0, 0, 1}, view.Object());
    auto& green = Plain("Green", {300, 0, 100, 400}, {0, 1, 0, 1}, view.Object());
    Paint();
    EXPECT_EQ(At({250, 300}), 0xFF0000u);
    EXPECT_EQ(At({350, 300}), 0x00FF00u);
    // Red reaches from 200 to 600, but the mask ends at 400.
    EXPECT_EQ(At({450, 300}), 0u) << "outside the mask";

    green.Object().SetSiblingIndex(0);
    group.SetAlpha(0.5f);
    Paint();
    // Half of 0xFF over black, with some room for rounding.
    EXPECT_NEAR(At({250, 300}) >> 16, 0x80, 2);
    EXPECT_GT(At({350, 300}) >> 16, 0x70u) << "red lies above now";
    // Red begins at y = 200, so only green is seen here.
    EXPECT_EQ(At({350, 100}) >> 16, 0u);

    // Lifted by a canvas of its own, it still fades with its group.
    green.Object().Add<Canvas>().SetSorting(true);
    Paint();
    EXPECT_NEAR(At({350, 100}) >> 8, 0x80, 2);
    // The shift comes before the mask, which picks out the green byte. Green lies above red again.
    EXPECT_NEAR(At({350, 300}) >> 8 & 255, 0x80, 2);
}

TEST_F(LookTest, KeepsItsFormInAWindowThatGrowsWhileNoFrameRuns) {
    Plain("Square", {0, 0, 400, 400}, {1, 0, 0, 1}, canvas->Object());
    app.Frame(0.02);
    Paint();
    EXPECT_EQ(At({300, 200}), 0xFF0000u);
    Screen::Set({2160, 1920});
    Paint();
    EXPECT_EQ(At({150, 200}), 0xFF0000u);
    // The canvas is now 2160 units wide, so a pixel stands for eight units across. The place 300
    // reads column 75, unit 600, beyond the square's 400; the place 150 reads column 37, unit 296,
    // still inside.
    EXPECT_EQ(At({300, 200}), 0u) << "twice as many units lie side by side in the picture";
}

TEST_F(LookTest, ShowsPicturesFromOutside) {
    // Red above a blue that half shows through.
    auto photo = std::make_shared<Picture>(Picture{100, 100, {}});
    for (int y = 0; y < 100; ++y) {
        for (int x = 0; x < 100; ++x) {
            const bool isUpper = y < 50;
            photo->pixels.insert(photo->pixels.end(),
                                 {std::uint8_t(isUpper ? 255 : 0), 0, std::uint8_t(isUpper ? 0 : 255),
                                  std::uint8_t(isUpper ? 255 : 128)});
        }
    }
    auto& image = Make<Image>("Photo", {0, 0, 800, 400});
    image.SetSprite(Sprite::Of(photo));
    Paint();
    EXPECT_EQ(At({400, 100}), 0xFF0000u);
    // Blue with an alpha of 128 over black.
    EXPECT_NEAR(At({400, 300}), 0x80, 2);
    // The square picture takes 400x400 in the middle of 800x400, from x = 200 to 600.
    EXPECT_EQ(At({100, 100}), 0u) << "it keeps its form";
    image.SetKeepsAspect(false);
    image.SetAlpha(0.5f);
    Paint();
    EXPECT_NEAR(At({100, 100}) >> 16, 0x80, 2);
    // Without a picture there is an empty sprite.
    EXPECT_FALSE(Sprite::Of(nullptr));
}

TEST_F(LookTest, PanelsForDevelopersLieOverEverything) {
    auto& below = Make<Button>("Below", {0, 0, 1080, 1920});
    int clicksBelow = 0;
    below._onClick.Add(below, [&clicksBelow] { ++clicksBelow; });
    Panel& panel = SceneObject::Make("Panel").Add<Panel>();
    app.Frame(0.02);

    Tap({200, 150});
    EXPECT_EQ(panel.pressed, 1);
    // Before scrolling, this is 150 in the content, above the button at 400.
    Tap({150, 650});  // what has not been scrolled there yet
    EXPECT_EQ(panel.pressed, 1);
    Drag({150, 680}, {150, 180});
    // The drag covers 500 units, but the list stops at 600 - 200 = 400.
    EXPECT_EQ(panel.scrolled.y, 400);
    EXPECT_EQ(panel.pressed, 1) << "a drag is no press";
    Tap({150, 650});
    // The same tap now meets 150 + 400 = 550 in the content, inside the button.
    EXPECT_EQ(panel.pressed, 11);
    EXPECT_EQ(clicksBelow, 0) << "a press went through";

    // Gives the text field the focus, which the typed text needs.
    Tap({200, 340});
    Input::Feed({.kind = DisplayEvent::Kind::TEXT, .text = "é"});
    app.Frame(0.02);
    EXPECT_EQ(panel.name, "Anaé");
    // Has to take away the whole character, which is more than one byte long.
    Input::Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = "Backspace"});
    app.Frame(0.02);
    EXPECT_EQ(panel.name, "Ana");

    Paint();
    EXPECT_EQ(At({110, 180}), 0x0000FFu);
    panel.isEnabled = false;
    // A disabled button counts nothing but still covers what is below; otherwise the last count
    // would be 2.
    Tap({200, 150});
    EXPECT_EQ(panel.pressed, 11);
    panel.Object().SetActive(false);
    app.Frame(0.02);
    Tap({200, 150});
    EXPECT_EQ(clicksBelow, 1);
}

TEST_F(LookTest, TemplateFromAFileIsAliveAndVisible) {
    Resources::AddFolder("tests/platform/ui/data");
    SceneObject& offer = SceneObject::Copy(*Resources::Template("offer"), &canvas->Object());
    app.RunFor(0.1);
    Paint();
    EXPECT_EQ(At({100, 480}), 0xFFF9EEu) << "the board's upper left";
    const UiRect& card = *UiRect::Find(*offer.Find("Board/List/Content/Card"));
    EXPECT_EQ(FrameOf(card), Rect(24, 12, 832, 150));

    const Ref<Slider> bar = offer.GetBelow<Slider>();
    const unsigned before = At({700, 860});
    Tap({540, 1300});
    EXPECT_EQ(bar->Value(), 1) << "the button's handler was bound in the file";
    Paint();
    // The bar must also look different, not only hold another value.
    EXPECT_NE(At({700, 860}), before);
}

TEST_F(LookTest, WhoeverPassesBeforeACardInTheWorldCoversIt) {
    Resources::AddFolder("tests/platform/ui/data");
    // Makes the window as large as the picture, so the world and the interface cover the same
    // pixels.
    Screen::Set({270, 480});
    WorldView::Open({.cacheFolder = {}});
    Camera& camera = SceneObject::Make("Camera").Add<Camera>();
    camera.Object().SetPosition({0, 0.2f, -5});
    Interface::SetWorldView(camera.View());
    SceneObject::Copy(*Resources::Template("card-in-world"));
    SceneObject& passer = SceneObject::Make("Passer");
    passer.Add<ModelRenderer>().SetModel("money-bag");
    for (const bool isBefore : {true, false}) {
        // The camera stands at z = -5, so -1 is on its side of the card and 1 is behind it.
        passer.SetPosition({0, 0, isBefore ? -1 : 1});
        app.Frame(0.02);
        WorldView::Draw();
        // The world is drawn first, because its depth decides which parts of the card are covered.
        painter->Begin(270, 480, WorldView::DepthTexture());
        Interface::Paint(*painter);
        painter->End();
        picture = display->Read();
        EXPECT_EQ(At({540, 960}) == 0xFF0000u, !isBefore);
        EXPECT_EQ(At({400, 960}), 0xFF0000u) << "beside the passer";
    }
    WorldView::Close();
}

TEST_F(LookTest, ParticlesAreSeenOnACanvas) {
    Resources::AddFolder("tests/platform/ui/data");
    SceneObject::Copy(*Resources::Template("glint"), &canvas->Object());
    app.RunFor(0.2);
    Paint();
    EXPECT_EQ(At({600, 500}), 0xFF0000u);
    EXPECT_EQ(At({640, 500}), 0u);
    // Long enough for the particles to be gone, which leaves the place black.
    app.RunFor(1);
    Paint();
    EXPECT_EQ(At({600, 500}), 0u);
}
