#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "core/startup/InstantJob.h"
#include "platform/base/Enum.h"
#include "platform/io/DateTime.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/services/LocalNotifications.h"

/// Schedules reminders on the device, and withdraws all of them whenever the player is back.
class ProjectLocalPushNotificationFacade final : public WithInstance<ProjectLocalPushNotificationFacade>,
                                                 public InstantJob {
public:
    MEMBER_ENUM(EAndroidNotificationImportance, NULL_ = 0, LOW = 2, DEFAULT = 3, HIGH = 4)
    /// Bits that may be combined.
    MEMBER_ENUM(EIOSNotificationOption, NONE = 0, BADGE = 1, SOUND = 2, ALERT = 4)

    struct AndroidSettings {
        std::string _channelID;
        std::string _channelName;
        std::string _channelDescription;
        EAndroidNotificationImportance _channelImportance = EAndroidNotificationImportance::DEFAULT;
        RECORD(_channelID, _channelName, _channelDescription, _channelImportance)
    };
    /// For a build on that platform; nothing here reads them.
    struct IOSSettings {
        std::vector<EIOSNotificationOption> _authOptions{EIOSNotificationOption::BADGE, EIOSNotificationOption::ALERT};
        bool _showInForeground = true;
        std::vector<EIOSNotificationOption> _foregroundOptions{EIOSNotificationOption::SOUND,
                                                               EIOSNotificationOption::ALERT};
        bool _askPermissionOnSend = false;
        RECORD(_authOptions, _showInForeground, _foregroundOptions, _askPermissionOnSend)
    };
    struct NotificationData {
        std::string _title;
        /// The title is a key of the text table.
        bool _wantLocaliseTitle = false;
        std::string _body;
        bool _wantLocaliseBody = false;
        int _delayHrs = 0;
        int _delayMins = 0;
        int _delaySecs = 0;
        std::string _smallIcon = "icon_0";
        std::string _largeIcon;
        RECORD(_title, _wantLocaliseTitle, _body, _wantLocaliseBody, _delayHrs, _delayMins, _delaySecs, _smallIcon,
               _largeIcon)
    };

    /// In a second.
    static void SendNotification(const std::string& title, const std::string& body, const std::string& smallIcon = {},
                                 const std::string& largeIcon = {});
    /// With the game's cup as its icon.
    static void SendNotification(const std::string& title, const std::string& body, TimeSpan delay);
    static void SendNotification(const std::string& title, const std::string& body, TimeSpan delay,
                                 const std::string& smallIcon, const std::string& largeIcon);
    /// Answers inside the call: this platform needs no permission. An earlier refusal is taken back.
    static void RequestAuthorization(Callback<bool> onResult);

    void SendNotification(const NotificationData& data);
    void SendNotificationInternal(const std::string& title, const std::string& body, TimeSpan delay,
                                  const std::string& smallIcon, const std::string& largeIcon);
    /// Those that were shown, and those that still wait.
    void CancelNotifications();
    void ScheduleAppClosedNotifications();

    void OnCreate() override;
    void OnStart() override;
    void OnAppPause(bool isPaused) override;

private:
    static constexpr std::string_view LOG_TAG = "[ProjectLocalPushNotificationFacade] ";

    void RunStartUpJob() override { Initialize(); }
    void Initialize();
    void RegisterChannel();
    void AddDebugMenu();

    AndroidSettings _androidSettings;
    IOSSettings _iosSettings;
    /// Scheduled whenever the app pauses.
    std::vector<NotificationData> _appClosedNotifications;
    /// Offered on the debug page.
    std::vector<NotificationData> _testNotifications;
    NotificationChannel _channel;

    FIELDS(Component, _androidSettings, _iosSettings, _appClosedNotifications, _testNotifications)
};
