#pragma once
#include "core/util/date_time.h"

// A time span as a clock shows it. The first three show zero for what is over, and like the timer drop whole days.
std::string ToHHMMSS(TimeSpan span);
std::string ToHHMM(TimeSpan span);
std::string ToMMSS(TimeSpan span);
std::string ToTimerString(TimeSpan span);      // minutes, hours among them, and seconds: "62:03"
std::string ToShortTimeString(TimeSpan span);  // hours, days among them: "25:01:01"
