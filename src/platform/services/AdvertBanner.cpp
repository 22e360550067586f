/*
 * Paints a labelled strip at the top or bottom of the screen. Show and Hide just change the shared
 * strip, and Paint draws from it when called; a height of 0 means there is nothing to draw.
 */
#include "platform/services/AdvertBanner.h"

#include "platform/input/Screen.h"
#include "platform/services/PageTexts.h"
#include "platform/ui/paint/Painter.h"

namespace {
constexpr float BANNER_WIDTH = 1080;

struct Strip {
    float height = 0;  // 0: none
    AdvertBannerPosition position = AdvertBannerPosition::BOTTOM;
    TextLayout words;
};
PerRun<Strip> strip;
}  // namespace

void AdvertBanner::Show(AdvertBannerSize size, AdvertBannerPosition position) {
    // Indexed by AdvertBannerSize, so the order must match the enum: LARGE gives 270.
    constexpr float HEIGHTS[] = {150, 270, 750, 150};
    strip->height = HEIGHTS[static_cast<int>(size)];
    strip->position = position;
}

void AdvertBanner::Hide() { strip->height = 0; }

void AdvertBanner::Paint(Painter& painter) {
    if (strip->height == 0) return;
    const Vec2 pixels = glm::max(Screen::Size(), Vec2(1));
    // The canvas is 1080 wide on any screen. 540 by 1200 pixels make it 2400 high, and a strip of
    // 150 at the bottom starts at 2250.
    const float bottom = BANNER_WIDTH * pixels.y / pixels.x;
    const Rect rect{0, strip->position == AdvertBannerPosition::TOP ? 0 : bottom - strip->height, BANNER_WIDTH,
                    strip->height};
    painter.SetCanvas(Painter::FlatCanvas({0, 0, BANNER_WIDTH, bottom}));
    painter.SetTint({});
    painter.SetGrey(0);
    painter.Draw(Shape{.rect = rect, .fill = {Colour::Hex(0xE6DCCE), Colour::Hex(0xDACEBF)}});
    strip->words.Set(PageTexts::Get("PAGE_BANNER"), {.size = 40, .colour = Colour::Hex(0x5F4B3F)},
                     {rect.width, rect.height, TextFit::LABEL, TextBox::Align::MIDDLE, TextBox::Align::MIDDLE});
    painter.Draw(strip->words, {rect.x, rect.y});
}
