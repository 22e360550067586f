/*
 * Draws the player's current frame across the graphic's rectangle, tinted with the graphic's
 * colour and faded by the context's alpha; without a frame it draws nothing.
 */
#include "platform/video/VideoImage.h"

#include "platform/object/Registration.h"
#include "platform/ui/paint/Painter.h"
#include "platform/video/VideoPlayer.h"

REGISTER(VideoImage)

void VideoImage::Paint(const PaintContext& context) {
    const Picture* frame = _player ? _player->RenderTarget() : nullptr;
    if (!frame) return;
    context.painter.SetGrey(0);
    context.painter.SetTint(_colour.WithAlpha(_colour.a * context.alpha));
    context.painter.DrawLive(*frame, {0, 0, context.size.x, context.size.y});
}
