#include "services/lifecycle/SessionFacade.h"

#include <fmt/format.h>
#include <algorithm>
#include <string>

#include "online/InternetTime.h"
#include "persistence/DevicePrefsUtils.h"
#include "platform/base/Log.h"
#include "platform/io/Preferences.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "services/ads/AdFacade.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "services/purchasing/PurchaseFacade.h"

namespace TovixEngine {

REGISTER(SessionFacade)

SessionFacade::SessionFacade()
    : _appClosedTime("SSF_ACT", DevicePrefsUtils::GetDateTime, DevicePrefsUtils::SetDateTime, INVALID_APP_CLOSED_TIME),
      _isNewSession("SSF_INS", DevicePrefsUtils::GetBool, DevicePrefsUtils::SetBool, true),
      _sessionLength("SSF_SLN", Preferences::GetFloat, Preferences::SetFloat, 0.0f) {}

bool SessionFacade::_pHasAlreadyBegunNewSession() {
    const Ref<SessionFacade> session = _pInstance();
    return session && session->_hasHandledAppOpened && session->_isNewSession._pValue();
}

bool SessionFacade::_pHasAlreadyResumedOldSession() {
    const Ref<SessionFacade> session = _pInstance();
    return session && session->_hasHandledAppOpened && !session->_isNewSession._pValue();
}

float SessionFacade::_pEndSessionLength() { return _pInstance()->_sessionLength._pValue(); }

TimeSpan SessionFacade::_pCurrentSessionLength() {
    const Ref<SessionFacade> session = _pInstance();
    if (!session || session->_appOpenedTime.IsNone()) return {};
    return std::max(TimeSpan(), InternetTime::_pFallbackNow() - session->_appOpenedTime);
}

bool SessionFacade::_pIsShowingFullScreenAd() {
    const Ref<Ads::AdFacade> ads = Ads::AdFacade::_pInstance();
    return ads && ads->_pIsShowingFullScreenAd();
}

bool SessionFacade::_pIsMakingPurchase() {
    const Ref<Purchasing::PurchaseFacade> purchases = Purchasing::PurchaseFacade::_pInstance();
    return purchases && purchases->_pIsMakingPurchase();
}

void SessionFacade::OnCreate() {
    if (_pInstance()) {
        Log::Error(fmt::format("{}Singleton instance already exists", LOG_TAG));
        SceneObject::Destroy(*this);
        return;
    }
    WithInstance::OnCreate();
    ObjectRegistry::KeepForever(Object());
    OnApplicationPauseManager::RegisterOnSaveCallBack<&SessionFacade::SaveForegroundTime>(*this);
}

void SessionFacade::OnStart() {
    InitialisationObject::OnStart();
    if (IsInstance()) OnAppOpened();
}

// A window that only loses the focus plays on, and so does its session.
void SessionFacade::OnAppPause(bool isPaused) {
    InitialisationObject::OnAppPause(isPaused);
    if (!IsInstance()) return;
    if (isPaused) {
        OnAppClosed();
    } else {
        OnAppOpened();
    }
}

void SessionFacade::OnAppQuit() {
    InitialisationObject::OnAppQuit();
    if (IsInstance()) OnAppClosed();
}

void SessionFacade::OnDestroy() {
    if (!IsInstance()) return;
    WithInstance::OnDestroy();
    OnAppClosed();
}

InitialisationState SessionFacade::updateInitialisation() {
    return _hasHandledAppOpened ? InitialisationState::FINISHED : _currentState;
}

void SessionFacade::OnAppOpened() {
    if (_hasHandledAppOpened) return;
    _appOpenedTime = _countedUpToTime = InternetTime::_pFallbackNow();
    if (_isClosedForPopup) {
        _isClosedForPopup = false;
    } else {
        DecideSession();
    }
    _hasHandledAppOpened = true;
    _hasHandledAppClosed = false;
}

void SessionFacade::OnAppClosed() {
    if (_hasHandledAppClosed) return;
    _isClosedForPopup = CheckClosingForPopup();
    SaveForegroundTime();
    _hasHandledAppClosed = true;
    _hasHandledAppOpened = false;
}

void SessionFacade::DecideSession() {
    const DateTime closedTime = _appClosedTime._pValue();
    if (closedTime == INVALID_APP_CLOSED_TIME) {
        BeginSession();
    } else if ((_appOpenedTime - closedTime).TotalSeconds() > _appClosedLengthMaxSecs) {
        _OnEndSession->Raise();
        BeginSession();
    } else {
        ResumeSession();
    }
}

void SessionFacade::BeginSession() {
    _isNewSession._pValue(true);
    _sessionLength._pValue(0);
    _OnBeginSession->Raise();
}

void SessionFacade::ResumeSession() {
    _isNewSession._pValue(false);
    _OnResumeSession->Raise();
}

// Also with every save, so that after a crash the absence counts from there.
void SessionFacade::SaveForegroundTime() {
    if (!_hasHandledAppOpened) return;
    const DateTime now = InternetTime::_pFallbackNow();
    const double seconds = std::max(0.0, (now - _countedUpToTime).TotalSeconds());
    _sessionLength._pValue(_sessionLength._pValue() + static_cast<float>(seconds));
    _countedUpToTime = now;
    _appClosedTime._pValue(now);
}

}  // namespace TovixEngine
