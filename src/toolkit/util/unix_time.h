#pragma once
#include "core/util/date_time.h"

// Dates as seconds since the beginning of 1970, as servers write them.
inline const DateTime kEpochStart(std::chrono::days(719'162), DateTimeKind::Utc);

inline DateTime ToDateTime(double seconds) { return (kEpochStart + SpanOf(seconds)).ToLocal(); }
inline double GetTimestamp(const DateTime& date) { return SecondsOf(date.ToUtc() - kEpochStart); }
inline double CurrentTime() { return GetTimestamp(DateTime::UtcNow()); }
