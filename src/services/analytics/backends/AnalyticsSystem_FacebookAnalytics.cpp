/*
 * Start-up polls the social network once a frame and completes when it is ready; events then go
 * straight to it. CustomEvent makes no such check itself.
 */
#include "services/analytics/backends/AnalyticsSystem_FacebookAnalytics.h"

#include "platform/frame/Routine.h"
#include "platform/object/Registration.h"
#include "platform/services/SocialNetwork.h"

namespace TovixEngine::Analytics {

REGISTER(AnalyticsSystem_FacebookAnalytics)

bool AnalyticsSystem_FacebookAnalytics::Initialise(Callback<> onComplete) {
    StartRoutine(WaitForNetwork(std::move(onComplete)));
    return true;
}

// Takes the callback by value because the coroutine outlives the call to Initialise.
Routine AnalyticsSystem_FacebookAnalytics::WaitForNetwork(Callback<> onComplete) {
    while (!SocialNetwork::Current().IsInitialised()) co_await NextFrame();
    onComplete();
}

bool AnalyticsSystem_FacebookAnalytics::CustomEvent(const std::string& eventId, const EventData* eventData) {
    SocialNetwork::Current().LogAppEvent(eventId, std::nullopt, eventData ? eventData->ToJson() : Json());
    return true;
}

}  // namespace TovixEngine::Analytics
