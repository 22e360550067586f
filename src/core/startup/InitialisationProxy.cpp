/*
 * Lets a component with another base take part in start-up by passing the job's calls on to it as
 * an ITarget. The target's state is set to waiting before the job is queued, then copied back
 * after the start and on each update.
 */
#include "core/startup/InitialisationProxy.h"

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/object/Registration.h"

REGISTER(InitialisationProxy)

void InitialisationProxy::OnCreate() {
    if (_targetScript) {
        _target = _targetScript.As<ITarget>();
        // Naming an object means its first component, which need not be the one.
        if (!_target) _target = _targetScript->Get<ITarget>();
        if (!_target) {
            Log::Error(fmt::format("{}Target script '{}' does not implement ITarget interface", LOG_TAG,
                                   _targetScript->Description()));
            // Leaves before the base's OnCreate, so a proxy with an unsuitable target is never
            // queued.
            return;
        }
    }
    if (_target) _target->_pInitialisationState(InitialisationState::WAITING_TO_START);
    InitialisationObject::OnCreate();
}

void InitialisationProxy::OnDestroy() {
    if (_target) _target->_pInitialisationState(InitialisationState::FINISHED);
    InitialisationObject::OnDestroy();
}

void InitialisationProxy::startInitialising() {
    if (!_target) return;
    _target->OnStartInitialising();
    _currentState = _target->_pInitialisationState();
}

InitialisationState InitialisationProxy::updateInitialisation() {
    return _target ? _target->OnUpdateInitialising() : _currentState;
}
