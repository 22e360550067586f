#pragma once

#include <functional>

#include "core/startup/InitialisationProxy.h"
#include "platform/object/Component.h"

/// Whether the server can be reached. Start-up waits here until that is known.
class InternetCheckFacade final : public Component, public InitialisationProxy::ITarget {
public:
    /// Without a verifier the game is offline.
    static bool _pIsOnline();
    static bool _pIsReadyForInternetChecks() { return true; }
    static void RequestInternetCheck(const std::function<void(bool isOnline)>& callback);
    /// The verifier goes on checking by itself.
    static void DoRecheckInternetFromFlow() {}

    static bool _pHasInternetCheckResult();

    InitialisationState _pInitialisationState() const override { return _initState; }
    void _pInitialisationState(InitialisationState state) override { _initState = state; }
    void OnStartInitialising() override;
    InitialisationState OnUpdateInitialising() override;

    void OnCreate() override;

private:
    InitialisationState _initState = InitialisationState::WAITING_TO_START;

    FIELDS(Component)
};
