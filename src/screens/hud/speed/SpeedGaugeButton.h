#pragma once

#include <vector>

#include "platform/ui/Sprite.h"
#include "screens/hud/speed/SpeedGaugeWidget.h"

class Image;
class SceneObject;
class Slider;

/// The speed gauge as a button with a bar. Every press charges it with a second.
class SpeedGaugeButton final : public SpeedGaugeWidget {
public:
    void BtnOnPress();

    void OnEnable() override;
    void OnUpdate() override;

private:
    static constexpr float SECONDS_PER_PRESS = 1;

    void Refresh();

    Ref<Slider> _progressSlider;
    Ref<Image> _markerImage;
    Ref<RichText> _makerText, _timeRemainingText;
    // By level.
    std::vector<Ref<SceneObject>> _gaugeBgs;
    std::vector<Sprite> _markerSprites;

    FIELDS(SpeedGaugeWidget, _progressSlider, _markerImage, _makerText, _timeRemainingText, _gaugeBgs, _markerSprites)
    HANDLERS(BtnOnPress)
};
