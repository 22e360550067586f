/*
 * Runs the game frame by frame, and ties the start and end of a run to the life of one object.
 * Frame first lets real time pass, then stops early if the app is in the background or a modal is
 * open; otherwise it goes through the phases, updates and routines in a fixed order. Engine steps
 * are registered once for the whole process and serve every run, while steps added through On
 * belong to one app and run after them.
 */
#include "platform/frame/App.h"

#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <thread>
#include <utility>

#include "platform/base/PerRun.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Routine.h"
#include "platform/io/Http.h"
#include "platform/io/Preferences.h"
#include "platform/object/Errors.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Scenes.h"

namespace {
App* currentApp = nullptr;
PerRun<bool> isFrameRateUncapped;
PerRun<int> targetFrameRate;

struct EngineStep {
    void (*run)();
    int place;
};
// The lists are made on first call, so a static FrameStep in another source file can register
// before main, whatever the order of initialisation.
std::vector<EngineStep>& EngineSteps(App::Phase phase) {
    static std::vector<EngineStep> steps[static_cast<int>(App::Phase::COUNT)];
    return steps[static_cast<int>(phase)];
}

double RealSeconds() {
    using namespace std::chrono;
    return duration<double>(steady_clock::now().time_since_epoch()).count();
}
}  // namespace

App::App() {
    if (currentApp) throw std::logic_error("only one app can run at a time");
    currentApp = this;
    // Gives the first frame a moment to measure its wait from.
    _lastFrame = RealSeconds();
}

App::~App() {
    if (!_isShutDown) Shutdown();
    // What these hold belongs to the run, and would begin another one if it went after it.
    _openModal.reset();
    _modals.clear();
    for (auto& steps : _steps) steps.clear();
    Run::End();
    // Cleared last, so that Current still answers while the values of the run are destroyed.
    currentApp = nullptr;
}

bool App::SaveForQuit() {
    // The flag is set before the hooks run, so a hook that calls this again does not tell them
    // twice. The preferences are written on every call.
    if (!std::exchange(_hasToldQuit, true)) ObjectRegistry::Current().TellQuit();
    return Preferences::Flush();
}

bool App::Shutdown() {
    // Quit comes while everything is alive; then all objects go, then what the last hooks saved is written.
    _isShutDown = true;
    SaveForQuit();
    Scenes::UnloadAll();
    ObjectRegistry::Current().FreeMemory();
    return Preferences::Flush();
}

App& App::Current() {
    if (!currentApp) throw std::logic_error("no app is running");
    return *currentApp;
}

void App::On(Phase phase, std::function<void()> step) { _steps[static_cast<int>(phase)].push_back(std::move(step)); }

void App::Run(Phase phase) {
    for (const EngineStep& step : EngineSteps(phase)) Guarded("a step of the frame", step.run);
    const auto& steps = _steps[static_cast<int>(phase)];
    // Counts by index and reads the size anew each time: a step that joins during the loop would
    // invalidate iterators, and this way it still runs in the same phase.
    for (std::size_t i = 0; i < steps.size(); ++i) Guarded("a step of the frame", steps[i]);
}

FrameStep::FrameStep(App::Phase phase, void (*run)(), int place) {
    std::vector<EngineStep>& steps = EngineSteps(phase);
    // Stops at the first higher place, so steps with equal places keep the order in which they
    // registered.
    const auto after =
        std::find_if(steps.begin(), steps.end(), [&](const EngineStep& step) { return step.place > place; });
    steps.insert(after, {run, place});
}

void App::SetFrameRateUncapped(bool value) { isFrameRateUncapped = value; }
bool App::IsFrameRateUncapped() { return isFrameRateUncapped; }

void App::SetTargetFrameRate(int framesPerSecond) { targetFrameRate = framesPerSecond; }
int App::TargetFrameRate() {
    // 0, the value at the start of a run, gives 60; 30 stays 30, and 120 gives 60.
    return *targetFrameRate > 0 ? std::min(*targetFrameRate, HIGHEST_FRAME_RATE) : HIGHEST_FRAME_RATE;
}

void App::PassRealTime(double seconds) { Clock::PassRealTime(seconds); }

