#pragma once

#include <string>
#include <string_view>

#include "core/singletons/TovixMonoSingleton.h"
#include "core/startup/InstantJob.h"
#include "services/device/DeviceAnalyser.h"

class Camera;

/// Decides once, at start-up, whether the device is a weak one, and sets the quality of the picture and the frame rate.
class FidelityFacade final : public TovixMonoSingleton<FidelityFacade>, public InstantJob {
public:
    /// True until the start-up job has run: keep whatever asks in its OnCreate out of the first scene.
    bool _pIsLowFidelity() const { return _deviceScore < _lowFidelityThreshold || _isForceLowFidelity; }
    void ApplyCameraSettings(Camera* camera) const;

private:
    static constexpr std::string_view LOG_TAG = "[FidelityFacade] ";
    static constexpr int LOW_FIDELITY_THRESHOLD_DEFAULT = 750;
    static constexpr int TARGET_FRAME_RATE_DEFAULT = 300;
    static constexpr int TARGET_LOW_FRAME_RATE_DEFAULT = 30;
    static constexpr int TARGET_LOW_FRAME_RATE_SCORE = 1700;

    void RunStartUpJob() override;
    void ApplyLowFidelityQuality() const;

    int _lowFidelityThreshold = LOW_FIDELITY_THRESHOLD_DEFAULT;
    /// The name of a QualityLevel; empty: the level stays.
    std::string _lowFidelityQuality;
    /// Only says so in the log: the renderer always takes over a level whole.
    bool _isApplyFullLoFiQualitySettings = false;
    /// 0: cameras see as far as ever.
    float _lowFidelityCameraFarClip = 0;
    bool _isForceLowFidelity = false;
    int _targetFrameRate = TARGET_FRAME_RATE_DEFAULT;
    /// For devices that score no more than _lowFrameRateScore.
    int _lowFrameRate = TARGET_LOW_FRAME_RATE_DEFAULT;
    int _lowFrameRateScore = TARGET_LOW_FRAME_RATE_SCORE;
    DeviceAnalyser _deviceAnalyser;
    int _deviceScore = -1;

    FIELDS(TovixMonoSingleton<FidelityFacade>, _lowFidelityThreshold, _lowFidelityQuality,
           _isApplyFullLoFiQualitySettings, _lowFidelityCameraFarClip, _isForceLowFidelity, _targetFrameRate,
           _lowFrameRate, _lowFrameRateScore)
};
