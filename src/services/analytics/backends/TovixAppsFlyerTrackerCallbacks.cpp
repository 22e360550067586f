/*
 * Turns each report from the tracking service into a log line followed by a static event. The
 * reports that carry text share Relay, which does both steps; the billing success has no text and
 * does them itself. Nothing is parsed or stored, so a report raised while nobody listens is not
 * repeated later.
 */
#include "services/analytics/backends/TovixAppsFlyerTrackerCallbacks.h"

#include "platform/base/Log.h"
#include "platform/object/Registration.h"

namespace TovixEngine::Analytics {

REGISTER(TovixAppsFlyerTrackerCallbacks)

void TovixAppsFlyerTrackerCallbacks::OnStart() {
    Component::OnStart();
    // Shows in the log that the object exists and has started.
    printCallback("AppsFlyerTrackerCallbacks on Start");
}

void TovixAppsFlyerTrackerCallbacks::printCallback(const std::string& text) { Log::Info(text); }

// The event comes by reference, so the raise reaches the listeners added to the static member.
void TovixAppsFlyerTrackerCallbacks::Relay(const char* logLine, const std::string& text, TextEvent& event) {
    // Logged before the raise, so the report stands in the log ahead of whatever its listeners
    // write.
    printCallback(logLine + text);
    event.Raise(text);
}

// Raises an event without arguments, which does not fit Relay's TextEvent parameter.
void TovixAppsFlyerTrackerCallbacks::onInAppBillingSuccess() {
    printCallback("AppsFlyerTrackerCallbacks:: got onInAppBillingSuccess succcess");
    _pOnInAppBillingSuccess->Raise();
}

void TovixAppsFlyerTrackerCallbacks::didReceiveConversionData(const std::string& text) {
    Relay("AppsFlyerTrackerCallbacks:: got conversion data = ", text, _pOnReceiveConversionData);
}

// Errors have an event of their own, so a listener for conversion data does not hear of a failure
// unless it joins this one too.
void TovixAppsFlyerTrackerCallbacks::didReceiveConversionDataWithError(const std::string& text) {
    Relay("AppsFlyerTrackerCallbacks:: got conversion data error = ", text, _pOnReceiveConversionDataWithError);
}

void TovixAppsFlyerTrackerCallbacks::didFinishValidateReceipt(const std::string& text) {
    Relay("AppsFlyerTrackerCallbacks:: got didFinishValidateReceipt  = ", text, _pOnFinishValidateReceipt);
}

void TovixAppsFlyerTrackerCallbacks::didFinishValidateReceiptWithError(const std::string& text) {
    Relay("AppsFlyerTrackerCallbacks:: got idFinishValidateReceiptWithError error = ", text,
          _pOnFinishValidateReceiptWithError);
}

void TovixAppsFlyerTrackerCallbacks::onAppOpenAttribution(const std::string& text) {
    Relay("AppsFlyerTrackerCallbacks:: got onAppOpenAttribution  = ", text, _pOnAppOpenAttribution);
}

void TovixAppsFlyerTrackerCallbacks::onAppOpenAttributionFailure(const std::string& text) {
    Relay("AppsFlyerTrackerCallbacks:: got onAppOpenAttributionFailure error = ", text, _pOnAppOpenAttributionFailure);
}

void TovixAppsFlyerTrackerCallbacks::onInAppBillingFailure(const std::string& text) {
    Relay("AppsFlyerTrackerCallbacks:: got onInAppBillingFailure error = ", text, _pOnInAppBillingFailure);
}

void TovixAppsFlyerTrackerCallbacks::onInviteLinkGenerated(const std::string& text) {
    // The text is handed on unchanged, as with the other reports.
    Relay("AppsFlyerTrackerCallbacks:: generated userInviteLink ", text, _pOnInviteLinkGenerated);
}

}  // namespace TovixEngine::Analytics
