#pragma once

#include <string>
#include <string_view>

#include "tutorial/FtueSeasonModule.h"

/// Tells the player what was left in the seasonal café, and moves it into the café that is open.
///
/// The café starts it, not the tutorial's controller: it is never the running lesson, and its flags block nothing.
class FtueModuleLaplandEnd final : public FtueSeasonModule {
public:
    FtueModuleLaplandEnd() : FtueSeasonModule(EModuleType::LAPLAND_EVENT_END) {}

    /// The café's money, and what it has earned in absences without anybody collecting it.
    static double GetAmount();

    std::string _pManagerText() const override { return _managerText; }
    /// The controller is not told: it would take that for the end of another lesson.
    void OnFinish() override { CleanUp(); }

private:
    static constexpr std::string_view LOCALISED_LAPLAND4 = "FTUE_LAPLAND4";

    Routine FtueStage() override;
    static void PayOut(double amount);

    std::string _managerText;
};
