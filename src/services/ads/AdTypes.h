#pragma once

#include <array>
#include <optional>
#include <string>

#include "platform/base/Enum.h"

namespace TovixEngine::Ads {

ENUM(EAdType, NULL_, INTERSTITIAL, BANNER, REWARD_VIDEO)
ENUM(EAdState, NOT_READY, PREPARING, READY, SHOW_REQUESTED, SHOWING)

/// Names the spot in the game where an advert is shown, for the network's statistics.
using Placement = std::optional<std::string>;

struct AdType {
    static constexpr std::array AD_TYPES{EAdType::INTERSTITIAL, EAdType::BANNER, EAdType::REWARD_VIDEO};
};

struct AdState {
    static constexpr std::array AD_STATES{EAdState::NOT_READY, EAdState::PREPARING, EAdState::READY,
                                          EAdState::SHOW_REQUESTED, EAdState::SHOWING};
};

}  // namespace TovixEngine::Ads
