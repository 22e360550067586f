/*
 * Turns an adapter's advert state into yes-or-no answers. The helpers for interstitials, banners
 * and reward videos fix the advert type and go through the two general checks, which ask
 * GetAdState afresh at each call and keep nothing. The network helpers pass on GetAdNetwork's
 * answer, which may be empty.
 */
#pragma once

#include <optional>
#include <string>

#include "services/ads/systems/IAdSystem.h"

/// Shorter ways to ask any adapter.
namespace TovixEngine::Ads::AdSystemExtensions {

// READY is one state among several, so false does not mean that there is no advert: it may be
// preparing or already on screen. The adapter is not const because GetAdState may change it, as
// when a state is cached.
inline bool IsAdReady(IAdSystem& system, EAdType adType, const Placement& placementID) {
    return system.GetAdState(adType, placementID) == EAdState::READY;
}
inline bool IsAdShowing(IAdSystem& system, EAdType adType, const Placement& placementID) {
    return system.GetAdState(adType, placementID) == EAdState::SHOWING;
}

inline bool IsInterstitialReady(IAdSystem& system, const Placement& placementID) {
    return IsAdReady(system, EAdType::INTERSTITIAL, placementID);
}
inline bool IsInterstitialShowing(IAdSystem& system, const Placement& placementID) {
    return IsAdShowing(system, EAdType::INTERSTITIAL, placementID);
}
inline std::optional<std::string> GetInterstitialAdNetwork(const IAdSystem& system) {
    return system.GetAdNetwork(EAdType::INTERSTITIAL);
}

inline bool IsBannerReady(IAdSystem& system, const Placement& placementID) {
    return IsAdReady(system, EAdType::BANNER, placementID);
}
inline bool IsBannerShowing(IAdSystem& system, const Placement& placementID) {
    return IsAdShowing(system, EAdType::BANNER, placementID);
}
inline std::optional<std::string> GetBannerAdNetwork(const IAdSystem& system) {
    return system.GetAdNetwork(EAdType::BANNER);
}

inline bool IsRewardVideoReady(IAdSystem& system, const Placement& placementID) {
    return IsAdReady(system, EAdType::REWARD_VIDEO, placementID);
}
inline bool IsRewardVideoShowing(IAdSystem& system, const Placement& placementID) {
    return IsAdShowing(system, EAdType::REWARD_VIDEO, placementID);
}
inline std::optional<std::string> GetRewardVideoAdNetwork(const IAdSystem& system) {
    return system.GetAdNetwork(EAdType::REWARD_VIDEO);
}

}  // namespace TovixEngine::Ads::AdSystemExtensions
