#pragma once

#include <string>
#include <string_view>

#include "tutorial/FtueScriptedModule.h"

/// Shows the café's stars in its menu, once it has one and a guest has left. Not registered.
class FtueModuleStarRating final : public FtueScriptedModule {
public:
    FtueModuleStarRating() : FtueScriptedModule(EModuleType::STAR_RATING) {}

    std::string _pManagerText() const override;
    void Initialise() override;
    bool CanStart() override;
    void OnFinish() override;

private:
    static constexpr std::string_view LOCALISED_NODE_STAR1 = "FTUE_STAR_RATING1";
    /// With "{X}" for the number of stars.
    static constexpr std::string_view LOCALISED_NODE_STAR2 = "FTUE_STAR_RATING2";

    Routine FtueStage() override;

    bool _hasCustomerLeftTable = false;
};
