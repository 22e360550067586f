#include "services/device/FidelityFacade.h"

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/object/Registration.h"
#include "platform/world/Camera.h"
#include "platform/world/WorldView.h"

REGISTER(FidelityFacade)

void FidelityFacade::RunStartUpJob() {
    _deviceAnalyser.CalculateScores();
    _deviceScore = SaturatingCast<int>(_deviceAnalyser._pOverallScore());
    if (_pIsLowFidelity() && !_lowFidelityQuality.empty()) ApplyLowFidelityQuality();
    App::SetTargetFrameRate(_deviceScore > _lowFrameRateScore ? _targetFrameRate : _lowFrameRate);
}

void FidelityFacade::ApplyLowFidelityQuality() const {
    const auto level = EnumFromText<QualityLevel>(_lowFidelityQuality);
    if (!level) return Log::Error(fmt::format("{}Failed to find quality settings: {}", LOG_TAG, _lowFidelityQuality));
    if (*level == WorldView::Level()) return;
    if (_isApplyFullLoFiQualitySettings)
        Log::Warning(
            fmt::format("{}Changing quality to '{}', including expensive changes", LOG_TAG, _lowFidelityQuality));
    WorldView::SetLevel(*level);
}

void FidelityFacade::ApplyCameraSettings(Camera* camera) const {
    if (camera && _pIsLowFidelity() && _lowFidelityCameraFarClip > 0)
        camera->SetRange(camera->Nearest(), _lowFidelityCameraFarClip);
}
