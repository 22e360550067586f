#include "platform/frame/Routine.h"

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Clock.h"
#include "platform/object/Component.h"
#include "platform/object/Errors.h"
#include "platform/object/SceneObject.h"

namespace {
PerRun<Routines> current;

/// The outermost of the routine's parts that is a method of something gone; none when all can go on.
Routine::Handle LostPart(const Routine::State& state) {
    Routine::Handle lost;
    for (Routine::Handle part = state.innermost; part; part = part.promise().outer) {
        if (!part.promise().self.IsAlive()) lost = part;
    }
    return lost;
}

void HoldObjects(Routine::Handle innermost, Routine::State& state) {
    for (Routine::Handle part = innermost; part; part = part.promise().outer) {
        if (auto object = part.promise().self.Hold()) state.held.push_back(std::move(object));
    }
}
}  // namespace

Routines& Routines::Current() { return *current; }

Routine::State::~State() {
    if (outermost) outermost.destroy();
}

Routine Routine::promise_type::get_return_object() {
    auto state = std::make_shared<State>();
    state->outermost = state->innermost = Handle::from_promise(*this);
    this->state = state.get();
    return Routine(std::move(state));
}

std::coroutine_handle<> Routine::promise_type::Final::await_suspend(Handle self) noexcept {
    promise_type& promise = self.promise();
    if (!promise.outer) return std::noop_coroutine();
    promise.state->innermost = promise.outer;
    return promise.outer;
}

bool Routine::IsRunning() const { return _state && _state->isRunning; }
bool Routine::HasEnded() const { return _state && _state->hasEnded; }

void Routine::Stop() const {
    for (std::shared_ptr<State> state = _state; state; state = state->awaited) state->isRunning = false;
}

void detail::PlainWait::await_suspend(Routine::Handle routine) const { routine.promise().state->wait = wait; }

detail::PlainWait WaitSeconds(double seconds) {
    return {{.kind = RoutineWait::Kind::SECONDS, .until = Clock::Time() + seconds}};
}

std::coroutine_handle<> detail::RoutineAwaiter::await_suspend(Routine::Handle waiting) {
    const auto awaited = std::static_pointer_cast<Routine::State>(routine);
    Routine::State* outermost = waiting.promise().state;
    if (!awaited || awaited->hasEnded) return waiting;
    if (awaited->isRunning || awaited->isPart) {  // it runs by itself: look every frame whether it has ended
        outermost->wait = {.kind = RoutineWait::Kind::ROUTINE};
        outermost->awaited = awaited;
        return std::noop_coroutine();
    }
    // It becomes a part of the waiting one, and runs up to its first wait at once.
    const Routine::Handle lost = LostPart(*awaited);
    if (lost == awaited->outermost) return waiting;
    awaited->isPart = true;
    const Routine::Handle inner = lost ? lost.promise().outer : awaited->innermost;
    HoldObjects(inner, *outermost);
    for (Routine::Handle part = inner; part; part = part.promise().outer) part.promise().state = outermost;
    awaited->outermost.promise().outer = waiting;
    outermost->innermost = inner;
    return inner;
}

void detail::RoutineAwaiter::await_resume() const {
    const auto awaited = std::static_pointer_cast<Routine::State>(routine);
    if (!awaited) return;
    awaited->hasEnded = awaited->outermost.done() || !awaited->outermost.promise().self.IsAlive();
    if (awaited->hasEnded) awaited->isPart = false;
    if (awaited->outermost.promise().problem)
        std::rethrow_exception(std::exchange(awaited->outermost.promise().problem, nullptr));
}

void Routines::Start(Component& owner, const Routine& routine) {
    const std::shared_ptr<State> state = routine._state;
    if (!state || state->hasEnded || owner.IsMarkedForDestruction()) return;
    if (!state->outermost.promise().self.IsAlive()) return;
    if (state->isPart) {
        Log::Error("A routine cannot start while another one waits for it", owner.Description());
        return;
    }
    if (!owner.Object().IsActiveInScene()) {
        Log::Error("A routine cannot start on an inactive object", owner.Description());
        return;
    }
    if (state->isStepping) {  // stopped and started again by itself: it just goes on
        state->isRunning = true;
        return;
    }
    const bool isListed = std::ranges::find(_running, state) != _running.end();
    state->owner = owner;
    state->isRunning = true;
    if (isListed) {  // it takes its place at the end, as one that starts now
        std::ranges::replace(_running, state, std::shared_ptr<State>());
    }
    _running.push_back(state);
    DropLostParts(*state);
    Step(state);
}

