#include "services/notifications/PushNotificationsManager.h"

#include "persistence/SaveManager.h"
#include "platform/services/LocalNotifications.h"
#include "screens/ScreenQueries.h"
#include "screens/overlays/settings/ScreenOverlayLocalNotifications.h"
#include "services/notifications/ProjectLocalPushNotificationFacade.h"
#include "ui/localisation/LocalisationFacade.h"

bool PushNotificationsManager::_pHasShownNotificationRequest() {
    return SaveManager::HasKey(SK_HAS_SHOWN_NOTIFICATION_REQUEST);
}

void PushNotificationsManager::ShowLocalNotificationsScreen() {
    if (!LocalNotifications::Current().CanShow()) return;
    if (Facades<ScreenFacade>::Instance()) TryShowOverlay<ScreenOverlayLocalNotifications>();
    SaveManager::SaveField(SK_HAS_SHOWN_NOTIFICATION_REQUEST, true);
}

void PushNotificationsManager::SetResearchCompleteNotification(double seconds) {
    Schedule(NOTIFICATION_TITLE_RESEARCH_COMPLETE, NOTIFICATION_BODY_RESEARCH_COMPLETE, seconds);
}

void PushNotificationsManager::SetRechargeCompleteNotification(double seconds) {
    Schedule(NOTIFICATION_TITLE_RECHARGE_COMPLETE, NOTIFICATION_BODY_RECHARGE_COMPLETE, seconds);
}

void PushNotificationsManager::SetOfflineEarningsCapReachedNotification(double seconds) {
    Schedule(NOTIFICATION_TITLE_OFFLINE_EARNINGS_CAP, NOTIFICATION_BODY_OFFLINE_EARNINGS_CAP, seconds);
}

void PushNotificationsManager::Schedule(std::string_view titleKey, std::string_view bodyKey, double seconds) {
    const Ref<LocalisationFacade> texts = LocalisationFacade::Instance();
    ProjectLocalPushNotificationFacade::SendNotification(texts->GetString(titleKey), texts->GetString(bodyKey),
                                                         TimeSpan::FromSeconds(seconds));
}
