#pragma once

#include "tutorial/FtueAreaModule.h"

/// The first lesson: shows the empty café, and has the player buy its first table, for nothing.
class FtueModulePurchaseTable final : public FtueAreaModule {
public:
    FtueModulePurchaseTable() : FtueAreaModule(EModuleType::PURCHASE_TABLE, EAreaType::TABLE) {}

    void Initialise() override;
    bool CanStart() override;
    void OnStart() override;

private:
    /// While the splash is still up.
    static constexpr float OPENING_SECONDS = 3;

    Routine FtueStage() override;
    Routine ShowCafe();

    bool _isTileUpgraded = false;
};
