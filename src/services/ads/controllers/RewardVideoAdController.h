#pragma once

#include "services/ads/controllers/AdControllerBase.h"

namespace TovixEngine::Ads {

/// A network's rewarded videos. "Watched to the end" reaches the caller once, whether it comes before or after the
/// close.
class RewardVideoAdController final : public AdControllerBase {
public:
    CallbackList<> _pOnNextClosed;
    CallbackList<> _pOnNextCompleted;

    void OnClosed();
    void OnCompleted();

private:
    void OnPreShowAd() override;
    void OnResetEvents() override;

    CallbackList<> _onNextCompletedAfterClosed;
};

}  // namespace TovixEngine::Ads
