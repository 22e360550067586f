#pragma once

#include <array>

#include "core/singletons/TovixMonoSingleton.h"

/// The stars that the current café earns by the share of its dishes that is owned, and the income bonus that they give.
/// Every question counts afresh.
class StarRatingController final : public TovixMonoSingleton<StarRatingController> {
public:
    static constexpr int NUM_STARS = 5;

    void Refresh();
    int GetStarRating();
    double GetIncomeBonusPercentage();
    /// 0 at five stars.
    double GetNextIncomeBonusPercentage();
    /// The dishes missing to the next star. False when none are.
    bool TryGetNextDishCount(int& count);
    bool TryGetStarProgressBarValue(float& minimum, float& maximum, float& value);

private:
    /// Percentages for one to five stars.
    static constexpr std::array<double, NUM_STARS> INCOME_BONUS_LOOKUP = {0, 25, 50, 75, 100};

    int _numCollectedMenuItems = 0;
    int _numTotalMenuItems = 0;

    FIELDS(TovixMonoSingleton<StarRatingController>)
};
