#pragma once

class Image;
struct ColourGradient;

namespace KorvaneOstrevoSDK {

/// Turns a popup's waiting sign, and takes its colour to and fro through a gradient.
class OstrevoSpinner {
public:
    /// By one frame. The rates are degrees clockwise, and lengths of the gradient, in a second.
    void Advance(Image& spinner, const ColourGradient& gradient, float spinRate, float colourChangeRate);

private:
    float _accumulatedSpin = 0;
    float _accumulatedSpinnerColour = 0;
};

}  // namespace KorvaneOstrevoSDK
