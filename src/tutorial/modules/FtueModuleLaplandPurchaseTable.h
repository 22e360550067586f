#pragma once

#include <string_view>

#include "tutorial/FtueSeasonModule.h"

/// Welcomes the player to the seasonal café, and points at a table. Not registered.
class FtueModuleLaplandPurchaseTable final : public FtueSeasonModule {
public:
    FtueModuleLaplandPurchaseTable() : FtueSeasonModule(EModuleType::LAPLAND_PURCHASE_TABLE) {}

    bool CanStart() override { return CanStartIn(GameDefines::ECafe::LAPLAND); }
    void OnStart() override;

private:
    static constexpr std::string_view LOCALISED_LAPLAND3 = "FTUE_LAPLAND3";

    Routine FtueStage() override;

    bool _isTileTapped = false;
};
