#include "online/InternetTime.h"

#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/io/Http.h"
#include "platform/io/NumberText.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"

REGISTER(TovixEngine::InternetTime)

namespace TovixEngine {

namespace {
constexpr const char* TIME_LOG_TAG = "[InternetTime] ";
}  // namespace

bool InternetTime::_pHasInternetTime() {
    const Ref<InternetTime> instance = _pInstance();
    return instance && (instance->_hasValidCachedTimeData || instance->_useDeviceTime);
}

DateTime InternetTime::_pFallbackNow() {
    const Ref<InternetTime> instance = _pInstance();
    if (instance) return instance->GetNow(true);
    Log::Warning(TIME_LOG_TAG + std::string("No InternetTime instance"));
    return _pDeviceNow();
}

DateTime InternetTime::GetNow(bool fallBack) const {
    if (_useDeviceTime) return _pDeviceNow();
    if (_hasValidCachedTimeData) return _cachedServerTime + (_pDeviceNow() - _cachedDeviceTime);
    if (fallBack) return _pDeviceNow();
    Log::Error(TIME_LOG_TAG + std::string("GetNow: No valid time data"));
    return {};
}

void InternetTime::OnCreate() {
    WithInstance::OnCreate();
    ObjectRegistry::KeepForever(Object());
    if (_initType == EInitializeType::AWAKE) Init({});
}

void InternetTime::OnStart() {
    Component::OnStart();
    if (_initType == EInitializeType::START) Init({});
}

void InternetTime::Init(Callback<> onComplete) {
    GetInternetTime(Callback<>(*this, [this, onComplete] {
        _isInitialised = true;
        onComplete();
    }));
}

void InternetTime::GetInternetTime(Callback<> onComplete) { StartRoutine(Fetch(std::move(onComplete))); }

Routine InternetTime::Fetch(Callback<> onComplete) {
    const DateTime requestTime = _pDeviceNow();
    const HttpRequest request = HttpRequest::Get(_timePageUrl);
    co_await WaitUntil([&request] { return request.IsDone(); });

    const auto serverTime = DateTime::ParseHttp(request.Header("date").value_or(""));
    if (!request.Error().empty()) {
        Log::Warning(TIME_LOG_TAG + ("GetInternetTime: Error: " + request.Error()));
    } else if (!serverTime) {
        Log::Warning(TIME_LOG_TAG + std::string("GetInternetTime: Error: the answer has no date"));
    } else {
        const TimeSpan roundTrip = _pDeviceNow() - requestTime;
        _cachedDeviceTime = requestTime + TimeSpan(roundTrip.Ticks() >> 1);
        _cachedServerTime = serverTime->ToLocal();
        _hasValidCachedTimeData = true;
    }
    OnServerTimeSyncComplete();
    onComplete();
}

void InternetTime::OnUpdate() {
    Component::OnUpdate();
    if (_isInitialised) UpdateServerTimeSync(Clock::UnscaledDelta());
}

void InternetTime::UpdateServerTimeSync(float deltaSeconds) {
    if (_serverTimeSyncTimer > 0) {
        _serverTimeSyncTimer -= deltaSeconds;
        if (_serverTimeSyncTimer <= 0) _wantServerTimeSync = true;
    }
    if (!_wantServerTimeSync) return;
    _wantServerTimeSync = false;
    GetInternetTime({});
}

void InternetTime::OnAppPause(bool isPaused) {
    Component::OnAppPause(isPaused);
    if (isPaused) {
        _wasPaused = true;
    } else if (_wasPaused && _isInitialised) {
        _wantServerTimeSync = true;
    }
}

void InternetTime::OnStartInitialising() {
    _initState = InitialisationState::INITIALISING;
    _initStartTime = Clock::RealTime();
    if (_initType == EInitializeType::INIT_FACADE) {
        Init(Callback<>(*this, [this] { _initState = InitialisationState::FINISHED; }));
    } else {
        _initState = InitialisationState::FINISHED;
    }
}

InitialisationState InternetTime::OnUpdateInitialising() {
    const bool isWaiting = _initState == InitialisationState::INITIALISING;
    if (isWaiting && _initWaitTimeout > 0 && Clock::RealTime() - _initStartTime > _initWaitTimeout) {
        Log::Warning(TIME_LOG_TAG + ("Initialization timed out after " + NumberText::Of(_initWaitTimeout)) +
                     " seconds");
        _initState = InitialisationState::FINISHED;
    }
    return _initState;
}

}  // namespace TovixEngine
