#pragma once

#include <string_view>

#include "platform/base/PerRun.h"
#include "tutorial/FtueSeasonModule.h"

/// Leads from the first café over the globe into the seasonal one. Not registered.
///
/// No lesson outlives its scene, so this one comes in halves: the café's ends at the map button, and the map's own
/// controller starts the other.
class FtueModuleLapland final : public FtueSeasonModule {
public:
    FtueModuleLapland() : FtueSeasonModule(EModuleType::LAPLAND) {}

    bool CanStart() override;
    void OnStart() override;

private:
    static constexpr std::string_view LOCALISED_LAPLAND1 = "FTUE_LAPLAND1";
    static constexpr std::string_view LOCALISED_LAPLAND2 = "FTUE_LAPLAND2";

    Routine FtueStage() override;
    Routine LeadToMap();
    Routine LeadIntoSeasonalCafe();
    static Target MarkerTarget();

    static inline PerRun<bool> _isOnWayToMap;

    bool _isCafePressed = false;
    bool _isCameraReachedCafe = false;
    bool _isCafeSceneLoad = false;
};
