/*
 * Holds channels and sent notifications in memory, while the player's refusal lives in the
 * preferences and outlasts the run.
 */
#include "platform/services/NotificationList.h"

#include "platform/base/Log.h"
#include "platform/io/Preferences.h"

namespace {
constexpr const char* ARE_REFUSED = "NotificationsRefused";
}

// The key's presence alone is the refusal; its value is not read. A player who was never asked
// counts as allowing.
bool NotificationList::IsAllowed() { return !Preferences::HasKey(ARE_REFUSED); }

void NotificationList::SetAllowed(bool isAllowed) {
    if (isAllowed) {
        Preferences::DeleteKey(ARE_REFUSED);
    } else {
        Preferences::SetInt(ARE_REFUSED, 1);
    }
}

void NotificationList::Register(NotificationChannel channel) { _channels[channel.id] = std::move(channel); }

// Does not look at the refusal: the notification is listed all the same, and DesktopNotifications
// asks IsAllowed once it is due.
void NotificationList::Send(LocalNotification notification) {
    if (!_channels.contains(notification.channel)) {
        return Log::Warning("A notification goes nowhere: there is no channel \"" + notification.channel + "\"");
    }
    Log::Info("A notification is due at " + notification.fireTime.ToText() + ": " + notification.title);
    _all.push_back(std::move(notification));
}

std::shared_ptr<LocalNotifications> LocalNotifications::MakeStandIn() { return std::make_shared<NotificationList>(); }
