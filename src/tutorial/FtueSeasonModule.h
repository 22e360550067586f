#pragma once

#include "gamedata/GameDefines.h"
#include "tutorial/FtueScriptedModule.h"

/// What the lessons about the seasonal café share.
class FtueSeasonModule : public FtueScriptedModule {
public:
    void Initialise() override;

protected:
    using FtueScriptedModule::FtueScriptedModule;

    static bool IsSeason();
    /// The season runs, and the player looks at this café with nothing over it.
    static bool CanStartIn(GameDefines::ECafe cafe);
};
