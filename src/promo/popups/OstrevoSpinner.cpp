#include "promo/popups/OstrevoSpinner.h"

#include <cmath>

#include "platform/frame/Clock.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/ColourGradient.h"
#include "platform/ui/Image.h"

namespace KorvaneOstrevoSDK {

void OstrevoSpinner::Advance(Image& spinner, const ColourGradient& gradient, float spinRate, float colourChangeRate) {
    _accumulatedSpin += spinRate * Clock::Delta();
    spinner.Object().SetLocalEuler({0, 0, -_accumulatedSpin});
    _accumulatedSpinnerColour += colourChangeRate * Clock::Delta();
    // The distance to the nearest even number rises from 0 to 1 and falls back.
    spinner.SetColour(gradient.At(std::abs(std::remainder(_accumulatedSpinnerColour, 2.0f))));
}

}  // namespace KorvaneOstrevoSDK
