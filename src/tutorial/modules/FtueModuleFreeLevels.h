#pragma once

#include <string_view>

#include "tutorial/FtueAreaModule.h"

/// The script of the lessons that give an area its first levels for nothing, one press each.
class FtueModuleFreeLevels : public FtueAreaModule {
public:
    void Initialise() override;

protected:
    FtueModuleFreeLevels(EModuleType type, EAreaType areaType, std::string_view node) : FtueAreaModule(type, areaType) {
        _managerNode = node;
    }

    /// The start condition of the bar and the kitchen.
    bool CanStartAtWorkArea();

private:
    static constexpr int LAST_FREE_LEVEL = 9;

    Routine FtueStage() override;
    Routine GiveFreeLevels();
    Ref<Button> UpgradeButton() const;
};
