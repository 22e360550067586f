/*
 * Notes notifications in a list and in the log instead of showing them. A channel has to be
 * registered before anything is sent to it.
 */
#include "platform/services/LocalNotifications.h"

#include <map>

#include "platform/base/Log.h"

namespace {
class NotificationList final : public LocalNotifications {
public:
    // The id is still whole when it serves as the key: std::move only permits the move, which the
    // assignment then makes.
    void Register(NotificationChannel channel) override { _channels[channel.id] = std::move(channel); }
    void Send(LocalNotification notification) override {
        if (!_channels.contains(notification.channel)) {
            return Log::Warning("A notification goes nowhere: there is no channel \"" + notification.channel + "\"");
        }
        // Logged before the move below, which may leave the title empty.
        Log::Info("On a phone, a notification would come at " + notification.fireTime.ToText() + ": " +
                  notification.title);
        _all.push_back(std::move(notification));
    }
    void CancelAll() override { _all.clear(); }
    const std::vector<LocalNotification>& All() const override { return _all; }

private:
    std::map<std::string, NotificationChannel> _channels;
    std::vector<LocalNotification> _all;
};
}  // namespace

std::shared_ptr<LocalNotifications> LocalNotifications::MakeStandIn() { return std::make_shared<NotificationList>(); }
