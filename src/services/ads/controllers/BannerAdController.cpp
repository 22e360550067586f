/*
 * Takes a banner off the screen according to its state: one that is showing is hidden at once, and
 * for one that is requested the hide waits for the shown report.
 */
#include "services/ads/controllers/BannerAdController.h"

namespace TovixEngine::Ads {

bool BannerAdController::HideBanner() {
    switch (_pState()) {
        case EAdState::NOT_READY:
        case EAdState::PREPARING:
        case EAdState::READY:
            return true;
        case EAdState::SHOW_REQUESTED:
            _pOnNextShown.Add(Callback<>::Unowned([this] { HideBanner(); }));
            return true;
        case EAdState::SHOWING:
            ResetEvents();
            if (_pHideBanner) _pHideBanner();
            SetReadyOrNot();
            return true;
    }
    return false;
}

}  // namespace TovixEngine::Ads
