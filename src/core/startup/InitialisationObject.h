#pragma once

#include <vector>

#include "core/jobs/JobManager.h"
#include "core/startup/InitialisationState.h"
#include "platform/object/Component.h"

/// The base of a component that is started by the start-up runner. It sets _currentState to INITIALISING or FINISHED in
/// startInitialising, and answers its state from updateInitialisation until it has finished.
class InitialisationObject : public Component, public JobManager::IJob {
public:
    InitialisationState _pInitialisationState() const { return _currentState; }
    /// Counts only when this job is queued again, as the children of the runner are when it starts.
    void AddInitialisationDependency(Ref<InitialisationObject> object);

    std::string _pName() const override { return Name(); }
    bool Start() override;
    void Update() override { _currentState = updateInitialisation(); }
    bool _pIsFinished() const override { return _currentState == InitialisationState::FINISHED; }

    void OnCreate() override;
    void OnDestroy() override;

protected:
    /// May leave the state as it is when it cannot start yet; it is then called again in the next frame.
    virtual void startInitialising() {}
    virtual InitialisationState updateInitialisation() { return _currentState; }

    InitialisationState _currentState = InitialisationState::WAITING_TO_START;

private:
    friend class InitialisationFacade;

    std::vector<Ref<InitialisationObject>> _initDepends;

    FIELDS(Component, _initDepends)
};
