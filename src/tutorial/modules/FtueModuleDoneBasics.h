#pragma once

#include <string_view>

#include "tutorial/FtueScriptedModule.h"

/// One line of praise after the basic lessons. Not registered.
class FtueModuleDoneBasics final : public FtueScriptedModule {
public:
    FtueModuleDoneBasics() : FtueScriptedModule(EModuleType::DONE_BASICS) {}

    void Initialise() override { _isManagerRequired = true; }
    bool CanStart() override;

private:
    static constexpr std::string_view LOCALISED_NODE_DONE_BASICS = "FTUE_DONE_BASICS";

    Routine FtueStage() override;
};
