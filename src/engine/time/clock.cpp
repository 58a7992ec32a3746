/*
 * Counts game time in fixed steps and reads wall time through functions that can be replaced.
 */
#include "engine/time/clock.h"

#include <ctime>

Clock& Clock::Main() {
  static Clock clock;
  return clock;
}

Clock::Clock() {
  realNow = [] { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); };
  utcNow = [] { return std::chrono::system_clock::now(); };
  utcOffset = [](Calendar when) {
    const auto seconds = std::chrono::system_clock::to_time_t(when);
    std::tm local{};
    localtime_r(&seconds, &local);
    return std::chrono::seconds(local.tm_gmtoff);
  };
}

void Clock::Advance() {
  ++frame_;
  // The scale is read once, so Step stays the same all through a step. Paused, now_ grows by 0.05
  // / 60, about 0.00083.
  step_ = kStep * Scale();
  now_ += step_;
}

std::chrono::local_seconds Clock::LocalNow() const {
  const auto now = UtcNow();
  return std::chrono::local_seconds(std::chrono::floor<std::chrono::seconds>(now).time_since_epoch() + utcOffset(now));
}
