#pragma once

#include <string>
#include <vector>

#include "platform/base/Enum.h"
#include "platform/io/DateTime.h"
#include "platform/services/Service.h"

ENUM(NotificationImportance, NONE, LOW, DEFAULT, HIGH)

struct NotificationChannel {
    std::string id, name, description;
    NotificationImportance importance = NotificationImportance::DEFAULT;
};

struct LocalNotification {
    std::string title, body;
    /// By the device's clock.
    DateTime fireTime;
    /// Empty: none.
    std::string smallIcon, largeIcon;
    std::string channel;
    /// Set by the service once its time has come.
    bool hasCome = false;
};

/// Messages that the device shows to the player later: on a phone also when the game does not run, on a desktop while
/// it is minimised.
class LocalNotifications : public Service<LocalNotifications> {
public:
    /// Whether this device has a place for them. Where it has none, nobody need be asked.
    virtual bool CanShow() const = 0;
    /// What the player answered. After a refusal none is shown, also in later runs, until it is taken back.
    virtual void SetAllowed(bool isAllowed) = 0;
    /// Again with the same id, it replaces the earlier one.
    virtual void Register(NotificationChannel channel) = 0;
    /// Needs a registered channel. None replaces another.
    virtual void Send(LocalNotification notification) = 0;
    /// Those that were shown, and those that still wait.
    virtual void CancelAll() = 0;
    /// For services that do not wake up by themselves. Called all the time, also while no frame runs.
    virtual void ShowDue() = 0;
    /// In the order in which they were sent.
    virtual const std::vector<LocalNotification>& All() const = 0;

    /// Keeps them for the run and shows none.
    static std::shared_ptr<LocalNotifications> MakeStandIn();
};
