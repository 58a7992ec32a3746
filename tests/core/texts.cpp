/*
 * Checks five ways of writing a time span as text against one table that runs from nothing to over
 * a day and below zero.
 */
#include "core/util/time_texts.h"

TEST(TimeTexts, AsAClockShowsThem) {
  using namespace std::chrono_literals;
  const struct {
    TimeSpan span;
    // Whole days drop out of all but brief: 25 h 1 min 1 s gives the timer 61:01, not 1501:01.
    const char *hhmmss, *hhmm, *mmss, *timer, *brief;
  } cases[] = {{0s, "00:00:00", "00:00", "00:00", "00:00", "0:00:00"},
               {3725s, "01:02:05", "01:02", "02:05", "62:05", "1:02:05"},
               {25h + 1min + 1s, "01:01:01", "01:01", "01:01", "61:01", "25:01:01"},
               {-5s, "00:00:00", "00:00", "00:00", "00:-05", "0:00:-05"},
               {500ms, "00:00:00", "00:00", "00:00", "00:00", "0:00:00"}};
  for (const auto& [span, hhmmss, hhmm, mmss, timer, brief] : cases) {
    EXPECT_EQ(ToHHMMSS(span), hhmmss);
    EXPECT_EQ(ToHHMM(span), hhmm);
    EXPECT_EQ(ToMMSS(span), mmss);
    EXPECT_EQ(ToTimerString(span), timer);
    EXPECT_EQ(ToShortTimeString(span), brief);
  }
}
