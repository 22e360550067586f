#pragma once

#include "gamedata/BoostOffers.h"

class Json;

/// The boost tabs at the side of the screen. Times are seconds.
class BoostData final : public BoostOffers {
public:
    float _pDelayBeforeFirstTabAppears() const { return _delayBeforeFirstTabAppears; }
    float _pTimeBetweenTabsAppearing() const { return _timeBetweenTabsAppearing; }
    float _pTabIdleTimeOnScreen() const { return _tabIdleTimeOnScreen; }

    /// Reads the section "RewardedAdverts", and answers whether a field changed.
    bool ProcessRewardsAdsDataJson(const Json& section);

private:
    float _delayBeforeFirstTabAppears = 0;
    float _timeBetweenTabsAppearing = 0;
    float _tabIdleTimeOnScreen = 0;

    FIELDS(BoostOffers, _delayBeforeFirstTabAppears, _timeBetweenTabsAppearing, _tabIdleTimeOnScreen)
};
