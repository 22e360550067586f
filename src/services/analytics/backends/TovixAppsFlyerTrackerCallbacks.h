/*
 * Declares one static event for each kind of report and one handler that raises it. Listeners join
 * the events without needing the component, while the service reaches the handlers by name through
 * the HANDLERS list. A new report therefore needs an event, a handler and an entry in that list.
 */
#pragma once

#include <string>

#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

namespace TovixEngine::Analytics {

/// Takes the reports that the service sends to an object by the names of these handlers, logs them and passes them on.
class TovixAppsFlyerTrackerCallbacks final : public Component {
public:
    using TextEvent = Event<const std::string&>;

    // Static, so the events belong to the class: with two such components, a report to either
    // reaches the same listeners.
    static inline PerRun<TextEvent> _pOnReceiveConversionData;
    static inline PerRun<TextEvent> _pOnReceiveConversionDataWithError;
    static inline PerRun<TextEvent> _pOnFinishValidateReceipt;
    static inline PerRun<TextEvent> _pOnFinishValidateReceiptWithError;
    static inline PerRun<TextEvent> _pOnAppOpenAttribution;
    static inline PerRun<TextEvent> _pOnAppOpenAttributionFailure;
    static inline PerRun<TextEvent> _pOnInAppBillingFailure;
    static inline PerRun<TextEvent> _pOnInviteLinkGenerated;
    // The one event without a text, as its report brings none.
    static inline PerRun<Event<>> _pOnInAppBillingSuccess;

    // The spelling of these names is part of the contract with the sender; renaming one, even only
    // its case, breaks the match.
    void didReceiveConversionData(const std::string& text);
    void didReceiveConversionDataWithError(const std::string& text);
    void didFinishValidateReceipt(const std::string& text);
    void didFinishValidateReceiptWithError(const std::string& text);
    void onAppOpenAttribution(const std::string& text);
    void onAppOpenAttributionFailure(const std::string& text);
    void onInAppBillingFailure(const std::string& text);
    void onInviteLinkGenerated(const std::string& text);
    void onInAppBillingSuccess();
    // Only writes to the log and raises nothing; it is not among the HANDLERS.
    void printCallback(const std::string& text);

    void OnStart() override;

private:
    void Relay(const char* logLine, const std::string& text, TextEvent& event);

    FIELDS(Component)
    HANDLERS(didReceiveConversionData, didReceiveConversionDataWithError, didFinishValidateReceipt,
             didFinishValidateReceiptWithError, onAppOpenAttribution, onAppOpenAttributionFailure,
             onInAppBillingFailure, onInviteLinkGenerated, onInAppBillingSuccess)
};

}  // namespace TovixEngine::Analytics
