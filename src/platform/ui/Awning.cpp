/*
 * Paints the cloth as stripes counted from the middle: place 0 is the centre, negative places lie
 * to the left. The number and width of stripes are settled first, two small functions then give
 * each stripe's shape, and two passes draw the shadows and the cloth.
 */
#include "platform/ui/Awning.h"

#include <cmath>

#include "platform/base/Ease.h"
#include "platform/base/PerRun.h"
#include "platform/object/Registration.h"
#include "platform/ui/paint/Painter.h"

REGISTER(Awning)

namespace {
struct StripeColours {
    Colour top = Colour::Hex(0xEE5B48), bottom = Colour::Hex(0xD63F32);
};
PerRun<StripeColours> colours;
constexpr Colour WHITE_TOP = Colour::Hex(0xFFFAF0), WHITE_BOTTOM = Colour::Hex(0xF2E0C4),
                 SHADOW = Colour::Hex(0x3E2217, 0.2f);
constexpr float HOLDS_TO = 0.4f, STRIPE_WIDTH = 90;
}  // namespace

void Awning::SetStripeColours(Colour top, Colour bottom) { *colours = {top, bottom}; }

void Awning::Paint(const PaintContext& context) {
    // 11 stripes give 5 to each side. As 5 is odd, the middle is white and the outermost are
    // coloured. An even number loses one: 10 are painted as 9.
    int toEachSide = (_stripes - 1) / 2;
    float width = context.size.x / static_cast<float>(2 * toEachSide + 1);
    bool isMiddleColoured = toEachSide % 2 == 0;
    if (_stripes <= 0) {
        // Rounded up so that no edge stays bare: a width of 500 needs 3 to each side, 7 stripes or
        // 630 units, which stand out by 65 at both ends.
        toEachSide = static_cast<int>(std::ceil((context.size.x / STRIPE_WIDTH - 1) / 2));
        width = STRIPE_WIDTH;
        isMiddleColoured = true;
    }
    // Each stripe takes this part of the whole time, and begins a little after the one nearer to the middle.
    constexpr float PART = 0.6f;
    // With 5 to each side the middle runs from 0 to 0.6 and the outermost from 0.4 to 1, so all
    // are down at 1. A single stripe has no wait, which also avoids dividing by zero.
    const auto height = [&](int place) {
        const float wait =
            toEachSide > 0 ? (1 - PART) * static_cast<float>(std::abs(place)) / static_cast<float>(toEachSide) : 0;
        return context.size.y * Eased(Ease::OUT, glm::clamp((_unrolled - wait) / PART, 0.0f, 1.0f));
    };
    const auto stripe = [&](int place, float wider) {
        const float middle = context.size.x / 2 + static_cast<float>(place) * width;
        return Shape{.rect = {middle - width / 2 - wider, 0, width + 2 * wider, height(place)}, .corners = width / 2};
    };
    Painter& painter = context.painter;
    painter.SetTint(_colour * Colour{1, 1, 1, context.alpha});
    // All shadows first: none falls on another stripe.
    for (int place = -toEachSide; place <= toEachSide; ++place) {
        Shape shadow = stripe(place, 0);
        shadow.shadowOffset = {0, 10};
        shadow.shadowBlur = 12;
        shadow.shadowColour = SHADOW;
        painter.Draw(shadow);
    }
    for (int place = -toEachSide; place <= toEachSide; ++place) {
        const bool isColoured = (place % 2 == 0) == isMiddleColoured;
        // Half a unit more on both sides makes neighbours overlap, so that no gap shows between
        // them.
        Shape cloth = stripe(place, 0.5f);
        cloth.fill =
            isColoured ? Fill(colours->top, colours->bottom, HOLDS_TO) : Fill(WHITE_TOP, WHITE_BOTTOM, HOLDS_TO);
        painter.Draw(cloth);
    }
}
