/*
 * Carries the completion callbacks over the close, because a network may report the end of a video
 * on either side of it.
 */
#include "services/ads/controllers/RewardVideoAdController.h"

namespace TovixEngine::Ads {

void RewardVideoAdController::OnClosed() {
    SetReadyOrNot();
    _pOnNextClosed.CallAll();
    if (!_pOnNextCompleted.IsEmpty()) _onNextCompletedAfterClosed = _pOnNextCompleted;
    ResetEvents();
}

void RewardVideoAdController::OnCompleted() {
    _pOnNextCompleted.CallAll();
    _onNextCompletedAfterClosed.CallAll();
}

void RewardVideoAdController::OnPreShowAd() {
    AdControllerBase::OnPreShowAd();
    // Callbacks left from the last video must not answer the completion of this one.
    _onNextCompletedAfterClosed.Clear();
}

void RewardVideoAdController::OnResetEvents() {
    AdControllerBase::OnResetEvents();
    _pOnNextClosed.Clear();
    _pOnNextCompleted.Clear();
}

}  // namespace TovixEngine::Ads
