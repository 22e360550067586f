#include "online/ConnectivityVerifier.h"

#include "core/helpers/FileHelper.h"
#include "online/ConfigServerAddress.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"

REGISTER(ConnectivityVerifier)

namespace {
constexpr const char* PROBED_FILE = "streams.json";
}

void ConnectivityVerifier::OnCreate() {
    WithInstance::OnCreate();
    if (_probeAddress.empty() && !ConfigServerAddress::root->empty())
        _probeAddress = FileHelper::CombinePaths({*ConfigServerAddress::root, PROBED_FILE});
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
    } else if (_status == EConnectivity::Offline && seconds > _retrySeconds && !_probeAddress.empty()) {
        Probe();
    } else if (_request && seconds > _waitSeconds) {
        _status = EConnectivity::Offline;  // until the answer comes after all
    }
}
