/*
 * Owns the run's sound engine and drives it by the frame: PUBLISH moves it on by the real time
 * that has passed, DRAW renders it.
 */
#include "platform/sound/Sounds.h"

#include "platform/audio/OpenAlDevice.h"
#include "platform/base/PerRun.h"
#include "platform/base/Random.h"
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
    // The fixed seed gives the same row of choices in every run.
    RandomGenerator chance{1};
    double lastFrame = Clock::RealTime();
    bool isPaused = false;
    // Set at each change of pause and cleared by the next PUBLISH, which then counts one frame's
    // delta: after a minute away, sounds do not jump on by 60 seconds.
    bool wasPaused = false;
};
PerRun<State> state;
}  // namespace

SoundEngine& Sounds::Engine() { return state->engine; }

void Sounds::OpenDevice() { state->engine.SetDevice(OpenAlDevice::Open()); }

std::string Sounds::AnyOf(const std::vector<std::string>& clips) {
    return clips.empty() ? "" : clips[static_cast<std::size_t>(state->chance.Below(static_cast<int>(clips.size())))];
}

void Sounds::SetPaused(bool isPaused) {
    // Each SoundSource passes the same news on, so only the first call may count.
    if (state->isPaused == isPaused) return;
    state->isPaused = isPaused;
    state->wasPaused = true;
    state->engine.SetPaused(isPaused);
}
