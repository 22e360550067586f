#include "debug/draw/FrameRateTracker.h"

#include "platform/frame/App.h"
#include "platform/frame/Clock.h"

namespace TovixEngine {

void FrameRateTracker::Reset() {
    _currentFps = 0;
    BeginPeriod();
}

void FrameRateTracker::Update() {
    if (App::Current().IsFrameDrawn()) ++_frameCounter;
    if (static_cast<float>(Clock::RealTime()) <= _nextMeasureTime) return;
    _currentFps = static_cast<float>(_frameCounter) / _measurePeriod;
    BeginPeriod();
}

void FrameRateTracker::BeginPeriod() {
    _frameCounter = 0;
    _nextMeasureTime = static_cast<float>(Clock::RealTime()) + _measurePeriod;
}

}  // namespace TovixEngine
