/*
 * Pins down the exact texts in which CustomPrefs stores its values, what it returns when a text
 * can't be read, and when values reach the file. Values are written through the typed setters and
 * looked at as plain strings, then read back through the typed getters. The last test checks the
 * parsing and the arithmetic of DateTime, on which the stored dates depend.
 */
#include "core/prefs/custom_prefs.h"

#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "engine/time/clock.h"

namespace {
ENUM(Mood, Calm = 3, Wild = 7)
ENUM_FLAGS(Parts, None = 0, Head = 1, Tail = 2)
struct Entry {
  int count = 0;
  DateTime when;
  Mood mood = Mood::Calm;
  REFLECT(Entry, count, when, mood)
};

class PrefsTest : public testing::Test {
 protected:
  PrefsTest() {
    // A fixed offset keeps local times the same on every machine, whatever its time zone.
    Clock::Main().utcOffset = [](Clock::Calendar) { return std::chrono::hours(2); };
  }
};

// Noon is 12 * 3600 * 10^7 = 432000000000 ticks. Utc adds 2^62. Local is stored as 10:00 in UTC,
// 360000000000 ticks, with the top bit set, which makes the number negative. Enums are stored by
// name, or as a number when no name fits, but as a number within an object. A double gets 17
// digits, enough to read back the same value.
TEST_F(PrefsTest, WritesTheExactForms) {
  CustomPrefs::SetBool("b", true);
  CustomPrefs::SetDouble("d", 0.1);
  CustomPrefs::SetEnumValue("e", Mood::Wild);
  CustomPrefs::SetEnumValue("f", Parts::Head | Parts::Tail);
  CustomPrefs::SetEnumValue("n", static_cast<Mood>(12));
  const TimeSpan noon = std::chrono::hours(12);
  CustomPrefs::SetDateTime("u", DateTime(noon));
  CustomPrefs::SetDateTime("z", DateTime(noon, DateTimeKind::Utc));
  CustomPrefs::SetDateTime("l", DateTime(noon, DateTimeKind::Local));
  CustomPrefs::SetObjectValue("o", Entry{2, DateTime(noon, DateTimeKind::Local), Mood::Wild});
  const std::pair<const char*, const char*> texts[] = {
      {"d", "0.10000000000000001"},  {"e", "Wild"},
      {"f", "Head, Tail"},           {"n", "12"},
      {"u", "432000000000"},         {"z", "4611686450427387904"},
      {"l", "-9223371676854775808"}, {"o", R"({"count":2,"when":"0001-01-01T12:00:00+02:00","mood":7})"}};
  for (const auto& [key, text] : texts) EXPECT_EQ(CustomPrefs::GetString(key), text) << key;
  EXPECT_EQ(CustomPrefs::GetInt("b"), 1);

  EXPECT_EQ(CustomPrefs::GetDouble("d"), 0.1);
  EXPECT_EQ(CustomPrefs::GetEnumValue("e", Mood::Calm), Mood::Wild);
  EXPECT_EQ(CustomPrefs::GetEnumValue("f", Parts::None), Parts::Head | Parts::Tail);
  // Dates compare by their clock time and not by their kind, so all three equal the one without a
  // kind.
  for (const char* key : {"u", "z", "l"}) EXPECT_EQ(CustomPrefs::GetDateTime(key), DateTime(noon)) << key;
  EXPECT_EQ(CustomPrefs::GetDateTime("l").Kind(), DateTimeKind::Local);
  const auto entry = CustomPrefs::GetObjectValue<Entry>("o");
  EXPECT_TRUE(entry.count == 2 && entry.when == DateTime(noon) && entry.when.Kind() == DateTimeKind::Local &&
              entry.mood == Mood::Wild);
}

TEST_F(PrefsTest, WhatCantBeReadGivesTheDefault) {
  CustomPrefs::SetInt("two", 2);
  CustomPrefs::SetString("odd", "Furious");
  // Fits into 64 bits, but without the 2^62 of Utc about 4.39 * 10^18 ticks are left, some 13,900
  // years, which is too late for a date.
  CustomPrefs::SetString("far", "9000000000000000000");
  EXPECT_FALSE(CustomPrefs::GetBool("two"));
  EXPECT_TRUE(CustomPrefs::GetBool("none", true));
  EXPECT_EQ(CustomPrefs::GetDouble("odd", 3), 3);
  EXPECT_EQ(CustomPrefs::GetEnumValue("odd", Mood::Calm), Mood::Calm);
  for (const char* key : {"odd", "far", "none"})
    EXPECT_EQ(CustomPrefs::GetDateTime(key, DateTime(TimeSpan(5))), DateTime(TimeSpan(5))) << key;
  EXPECT_EQ(CustomPrefs::GetObjectValue("odd", Entry{9}).count, 9);
  // Fields are read one by one: the count is kept, while the null date and the unknown mood fall
  // back to their defaults.
  CustomPrefs::SetString("half", R"({"count": 4, "when": null, "mood": "Furious"})");
  const auto half = CustomPrefs::GetObjectValue<Entry>("half");
  EXPECT_TRUE(half.count == 4 && half.when == DateTime() && half.mood == Mood::Calm);
}

TEST_F(PrefsTest, ReachTheDiskWhenAsked) {
  // Opens the file anew at each call, so it sees what is on the disk and not what is held in
  // memory.
  const auto stored = [&](const char* key) { return Preferences(Files::DataFolder() / "preferences.json").Has(key); };
  CustomPrefs::SetInt("a", 1);
  EXPECT_FALSE(stored("a"));
  // The last argument asks for saving, which writes everything pending, "a" included. Deleting
  // saves without being asked.
  CustomPrefs::SetInt("b", 1, true);
  EXPECT_TRUE(stored("a") && stored("b"));
  CustomPrefs::DeleteKey("a");
  EXPECT_FALSE(stored("a"));
  CustomPrefs::DeleteAll();
  EXPECT_FALSE(stored("b"));
}

TEST(DateTime, CountsDays) {
  const auto date = DateTime::FromText("2026-12-25T09:30:00.25Z");
  EXPECT_EQ(date.ToText(), "2026-12-25T09:30:00.25Z");
  EXPECT_TRUE(date.Year() == 2026 && date.DayOfWeek() == 5);
  EXPECT_EQ(date.Date().ToText(), "2026-12-25T00:00:00Z");
  // Half past nine is 9 * 3600 + 30 * 60 = 34200 seconds, plus the quarter.
  EXPECT_EQ(SecondsOf(date - date.Date()), 34200.25);
  // Includes values just past their range, such as hour 24 and second 60, and "nan", which a
  // parser of floating-point numbers would accept.
  for (const char* text :
       {"", "2026-13-01T00:00:00", "2026-12-25", "2026-12-25T00:00:00?", "2026-12-25T99:99:00", "2026-12-25T24:00:00",
        "2026-12-25T00:00:60", "2026-12-25T00:00:nan", "2026-12-25T00:00:00+99:00"})
    EXPECT_THROW(DateTime::FromText(text), std::invalid_argument) << text;
}
}  // namespace