void Routines::StopAllOf(const Component& owner) {
    const Ref<const Component> wanted(&owner);
    for (std::size_t i = 0; i < _running.size(); ++i) {
        if (_running[i] && Ref<const Component>(_running[i]->owner) == wanted) Routine(_running[i]).Stop();
    }
}

bool Routines::IsOrphan(const State& state) {
    return !state.owner || state.owner->IsMarkedForDestruction() || !state.owner->Object().IsActiveInScene() ||
           !state.outermost.promise().self.IsAlive();
}

/// The part that waited for them goes on with the next frame.
void Routines::DropLostParts(State& state) {
    const Routine::Handle lost = LostPart(state);
    if (!lost) return;
    state.innermost = lost.promise().outer;
    state.wait = {};
}

void Routines::StopOrphans() {
    for (std::size_t i = 0; i < _running.size(); ++i) {
        if (_running[i] && _running[i]->isRunning && IsOrphan(*_running[i])) Routine(_running[i]).Stop();
    }
}

void Routines::Step(const std::shared_ptr<State>& held) {
    const std::shared_ptr<State> state = held;  // it may end its own owner, and the list may move
    state->wait = {};
    state->awaited.reset();
    state->steppedIn = Clock::Frame();
    state->isStepping = true;
    HoldObjects(state->innermost, *state);
    state->innermost.resume();
    state->isStepping = false;
    const auto objects = std::exchange(state->held, {});  // let go when this call ends
    if (!state->outermost.done()) return;
    state->hasEnded = true;
    state->isRunning = false;
    if (const std::exception_ptr problem = std::exchange(state->outermost.promise().problem, nullptr)) {
        try {
            std::rethrow_exception(problem);
        } catch (...) {
            LogCaughtException(state->owner ? "a routine of " + state->owner->Description() : "a routine");
        }
    }
}

template <class F>
void Routines::Run(F&& isDue) {
    const bool wasRunning = std::exchange(_isRunning, true);
    const std::size_t count = _running.size();  // those started meanwhile wait for the next frame
    for (std::size_t i = 0; i < count; ++i) {
        const std::shared_ptr<State> state = _running[i];
        if (!state || !state->isRunning || state->isStepping) continue;
        if (IsOrphan(*state)) {
            Routine(state).Stop();
            continue;
        }
        DropLostParts(*state);
        bool isReady = false;
        if (!Guarded(*state->owner, [&] { isReady = isDue(*state); })) Routine(state).Stop();
        if (isReady && state->isRunning) Step(state);
    }
    _isRunning = wasRunning;
    if (!_isRunning) Tidy();
}

void Routines::Tidy() {
    std::erase_if(_running, [](const std::shared_ptr<State>& state) { return !state || !state->isRunning; });
}

void Routines::RunFrame() {
    Run([](State& state) {
        if (state.steppedIn == Clock::Frame()) return false;
        const RoutineWait& wait = state.wait;
        switch (wait.kind) {
            case RoutineWait::Kind::FRAME:
                return true;
            case RoutineWait::Kind::SECONDS:
                return Clock::Time() >= wait.until - 1e-6;
            case RoutineWait::Kind::CONDITION:
                return wait.test(wait.condition);
            case RoutineWait::Kind::ROUTINE:
                return !state.awaited->isRunning;
            case RoutineWait::Kind::END_OF_FRAME:
            case RoutineWait::Kind::FIXED_STEP:
                return false;
        }
        return false;
    });
}

void Routines::RunFixedStep() {
    Run([](State& state) { return state.wait.kind == RoutineWait::Kind::FIXED_STEP; });
}

void Routines::RunEndOfFrame() {
    Run([](State& state) { return state.wait.kind == RoutineWait::Kind::END_OF_FRAME; });
}

int Routines::Count() const {
    return static_cast<int>(
        std::ranges::count_if(_running, [](const auto& state) { return state && state->isRunning; }));
}
