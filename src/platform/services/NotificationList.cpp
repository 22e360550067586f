#include "platform/services/NotificationList.h"

#include "platform/base/Log.h"

void NotificationList::Register(NotificationChannel channel) { _channels[channel.id] = std::move(channel); }

void NotificationList::Send(LocalNotification notification) {
    if (!_channels.contains(notification.channel)) {
        return Log::Warning("A notification goes nowhere: there is no channel \"" + notification.channel + "\"");
    }
    Log::Info("A notification is due at " + notification.fireTime.ToText() + ": " + notification.title);
    _all.push_back(std::move(notification));
}

std::shared_ptr<LocalNotifications> LocalNotifications::MakeStandIn() { return std::make_shared<NotificationList>(); }
