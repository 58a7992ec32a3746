/*
 * Converts calendar times between their kinds, a packed integer and ISO 8601 text, reckoned in
 * ticks since the year 1. The clock and the calendar count from 1970, so kUnixEpoch is added to
 * what comes from them and taken off before they are asked. Both readers turn a time stored as
 * local or with an offset into UTC first and finish with ToLocal, so the result shows the reader's
 * own zone.
 */
#include "core/util/date_time.h"

#include "engine/time/clock.h"

namespace {
using std::chrono::days;
// Bit 62 is free for the kind because the last tick of the year 9999, about 3.16e18, lies below
// 2^62, about 4.61e18.
constexpr std::int64_t kUtcBit = std::int64_t{1} << 62, kTicksMask = kUtcBit - 1;
constexpr TimeSpan kUnixEpoch = days(719'162), kEnd = days(3'652'059);

TimeSpan SinceYearOne(Clock::Calendar time) {
  return kUnixEpoch + std::chrono::duration_cast<TimeSpan>(time.time_since_epoch());
}
TimeSpan OffsetAt(TimeSpan utc) {
  constexpr TimeSpan kReach = days(100'000);  // the calendar's; beyond it nothing is known of time zones
  const TimeSpan instant = std::clamp(utc - kUnixEpoch, -kReach, kReach);
  return Clock::Main().utcOffset(Clock::Calendar(std::chrono::duration_cast<Clock::Calendar::duration>(instant)));
}
std::chrono::year_month_day DayOf(TimeSpan ticks) {
  return std::chrono::sys_days(std::chrono::floor<days>(ticks - kUnixEpoch));
}
}  // namespace

std::string TextOf(TimeSpan span) {
  const std::chrono::hh_mm_ss time(span);
  const auto text =
      fmt::format("{:02}:{:02}:{:02}", time.hours().count(), time.minutes().count(), time.seconds().count());
  return time.subseconds().count() == 0 ? text : fmt::format("{}.{:07}", text, time.subseconds().count());
}

DateTime DateTime::UtcNow() { return DateTime(SinceYearOne(Clock::Main().UtcNow()), DateTimeKind::Utc); }
DateTime DateTime::Now() { return UtcNow().ToLocal(); }

DateTime DateTime::Date() const { return DateTime(std::chrono::floor<days>(ticks_), kind_); }
int DateTime::Year() const { return static_cast<int>(DayOf(ticks_).year()); }
// Day 0, the first of January of the year 1, is a Monday, hence the 1 added. For 1970-01-01,
// (719162 + 1) % 7 is 4, a Thursday.
int DateTime::DayOfWeek() const { return static_cast<int>((std::chrono::floor<days>(ticks_).count() + 1) % 7); }

// An unspecified time is taken as UTC here, but as local in ToUtc.
DateTime DateTime::ToLocal() const {
  if (kind_ == DateTimeKind::Local) return *this;
  return DateTime(ticks_ + OffsetAt(ticks_), DateTimeKind::Local);
}
DateTime DateTime::ToUtc() const {
  if (kind_ == DateTimeKind::Utc) return *this;
  // The offset holds for the instant, which is known only after taking it off.
  const TimeSpan guess = ticks_ - OffsetAt(ticks_);
  // Where clocks go from +1 to +2 at 01:00 UTC, local 01:30 first reads +2, giving a guess of
  // 23:30 the day before; there the offset is +1, so the result is 00:30.
  return DateTime(ticks_ - OffsetAt(guess), DateTimeKind::Utc);
}

std::int64_t DateTime::Packed() const {
  if (kind_ == DateTimeKind::Unspecified) return ticks_.count();
  if (kind_ == DateTimeKind::Utc) return ticks_.count() | kUtcBit;
  const std::int64_t utc = ToUtc().ticks_.count();
  // Early on the first day of the year 1, a zone ahead of UTC puts the instant below zero. Adding
  // 2^62 makes it positive again, so that only the sign bit set here tells the kind.
  return (utc < 0 ? utc + kUtcBit : utc) | std::numeric_limits<std::int64_t>::min();
}
DateTime DateTime::FromPacked(std::int64_t packed) {
  TimeSpan ticks(packed & kTicksMask);
  // Undoes the wrap made in Packed: the last day below 2^62 lies far past the year 9999, so a
  // value there can only be an instant before the year 1.
  if (packed < 0 && ticks > TimeSpan(kUtcBit) - days(1)) ticks -= TimeSpan(kUtcBit);
  const DateTime result = packed < 0         ? DateTime(ticks, DateTimeKind::Utc).ToLocal()
                          : packed & kUtcBit ? DateTime(ticks, DateTimeKind::Utc)
                                             : DateTime(ticks);
  // Checked after ToLocal, since a local date within the range may have its instant just outside
  // it.
  if (result.ticks_ < TimeSpan(0) || result.ticks_ >= kEnd) throw std::invalid_argument("no date lies there");
  return result;
}

std::string DateTime::ToText() const {
  const auto day = DayOf(ticks_);
  const std::chrono::hh_mm_ss time(ticks_ - std::chrono::floor<days>(ticks_));
  std::string text = fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", static_cast<int>(day.year()),
                                 static_cast<unsigned>(day.month()), static_cast<unsigned>(day.day()),
                                 time.hours().count(), time.minutes().count(), time.seconds().count());
  if (const auto rest = time.subseconds().count()) {
    text += fmt::format(".{:07}", rest);
    text.erase(text.find_last_not_of('0') + 1);
  }
  if (kind_ == DateTimeKind::Utc) text += 'Z';
  if (kind_ == DateTimeKind::Local) {
    const auto minutes = std::chrono::duration_cast<std::chrono::minutes>(ticks_ - ToUtc().ticks_).count();
    text += fmt::format("{}{:02}:{:02}", minutes < 0 ? '-' : '+', std::abs(minutes) / 60, std::abs(minutes) % 60);
  }
  return text;
}

DateTime DateTime::FromText(std::string_view text) {
  const std::string copy(text);
  int year = 0, month = 0, day = 0, hour = 0, minute = 0, length = 0;
  double second = 0;
  const auto fail = [&] { return std::invalid_argument("not a date: \"" + copy + "\""); };
  // The count reaches 5 even when the last colon is missing; in that case %n is not reached and
  // length stays 0.
  if (std::sscanf(copy.c_str(), "%4d-%2d-%2dT%2d:%2d:%n", &year, &month, &day, &hour, &minute, &length) != 5 ||
      length == 0)
    throw fail();
  const auto [rest, error] =
      std::from_chars(copy.data() + length, copy.data() + copy.size(), second, std::chars_format::fixed);
  const std::chrono::year_month_day date(std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                         std::chrono::day(static_cast<unsigned>(day)));
  const bool isTime = hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60;
  if (error != std::errc{} || !date.ok() || year < 1 || !isTime) throw fail();
  const TimeSpan ticks = kUnixEpoch + std::chrono::sys_days(date).time_since_epoch() + std::chrono::hours(hour) +
                         std::chrono::minutes(minute) + TimeSpan(std::llround(second * 10'000'000));
  const std::string_view zone(rest);
  if (zone.empty()) return DateTime(ticks);
  if (zone == "Z") return DateTime(ticks, DateTimeKind::Utc);
  int offsetHours = 0, offsetMinutes = 0;
  if (std::sscanf(rest + 1, "%2d:%2d", &offsetHours, &offsetMinutes) != 2 || (*rest != '+' && *rest != '-'))
    throw fail();
  if (offsetHours < 0 || offsetHours > 14 || offsetMinutes < 0 || offsetMinutes > 59) throw fail();
  const TimeSpan offset = std::chrono::hours(offsetHours) + std::chrono::minutes(offsetMinutes);
  // The written offset is not kept: 09:30+01:00 becomes 08:30 UTC, then the player's local time.
  return DateTime(*rest == '+' ? ticks - offset : ticks + offset, DateTimeKind::Utc).ToLocal();
}
