#include "online/ConnectivityVerifier.h"

#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"

REGISTER(ConnectivityVerifier)

void ConnectivityVerifier::OnCreate() {
    Component::OnCreate();
    if (!*_instance) _instance = Ref(*this);
    Probe();
}

void ConnectivityVerifier::Probe() {
    _probeTime = Clock::RealTime();
    if (_probeAddress.empty()) {
        _status = EConnectivity::Offline;
    } else {
        _request = HttpRequest::Get(_probeAddress);
    }
}

void ConnectivityVerifier::OnUpdate() {
    Component::OnUpdate();
    const double seconds = Clock::RealTime() - _probeTime;
    if (_request.IsDone()) {
        const bool isServer = _request.Error().empty() && _request.Text().find(_expectedText) != std::string_view::npos;
        _status = isServer ? EConnectivity::NetVerified : EConnectivity::Offline;
        _request = {};
    } else if (_request && seconds > _waitSeconds) {
        _status = EConnectivity::Offline;
        _request = {};
    } else if (!_request && _status == EConnectivity::Offline && seconds > _retrySeconds && !_probeAddress.empty()) {
        Probe();
    }
}
