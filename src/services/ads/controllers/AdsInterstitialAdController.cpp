/*
 * On close, the state is settled first, then the close callbacks run, and then every waiting list
 * is emptied.
 */
#include "services/ads/controllers/AdsInterstitialAdController.h"

namespace TovixEngine::Ads {

void InterstitialAdController::OnClosed() {
    SetReadyOrNot();
    _pOnNextClosed.CallAll();
    ResetEvents();
}

void InterstitialAdController::OnResetEvents() {
    AdControllerBase::OnResetEvents();
    _pOnNextClosed.Clear();
}

}  // namespace TovixEngine::Ads
