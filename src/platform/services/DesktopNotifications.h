#pragma once

#include <cstdint>
#include <memory>

#include "platform/services/NotificationList.h"

struct sd_bus;
struct sd_bus_message;

/// Lets the Linux desktop show notifications, through the service that every desktop has on its session bus. They come
/// for as long as the game runs, also while it is minimised.
class DesktopNotifications final : public NotificationList {
public:
    /// With the name under which the desktop knows the program.
    explicit DesktopNotifications(std::string program);

    bool CanShow() const override;
    void CancelAll() override;
    void ShowDue() override;

private:
    struct Closer {
        void operator()(sd_bus* bus) const;
    };

    void Show(const LocalNotification& notification);
    void OnAnswer(sd_bus_message* answer);
    void Close(std::uint32_t id);

    const std::string _program;
    std::unique_ptr<sd_bus, Closer> _bus;
    /// What the desktop calls those that it shows.
    std::vector<std::uint32_t> _shown;
};
