#pragma once
#include "core/util/date_time.h"

// The player's clock in seconds.
namespace SystemTime {
inline double Time() { return SecondsOf(DateTime::Now().Ticks()); }  // since the year 1
inline double TimeSinceLaunch() {                                    // since it was asked first
  static const double launch = Time();
  return Time() - launch;
}
}  // namespace SystemTime
