#pragma once

#include "tutorial/FtueAreaModule.h"

/// Puts the newest style on the first table, with the hand alone. Not registered.
class FtueModuleAssignFood final : public FtueAreaModule {
public:
    FtueModuleAssignFood() : FtueAreaModule(EModuleType::ASSIGN_FOOD, EAreaType::TABLE) {}

    void Initialise() override;
    bool CanStart() override;
    void OnStart() override;

private:
    static constexpr float SECONDS_TO_ADMIRE = 2;

    Routine FtueStage() override;
    Routine ChooseStyle();

    bool _isMenuItemAssigned = false;
};
