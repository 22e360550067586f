#pragma once

#include <functional>

#include "services/ads/controllers/AdControllerBase.h"

namespace TovixEngine::Ads {

/// A network's banner, which stays until it is hidden.
class BannerAdController final : public AdControllerBase {
public:
    std::function<void()> _pHideBanner;

    /// One that is still on its way is hidden as soon as it shows.
    bool HideBanner();
};

}  // namespace TovixEngine::Ads
