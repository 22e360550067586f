#pragma once

/// The clocks of the run. All stand still within a frame.
class Clock {
public:
    /// Seconds that this frame stands for, scaled: 0 while the game is frozen. Never more than MAX_FRAME,
    /// so time spent loading or in the background does not appear in it.
    static float Delta();
    static float UnscaledDelta();
    /// Scaled seconds since the start.
    static double Time();
    static double UnscaledTime();
    /// Real seconds since the start, whatever the frames did; above 0 from the first frame.
    static double RealTime();
    static long long Frame();
    /// Length of a fixed step.
    static constexpr float FIXED_STEP = 0.02f;
    static constexpr float MAX_FRAME = 0.1f;

    static float Scale();
    /// Counts from the next frame.
    static void SetScale(float scale);

private:
    friend class App;
    /// Real time also passes while the app is away and no frame runs.
    static void PassRealTime(double seconds);
    static void BeginFrame(double seconds);
};
