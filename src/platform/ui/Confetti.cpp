/*
 * Paints a burst as a function of the time since it was switched on. No bit is stored: OnEnable
 * notes the moment, and Paint works out every place anew from a fixed random sequence.
 */
#include "platform/ui/Confetti.h"

#include "platform/base/Ease.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/paint/Painter.h"

REGISTER(Confetti)

void Confetti::OnEnable() {
    Graphic::OnEnable();
    _begun = Clock::Time();
}

void Confetti::Paint(const PaintContext& context) {
    const float share = static_cast<float>(Clock::Time() - _begun) / glm::max(_seconds, 0.01f);
    if (share >= 1) return;
    constexpr Colour COLOURS[] = {Colour::Hex(0xFF8F73), Colour::Hex(0xFFC538), Colour::Hex(0x85D253),
                                  Colour::Hex(0x93D2F7), Colour::Hex(0xAE92F7), Colour::Hex(0xFFFFFF)};
    constexpr float FALL = 260, FADES_FROM = 0.75f;
    // Full until three quarters of the time have passed, then down to nothing: at 0.875 it is one
    // half.
    const float alpha = glm::min(1.0f, (1 - share) / (1 - FADES_FROM));
    context.painter.SetTint(_colour * Colour{1, 1, 1, context.alpha * alpha});
    RandomGenerator chance(1);  // the same bits in every frame
    const auto next = [&] { return static_cast<float>(chance.Fraction()); };
    for (int i = 0; i < _bits; ++i) {
        // The root spreads the bits over the disc instead of crowding them in the middle.
        const float angle = next() * glm::two_pi<float>(), reach = 0.25f + 0.75f * std::sqrt(next()),
                    turn = next() * 360, spin = next() * 720 - 360;
        const Vec2 way = Vec2(std::cos(angle), std::sin(angle)) * reach * context.size * 0.6f;
        // Quick at first and then slower outwards, while the fall grows with the square of the
        // time.
        const Vec2 middle = context.size / 2.0f + way * Eased(Ease::OUT_CIRCLE, share) + Vec2(0, FALL * share * share);
        const Vec2 half = i % 3 == 0 ? Vec2(8) : Vec2(10, 18);
        context.painter.Draw(Shape{.rect = {middle.x - half.x, middle.y - half.y, 2 * half.x, 2 * half.y},
                                   .corners = half.x,
                                   .fill = COLOURS[i % 6],
                                   .degrees = turn + spin * share});
    }
}
