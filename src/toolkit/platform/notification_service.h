#pragma once
#include <string>

#include "core/util/date_time.h"

struct PushNotificationData {
  std::string NotificationId;  // of the caller's choice
  std::string Title, Message;
  DateTime FireDate;  // on the player's own clock
};

// Messages on the desktop at exactly the time asked for. The game's reminders go through LocalNotificationManager,
// which keeps them to the day and apart.
namespace NotificationService {
void PushNotification(const PushNotificationData& data);  // takes the place of one with the same id
void RemoveNotification(const std::string& notificationId);
void RemoveAllNotifications();  // those of others too
}  // namespace NotificationService
