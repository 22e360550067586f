#pragma once

#include <string_view>

/// Asks the player for a review in the store, and remembers having asked.
class ProjectInAppReviewFacade {
public:
    /// Whether the store was asked. What it showed, and what the player did, it does not tell.
    static bool _pHasRatedApp();
    static void RateThisApp();
    static void ShowRateAppScreen();

private:
    static constexpr std::string_view SK_HAS_RATED_APP = "HRA";
};
