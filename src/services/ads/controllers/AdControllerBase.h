#pragma once

#include <functional>

#include "platform/object/Callback.h"
#include "services/ads/AdTypes.h"

namespace TovixEngine::Ads {

/// The state of one type of advert at one network. It turns the network's reports into callbacks that run at most once.
class AdControllerBase {
public:
    using ReadyHook = std::function<bool()>;
    using PlacementHook = std::function<void(const Placement&)>;

    AdControllerBase() = default;
    AdControllerBase(const AdControllerBase&) = delete;
    AdControllerBase& operator=(const AdControllerBase&) = delete;
    virtual ~AdControllerBase() = default;

    // The network's operations. Without them an advert is always ready, and is shown as soon as it is asked for.
    ReadyHook _pAdReady;
    PlacementHook _pPrepareAd;
    PlacementHook _pShowAd;

    /// Asks the network anew, unless something is under way.
    EAdState _pState();
    /// False while an advert is being shown.
    bool PrepareAd(const Placement& placementID, Callback<> onReady = {}, Callback<> onError = {});
    /// Prepares one first if need be. Answers whether the show began or is waiting.
    bool ShowAd(const Placement& placementID, Callback<> onShown, Callback<> onClick, Callback<> onError);

    // The network's reports
    void OnReady();
    void OnShown();
    void OnClicked() { _pOnNextClicked.CallAll(); }
    /// Ends whatever is under way: only the error callbacks run.
    void OnError();

    void ResetEvents() { OnResetEvents(); }

protected:
    virtual void OnPreShowAd() {}
    virtual void OnResetEvents();
    void SetReadyOrNot() { _state = IsAdReady() ? EAdState::READY : EAdState::NOT_READY; }

    CallbackList<> _pOnNextReady;
    CallbackList<> _pOnNextShown;
    CallbackList<> _pOnNextClicked;
    CallbackList<> _pOnNextError;

private:
    bool IsAdReady() const { return !_pAdReady || _pAdReady(); }
    void AskNetworkToPrepare(const Placement& placementID);
    void AskNetworkToShow(const Placement& placementID);

    EAdState _state = EAdState::NOT_READY;
};

}  // namespace TovixEngine::Ads
