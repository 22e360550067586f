#pragma once

#include <string>

#include "core/singletons/WithInstance.h"
#include "platform/base/Enum.h"
#include "platform/io/Http.h"
#include "platform/object/Component.h"

/// Mismatch: somebody answered in place of the server, as the login pages of public networks do.
ENUM(EConnectivity, Offline, PendingVerification, Error, Mismatch, NetVerified)

/// Finds out whether the server can be reached. It says Offline or NetVerified within its waiting time, whatever the
/// network does, and while offline goes on trying.
class ConnectivityVerifier : public WithInstance<ConnectivityVerifier> {
public:
    EConnectivity _pStatus() const { return _status; }

protected:
    void OnCreate() override;
    void OnUpdate() override;

    EConnectivity _status = EConnectivity::PendingVerification;

private:
    void Probe();

    /// When empty, the server of ConfigServerAddress is asked. Without either there is no network for the game.
    std::string _probeAddress;
    /// Must be in the answer.
    std::string _expectedText;
    float _waitSeconds = 1.5f;
    float _retrySeconds = 30;

    HttpRequest _request;
    double _probeTime = 0;

    FIELDS(Component, _probeAddress, _expectedText, _waitSeconds, _retrySeconds)
};
