#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <vector>

/// Something that covers the whole game while the app counts as paused: an advert, the store, a login.
/// It has a life of its own: no frame of the game runs until it is over.
class Modal {
public:
    virtual ~Modal() = default;
    /// Runs and draws it for so many real seconds. Answers whether it is over.
    virtual bool Update(double seconds) = 0;
    /// After the app was told of the resume: the place for answers.
    virtual void OnClosed() {}
};

/// One run of the game: begins with the object and ends with it. Whoever owns it calls Frame.
class App {
public:
    App();
    ~App();
    App(const App&) = delete;
    App& operator=(const App&) = delete;

    static App& Current();

    /// What the rest of the platform does in each frame, in this order:
    enum class Phase {
        /// Results of the background become visible. (Then: pause, resume, quit; finished scenes.)
        PUBLISH,
        /// Input is sampled once, and told to the UI, then to the world. (Then: starts, fixed steps, updates,
        /// routines.)
        INPUT,
        TWEENS,
        /// Clips and animators. (Then: late updates; marked objects go.)
        ANIMATION,
        /// (Then: GUI hooks.)
        LAYOUT,
        /// (Then: routines that wait for the end of the frame.)
        DRAW,
        COUNT
    };
    void On(Phase phase, std::function<void()> step);

    /// Runs one frame that stands for so many seconds. While the app is paused, only real time passes.
    /// Seconds that have not passed yet are waited for while a request is open.
    void Frame(double seconds, bool hasPassed = false);
    /// Frames of the same length, one after the other, until so many seconds of game time have passed.
    void RunFor(double seconds, double frameSeconds = 1 / 30.0);
    /// Until the condition holds; answers false when it did not within the time.
    bool RunUntil(const std::function<bool()>& condition, double maxSeconds = 60, double frameSeconds = 1 / 30.0);

    /// The app goes to the background, or comes back. All is told and saved before this returns. Twice the same is
    /// once. An open cover stands still meanwhile.
    void SetPaused(bool isPaused);
    bool IsInBackground() const { return _isInBackground; }
    /// In the background, or covered.
    bool IsPaused() const { return _isPaused; }
    /// A window without focus plays on.
    void SetFocus(bool hasFocus);
    bool HasFocus() const { return _hasFocus; }
    /// Time that went by without a frame, and is no game time.
    void PassRealTime(double seconds);
    /// Whether the coming frames become pictures. A slow game, and one that is sped up, runs several frames for each.
    void SetFrameDrawn(bool isFrameDrawn) { _isFrameDrawn = isFrameDrawn; }
    bool IsFrameDrawn() const { return _isFrameDrawn; }
    /// Opens at the beginning of the next frame, after whatever is open already.
    void Open(std::unique_ptr<Modal> modal);
    bool IsModalOpen() const { return _openModal != nullptr; }
    /// The game asks to end. Its owner stops calling Frame then.
    void Quit() { _hasQuit = true; }
    bool HasQuit() const { return _hasQuit; }
    /// Tells everything of the quit, once, and writes the preferences. False when they could not be written.
    bool SaveForQuit();
    /// The same, and all objects go: what the destructor does, for an owner who wants the answer.
    bool Shutdown();

    static constexpr int HIGHEST_FRAME_RATE = 60;
    /// Frames a second that the owner should not exceed. Anything out of range means the highest.
    static void SetTargetFrameRate(int framesPerSecond);
    static int TargetFrameRate();

    /// While something covers everything, frames need not wait for the display.
    static void SetFrameRateUncapped(bool isFrameRateUncapped);
    static bool IsFrameRateUncapped();

private:
    friend class FrameStep;
    void Run(Phase phase);
    void RefreshPause();
    bool RunModal(double seconds);

    std::deque<std::function<void()>> _steps[static_cast<int>(Phase::COUNT)];  // one may join while they run
    std::deque<std::unique_ptr<Modal>> _modals;
    std::unique_ptr<Modal> _openModal;
    double _fixedTime = 0;
    double _lastFrame = 0;
    bool _isInBackground = false;
    bool _isPaused = false;
    bool _hasFocus = true;
    bool _isFrameDrawn = true;
    bool _hasQuit = false;
    bool _hasToldQuit = false;
    bool _isShutDown = false;
};

/// An engine's part in every frame of every run: a static beside its code.
///
///     const FrameStep tweens(App::Phase::TWEENS, [] { Tweens::Current().Run(); });
class FrameStep {
public:
    /// Lower places come first within the phase; what joined by App::On comes last.
    FrameStep(App::Phase phase, void (*run)(), int place = 0);
};
