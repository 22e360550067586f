/*
 * Runs an advert through ready, preparing, show requested and showing, while the callers'
 * callbacks wait in lists. PrepareAd and ShowAd ask the network through its hooks; the network
 * answers through OnReady, OnShown and OnError, which move the state and run the matching list. A
 * show without a ready advert prepares one first and starts itself again from the ready list.
 */
#include "services/ads/controllers/AdControllerBase.h"

namespace TovixEngine::Ads {

EAdState AdControllerBase::_pState() {
    // Only the two idle states follow the network's own answer. The others hold until a report or
    // a hide ends them, so a poll cannot cut short a request.
    if (_state == EAdState::NOT_READY || _state == EAdState::READY) SetReadyOrNot();
    return _state;
}

bool AdControllerBase::PrepareAd(const Placement& placementID, Callback<> onReady, Callback<> onError) {
    const EAdState state = _pState();
    if (state == EAdState::SHOW_REQUESTED || state == EAdState::SHOWING) return false;
    if (state == EAdState::READY) {
        onReady();
        return true;
    }
    // Registered before the network is asked, since a hook may report at once, and without a hook
    // the controller does so itself.
    _pOnNextReady.Add(onReady);
    _pOnNextError.Add(onError);
    if (state == EAdState::NOT_READY) AskNetworkToPrepare(placementID);
    return true;
}

void AdControllerBase::AskNetworkToPrepare(const Placement& placementID) {
    _state = EAdState::PREPARING;
    if (_pPrepareAd) {
        _pPrepareAd(placementID);
    } else if (IsAdReady()) {
        OnReady();
    } else {
        OnError();
    }
}

bool AdControllerBase::ShowAd(const Placement& placementID, Callback<> onShown, Callback<> onClick,
                              Callback<> onError) {
    const EAdState state = _pState();
    if (state == EAdState::NOT_READY || state == EAdState::PREPARING) {
        // Needs no owner: it is kept in this controller's own list.
        const auto showAgain = Callback<>::Unowned([=, this] { ShowAd(placementID, onShown, onClick, onError); });
        PrepareAd(placementID, showAgain, onError);
        // A preparation that fails inside the call has already run onError and leaves NOT_READY,
        // which gives false.
        return _pState() != EAdState::NOT_READY;
    }
    if (state == EAdState::SHOWING) {
        onShown();
    } else {
        _pOnNextShown.Add(onShown);
    }
    _pOnNextClicked.Add(onClick);
    _pOnNextError.Add(onError);
    if (state == EAdState::READY) AskNetworkToShow(placementID);
    return true;
}

void AdControllerBase::AskNetworkToShow(const Placement& placementID) {
    _state = EAdState::SHOW_REQUESTED;
    OnPreShowAd();
    if (_pShowAd) {
        _pShowAd(placementID);
    } else {
        OnShown();
    }
}

void AdControllerBase::OnReady() {
    const EAdState state = _pState();
    if (state == EAdState::NOT_READY || state == EAdState::PREPARING) _state = EAdState::READY;
    if (state != EAdState::PREPARING) return;
    // A show that waited adds its error callback anew, and must not hear of a later failure twice.
    _pOnNextError.Clear();
    _pOnNextReady.CallAll();
}

void AdControllerBase::OnShown() {
    _state = EAdState::SHOWING;
    _pOnNextShown.CallAll();
}

void AdControllerBase::OnError() {
    SetReadyOrNot();
    _pOnNextError.CallAll();
    ResetEvents();
}

void AdControllerBase::OnResetEvents() {
    _pOnNextReady.Clear();
    _pOnNextShown.Clear();
    _pOnNextClicked.Clear();
    _pOnNextError.Clear();
}

}  // namespace TovixEngine::Ads
