#pragma once

#include <string>

#include "tutorial/FtueScriptedModule.h"

/// Passes in one frame, without showing its line, once enough guests have been served. Not registered.
class FtueModuleMenuPurchase final : public FtueScriptedModule {
public:
    FtueModuleMenuPurchase() : FtueScriptedModule(EModuleType::MENU_PURCHASE) {}

    std::string _pManagerText() const override { return MANAGER_TEXT; }
    void Initialise() override;
    bool CanStart() override;

private:
    static constexpr const char* MANAGER_TEXT =
        "Hmm, our customers have been complaining that our food isn’t quite cutting it. Let's see if we can improve "
        "the menus.";

    Routine FtueStage() override;
};
