#include "core/platform/local_notification_manager.h"

#include "core/logging/custom_debug.h"
#include "core/platform/intent_service.h"
#include "core/prefs/custom_prefs.h"
#include "engine/platform/notifications.h"

namespace {
using std::chrono::days;
using std::chrono::hours;
constexpr auto kEnabledKey = "are_notifications_enabled";
constexpr hours MinNotificationHour(10), MaxNotificationHour(22);
constexpr TimeSpan kMinTimeBetweenNotifications = hours(1);

TimeSpan TimeOfDay(const DateTime& date) { return date - date.Date(); }
hours HourOf(const DateTime& date) { return std::chrono::floor<hours>(TimeOfDay(date)); }
std::chrono::local_seconds ToLocalSeconds(const DateTime& date) {
  constexpr days kUnixEpoch(719'162);
  return std::chrono::local_seconds(std::chrono::floor<std::chrono::seconds>(date.Ticks() - kUnixEpoch));
}
}  // namespace

void LocalNotificationManager::InitializeService() {
  background_ = IntentService::OnApplicationEnteredBackground.Subscribe(
      [this](bool isEnteredBackground) { OnApplicationEnteredBackground(isEnteredBackground); });
  areNotificationsEnabled_ = CustomPrefs::GetBool(kEnabledKey, true);
  if (areNotificationsEnabled_) ClearAllNotifications();
}
void LocalNotificationManager::SetNotificationsEnabled(bool areEnabled) {
  if (std::exchange(areNotificationsEnabled_, areEnabled) != areEnabled) CustomPrefs::SetBool(kEnabledKey, areEnabled);
}

bool LocalNotificationManager::IsTaken(const DateTime& date) const {
  return std::ranges::any_of(notificationDates_, [&](const DateTime& taken) {
    return std::chrono::abs(date - taken) < kMinTimeBetweenNotifications;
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
  data.fireDate = VerifyDate(data.fireDate);
  if (platformIds_.contains(id)) {
    CustomDebug::LogWarning("Notification id already exists, notification {} won't be set!", id);
    return false;
  }
  const std::size_t before = notificationDates_.size();
  for (int day = 0; day < data.notificationShowCount; ++day) {
    const DateTime date = data.fireDate + days(day);
    if (CanRegisterNotificationForDate(date, id)) notificationDates_.push_back(date);
  }
  if (notificationDates_.size() == before) return false;
  platformIds_[id];
  registeredNotifications_.push_back(std::move(data));
  return true;
}

void LocalNotificationManager::UnregisterLocalNotification(const std::string& notificationId) {
  const auto ids = platformIds_.find(notificationId);
  if (ids == platformIds_.end()) return;
  std::ranges::for_each(ids->second, Notifications::Cancel);
  platformIds_.erase(ids);
  const auto data = std::ranges::find(registeredNotifications_, notificationId, &NotificationData::notificationId);
  for (int day = 0; day < data->notificationShowCount; ++day)
    std::erase(notificationDates_, data->fireDate + days(day));
  registeredNotifications_.erase(data);
}
void LocalNotificationManager::ClearAllNotifications() {
  notificationDates_.clear();
  registeredNotifications_.clear();
  platformIds_.clear();
  Notifications::CancelAll();
}

void LocalNotificationManager::OnApplicationEnteredBackground(bool isEnteredBackground) {
  Notifications::CancelAll();
  notificationDates_.clear();
  for (auto& [id, platformIds] : platformIds_) platformIds.clear();
  if (isEnteredBackground && areNotificationsEnabled_)
    for (const auto& data : registeredNotifications_) Schedule(data);
}
void LocalNotificationManager::Schedule(const NotificationData& data) {
  for (int day = 0; day < data.notificationShowCount; ++day) {
    const DateTime date = data.fireDate + days(day);
    if (!CanRegisterNotificationForDate(date, data.notificationId)) continue;
    const Notification notification{
        .title = data.notificationTitle, .text = data.notificationText, .icon = "art/penguin.svg"};
    platformIds_[data.notificationId].push_back(Notifications::Schedule(notification, ToLocalSeconds(date)));
    notificationDates_.push_back(date);
  }
}
