/*
 * Declares the planner of reminders, whose public calls are safe to repeat: planning a type again
 * replaces its entry, and setting the same switch twice changes nothing.
 */
#pragma once
#include "core/prefs/stored.h"
#include "core/singletons/singleton_component.h"

class LocalNotificationManager;

// The numbers serve as notification ids, so changing one would leave reminders already planned
// under the old id out of reach.
ENUM(LocalNotificationType, None = 0, Daily = 1, DailyGift = 2, FreeChest = 3, MaxOfflineEarned = 4, DailyMission = 6)

// Plans what the player is reminded of when he is away. It begins with a gift taken after some matches.
class NotificationManager : public SingletonComponent<NotificationManager> {
 public:
  REFLECT(NotificationManager, registerNotificationsDelay, matchesCountForRegisterNotifications)

  void UpdateNotification(LocalNotificationType type);
  void UpdateDefaultNotifications();
  // Both flags are needed; enabling alone plans nothing for a player not yet registered.
  bool IsNotificationsAvailable() const { return IsRegisteredForNotifications && isNotificationsEnabled_; }
  void EnableNotifications() { SetNotificationsEnabled(true); }
  void DisableNotifications() { SetNotificationsEnabled(false); }
  Stored<bool> IsRegisteredForNotifications{"is_registered_for_notifications"};

  void Construct(Services& services) override;
  void OnEnable() override;
  // Plans afresh at each start, as dates may have moved on since the last run.
  void OnStart() override { UpdateDefaultNotifications(); }

 private:
  void SetNotificationsEnabled(bool isEnabled);
  void Register();
  void RegisterNotification(LocalNotificationType type, DateTime fireDate, int repeatTime = 1);
  void UnregisterNotification(LocalNotificationType type);

  float registerNotificationsDelay = 0.5f;
  int matchesCountForRegisterNotifications = 3;
  // On by default, so registration alone is enough to begin.
  Stored<bool> isNotificationsEnabled_{"is_notifications_enabled", true};
  LocalNotificationManager* localNotifications_ = nullptr;
};
