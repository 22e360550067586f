#pragma once

#include <string>

#include "core/singletons/WithInstance.h"
#include "core/startup/InitialisationProxy.h"
#include "platform/frame/Routine.h"
#include "platform/io/DateTime.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"

namespace TovixEngine {

/// A clock that follows a server's, so that nobody gains time by changing the device's date. It goes on from the last
/// answer by the device's clock. All times are local.
class InternetTime final : public WithInstance<InternetTime, Component, KeepInstance::LAST>,
                           public InitialisationProxy::ITarget {
public:
    static bool _pHasInternetTime();
    /// These two need an instance, and a time from the server.
    static DateTime _pInternetNow() { return _pInstance()->GetNow(false); }
    static DateTime _pInternetToday() { return _pInternetNow().Date(); }
    static DateTime _pDeviceNow() { return DateTime::Now(); }
    static DateTime _pDeviceToday() { return _pDeviceNow().Date(); }
    /// The server's time when it is known, else the device's.
    static DateTime _pFallbackNow();
    static DateTime _pFallbackToday() { return _pFallbackNow().Date(); }

    DateTime GetNow(bool fallBack) const;
    void Init(Callback<> onComplete);
    /// Asks the server. The callback comes in any case.
    void GetInternetTime(Callback<> onComplete);
    /// In the next frame.
    void RequestServerTimeSync() { _wantServerTimeSync = true; }
    void ScheduleServerTimeSync() { _serverTimeSyncTimer = _serverTimeSyncPeriodSecs; }
    void UpdateServerTimeSync(float deltaSeconds);

    InitialisationState _pInitialisationState() const override { return _initState; }
    void _pInitialisationState(InitialisationState state) override { _initState = state; }
    void OnStartInitialising() override;
    InitialisationState OnUpdateInitialising() override;

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnAppPause(bool isPaused) override;

private:
    Routine Fetch(Callback<> onComplete);
    void OnServerTimeSyncComplete() { ScheduleServerTimeSync(); }

    EInitializeType _initType = EInitializeType::AWAKE;
    bool _useDeviceTime = false;
    /// 0 is never.
    float _serverTimeSyncPeriodSecs = 0;
    /// How long start-up waits for the first answer; 0 is without end.
    float _initWaitTimeout = 0;
    /// Any page whose answers carry a date will do. Without one every request fails.
    std::string _timePageUrl;

    bool _isInitialised = false;
    float _serverTimeSyncTimer = 0;
    bool _wantServerTimeSync = false;
    bool _hasValidCachedTimeData = false;
    /// What the device's clock showed when the server's showed the other.
    DateTime _cachedDeviceTime;
    DateTime _cachedServerTime;
    bool _wasPaused = false;
    InitialisationState _initState = InitialisationState::WAITING_TO_START;
    double _initStartTime = 0;

    FIELDS(Component, _initType, _useDeviceTime, _serverTimeSyncPeriodSecs, _initWaitTimeout, _timePageUrl)
};

}  // namespace TovixEngine
