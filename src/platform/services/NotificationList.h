#pragma once

#include <map>

#include "platform/services/LocalNotifications.h"

/// Keeps what was sent until it is cancelled. By itself it behaves like a phone, but shows nothing.
class NotificationList : public LocalNotifications {
public:
    bool CanShow() const override { return true; }
    static bool IsAllowed();
    void SetAllowed(bool isAllowed) override;
    void Register(NotificationChannel channel) override;
    void Send(LocalNotification notification) override;
    void CancelAll() override { _all.clear(); }
    void ShowDue() override {}
    const std::vector<LocalNotification>& All() const override { return _all; }

protected:
    std::vector<LocalNotification> _all;

private:
    std::map<std::string, NotificationChannel> _channels;
};
