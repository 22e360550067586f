#pragma once

#include <string_view>

/// The game's own reminders, and the one time that it asks whether it may send them. A reminder lasts until the player
/// comes back, so schedule it when the app pauses.
class PushNotificationsManager {
public:
    static bool _pHasShownNotificationRequest();
    /// Asks nobody whose device shows no notifications. Counts as asked also when the prompt cannot be shown.
    static void ShowLocalNotificationsScreen();

    static void SetResearchCompleteNotification(double seconds);
    static void SetRechargeCompleteNotification(double seconds);
    static void SetOfflineEarningsCapReachedNotification(double seconds);

private:
    static constexpr std::string_view SK_HAS_SHOWN_NOTIFICATION_REQUEST = "HSNR";
    static constexpr std::string_view NOTIFICATION_TITLE_RESEARCH_COMPLETE = "LocalNotification_ResearchComplete_Title";
    static constexpr std::string_view NOTIFICATION_BODY_RESEARCH_COMPLETE = "LocalNotification_ResearchComplete";
    static constexpr std::string_view NOTIFICATION_TITLE_RECHARGE_COMPLETE =
        "LocalNotification_ResearchRefreshed_Title";
    static constexpr std::string_view NOTIFICATION_BODY_RECHARGE_COMPLETE = "LocalNotification_ResearchRefreshed";
    static constexpr std::string_view NOTIFICATION_TITLE_OFFLINE_EARNINGS_CAP = "LocalNotification_OfflineCap_Title";
    static constexpr std::string_view NOTIFICATION_BODY_OFFLINE_EARNINGS_CAP = "LocalNotification_OfflineCap";

    static void Schedule(std::string_view titleKey, std::string_view bodyKey, double seconds);
};
