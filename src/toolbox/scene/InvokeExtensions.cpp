/*
 * Runs calls later in two ways. Timed calls use a Timer and are listed in pendingCalls, where
 * CancelInvoke finds them by component and method; each new call first sweeps out the finished
 * ones. The others are routines on the component that look at a clock once a frame, and they are
 * not listed.
 */
#include "toolbox/scene/InvokeExtensions.h"

#include <memory>
#include <utility>
#include <vector>

#include "platform/base/PerRun.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Timer.h"

namespace {
struct PendingCall {
    Ref<Component> component;
    detail::InvokedMethod method;
    Timer timer;
};
PerRun<std::vector<PendingCall>> pendingCalls;
}  // namespace

void detail::Invoke(Component& mb, InvokedMethod method, float time, float repeatRate) {
    std::erase_if(*pendingCalls, [](const PendingCall& pending) { return !pending.timer.IsRunning(); });
    // Shared, because the callback has to stop a timer that is assigned only after the callback
    // has been made.
    const auto timer = std::make_shared<Timer>();
    const Callback<> call(mb, [&mb, method, timer, repeatRate] {
        if (repeatRate <= 0) timer->Stop();
        if (!mb.IsMarkedForDestruction()) method(mb);
    });
    *timer = Timer::Every(repeatRate, call, time);
    pendingCalls->push_back({mb, method, *timer});
}

void detail::CancelInvoke(Component& mb, InvokedMethod method) {
    for (PendingCall& pending : *pendingCalls) {
        if (pending.component.Get() == &mb && pending.method == method) pending.timer.Stop();
    }
}

void Extensions::Invoke_TimeScaleIndependent(Component& mb, DInvokedFunction method, float time) {
    mb.StartRoutine(_Invoke_TimeScaleIndependent(std::move(method), time));
}

Routine Extensions::_Invoke_TimeScaleIndependent(DInvokedFunction method, float time) {
    const double startTime = Clock::RealTime();
    while (Clock::RealTime() < startTime + time) co_await NextFrame();
    method();
}

void Extensions::Invoke_AfterFrames(Component& mb, DInvokedFunction method, int frames) {
    mb.StartRoutine(_Invoke_AfterFrames(std::move(method), frames));
}

Routine Extensions::_Invoke_AfterFrames(DInvokedFunction method, int frames) {
    // Started in frame 100 with 3 frames, the loop waits through 101 and 102 and ends in 103.
    const long long startFrame = Clock::Frame();
    while (Clock::Frame() < startFrame + frames) co_await NextFrame();
    method();
}
