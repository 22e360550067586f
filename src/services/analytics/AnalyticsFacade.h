#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "core/startup/InitialisationProxy.h"
#include "platform/object/Component.h"
#include "services/analytics/IAnalyticsSystem.h"

namespace TovixEngine::Analytics {

/// Hands events, with the global parameters, to the backends on and below its object. Its start-up job waits for all of
/// them, without a time limit.
class AnalyticsFacade final : public WithInstance<AnalyticsFacade>, public InitialisationProxy::ITarget {
public:
    bool _pIsDisabled() const { return _disableAnalytics; }
    bool _pIsInitialized() const { return _initState == InitialisationState::FINISHED && !_disableAnalytics; }

    /// Lost, with an error line, before start-up has finished.
    void CustomEvent(const std::string& eventId, const EventData* eventData = nullptr);
    /// For events that may come early: they wait for the end of start-up.
    static void SendOrQueueCustomEvent(const std::string& eventId, const EventData* eventData = nullptr);
    static int _pQueuedEventCount() { return static_cast<int>(Queue().size()); }

    const EventData& _pGlobalData() const { return _globalData; }
    /// Without a value, removes the parameter. May be called before start-up.
    void SetGlobalData(const std::string& key, const EventValue& value);

    InitialisationState _pInitialisationState() const override { return _initState; }
    void _pInitialisationState(InitialisationState state) override { _initState = state; }
    void OnStartInitialising() override;
    InitialisationState OnUpdateInitialising() override;

    void OnCreate() override;

private:
    static constexpr std::string_view LOG_TAG = "[AnalyticsFacade] ";
    static constexpr bool DISABLE_ANALYTICS_DEFAULT = false;

    struct QueuedCustomEventData {
        std::string _eventId;
        EventData _eventData;
    };
    static std::deque<QueuedCustomEventData>& Queue();

    void FindMainEventSystems();
    void StartSystems();
    void PushGlobalData();
    void OnSystemsStarted();
    void SendNextQueuedEvent();
    void FanOut(const std::string& eventId, const EventData* eventData);

    /// The objects of the backends that get events. The others are only started and told the global parameters.
    std::vector<Ref<SceneObject>> _mainEventSystems;
    std::vector<Ref<IAnalyticsSystem>> _mainEventSystemsInt;
    std::vector<Ref<IAnalyticsSystem>> _activeSystems;
    EventData _globalData;
    bool _disableAnalytics = DISABLE_ANALYTICS_DEFAULT;
    InitialisationState _initState = InitialisationState::WAITING_TO_START;
    bool _isSendingQueuedEvents = false;
    float _queuedEventSpacingSecs = 0;
    float _queuedEventTimer = 0;

    FIELDS(Component, _mainEventSystems, _disableAnalytics, _queuedEventSpacingSecs)
};

}  // namespace TovixEngine::Analytics
