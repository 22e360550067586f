#include "platform/sound/Sounds.h"

#include "platform/audio/OpenAlDevice.h"
#include "platform/base/PerRun.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"

namespace {
struct State {
    State() {
        App::Current().On(App::Phase::PUBLISH, [this] {
            // The time in the background is no time for sounds.
            const double passed = wasPaused ? Clock::UnscaledDelta() : Clock::RealTime() - lastFrame;
            wasPaused = false;
            lastFrame = Clock::RealTime();
            engine.Advance(passed);
        });
        App::Current().On(App::Phase::DRAW, [this] { engine.Render(); });
    }

    SoundEngine engine;
    double lastFrame = Clock::RealTime();
    bool isPaused = false;
    bool wasPaused = false;
};
PerRun<State> state;
}  // namespace

SoundEngine& Sounds::Engine() { return state->engine; }

void Sounds::OpenDevice() { state->engine.SetDevice(OpenAlDevice::Open()); }

void Sounds::SetPaused(bool isPaused) {
    if (state->isPaused == isPaused) return;
    state->isPaused = isPaused;
    state->wasPaused = true;
    state->engine.SetPaused(isPaused);
}
