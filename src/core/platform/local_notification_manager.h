#pragma once
#include <string>
#include <vector>

#include "core/singletons/settings_singleton.h"
#include "core/util/date_time.h"
#include "engine/scene/event.h"

struct NotificationSettings : SettingsSingleton<NotificationSettings> {
  bool defaultEnabledNotifications = true;  // until the player decides
  std::string icon = "art/penguin.svg";
  REFLECT(NotificationSettings, defaultEnabledNotifications, icon)
};

std::chrono::local_seconds ToLocalSeconds(const DateTime& date);  // as the desktop takes it

struct NotificationData {
  std::string notificationId;  // of the caller's choice
  std::string notificationTitle;
  std::string notificationText;
  DateTime fireDate;              // on the player's own clock
  int notificationShowCount = 1;  // days in a row, from fireDate on
};

// Plans reminders for when the player is away: by day only, and never two within an hour. They are handed
// to the desktop when the game goes to the background, or at once when it is there, and taken back when it
// returns.
class LocalNotificationManager {
 public:
  void InitializeService();

  bool AreNotificationsEnabled() const { return areNotificationsEnabled_; }
  void SetNotificationsEnabled(bool areEnabled);  // counts from the next change to the background on

  // False when nothing could be planned, or when the id is taken.
  bool RegisterLocalNotification(NotificationData data);
  void UnregisterLocalNotification(const std::string& notificationId);
  void ClearAllNotifications();

 private:
  struct Reminder {
    const std::string& Id() const { return data.notificationId; }
    NotificationData data;
    std::vector<DateTime> dates;   // accepted
    std::vector<int> platformIds;  // of what the desktop holds
  };
  void OnApplicationEnteredBackground(bool isEnteredBackground);
  DateTime VerifyDate(DateTime date) const;
  bool IsTaken(const DateTime& date) const;
  bool CanRegisterNotificationForDate(const DateTime& date, const std::string& id) const;
  void Schedule(Reminder& reminder);

  Subscription background_;
  bool areNotificationsEnabled_ = true;
  bool isInBackground_ = false;
  std::vector<Reminder> reminders_;
};
