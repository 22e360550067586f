#include <epoxy/gl.h>

#include "platform/object/Registration.h"
#include "platform/render/Display.h"
#include "platform/scene/Resources.h"
#include "platform/ui/Button.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Interface.h"
#include "platform/ui/Mask.h"
#include "platform/ui/Slider.h"
#include "platform/ui/paint/Painter.h"
#include "tests/platform/ui/UiTest.h"

/// Looks at what is painted.
class LookTest : public UiTest {
protected:
    void SetUp() override {
        display = Display::Open({.width = 270, .height = 480, .isOffscreen = true});
        if (!display) GTEST_SKIP() << "nothing can be drawn here";
        painter = std::make_unique<Painter>();
    }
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

    std::unique_ptr<Display> display;
    std::unique_ptr<Painter> painter;
    Picture picture;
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
    EXPECT_EQ(At({450, 300}), 0u) << "outside the mask";

    green.Object().SetSiblingIndex(0);
    group.SetAlpha(0.5f);
    Paint();
    EXPECT_NEAR(At({250, 300}) >> 16, 0x80, 2);
    EXPECT_GT(At({350, 300}) >> 16, 0x70u) << "red lies above now";
    EXPECT_EQ(At({350, 100}) >> 16, 0u);

    // Lifted by a canvas of its own, it still fades with its group.
    green.Object().Add<Canvas>().SetSorting(true);
    Paint();
    EXPECT_NEAR(At({350, 100}) >> 8, 0x80, 2);
    EXPECT_NEAR(At({350, 300}) >> 8 & 255, 0x80, 2);
}

TEST_F(LookTest, TemplateFromAFileIsAliveAndVisible) {
    Resources::AddFolder(SOURCE_FOLDER "/tests/platform/ui/data");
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
    EXPECT_NE(At({700, 860}), before);
}
