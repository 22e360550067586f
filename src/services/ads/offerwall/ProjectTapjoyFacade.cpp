/*
 * Keeps one offerwall placement loaded and carries the player from opening it to being paid. A
 * successful connection creates the placement and requests its content; the request ends when
 * content is ready, when there is none or when it fails. The static methods pass their calls to
 * the single instance. Closing the wall starts a currency transfer and asks for new content. The
 * ready state is cached so that its event is raised only on a change.
 */
#include "services/ads/offerwall/ProjectTapjoyFacade.h"

#include <utility>

#include "platform/base/Log.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/services/Offerwall.h"
#include "services/ads/offerwall/OfferwallTransfer.h"

REGISTER(ProjectTapjoyFacade)

namespace {
constexpr const char* NO_OFFERWALL_FACADE = "[ProjectTapjoyFacade] No instance";
}

void ProjectTapjoyFacade::OnCreate() {
    WithInstance::OnCreate();
    if (!IsInstance()) {
        Log::Error("[ProjectTapjoyFacade] Singleton instance already exists");
        // A second instance leaves before it subscribes, so the service's connection reports reach
        // only the first.
        return SceneObject::Destroy(*this);
    }
    ObjectRegistry::KeepForever(Object());
    Offerwall::Current().onConnectSuccess.Add<&ProjectTapjoyFacade::CreateOfferwallPlacement>(*this);
    Offerwall::Current().onConnectFailure.Add<&ProjectTapjoyFacade::OnConnectFailure>(*this);
}

bool ProjectTapjoyFacade::_pIsOfferwallReady() { return _pInstance() && _pInstance()->IsContentReady(); }

void ProjectTapjoyFacade::PrepareOfferwall() {
    if (!_pInstance()) return Log::Error(NO_OFFERWALL_FACADE);
    _pInstance()->CheckRequestOfferwallContent();
}

void ProjectTapjoyFacade::ShowOfferwall(Callback<> onComplete) {
    if (_pInstance()) return _pInstance()->ShowOfferwallPlacement(onComplete);
    Log::Error(NO_OFFERWALL_FACADE);
    onComplete();
}

void ProjectTapjoyFacade::CreateOfferwallPlacement() {
    // A service that connects anew does not get a second placement: a request may be waiting for the first.
    if (!_offerwallPlacement)
        _offerwallPlacement = Offerwall::Current().CreatePlacement(_pPlatformSettings()._offerwallPlacementName);
    if (!_offerwallPlacement)
        return Log::Error("[ProjectTapjoyFacade] CreateOfferwallPlacement: No Offerwall placement");
    CheckRequestOfferwallContent();
}

void ProjectTapjoyFacade::OnConnectFailure() { Log::Error("[ProjectTapjoyFacade] Failed to connect to Tapjoy"); }

bool ProjectTapjoyFacade::IsContentReady() const {
    return _offerwallPlacement && _offerwallPlacement->IsContentReady();
}

void ProjectTapjoyFacade::RefreshReadyState() {
    const bool isReady = IsContentReady();
    // The new state is stored before the event is raised, so a handler that leads back here sees
    // no change and does not raise it again.
    if (std::exchange(_cachedOfferwallReadyState, isReady) != isReady) _OnOfferwallReadyStateChanged->Raise();
}

void ProjectTapjoyFacade::CheckRequestOfferwallContent() {
    RefreshReadyState();
    // Asks only when a placement exists, nothing is loaded and no request is running, so callers
    // need not check first.
    if (_offerwallPlacement && !IsContentReady() && !_isRequestingOfferwallContent) RequestOfferwallContent();
}

void ProjectTapjoyFacade::RequestOfferwallContent(Callback<> onComplete) {
    if (!_offerwallPlacement) {
        Log::Error("[ProjectTapjoyFacade] RequestOfferwallContent: No Offerwall placement");
        return onComplete();
    }
    // A second caller joins the request that is under way: its callback is queued, and the
    // handlers are not added twice.
    _onOfferwallContentRequestComplete.Add(onComplete);
    if (std::exchange(_isRequestingOfferwallContent, true)) return;
    _offerwallPlacement->onContentReady.Add<&ProjectTapjoyFacade::EndContentRequest>(*this);
    _offerwallPlacement->onRequestSuccess.Add<&ProjectTapjoyFacade::OnRequestSuccess>(*this);
    _offerwallPlacement->onRequestFailure.Add<&ProjectTapjoyFacade::OnRequestFailure>(*this);
    _offerwallPlacement->RequestContent();
}

void ProjectTapjoyFacade::OnRequestSuccess() {
    // If there are offers, "content ready" is still to come.
    if (!_offerwallPlacement->IsContentAvailable()) EndContentRequest();
}

void ProjectTapjoyFacade::OnRequestFailure(const std::string& error) {
    Log::Warning("[ProjectTapjoyFacade] RequestOfferwallContent: " + error);
    EndContentRequest();
}

void ProjectTapjoyFacade::EndContentRequest() {
    // Handlers and flag are cleared before the callbacks run, so a callback that asks again can
    // start a fresh request.
    _offerwallPlacement->onContentReady.RemoveAll(*this);
    _offerwallPlacement->onRequestSuccess.RemoveAll(*this);
    _offerwallPlacement->onRequestFailure.RemoveAll(*this);
    _isRequestingOfferwallContent = false;
    _onOfferwallContentRequestComplete.CallAll();
    RefreshReadyState();
}

void ProjectTapjoyFacade::ShowOfferwallPlacement(Callback<> onComplete) {
    if (!IsContentReady()) {
        Log::Error(_offerwallPlacement ? "[ProjectTapjoyFacade] ShowOfferwallPlacement: Offerwall placement not ready"
                                       : "[ProjectTapjoyFacade] ShowOfferwallPlacement: No Offerwall placement");
        onComplete.CallGuarded();
        // There is nothing to show now, but content requested here can serve the next attempt.
        return CheckRequestOfferwallContent();
    }
    _offerwallPlacement->onContentDismiss.Add(*this, [this, onComplete] {
        // Taken off at each dismissal, or the next show would add a second handler and one
        // dismissal would transfer twice.
        _offerwallPlacement->onContentDismiss.RemoveAll(*this);
        TransferCurrency(onComplete);
        CheckRequestOfferwallContent();
    });
    _offerwallPlacement->ShowContent();
}

void ProjectTapjoyFacade::TransferCurrency(Callback<> onComplete) {
    // The service is handed a plain reference to the transfer, so this member keeps it alive while
    // the replies are awaited.
    _transfer = std::make_shared<OfferwallTransfer>(_toGoldExchangeRate, onComplete);
    _transfer->Begin();
}
