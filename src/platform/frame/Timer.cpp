#include "platform/frame/Timer.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "platform/base/PerRun.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"

struct Timer::State {
    Callback<> call;
    double interval;
    double dueAt;
};

namespace {
/// Sums of frame times miss round numbers by a hair.
constexpr double TIMER_TOLERANCE = 1e-6;
constexpr int BEFORE_TWEENS = -1;

PerRun<std::vector<std::shared_ptr<Timer::State>>> timers;

void RunTimers() {
    const std::size_t count = timers->size();  // those made meanwhile wait for the next frame
    for (std::size_t i = 0; i < count; ++i) {
        Timer::State& timer = *(*timers)[i];
        if (Clock::Delta() <= 0 || Clock::Time() < timer.dueAt - TIMER_TOLERANCE) continue;
        // Counted from when it was due, so that late frames do not add up.
        timer.dueAt = std::max(timer.dueAt + timer.interval, Clock::Time());
        timer.call.CallGuarded();
    }
    std::erase_if(*timers, [](const auto& timer) { return !timer->call; });
}

const FrameStep timerStep(App::Phase::TWEENS, &RunTimers, BEFORE_TWEENS);
}  // namespace

Timer Timer::Every(double seconds, Callback<> call, double secondsToFirst) {
    timers->push_back(std::make_shared<State>(State{std::move(call), seconds, Clock::Time() + secondsToFirst}));
    Timer timer;
    timer._state = timers->back();
    return timer;
}

bool Timer::IsRunning() const {
    const std::shared_ptr<State> state = _state.lock();
    return state && state->call;
}

void Timer::Stop() {
    if (const std::shared_ptr<State> state = _state.lock()) state->call = nullptr;
}
