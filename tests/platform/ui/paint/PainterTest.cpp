/*
 * Draws with a Painter into an offscreen window and checks the pixels that come back. Paint()
 * clears to white, runs one frame of drawing and reads the picture, so a pixel nothing touched
 * stays white. One test looks at chosen pixels for many kinds of drawing, the other compares whole
 * pictures after far more has been drawn than the painter can keep. The display is shared by the
 * tests, while the painter is new for each.
 */
#include "platform/ui/paint/Painter.h"

#include <epoxy/gl.h>
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <functional>

#include "platform/render/Display.h"

namespace {
constexpr int SIZE = 400;
const Colour RED{1, 0, 0, 1}, GREEN{0, 1, 0, 1}, BLUE{0, 0, 1, 1}, BLACK{0, 0, 0, 1};

class PainterTest : public testing::Test {
protected:
    void SetUp() override {
        // Without a display the test is skipped and _painter stays null. TearDown() still runs
        // then and copes with that.
        if (!_display) GTEST_SKIP() << "nothing to draw with";
        _painter = std::make_unique<Painter>();
    }
    void TearDown() override { _painter = nullptr; }

    // Begin() and End() enclose the drawing, and the picture is read after End(). The clearing
    // comes first, for earlier frames went to the same display.
    Picture Paint(const std::function<void(Painter&)>& draw) {
        glClearColor(1, 1, 1, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        _painter->Begin(SIZE, SIZE);
        draw(*_painter);
        _painter->End();
        return _display->Read();
    }

    /// One for all tests, open to the end.
    static inline Display* const _display =
        Display::Open({.width = SIZE, .height = SIZE, .isOffscreen = true}).release();
    std::unique_ptr<Painter> _painter;
};

/// Empty when the pixel has that colour, but for rounding.
std::string Difference(const Picture& picture, int x, int y, const char* wanted) {
    // Four bytes a pixel, row after row from the top. The place is not checked, so it has to be
    // inside the picture.
    const std::uint8_t* p = &picture.pixels[static_cast<std::size_t>(y * picture.width + x) * 4];
    const Colour colour = Colour::FromText(wanted).value();
    // The largest error among red, green and blue; alpha is left out. Half of 255 is no whole
    // number, so a faded colour may come out one step higher or lower.
    const int most =
        std::max({std::abs(p[0] - std::lround(colour.r * 255)), std::abs(p[1] - std::lround(colour.g * 255)),
                  std::abs(p[2] - std::lround(colour.b * 255))});
    return most <= 2 ? "" : fmt::format("#{:02X}{:02X}{:02X} at {}, {}", p[0], p[1], p[2], x, y);
}

int LargestDifference(const Picture& a, const Picture& b) {
    int most = 0;
    // Both pictures must have the same size, as the length of the first is used for both. The
    // bytes become int before the subtraction, so a negative difference does not wrap.
    for (std::size_t i = 0; i < a.pixels.size(); ++i) most = std::max(most, std::abs(a.pixels[i] - b.pixels[i]));
    return most;
}
}  // namespace

TEST_F(PainterTest, DrawsWhereAndHowItIsTold) {
    const Shape square{.rect = {0, 0, 100, 100}, .fill = RED};
    const struct {
        const char* what;
        std::function<void(Painter&)> draw;
        std::vector<std::tuple<int, int, const char*>> pixels;
    } cases[] = {
        {"round corners, an edge inside",
         [&](Painter& p) {
             // Corners of 50 on a square of 100 make a circle. The edge lies within the rectangle:
             // blue at 5, red at 15, blue again in the last row, 99, and nothing at 100.
             p.Draw(Shape{.rect = {0, 0, 100, 100}, .corners = 50, .fill = RED, .outline = 10, .outlineColour = BLUE});
         },
         {{5, 5, "#FFFFFF"}, {50, 5, "#0000FF"}, {50, 15, "#FF0000"}, {50, 99, "#0000FF"}, {50, 100, "#FFFFFF"}}},
        {"corners that are higher than half of it",
         [&](Painter& p) {
             // The two upper corners share a centre at (100, 100) with a radius of 100. (8, 55) is
             // about 102 away from it and stays white; corners cut down to 50 would end above that
             // row and leave it red.
             p.Draw(Shape{.rect = {0, 0, 200, 100}, .corners = {100, 100, 0, 0}, .fill = RED});
         },
         {{30, 70, "#FF0000"}, {8, 55, "#FFFFFF"}, {191, 55, "#FFFFFF"}, {2, 97, "#FF0000"}}},
        {"turned clockwise about its middle",
         [&](Painter& p) {
             // The bar turns about (50, 50) and then runs from the upper left to the lower right,
             // as y goes down.
             p.Draw(Shape{.rect = {0, 40, 100, 20}, .fill = RED, .degrees = 45});
         },
         {{20, 20, "#FF0000"}, {80, 80, "#FF0000"}, {80, 20, "#FFFFFF"}}},
        {"a quarter of a ring from the top",
         [&](Painter& p) {
             // The ring lies between 40 and 50 from its centre. (80, 15) is about 46 away in the
             // upper right quarter; the same distance in other quarters stays white.
             p.Draw(Ring{.centre = {50, 50}, .radius = 50, .thickness = 10, .colour = RED, .share = 0.25f});
         },
         {{80, 15, "#FF0000"}, {20, 15, "#FFFFFF"}, {80, 85, "#FFFFFF"}, {50, 50, "#FFFFFF"}}},
        {"scaled, faded, on a shifted canvas",
         [&](Painter& p) {
             // 200 units on 400 pixels make 2 pixels a unit. The square shrinks to 50 by 25 at
             // (20, 20), and with the shift of 10 it covers pixels 60 to 160 across and 60 to 110
             // down.
             p.SetCanvas(Painter::FlatCanvas({-10, -10, 200, 200}));
             p.SetTransform(Painter::Place({20, 20}, 0, {0.5f, 0.25f}));
             p.SetTint({1, 1, 1, 0.5f});
             p.Draw(square);
         },
         {{59, 60, "#FFFFFF"}, {61, 61, "#FF8080"}, {158, 108, "#FF8080"}, {158, 112, "#FFFFFF"}}},
        {"a clip inside a turned clip",
         [&](Painter& p) {
             // Turned about (100, 0), this clip is a diamond from 29 to 171 across, widest near y
             // = 71.
             p.SetTransform(Painter::Place({100, 0}, 45));
             p.PushClip({0, 0, 100, 100});
             // A clip keeps the transform it was pushed with, so the diamond stays turned. Red
             // shows where it overlaps the straight clip, from x = 100 on.
             p.SetTransform(Mat4(1));
             p.PushClip({100, 0, 200, 200});
             p.Draw(Shape{.rect = {0, 0, 400, 400}, .fill = RED});
             p.PopClip();
             // The straight clip is gone and the diamond still holds: at y = 50 it spans 50 to
             // 150, so 90 is green and 40 is not.
             p.Draw(Shape{.rect = {0, 0, 400, 60}, .fill = GREEN});
             p.PopClip();
             p.Draw(Shape{.rect = {0, 390, 10, 10}, .fill = BLUE});
         },
         {{110, 70, "#FF0000"},
          {90, 70, "#FFFFFF"},
          {160, 70, "#FF0000"},
          {180, 70, "#FFFFFF"},
          {90, 50, "#00FF00"},
          {40, 50, "#FFFFFF"},
          {5, 395, "#0000FF"}}},
        {"a faded icon as one piece",
         [&](Painter& p) {
             // Red lies over black in the upper half. Were each part faded by itself, the black
             // would show through and give about #BF4040 there instead of #FF8080.
             const Icon icon{Vec2(1),
                             {Shape{.rect = {0, 0, 1, 1}, .fill = BLACK}, Shape{.rect = {0, 0, 1, 0.5f}, .fill = RED}}};
             p.Draw(icon, {0, 0, 100, 100}, {.tint = {1, 1, 1, 0.5f}});
         },
         {{50, 25, "#FF8080"}, {50, 75, "#808080"}, {50, 105, "#FFFFFF"}}},
        {"an undiscovered icon",
         [&](Painter& p) {
             // A full mask replaces the icon's own colours with the mask colour and keeps its
             // outline.
             p.Draw(Icons::Find("money"), {0, 0, 140, 94}, {.mask = 1, .maskColour = BLACK});
         },
         {{70, 47, "#000000"}, {10, 47, "#000000"}, {70, 97, "#FFFFFF"}}},
    };
    for (const auto& [what, draw, pixels] : cases) {
        const Picture picture = Paint(draw);
        for (const auto& [x, y, colour] : pixels) {
            EXPECT_EQ(Difference(picture, x, y, colour), "") << what << ", wanted " << colour;
        }
    }
}

TEST_F(PainterTest, ShowsTheSameHoweverMuchWasDrawnBefore) {
    const auto page = [](Painter& p) {
        // White over everything makes the page independent of what was drawn before it in the same
        // frame.
        p.Draw(Shape{.rect = {0, 0, SIZE, SIZE}, .fill = Colour{1, 1, 1, 1}});
        for (int i = 0; i < 300; ++i) {
            const Vec2 at{static_cast<float>(i % 20) * 20, static_cast<float>(i / 20) * 20};
            // 20 tiles in a row and 15 rows, each with a rounded clip of its own that cuts a
            // wider, two-coloured shape.
            p.PushClip({at.x, at.y, 18, 18}, 6);
            p.Draw(Shape{.rect = {at.x - 5, at.y, 30, 30}, .fill = {RED, BLUE}});
            p.PopClip();
        }
        p.Draw(TextLayout("Zażółć 木曜日 🍔 <sprite=0>", {.size = 30, .outline = 3, .outlineColour = GREEN}), {10, 310});
        p.Draw(Icons::Find("cloche"), {20, 350, 60, 40}, {.tint = {1, 1, 1, 0.5f}});
        p.Draw(Icons::Find("TABLE_ROYAL"), {120, 350, 45, 45}, {.mask = 1});
    };
    const Picture wanted = Paint(page);
    // More letters, pictures and icons than the painter can keep.
    const Picture made = Paint([&](Painter& p) {
        for (int i = 0; i < 120; ++i) {
            // A new size in each round, from 200 to about 307, so that letters and icons are
            // needed afresh.
            const float size = 200 + static_cast<float>(i) * 0.9f;
            p.Draw(TextLayout("木曜日", {.size = size}), {-20, 0});
            p.Draw(Icons::Find("BURGER"), {0, 0, size, size});
            p.Draw(Icons::Find("TABLE_ROYAL"), {0, 0, size, size}, {.mask = 0.5f});
            // Its letters and icons are used once here, with 59 more sizes to follow before the
            // page is drawn again. What it paints now is covered later.
            if (i == 60) page(p);
        }
        page(p);
    });
    // LastFrame() tells of the latest Paint(), so this has to come before the next one.
    EXPECT_GT(_painter->LastFrame().drawCalls, 3) << "it all fitted, so this shows nothing";
    EXPECT_LE(LargestDifference(made, wanted), 2);
    // The crowded frame must leave nothing behind: the page alone looks the same again and is back
    // to few draw calls.
    EXPECT_LE(LargestDifference(Paint(page), wanted), 2);
    EXPECT_LE(_painter->LastFrame().drawCalls, 2);
}
