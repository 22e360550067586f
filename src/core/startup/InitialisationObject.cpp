/*
 * Puts a job into the runner's queue when it is created and takes it out when it is destroyed. In
 * between, Start and Update move _currentState on towards FINISHED.
 */
#include "core/startup/InitialisationObject.h"

#include <algorithm>

#include "core/startup/InitialisationFacade.h"
#include "platform/object/Registration.h"

REGISTER(InitialisationObject)

void InitialisationObject::OnCreate() {
    Component::OnCreate();
    if (const Ref<InitialisationFacade> runner = InitialisationFacade::_pInstance()) runner->addToQueue(*this);
    _currentState = InitialisationState::WAITING_TO_START;
}

void InitialisationObject::OnDestroy() {
    _currentState = InitialisationState::FINISHED;
    if (InitialisationFacade::_pExists()) InitialisationFacade::_pInstance()->removeFromQueue(*this);
    Component::OnDestroy();
}

void InitialisationObject::AddInitialisationDependency(Ref<InitialisationObject> object) {
    if (_currentState == InitialisationState::FINISHED) {
        // Only a warning: the dependency is still recorded below, unless it is there already.
        Log::Warning(
            "[InitialisationObject] Adding dependency: New dependency will have no effect because initialisaion has "
            "already finished",
            Description());
    }
    if (std::ranges::find(_initDepends, object) == _initDepends.end()) _initDepends.push_back(object);
}

bool InitialisationObject::Start() {
    startInitialising();
    // False means that startInitialising left the state untouched, so the job still counts as not
    // started.
    return _currentState != InitialisationState::WAITING_TO_START;
}
