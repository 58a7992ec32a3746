/*
 * Plans local reminders, at most one registration per type, and replaces each when the date behind
 * it changes. Events from gifts, chests and the return to the game lead to UpdateNotification,
 * which picks a date, and RegisterNotification, which cancels the old entry and places the new
 * one. Two stored flags gate all planning: the player has been registered, and notifications are
 * enabled. Cancelling passes by that gate.
 */
#include "ui/notifications/notification_manager.h"

#include "core/game_events.h"
#include "core/gui/screen_events.h"
#include "core/platform/local_notification_manager.h"
#include "core/scheduling/scheduler.h"
#include "core/util/localization_manager.h"
#include "core/util/strings.h"
#include "economy/gifts/gift_manager.h"
#include "economy/record/statistics_manager.h"
#include "engine/math/random.h"
#include "engine/scene/services.h"
#include "meta/missions/missions_manager.h"
#include "ui/offers/proposal_manager.h"

template struct Registered<NotificationManager>;

namespace {
using enum LocalNotificationType;
using std::chrono::days;
using std::chrono::hours;
// The types that are planned and cancelled as a group; a type missing here is left out of both.
constexpr std::array kTypes = {Daily, DailyGift, FreeChest, DailyMission};
constexpr int DailyNotificationCount = 30, DailyMissionsRepeatDays = 14;
constexpr hours MinNotificationHour(10), DailyNotificationHours(10);

// Nobody is woken up.
DateTime VerifyDate(const DateTime& date) {
  // Only whole hours are counted, so the minutes survive: 07:25 gives 7, gains 3 hours and becomes
  // 10:25. From 10:00 on, a date stays as it is.
  const auto hour = std::chrono::floor<hours>(date - date.Date());
  return hour < MinNotificationHour ? date + (MinNotificationHour - hour) : date;
}
// The id depends on the type alone, which lets a later run cancel what an earlier one planned.
std::string IdOf(LocalNotificationType type) { return std::to_string(static_cast<int>(type)); }
}  // namespace

void NotificationManager::Construct(Services& services) {
  localNotifications_ = services.Find<LocalNotificationManager>();
}
void NotificationManager::OnEnable() {
  Listen(GameEvents::OnGameSuspend, [this](bool isEnteredBackground, bool, TimeSpan) {
    // Planning again on each return pushes the series on: back on Tuesday at 18:00, the first
    // reminder is due on Wednesday at 10:00.
    if (!isEnteredBackground) UpdateNotification(Daily);
  });
  Listen(GiftManager::OnNextDailyGiftDateChanged, [this] { UpdateNotification(DailyGift); });
  Listen(ProposalManager::OnFreeChestStateChange, [this] { UpdateNotification(FreeChest); });
  Listen(DailyGiftScreenEvents::OnGiftClaimed, [this] {
    // Later gifts come through here too, but Register does nothing the second time.
    if (StatisticsManager::Instance()->MatchesCount() >= matchesCountForRegisterNotifications)
      Scheduler::Instance().CallMethodWithDelay(
          this, [this] { Register(); }, registerNotificationsDelay);
  });
}
void NotificationManager::Register() {
  if (IsRegisteredForNotifications) return;
  // Set before the update, which would otherwise stop at the gate and plan nothing.
  IsRegisteredForNotifications = true;
  UpdateDefaultNotifications();
}
void NotificationManager::SetNotificationsEnabled(bool isEnabled) {
  if (isNotificationsEnabled_ == isEnabled) return;
  // Also has to change before the update below, for the same gate.
  isNotificationsEnabled_ = isEnabled;
  if (isEnabled) return UpdateDefaultNotifications();
  // Cancels directly, since UpdateNotification would return at the closed gate and leave the
  // reminders standing.
  for (const auto type : kTypes) UnregisterNotification(type);
}

// ---- what is due when ----
void NotificationManager::UpdateDefaultNotifications() {
  for (const auto type : kTypes) UpdateNotification(type);
}
void NotificationManager::UpdateNotification(LocalNotificationType type) {
  if (!IsNotificationsAvailable()) return;
  switch (type) {
    case Daily:
      // Midnight today plus a day and ten hours is tomorrow at 10:00, whatever the time now.
      return RegisterNotification(type, DateTime::Now().Date() + days(1) + DailyNotificationHours,
                                  DailyNotificationCount);
    case DailyGift:
      return RegisterNotification(type, GiftManager::Instance()->NextDailyGiftDate());
    case FreeChest:
      return RegisterNotification(type, ProposalManager::Instance()->NextFreeChestDate());
    case DailyMission:
      return RegisterNotification(type, MissionsManager::Instance()->NextMissionNotificationTime(),
                                  DailyMissionsRepeatDays);
    default:
      return;  // who is told of a full purse still runs the game, and gets coins for an absence only at a start
  }
}

// ---- to the desktop ----
void NotificationManager::RegisterNotification(LocalNotificationType type, DateTime fireDate, int repeatTime) {
  // Done before the checks, so a date that has already passed still removes the old reminder.
  UnregisterNotification(type);
  if (!localNotifications_ || !IsNotificationsAvailable() || fireDate <= DateTime::Now()) return;
  // DailyGift, for instance, reads its title from notifications.dailygift.key and its text from
  // .text0 or .text1. The choice is made once per planning and holds for the repeats.
  const std::string key = "notifications." + Lowered(NameOf(type));
  NotificationData data{
      .notificationId = IdOf(type),
      .notificationTitle = LocalizationManager::GetTextByKey(key + ".key"),
      .notificationText = LocalizationManager::GetTextByKey(key + (Random::Chance(0.5f) ? ".text0" : ".text1")),
      .fireDate = VerifyDate(fireDate),
      .notificationShowCount = repeatTime};
  // Another one may stand within the hour. A single reminder then comes later; a repeated one has other days.
  for (int tries = repeatTime == 1 ? 24 : 1; tries > 0 && !localNotifications_->RegisterLocalNotification(data);
       --tries)
    data.fireDate = data.fireDate + hours(1);
}
void NotificationManager::UnregisterNotification(LocalNotificationType type) {
  if (localNotifications_) localNotifications_->UnregisterLocalNotification(IdOf(type));
}
