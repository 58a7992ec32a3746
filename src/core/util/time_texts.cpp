/*
 * Writes time spans as clock text. Parts cuts a span into whole days, hours, minutes and seconds,
 * dropping fractions of a second, and each function joins the parts it needs, padded by Two.
 */
#include "core/util/time_texts.h"

namespace {
struct Parts {
  std::int64_t days, hours, minutes, seconds;
  explicit Parts(TimeSpan span) {
    const auto all = std::chrono::duration_cast<std::chrono::seconds>(span).count();
    // For 90061 seconds: 1 day, then 25 hours % 24 = 1 hour, 1501 minutes % 60 = 1 minute, and 1
    // second.
    days = all / 86400;
    hours = all / 3600 % 24;
    minutes = all / 60 % 60;
    seconds = all % 60;
  }
};
// The sign is written apart from the digits, so -5 gives "-05"; a width of two would count the
// sign and give "-5".
std::string Two(std::int64_t number) { return fmt::format("{}{:02}", number < 0 ? "-" : "", std::abs(number)); }
}  // namespace

std::string ToHHMMSS(TimeSpan span) {
  const Parts parts(std::max(span, TimeSpan(0)));
  return Two(parts.hours) + ":" + Two(parts.minutes) + ":" + Two(parts.seconds);
}
std::string ToHHMM(TimeSpan span) {
  const Parts parts(std::max(span, TimeSpan(0)));
  return Two(parts.hours) + ":" + Two(parts.minutes);
}
std::string ToMMSS(TimeSpan span) {
  const Parts parts(std::max(span, TimeSpan(0)));
  return Two(parts.minutes) + ":" + Two(parts.seconds);
}
std::string ToTimerString(TimeSpan span) {
  const Parts parts(span);
  return Two(parts.hours * 60 + parts.minutes) + ":" + Two(parts.seconds);
}
std::string ToShortTimeString(TimeSpan span) {
  const Parts parts(span);
  return fmt::format("{}:{}:{}", parts.days * 24 + parts.hours, Two(parts.minutes), Two(parts.seconds));
}
