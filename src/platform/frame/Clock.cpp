/*
 * Keeps the times of the run and moves them on only when App says so. Real time moves by itself,
 * while BeginFrame moves the scaled and unscaled clocks and the frame count together.
 */
#include "platform/frame/Clock.h"

#include <algorithm>

#include "platform/base/PerRun.h"

namespace {
struct State {
    float scale = 1;
    float delta = 0;
    float unscaledDelta = 0;
    double time = 0;
    double unscaledTime = 0;
    double realTime = 0;
    long long frame = 0;
};
PerRun<State> state;
}  // namespace

float Clock::Delta() { return state->delta; }
float Clock::UnscaledDelta() { return state->unscaledDelta; }
double Clock::Time() { return state->time; }
double Clock::UnscaledTime() { return state->unscaledTime; }
double Clock::RealTime() { return state->realTime; }
long long Clock::Frame() { return state->frame; }
float Clock::Scale() { return state->scale; }
void Clock::SetScale(float scale) { state->scale = std::max(scale, 0.0f); }

// The minimum makes real time grow even for a frame of zero seconds.
void Clock::PassRealTime(double seconds) { state->realTime += std::max(seconds, 1e-6); }

void Clock::BeginFrame(double seconds) {
    State& now = *state;
    // A frame of 2.5 seconds counts as 0.1; at scale 0.5 the delta is then 0.05.
    now.unscaledDelta = static_cast<float>(std::clamp(seconds, 0.0, static_cast<double>(MAX_FRAME)));
    now.delta = now.unscaledDelta * now.scale;
    now.time += now.delta;
    now.unscaledTime += now.unscaledDelta;
    ++now.frame;
}
