#include "core/platform/local_notification_manager.h"

#include "core/logging/custom_debug.h"
#include "core/platform/intent_service.h"
#include "core/prefs/custom_prefs.h"
#include "engine/platform/notifications.h"

namespace {
using std::chrono::days;
using std::chrono::hours;
constexpr auto kEnabledKey = "are_notifications_enabled", kGameName = "Penguin";
constexpr hours MinNotificationHour(10), MaxNotificationHour(22);
constexpr TimeSpan kMinTimeBetweenNotifications = hours(1);

TimeSpan TimeOfDay(const DateTime& date) { return date - date.Date(); }
hours HourOf(const DateTime& date) { return std::chrono::floor<hours>(TimeOfDay(date)); }
}  // namespace

template struct RegisteredSettings<NotificationSettings>;

std::chrono::local_seconds ToLocalSeconds(const DateTime& date) {
  constexpr days kUnixEpoch(719'162);
  return std::chrono::local_seconds(std::chrono::floor<std::chrono::seconds>(date.Ticks() - kUnixEpoch));
}

void LocalNotificationManager::InitializeService() {
  background_ = IntentService::OnApplicationEnteredBackground.Subscribe(
      [this](bool isEnteredBackground) { OnApplicationEnteredBackground(isEnteredBackground); });
  areNotificationsEnabled_ =
      CustomPrefs::GetBool(kEnabledKey, NotificationSettings::Instance().defaultEnabledNotifications);
  if (areNotificationsEnabled_) ClearAllNotifications();
}
void LocalNotificationManager::SetNotificationsEnabled(bool areEnabled) {
  if (std::exchange(areNotificationsEnabled_, areEnabled) != areEnabled) CustomPrefs::SetBool(kEnabledKey, areEnabled);
}

bool LocalNotificationManager::IsTaken(const DateTime& date) const {
  return std::ranges::any_of(reminders_, [&](const Reminder& reminder) {
    return std::ranges::any_of(reminder.dates, [&](const DateTime& taken) {
      return std::chrono::abs(date - taken) < kMinTimeBetweenNotifications;
    });
  });
}
// A time in the night moves to the morning, and there to the first free hour of that day.
DateTime LocalNotificationManager::VerifyDate(DateTime date) const {
  const hours hour = HourOf(date);
  if (hour >= MinNotificationHour && hour < MaxNotificationHour) return date;
  date = date + (MinNotificationHour - hour) + (hour < MinNotificationHour ? days(0) : days(1));
  DateTime free = date;
  while (IsTaken(free) && HourOf(free) < MaxNotificationHour) free = free + kMinTimeBetweenNotifications;
  return HourOf(free) < MaxNotificationHour ? free : date;
}

bool LocalNotificationManager::CanRegisterNotificationForDate(const DateTime& date, const std::string& id) const {
  const DateTime now = DateTime::Now();
  if (date <= now) {
    CustomDebug::LogWarning("Notification date {} is less than {}, notification {} won't be set!", date.ToText(),
                            now.ToText(), id);
    return false;
  }
  if (date >= now + days(365)) {
    CustomDebug::LogWarning("Notification date is to big, notification {} won't be set!", id);
    return false;
  }
  if (IsTaken(date)) {
    CustomDebug::LogWarning("Time between notifications less, then minimal, notification {} won't be set!", id);
    return false;
  }
  return true;
}

bool LocalNotificationManager::RegisterLocalNotification(NotificationData data) {
  const std::string& id = data.notificationId;
  if (std::ranges::find(reminders_, id, &Reminder::Id) != reminders_.end()) {
    CustomDebug::LogWarning("Notification id already exists, notification {} won't be set!", id);
    return false;
  }
  data.fireDate = VerifyDate(data.fireDate);
  std::vector<DateTime> dates;
  for (int day = 0; day < data.notificationShowCount; ++day)
    if (const DateTime date = data.fireDate + days(day); CanRegisterNotificationForDate(date, id))
      dates.push_back(date);
  if (dates.empty()) return false;
  reminders_.push_back({std::move(data), std::move(dates)});
  if (isInBackground_ && areNotificationsEnabled_) Schedule(reminders_.back());
  return true;
}

void LocalNotificationManager::UnregisterLocalNotification(const std::string& notificationId) {
  const auto reminder = std::ranges::find(reminders_, notificationId, &Reminder::Id);
  if (reminder == reminders_.end()) return;
  std::ranges::for_each(reminder->platformIds, Notifications::Cancel);
  reminders_.erase(reminder);
}
void LocalNotificationManager::ClearAllNotifications() {
  reminders_.clear();
  Notifications::CancelAll();
}

void LocalNotificationManager::OnApplicationEnteredBackground(bool isEnteredBackground) {
  isInBackground_ = isEnteredBackground;
  Notifications::CancelAll();
  for (auto& reminder : reminders_) {
    reminder.platformIds.clear();
    if (isEnteredBackground && areNotificationsEnabled_) Schedule(reminder);
  }
}
void LocalNotificationManager::Schedule(Reminder& reminder) {
  const Notification notification{
      .title = reminder.data.notificationTitle.empty() ? kGameName : reminder.data.notificationTitle,
      .text = reminder.data.notificationText,
      .icon = NotificationSettings::Instance().icon};
  for (const DateTime& date : reminder.dates)
    if (date > DateTime::Now())
      reminder.platformIds.push_back(Notifications::Schedule(notification, ToLocalSeconds(date)));
}
