#pragma once
#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/reflect/enum.h"

using TimeSpan = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;  // in ticks
constexpr double SecondsOf(TimeSpan span) { return std::chrono::duration<double>(span).count(); }
constexpr TimeSpan SpanOf(double seconds) { return TimeSpan(static_cast<std::int64_t>(seconds * 10'000'000)); }

std::string TextOf(TimeSpan span);  // 00:00:01.5000000, whole seconds without the fraction

ENUM(DateTimeKind, Unspecified, Utc, Local)

// A calendar date and time of day, counted in ticks of 100 ns since the year 1. Dates are compared by
// what the clock shows, whatever their kind.
class DateTime {
 public:
  DateTime() = default;
  explicit DateTime(TimeSpan sinceYearOne, DateTimeKind kind = DateTimeKind::Unspecified)
      : ticks_(sinceYearOne), kind_(kind) {}
  static DateTime Now();  // the player's own clock
  static DateTime UtcNow();

  TimeSpan Ticks() const { return ticks_; }
  DateTimeKind Kind() const { return kind_; }
  DateTime Date() const;  // midnight before it
  int Year() const;
  int DayOfWeek() const;  // 0: Sunday
  DateTime ToUtc() const;
  DateTime ToLocal() const;

  DateTime operator+(TimeSpan span) const { return DateTime(ticks_ + span, kind_); }
  DateTime operator-(TimeSpan span) const { return DateTime(ticks_ - span, kind_); }
  TimeSpan operator-(const DateTime& other) const { return ticks_ - other.ticks_; }
  auto operator<=>(const DateTime& other) const { return ticks_ <=> other.ticks_; }
  bool operator==(const DateTime& other) const { return ticks_ == other.ticks_; }

  // The stored form: 62 bits of ticks under 2 bits of kind. A local time is kept as its instant, and so
  // comes back right in another time zone. FromPacked throws for what lies outside the years 1 to 9999.
  std::int64_t Packed() const;
  static DateTime FromPacked(std::int64_t packed);

  // ISO 8601, in stored JSON: 2026-12-25T09:30:00.5+01:00.
  std::string ToText() const;
  static DateTime FromText(std::string_view text);
  REFLECT(DateTime)

 private:
  TimeSpan ticks_{0};
  DateTimeKind kind_ = DateTimeKind::Unspecified;
};
