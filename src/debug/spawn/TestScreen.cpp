#include "debug/spawn/TestScreen.h"

#include <fmt/format.h>

#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"

REGISTER(TestScreen)

void TestScreen::OnUpdate() {
    Component::OnUpdate();
    _unitCount->SetText(fmt::format("{0} Units", *_units));
    _freshTimer -= Clock::Delta();
    if (_freshTimer > 0) return;
    if (Clock::UnscaledDelta() > 0) avgFrameRate = SaturatingCast<int>(1 / Clock::UnscaledDelta());
    _fpsCount->SetText(fmt::format("{} FPS", avgFrameRate));
    _freshTimer = REFRESH_SECONDS;
}
