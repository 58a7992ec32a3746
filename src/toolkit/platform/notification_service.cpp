/*
 * Schedules and cancels desktop notifications under ids chosen by the caller. platformIds links
 * each of those ids to the number the platform gave, which is needed to cancel it. Pushing removes
 * the old entry first, so an id has at most one number.
 */
#include "toolkit/platform/notification_service.h"

#include <map>

#include "core/platform/local_notification_manager.h"
#include "engine/platform/notifications.h"

namespace {
std::map<std::string, int> platformIds;
}

void NotificationService::PushNotification(const PushNotificationData& data) {
  RemoveNotification(data.NotificationId);
  platformIds[data.NotificationId] = Notifications::Schedule(
      {.title = data.Title, .text = data.Message, .icon = NotificationSettings::Instance().icon},
      ToLocalSeconds(data.FireDate));
}
void NotificationService::RemoveNotification(const std::string& notificationId) {
  // extract also drops the entry; an unknown id yields nothing and is ignored.
  if (const auto known = platformIds.extract(notificationId)) Notifications::Cancel(known.mapped());
}
void NotificationService::RemoveAllNotifications() {
  platformIds.clear();
  Notifications::CancelAll();
}
