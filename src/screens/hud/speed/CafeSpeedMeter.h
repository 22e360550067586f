#pragma once

#include <vector>

#include "platform/ui/Sprite.h"
#include "screens/hud/speed/SpeedGaugeWidget.h"

class Canvas;
class Image;
class SceneObject;

/// The speed gauge as a dial, for when taps anywhere on the café charge it.
class CafeSpeedMeter final : public SpeedGaugeWidget {
public:
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    /// Degrees from empty to full.
    static constexpr float MAX_GAUGE_ANGLE = 240;
    static constexpr float SEGMENT_FOCUSED_SCALE_MULITPLIER = 1.1f;
    static constexpr int SEGMENT_ORDER = 1, FOCUSED_SEGMENT_ORDER = 2;

    void TurnNeedle(float share);
    void Refresh();
    void OnTapAnywhere();

    Ref<SceneObject> _gaugePivot;
    Ref<RichText> _currentSpeedText;
    Ref<Image> _centerBg;
    /// By level.
    std::vector<Sprite> _centerSprites;
    /// The first is that of level 1.
    std::vector<Ref<Canvas>> _segmentCanvas;

    FIELDS(SpeedGaugeWidget, _gaugePivot, _currentSpeedText, _centerBg, _centerSprites, _segmentCanvas)
};
