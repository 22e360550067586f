#include "ui/input/SimulateButtonPress.h"

#include <memory>

#include "core/helpers/RectExtensions.h"
#include "platform/base/Log.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "ui/input/OverridableInput.h"

void SimulateButtonPress::SimulateButtonPressSuccess(Button& button) { button.Click(); }

void SimulateButtonPress::SimulateButtonPressAttempt(Button& button) {
    const Ref<TovixEngine::OverridableInput> input = TovixEngine::OverridableInput::_pInstance();
    if (!input) return Log::Error("[SimulateButtonPress] Cannot simulate button press without OverridableInput");

    const Rect place = Extensions::GetScreenSpaceRect(UiRect::Of(button.Object()), true);
    const Vec2 middle(place.x + place.width / 2, place.y + place.height / 2);
    input->_pGetTouchCountOverride([] { return 1; });
    input->_pGetTouchOverride([input, middle, calls = std::make_shared<int>(0)](int) {
        const bool isLifted = (*calls)++ > 0;
        if (isLifted) {
            input->_pGetTouchCountOverride(nullptr);
            input->_pGetTouchOverride(nullptr);
        }
        return Touch{.id = 1,
                     .phase = isLifted ? Touch::Phase::ENDED : Touch::Phase::BEGAN,
                     .position = middle,
                     .start = middle};
    });
}
