#include "online/InternetCheckFacade.h"

#include "online/ConnectivityVerifier.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"

REGISTER(InternetCheckFacade)

void InternetCheckFacade::OnCreate() {
    Component::OnCreate();
    ObjectRegistry::KeepForever(Object());
}

bool InternetCheckFacade::_pIsOnline() {
    const auto verifier = ConnectivityVerifier::_pInstance();
    return verifier && verifier->_pStatus() == EConnectivity::NetVerified;
}

void InternetCheckFacade::RequestInternetCheck(const std::function<void(bool isOnline)>& callback) {
    if (callback) callback(_pIsOnline());
}

bool InternetCheckFacade::_pHasInternetCheckResult() {
    const auto verifier = ConnectivityVerifier::_pInstance();
    return !verifier || verifier->_pStatus() == EConnectivity::Offline ||
           verifier->_pStatus() == EConnectivity::NetVerified;
}

void InternetCheckFacade::OnStartInitialising() {
    _initState = _pHasInternetCheckResult() ? InitialisationState::FINISHED : InitialisationState::INITIALISING;
}

InitialisationState InternetCheckFacade::OnUpdateInitialising() {
    if (_pHasInternetCheckResult()) _initState = InitialisationState::FINISHED;
    return _initState;
}
