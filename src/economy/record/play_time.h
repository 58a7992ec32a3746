#pragma once
#include "core/prefs/stored.h"
#include "economy/record/game_prefs.h"

// How long and how often the player is here: foreground time, active days, and the returns of each day
// since the first launch. Part of the player record, which feeds it.
class PlayTime {
 public:
  Stored<DateTime> LastActiveDay{GamePrefs::LAST_ACTIVE_DAY};
  Stored<bool> IsNeedSendRetentionEvents{GamePrefs::IS_NEED_SEND_RETENTION_EVENTS};
  Stored<int> CurrentDayReturnCount{GamePrefs::CURRENT_DAY_RETURN_COUNT};
  Stored<int> DayForCurrentDayReturnCount{GamePrefs::DAY_FOR_CURRENT_DAY_RETURN_COUNT};

  void Begin(bool hasPlayedMatches);  // when the record is created
  void Count(float unscaledSeconds);  // each frame
  void OnSuspend(bool isEnteredBackground);
  void Store();  // both totals; nothing counts until the next return

  float MinutesInGame() const;  // rounded up to thousandths
  int Seconds() const;
  DateTime FirstLaunchTime() const;
  double HoursSinceFirstLaunch() const;

 private:
  void CheckActiveDays();
  void CountReturn();
  float minutesSession_ = 0, secondsSession_ = 0;  // seconds not yet added to either total
  bool isInFocus_ = false, skipsFrame_ = false;
};
