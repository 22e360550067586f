#include "services/notifications/ProjectLocalPushNotificationFacade.h"

#include <fmt/format.h>

#include <map>
#include <memory>

#include "debug/menu/TovixDebugMenuManager.h"
#include "online/InternetTime.h"
#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "ui/localisation/LocalisationFacade.h"

REGISTER(ProjectLocalPushNotificationFacade)

namespace {
using EImportance = ProjectLocalPushNotificationFacade::EAndroidNotificationImportance;

constexpr TimeSpan SHORTEST_DELAY(TimeSpan::TICKS_PER_SECOND);
constexpr const char* GAME_ICON = "icon_cup";

const std::map<EImportance, NotificationImportance> ANDROID_IMPORTANCE_LOOKUP = {
    {EImportance::NULL_, NotificationImportance::NONE},
    {EImportance::LOW, NotificationImportance::LOW},
    {EImportance::DEFAULT, NotificationImportance::DEFAULT},
    {EImportance::HIGH, NotificationImportance::HIGH}};

std::string Localised(const std::string& text, bool isKey) {
    return isKey ? LocalisationFacade::Instance()->GetString(text) : text;
}
}  // namespace

void ProjectLocalPushNotificationFacade::OnCreate() {
    WithInstance::OnCreate();
    if (!IsInstance()) {
        Log::Error(fmt::format("{}Singleton instance already exists", LOG_TAG));
        SceneObject::Destroy(*this);
        return;
    }
}

void ProjectLocalPushNotificationFacade::OnStart() {
    Component::OnStart();
    CancelNotifications();
}

void ProjectLocalPushNotificationFacade::OnAppPause(bool isPaused) {
    Component::OnAppPause(isPaused);
    if (isPaused) {
        ScheduleAppClosedNotifications();
    } else {
        CancelNotifications();
    }
}

void ProjectLocalPushNotificationFacade::Initialize() {
    RegisterChannel();
    AddDebugMenu();
}

void ProjectLocalPushNotificationFacade::RegisterChannel() {
    _channel = {.id = _androidSettings._channelID,
                .name = _androidSettings._channelName,
                .description = _androidSettings._channelDescription,
                .importance = ANDROID_IMPORTANCE_LOOKUP.at(_androidSettings._channelImportance)};
    LocalNotifications::Current().Register(_channel);
}

void ProjectLocalPushNotificationFacade::AddDebugMenu() {
    const auto page = std::make_shared<TovixDebugMenu>("NOTIFICATIONS");
    for (const NotificationData& data : _testNotifications)
        page->AddButton(data._title, [self = Ref(this), data] { self->SendNotification(data); });
    TovixDebugMenuManager::RegisterRootDebugMenu(page);
}

void ProjectLocalPushNotificationFacade::SendNotification(const std::string& title, const std::string& body,
                                                          const std::string& smallIcon, const std::string& largeIcon) {
    SendNotification(title, body, SHORTEST_DELAY, smallIcon, largeIcon);
}

void ProjectLocalPushNotificationFacade::SendNotification(const std::string& title, const std::string& body,
                                                          TimeSpan delay) {
    SendNotification(title, body, delay, GAME_ICON, {});
}

void ProjectLocalPushNotificationFacade::SendNotification(const std::string& title, const std::string& body,
                                                          TimeSpan delay, const std::string& smallIcon,
                                                          const std::string& largeIcon) {
    if (!_pExists()) return Log::Error(fmt::format("{}SendNotification: No instance", LOG_TAG));
    _pInstance()->SendNotificationInternal(title, body, delay, smallIcon, largeIcon);
}

void ProjectLocalPushNotificationFacade::SendNotification(const NotificationData& data) {
    const TimeSpan delay = TimeSpan::FromHours(data._delayHrs) + TimeSpan::FromMinutes(data._delayMins) +
                           TimeSpan::FromSeconds(data._delaySecs);
    SendNotificationInternal(Localised(data._title, data._wantLocaliseTitle),
                             Localised(data._body, data._wantLocaliseBody), delay, data._smallIcon, data._largeIcon);
}

void ProjectLocalPushNotificationFacade::SendNotificationInternal(const std::string& title, const std::string& body,
                                                                  TimeSpan delay, const std::string& smallIcon,
                                                                  const std::string& largeIcon) {
    LocalNotifications::Current().Send({.title = title,
                                        .body = body,
                                        .fireTime = TovixEngine::InternetTime::_pFallbackNow() + delay,
                                        .smallIcon = smallIcon,
                                        .largeIcon = largeIcon,
                                        .channel = _channel.id});
}

void ProjectLocalPushNotificationFacade::RequestAuthorization(Callback<bool> onResult) {
    const bool hasInstance = _pExists();
    if (hasInstance) {
        LocalNotifications::Current().SetAllowed(true);
    } else {
        Log::Error(fmt::format("{}RequestAuthorization: No instance", LOG_TAG));
    }
    onResult(hasInstance);
}

void ProjectLocalPushNotificationFacade::CancelNotifications() { LocalNotifications::Current().CancelAll(); }

void ProjectLocalPushNotificationFacade::ScheduleAppClosedNotifications() {
    for (const NotificationData& data : _appClosedNotifications) SendNotification(data);
}
