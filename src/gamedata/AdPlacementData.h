/*
 * Holds when adverts appear, how long they stay and how many fit at the side, filled by
 * ProcessRemoteConfigData.
 */
#pragma once

#include "gamedata/BoostOffers.h"

/// Boost offers for a screen that shows several at once. The game uses BoostData instead.
class AdPlacementData final : public BoostOffers {
public:
    float _pDelayBeforeFirstAdAppears() const { return _delayBeforeFirstAdAppears; }
    float _pTimeBetweenAdsAppearing() const { return _timeBetweenAdsAppearing; }
    float _pAdvertIdleTimeOnScreen() const { return _advertIdleTimeOnScreen; }
    int _pMaxNumOnSideOfScreen() const { return _maxNumOnSideOfScreen; }

    // Has to be called once the remote config is ready; a call before that logs an error and
    // changes nothing.
    void ProcessRemoteConfigData();

private:
    // Read from the same remote keys as the three times in BoostData.
    float _delayBeforeFirstAdAppears = 0;
    float _timeBetweenAdsAppearing = 0;
    float _advertIdleTimeOnScreen = 0;
    int _maxNumOnSideOfScreen = 0;

    FIELDS(BoostOffers, _delayBeforeFirstAdAppears, _timeBetweenAdsAppearing, _advertIdleTimeOnScreen,
           _maxNumOnSideOfScreen)
};