void App::SetFocus(bool hasFocus) {
    if (std::exchange(_hasFocus, hasFocus) != hasFocus) ObjectRegistry::Current().TellFocus(hasFocus);
}

void App::SetPaused(bool isPaused) {
    _isInBackground = isPaused;
    RefreshPause();
}

void App::RefreshPause() {
    // Either cause is enough. Coming back from the background with a modal open changes nothing,
    // so nobody is told of a resume.
    const bool isPaused = _isInBackground || _openModal;
    if (_isPaused == isPaused) return;
    _isPaused = isPaused;
    ObjectRegistry::Current().TellPause(isPaused);
    if (isPaused) Guarded("the preferences", [] { Preferences::Flush(); });
}

void App::Open(std::unique_ptr<Modal> modal) { _modals.push_back(std::move(modal)); }

// Answers true while a modal still covers the game. A waiting one is opened and gets its first
// update in the same call.
bool App::RunModal(double seconds) {
    if (!_openModal) {
        if (_modals.empty()) return false;
        _openModal = std::move(_modals.front());
        _modals.pop_front();
        RefreshPause();
    }
    bool isOver = true;  // one that fails must not lock the game for good
    Guarded("a modal page", [&] { isOver = _openModal->Update(seconds); });
    if (!isOver) return true;
    // Moved out before the refresh, which looks at the open modal to decide on the pause. OnClosed
    // thus runs with the app no longer paused by it, and may open another.
    const std::unique_ptr<Modal> closed = std::move(_openModal);
    RefreshPause();
    Guarded("a modal page", [&] { closed->OnClosed(); });
    return false;
}

void App::Frame(double seconds, bool hasPassed) {
    // Time-outs of requests run in real time: a clock driven faster would let them all strike.
    double now = RealSeconds();
    if (!hasPassed && Http::IsAnyOpen() && now - _lastFrame < seconds) {
        std::this_thread::sleep_for(std::chrono::duration<double>(seconds - (now - _lastFrame)));
        now = RealSeconds();
    }
    _lastFrame = now;

    Clock::PassRealTime(seconds);
    // The background is checked first, so an open modal gets no updates there.
    if (_isInBackground || (_openModal && RunModal(seconds))) return;

    ObjectRegistry& world = ObjectRegistry::Current();
    Clock::BeginFrame(seconds);
    Guarded("requests", [] { Http::Poll(); });
    Run(Phase::PUBLISH);
    // Opens what was waiting, including a modal that a request or a PUBLISH step has just asked
    // for, before any input or update of this frame.
    if (RunModal(seconds)) return;
    Scenes::ActivateFinished();
    Run(Phase::INPUT);

    // What is left over is carried to the next frame. At 30 frames a second and normal speed, the
    // first frame runs one step and keeps about 0.013 seconds; the second has about 0.047 and runs
    // two. With the scale at 0 nothing is added and no step runs.
    for (_fixedTime += Clock::Delta(); _fixedTime >= Clock::FIXED_STEP; _fixedTime -= Clock::FIXED_STEP) {
        world.RunFixedUpdates();
        Routines::Current().RunFixedStep();
    }
    world.RunUpdates();
    Routines::Current().RunFrame();
    Run(Phase::TWEENS);
    Run(Phase::ANIMATION);
    world.RunLateUpdates();

    world.Sweep();
    Run(Phase::LAYOUT);
    world.RunGui();
    Run(Phase::DRAW);
    Routines::Current().RunEndOfFrame();
    world.FreeMemory();
}

void App::RunFor(double seconds, double frameSeconds) {
    // The small slack absorbs rounding: thirty frames of 1/30 may add up to slightly less than 1,
    // which would otherwise cost an extra frame.
    for (double passed = 0; passed < seconds - 1e-9 && !_hasQuit; passed += frameSeconds) Frame(frameSeconds);
}

bool App::RunUntil(const std::function<bool()>& condition, double maxSeconds, double frameSeconds) {
    // The condition is asked before the first frame and again after the last, so it can hold even
    // with no time allowed.
    for (double passed = 0; !condition(); passed += frameSeconds) {
        if (passed >= maxSeconds || _hasQuit) return false;
        Frame(frameSeconds);
    }
    return true;
}
