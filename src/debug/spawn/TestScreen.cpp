/*
 * Writes the count of figures in every update, and the frame rate at most every 0.2 seconds.
 */
#include "debug/spawn/TestScreen.h"

#include <fmt/format.h>

#include <utility>

#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"

REGISTER(TestScreen)

void TestScreen::OnUpdate() {
    Component::OnUpdate();
    _unitCount->SetText(fmt::format("{0} Units", *_units));
    _freshTimer -= Clock::Delta();
    if (!App::Current().IsFrameDrawn()) return;
    // Taken at every drawn picture, even when no text is due, so that it spans a single picture:
    // 0.02 seconds give 50 FPS.
    const double passed = Clock::RealTime() - std::exchange(_lastPictureTime, Clock::RealTime());
    if (_freshTimer > 0) return;
    avgFrameRate = SaturatingCast<int>(1 / passed);
    _fpsCount->SetText(fmt::format("{} FPS", avgFrameRate));
    _freshTimer = REFRESH_SECONDS;
}
