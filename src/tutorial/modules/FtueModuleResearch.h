/*
 * Declares a scripted tutorial lesson split into coroutines. FtueStage is the entry point that the
 * base class requires, OpenTestKitchen, ResearchOneDish and WatchReveal are the private steps, and
 * _isRevealed is the one state it adds.
 */
#pragma once

#include <string_view>

#include "tutorial/FtueScriptedModule.h"

/// Walks through a first research, from the HUD's button to the new dish. Not registered.
class FtueModuleResearch final : public FtueScriptedModule {
public:
    FtueModuleResearch() : FtueScriptedModule(EModuleType::RESEARCH) {}

    // The café is blocked at initialisation, so the block does not wait for OnStart.
    void Initialise() override { BlockCafe(); }
    bool CanStart() override;
    void OnStart() override;

private:
    static constexpr std::string_view LOCALISED_NODE_RESEARCH1 = "FTUE_RESEARCH1";
    static constexpr std::string_view LOCALISED_NODE_RESEARCH2 = "FTUE_RESEARCH2";
    static constexpr std::string_view LOCALISED_NODE_RESEARCH3 = "FTUE_RESEARCH3";
    static constexpr std::string_view LOCALISED_NODE_RESEARCH4 = "FTUE_RESEARCH4";
    static constexpr std::string_view LOCALISED_NODE_RESEARCH5 = "FTUE_RESEARCH5";

    Routine FtueStage() override;
    Routine OpenTestKitchen();
    Routine ResearchOneDish();
    Routine WatchReveal();

    bool _isRevealed = false;
};
