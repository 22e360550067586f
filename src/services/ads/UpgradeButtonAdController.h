#pragma once

#include <string_view>

#include "core/singletons/WithInstance.h"
#include "platform/io/DateTime.h"
#include "platform/object/Component.h"

/// Allows so many adverts on upgrade buttons in a calendar day, with a pause between them.
class UpgradeButtonAdController final : public WithInstance<UpgradeButtonAdController, Component, KeepInstance::LAST> {
public:
    bool IsAdButtonAvailable();
    /// Counts one as watched, now.
    void RegisterAdButton();

    void OnCreate() override;

private:
    static constexpr std::string_view SK_LAST_BUTTON_AD_TIME = "LAST_BUTTON_AD_TIME";
    static constexpr std::string_view SK_BUTTON_ADS_WATCHED = "BUTTON_ADS_WATCHED";

    DateTime _lastButtonAdTime;
    int _adsWatched = 0;

    FIELDS(Component)
};
