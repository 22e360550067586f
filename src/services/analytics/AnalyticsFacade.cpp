/*
 * Starts the analytics backends, then fans custom events out to them. The systems found below this
 * object are initialised and given the global data, while those listed in _mainEventSystems
 * receive the events. Events that come through SendOrQueueCustomEvent before the facade is ready
 * wait in a static queue, and OnUpdateInitialising sends them, spaced in time, before the state
 * becomes FINISHED. A disabled facade starts no systems and drops the queued events in the same
 * steps.
 */
#include "services/analytics/AnalyticsFacade.h"

#include <fmt/format.h>

#include <memory>

#include "core/jobs/JobCounter.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"

namespace TovixEngine::Analytics {

REGISTER(AnalyticsFacade)

std::deque<AnalyticsFacade::QueuedCustomEventData>& AnalyticsFacade::Queue() {
    // Static, so that events can be queued before an instance exists.
    static PerRun<std::deque<QueuedCustomEventData>> _sCustomEventQueue;
    return _sCustomEventQueue;
}

void AnalyticsFacade::OnCreate() {
    WithInstance::OnCreate();
    if (!IsInstance()) {
        Log::Error(fmt::format("{}Instance already exists", LOG_TAG));
        SceneObject::Destroy(Object());
        return;
    }
}

// ---- start-up

void AnalyticsFacade::OnStartInitialising() {
    _isSendingQueuedEvents = false;
    _initState = InitialisationState::INITIALISING;
    if (_disableAnalytics) return OnSystemsStarted();
    _activeSystems = Object().GetAllBelow<IAnalyticsSystem>();
    FindMainEventSystems();
    StartSystems();
}

void AnalyticsFacade::FindMainEventSystems() {
    _mainEventSystemsInt.clear();
    for (const Ref<SceneObject>& object : _mainEventSystems) {
        if (!object) continue;
        if (const auto system = object->Get<IAnalyticsSystem>()) {
            _mainEventSystemsInt.push_back(system);
        } else {
            Log::Error(fmt::format("{}FindMainEventSystems: Failed to find IAnalyticsSystem script on SceneObject: {}",
                                   LOG_TAG, object->Path()));
        }
    }
}

void AnalyticsFacade::StartSystems() {
    const auto jobs = std::make_shared<JobCounter>([this] { OnSystemsStarted(); });
    const Callback<> endJob(*this, [jobs] { jobs->EndJob(); });
    // A job of its own, so that a backend that is ready at once does not end the count before the others have begun.
    jobs->BeginJob();
    for (const Ref<IAnalyticsSystem>& system : _activeSystems) {
        jobs->BeginJob();
        // False means that the system will not call endJob itself, so its job is ended here;
        // otherwise the start-up would never finish.
        if (!system->Initialise(endJob)) endJob();
    }
    // Pushed while this method's own job is still open, so the data is handed over before
    // OnSystemsStarted runs.
    PushGlobalData();
    endJob();
}

void AnalyticsFacade::PushGlobalData() {
    for (const Ref<IAnalyticsSystem>& system : _activeSystems) {
        // Systems with NONE get nothing here: FanOut merges the global data into their events
        // instead.
        if (system->_pGlobalDataHandling() == EGlobalDataHandling::SET_ONE) {
            for (const auto& [key, value] : _globalData) system->SetGlobalData(key, value);
        } else if (system->_pGlobalDataHandling() == EGlobalDataHandling::SET_ALL) {
            system->SetAllGlobalData(_globalData);
        }
    }
}

void AnalyticsFacade::OnSystemsStarted() {
    if (Queue().empty()) {
        _initState = InitialisationState::FINISHED;
    } else {
        _isSendingQueuedEvents = true;
    }
}

InitialisationState AnalyticsFacade::OnUpdateInitialising() {
    if (!_isSendingQueuedEvents) return _initState;
    if (_queuedEventTimer > 0) _queuedEventTimer -= Clock::Delta();
    // At most one event leaves in each call. With a spacing of 0.5 seconds, a timer at 0 and three
    // events waiting, they go at about 0, 0.5 and 1 second, and the call that sends the last one
    // also finishes the start-up.
    if (_queuedEventTimer <= 0 && !Queue().empty()) SendNextQueuedEvent();
    if (Queue().empty()) {
        _isSendingQueuedEvents = false;
        _initState = InitialisationState::FINISHED;
    }
    return _initState;
}

void AnalyticsFacade::SendNextQueuedEvent() {
    const QueuedCustomEventData oldest = std::move(Queue().front());
    Queue().pop_front();
    // FanOut is called directly, as CustomEvent refuses events until the state is FINISHED. When
    // analytics are disabled, the event is already off the queue and is simply dropped.
    if (!_disableAnalytics) FanOut(oldest._eventId, &oldest._eventData);
    _queuedEventTimer = _queuedEventSpacingSecs;
}

// ---- events

void AnalyticsFacade::SetGlobalData(const std::string& key, const EventValue& value) {
    if (!_globalData.Update(key, value)) return;
    for (const Ref<IAnalyticsSystem>& system : _activeSystems) {
        // The main systems with another handling pick up the change at the next event, in FanOut.
        // A value set before start-up arrives through PushGlobalData.
        if (system && system->_pGlobalDataHandling() == EGlobalDataHandling::SET_ONE) system->SetGlobalData(key, value);
    }
}

void AnalyticsFacade::CustomEvent(const std::string& eventId, const EventData* eventData) {
    if (_disableAnalytics) return;
    if (_initState != InitialisationState::FINISHED) {
        Log::Error(fmt::format("{}CustomEvent: AnalyticsFacade is not initialized: {}", LOG_TAG, eventId));
        return;
    }
    FanOut(eventId, eventData);
}

void AnalyticsFacade::SendOrQueueCustomEvent(const std::string& eventId, const EventData* eventData) {
    const Ref<AnalyticsFacade> facade = _pInstance();
    if (facade && facade->_pIsDisabled()) return;
    if (facade && facade->_pIsInitialized()) {
        facade->CustomEvent(eventId, eventData);
    } else {
        // The data is copied, since the caller's pointer need not outlive this call; null becomes
        // empty data.
        Queue().push_back({eventId, eventData ? *eventData : EventData()});
    }
}

void AnalyticsFacade::FanOut(const std::string& eventId, const EventData* eventData) {
    EventData merged = eventData ? *eventData : EventData();
    for (const auto& [key, value] : _globalData) merged.Update(key, value);

    int refusals = 0;
    for (const Ref<IAnalyticsSystem>& system : _mainEventSystemsInt) {
        if (!system) continue;
        const EGlobalDataHandling handling = system->_pGlobalDataHandling();
        if (handling == EGlobalDataHandling::SET_ALL) system->SetAllGlobalData(_globalData);
        // A system with NONE gets the merged copy. The others receive global data separately and
        // get the caller's own data, which may be null.
        if (!system->CustomEvent(eventId, handling == EGlobalDataHandling::NONE ? &merged : eventData)) ++refusals;
    }
    if (refusals > 0)
        Log::Warning(fmt::format("{}{} analytics systems did not process the event: {}", LOG_TAG, refusals, eventId));
}

}  // namespace TovixEngine::Analytics
