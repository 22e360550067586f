#pragma once

#include "services/ads/controllers/AdControllerBase.h"

namespace TovixEngine::Ads {

/// A network's interstitials. When the game tries one is the business of the global class with the same name.
class InterstitialAdController final : public AdControllerBase {
public:
    CallbackList<> _pOnNextClosed;

    void OnClosed();

private:
    void OnResetEvents() override;
};

}  // namespace TovixEngine::Ads
