#pragma once

#include "platform/ui/Graphic.h"

class VideoPlayer;

/// Shows a video player's present frame, stretched over the whole rectangle.
class VideoImage final : public Graphic {
public:
    void Paint(const PaintContext& context) override;

private:
    Ref<VideoPlayer> _player;

    FIELDS(Graphic, _player)
};
