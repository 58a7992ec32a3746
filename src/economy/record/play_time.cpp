/*
 * Measures the player's time in the foreground and counts active days and returns. Count collects
 * the seconds of each frame in memory, and Store adds them to the saved totals and stops the
 * counting. It resumes when OnSuspend reports a return, which is also the moment when returns are
 * counted.
 */
#include "economy/record/play_time.h"

namespace {
constexpr double kDay = 24 * 60 * 60;
}

void PlayTime::Begin(bool hasPlayedMatches) {
  if (!CustomPrefs::HasKey(GamePrefs::FIRST_LAUNCH_TIME))
    CustomPrefs::SetDateTime(GamePrefs::FIRST_LAUNCH_TIME, DateTime::Now(), true);
  // Decided once and then kept. The key is checked rather than the value, since a stored false
  // would otherwise look like no decision.
  if (!CustomPrefs::HasKey(GamePrefs::IS_NEED_SEND_RETENTION_EVENTS)) IsNeedSendRetentionEvents = !hasPlayedMatches;
}
void PlayTime::Count(float unscaledSeconds) {
  // The first frame after a return is left out, as its step can include the time spent away. Out
  // of focus the flag isn't touched, so it still waits for that frame.
  if (!isInFocus_ || std::exchange(skipsFrame_, false)) return;
  minutesSession_ += unscaledSeconds;
  secondsSession_ += unscaledSeconds;
}

float PlayTime::MinutesInGame() const {
  constexpr double kAccuracy = 0.001;
  const double minutes =
      static_cast<double>(CustomPrefs::GetFloat(GamePrefs::MINUTES_IN_GAME)) + minutesSession_ / 60.0;
  // A stored 1.234 may come back as 1.23400002, and rounding that up would give 1.235. The small
  // deduction prevents such growth with each save.
  const double thousandths = std::ceil(minutes / kAccuracy - 1e-4);  // a stored total stays as it is
  return static_cast<float>(std::max(0.0, thousandths * kAccuracy));
}
int PlayTime::Seconds() const {
  return static_cast<int>(CustomPrefs::GetFloat(GamePrefs::PLAYTIME_SECONDS) + secondsSession_);
}

void PlayTime::Store() {
  CustomPrefs::SetFloat(GamePrefs::MINUTES_IN_GAME, MinutesInGame());
  CustomPrefs::SetFloat(GamePrefs::PLAYTIME_SECONDS, static_cast<float>(Seconds()));
  // Cleared only after both totals are written, because MinutesInGame and Seconds add these to
  // what is stored.
  minutesSession_ = secondsSession_ = 0;
  isInFocus_ = false;
}
void PlayTime::OnSuspend(bool isEnteredBackground) {
  CheckActiveDays();
  if (isEnteredBackground) return Store();
  isInFocus_ = skipsFrame_ = true;
  if (IsNeedSendRetentionEvents) CountReturn();
}

DateTime PlayTime::FirstLaunchTime() const {
  return CustomPrefs::GetDateTime(GamePrefs::FIRST_LAUNCH_TIME, DateTime::Now());
}
double PlayTime::HoursSinceFirstLaunch() const { return SecondsOf(DateTime::Now() - FirstLaunchTime()) / 3600; }

void PlayTime::CheckActiveDays() {
  const DateTime last = LastActiveDay, now = DateTime::Now();
  // A day is active when at least 24 hours have passed since the last one noted, whatever the
  // calendar says.
  if (last == DateTime() || SecondsOf(now - last) >= kDay) LastActiveDay = now;
}
void PlayTime::CountReturn() {
  // Whole days since the first launch: 50 hours give 2. A clock set back would make it negative,
  // hence the lower bound of 0.
  const int day = std::max(0, static_cast<int>(SecondsOf(DateTime::Now() - FirstLaunchTime()) / kDay));
  if (DayForCurrentDayReturnCount < day) {
    DayForCurrentDayReturnCount = day;
    CurrentDayReturnCount = 0;
  }
  CurrentDayReturnCount += 1;
}
