#pragma once

/// Which optional features are switched on. All are off while there is no game data.
class FeatureController {
public:
    static bool IsFeatureSpeedBoostMeter() { return false; }
    static bool IsFeatureSpeedBoostTapAnywhere() { return false; }
    static bool IsFeatureHappiness();
    static bool IsFeatureMoneyBags();
    static bool IsFeatureInstantMoney();
};
