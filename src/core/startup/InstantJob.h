#pragma once

#include "core/startup/InitialisationProxy.h"

/// For a component whose start-up job is done within one call. A proxy on its object names it.
class InstantJob : public InitialisationProxy::ITarget {
public:
    InitialisationState _pInitialisationState() const final { return _initialisationState; }
    void _pInitialisationState(InitialisationState state) final { _initialisationState = state; }
    void OnStartInitialising() final {
        _initialisationState = InitialisationState::INITIALISING;
        RunStartUpJob();
        _initialisationState = InitialisationState::FINISHED;
    }
    InitialisationState OnUpdateInitialising() final { return _initialisationState; }

protected:
    virtual void RunStartUpJob() {}

private:
    InitialisationState _initialisationState = InitialisationState::WAITING_TO_START;
};
