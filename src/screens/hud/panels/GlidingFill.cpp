#include "screens/hud/panels/GlidingFill.h"

#include <cmath>

#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/Slider.h"

REGISTER(GlidingFill)

void GlidingFill::OnEnable() {
    Component::OnEnable();
    _hasAppeared = false;
}

void GlidingFill::OnLateUpdate() {
    Component::OnLateUpdate();
    // All but a fiftieth of the way in a quarter of a second.
    constexpr float RATE = 16;
    const float step = _hasAppeared ? 1 - std::exp(-RATE * Clock::Delta()) : 1;
    const float share = _slider->Share();
    _fill->SetFillAmount(share == 0 ? 0 : glm::mix(_fill->FillAmount(), share, step));
    _hasAppeared = true;
}
