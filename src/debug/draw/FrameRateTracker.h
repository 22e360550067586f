#pragma once

namespace TovixEngine {

/// Counts the frames that the player sees, and tells after each period of real time how many that were a second.
class FrameRateTracker {
public:
    static constexpr float MEASURE_PERIOD_DEFAULT = 0.5f;

    explicit FrameRateTracker(float measurePeriod = MEASURE_PERIOD_DEFAULT)
        : _measurePeriod(measurePeriod > 0 ? measurePeriod : MEASURE_PERIOD_DEFAULT) {}

    void Reset();
    /// Once a frame.
    void Update();
    float _pCurrentFps() const { return _currentFps; }

private:
    void BeginPeriod();

    float _measurePeriod;
    int _frameCounter = 0;
    float _nextMeasureTime = 0;
    float _currentFps = 0;
};

}  // namespace TovixEngine
