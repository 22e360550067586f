/*
 * Draws the sprite with its fill, material and press, and then a gleam over it if the material
 * asks for one.
 */
#include "platform/ui/Image.h"

#include <cmath>

#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/paint/Painter.h"

REGISTER(Image)

void Image::Paint(const PaintContext& context) {
    if (!_sprite || _colour.a <= 0) return;
    // Up to 4 percent darker when fully pressed. The clamp matters because the press amount dips
    // below 0 while a control springs back.
    const float shade = 1 - 0.04f * glm::clamp(context.press, 0.0f, 1.0f);
    _sprite.Draw(context.painter, context.size,
                 {.tint = _colour * Colour{shade, shade, shade, context.alpha},
                  .grey = _material.grey,
                  .mask = _material.mask,
                  .press = context.press,
                  .keepsAspect = _keepsAspect,
                  .way = static_cast<Sprite::Way>(_filling),
                  .share = _fillAmount});
    if (_material.glimmer > 0) PaintGlimmer(context);
}

void Image::PaintGlimmer(const PaintContext& context) const {
    constexpr float SECONDS = 0.7f, WIDTH = 60, DEGREES = 20;
    // The gleam follows the common clock, so images with equal periods gleam together. With a
    // period of 3 it runs for 0.7 seconds and rests for 2.3.
    const auto passed =
        static_cast<float>(std::fmod(Clock::UnscaledTime(), static_cast<double>(glm::max(_material.glimmer, SECONDS))));
    if (passed >= SECONDS) return;
    const float way = context.size.x + context.size.y + 2 * WIDTH;
    // Starts and ends outside the picture, with room for the tilt: at 200 by 100 the bar's middle
    // goes from -110 to 310.
    const float x = way * passed / SECONDS - WIDTH - context.size.y / 2;
    context.painter.PushClip(_sprite.Face(context.size, context.press), _sprite.Radius());
    context.painter.SetTint({1, 1, 1, context.alpha});
    context.painter.Draw(Shape{.rect = {x - WIDTH / 2, -context.size.y / 2, WIDTH, context.size.y * 2},
                               .fill = Colour{1, 1, 1, 0.25f},
                               .degrees = DEGREES});
    context.painter.PopClip();
}
