#pragma once

#include <string_view>

#include "core/singletons/WithInstance.h"
#include "core/startup/InitialisationObject.h"
#include "persistence/DevicePrefsValue.h"
#include "platform/base/PerRun.h"
#include "platform/io/DateTime.h"
#include "platform/object/Event.h"

namespace TovixEngine {

/// Decides, whenever the app comes to the foreground, whether a new play session begins or the last one goes on.
///
/// The first decision may be made before a listener exists: ask _pHasAlreadyBegunNewSession when subscribing.
class SessionFacade final : public WithInstance<SessionFacade, InitialisationObject> {
public:
    static constexpr float APP_CLOSED_LENGTH_MAX_DEFAULT = 600;
    static constexpr DateTime INVALID_APP_CLOSED_TIME{};

    static inline PerRun<Event<>> _OnBeginSession;
    static inline PerRun<Event<>> _OnEndSession;
    static inline PerRun<Event<>> _OnResumeSession;

    SessionFacade();

    static bool _pHasAlreadyBegunNewSession();
    static bool _pHasAlreadyResumedOldSession();
    /// Seconds in the foreground; inside _OnEndSession, those of the session that ended. Needs an instance.
    static float _pEndSessionLength();
    /// Since the app last came to the foreground.
    static TimeSpan _pCurrentSessionLength();

    static bool _pIsShowingFullScreenAd();
    static bool _pIsMakingPurchase();
    static bool CheckClosingForPopup() { return _pIsShowingFullScreenAd() || _pIsMakingPurchase(); }

    void OnCreate() override;
    void OnStart() override;
    void OnAppPause(bool isPaused) override;
    void OnAppQuit() override;
    void OnDestroy() override;

protected:
    void startInitialising() override { _currentState = InitialisationState::INITIALISING; }
    InitialisationState updateInitialisation() override;

private:
    static constexpr std::string_view LOG_TAG = "[SessionFacade] ";

    void OnAppOpened();
    void OnAppClosed();
    void DecideSession();
    void BeginSession();
    void ResumeSession();
    void SaveForegroundTime();

    /// The longest absence after which the session still goes on.
    float _appClosedLengthMaxSecs = APP_CLOSED_LENGTH_MAX_DEFAULT;

    bool _hasHandledAppOpened = false;
    bool _hasHandledAppClosed = false;
    DateTime _appOpenedTime;
    /// The foreground time before this moment is part of _sessionLength already.
    DateTime _countedUpToTime;
    DevicePrefsValue<DateTime> _appClosedTime;
    DevicePrefsValue<bool> _isNewSession;
    DevicePrefsValue<float> _sessionLength;
    bool _isClosedForPopup = false;

    FIELDS(InitialisationObject, _appClosedLengthMaxSecs)
};

}  // namespace TovixEngine
