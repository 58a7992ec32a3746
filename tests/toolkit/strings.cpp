/*
 * Pins down the text helpers with inputs and their expected results. Shortening and snake case run
 * through tables of pairs, while the other helpers get single calls at the points where they keep,
 * drop or refuse something. The number parsers share one contract: text that does not fit as a
 * whole gives the caller's default, not a partial or wrapped number.
 */
#include "toolkit/util/strings.h"

TEST(Strings, ShortNumbers) {
  // Digits are cut, not rounded: 1999 gives 1.9k, and 1050 gives 1k since a zero after the point
  // is dropped. M is the largest unit, so 1234567890 becomes 1234M.
  const std::pair<std::string_view, std::string_view> cases[] = {{"1234", "1.2k"},
                                                                 {"12345", "12.3k"},
                                                                 {"123456", "123k"},
                                                                 {"1000", "1k"},
                                                                 {"1050", "1k"},
                                                                 {"1999", "1.9k"},
                                                                 {"1234567", "1.2M"},
                                                                 {"12345678", "12.3M"},
                                                                 {"123456789", "123M"},
                                                                 {"1234567890", "1234M"},
                                                                 {"999", "999"},
                                                                 {"1200000", "1.2M"},
                                                                 {"-1234", "-1.2k"},
                                                                 {"none", "none"},
                                                                 {"", ""},
                                                                 {"x 5000 y 2500000", "x 5k y 2.5M"}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(GetShortNumberForm(text), expected) << text;
}

TEST(Strings, SnakeCase) {
  // Each capital starts a word of its own, so UI turns into u_i, but the first one gets no
  // underscore before it.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"MenuScreen", "menu_screen"}, {"UIRoot", "u_i_root"}, {"ABC", "a_b_c"}, {"as_it_is", "as_it_is"}, {"", ""}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(PascalToSnakeCase(text), expected) << text;
}

TEST(Strings, Letters) {
  EXPECT_EQ(RemoveCharsControl("a\tb\r\nc"), "ab\nc");
  EXPECT_EQ(RemoveCharsWhiteSpace(" a\tb "), "a\tb");
  EXPECT_EQ(RemoveCharsNewline("a\nb\n"), "ab");
  EXPECT_EQ(ReplaceLastOccurrence("a-b-c", "-", "+"), "a-b+c");
  EXPECT_EQ(ReplaceLastOccurrence("a-b", "x", "+"), "a-b");
  const auto isB = [](char c) { return c == 'b'; };
  EXPECT_EQ(IndexOf("abba", isB), 1);
  EXPECT_EQ(LastIndexOf("abba", isB), 2);
  EXPECT_EQ(IndexOf("a", isB), -1);
  EXPECT_EQ(LastIndexOf("", isB), -1);
}

TEST(Strings, Numbers) {
  EXPECT_EQ(ParseInt(" +12 ", 7), 12);
  for (const auto text : {"12a", "", "1.5", "+-1", "99999999999"}) EXPECT_EQ(ParseInt(text, 7), 7) << text;
  EXPECT_EQ(ParseUShort("65535", 1), 65535);
  // A plain cast would wrap 70000 to 4464 and -1 to 65535.
  EXPECT_EQ(ParseUShort("70000", 1), 1);
  EXPECT_EQ(ParseUShort("-1", 1), 1);
  // The comma is skipped, which leaves -1234.5 times 10.
  EXPECT_FLOAT_EQ(ParseFloat("-1,234.5e1", 0), -12345);
  EXPECT_EQ(ParseFloat("1e99", 3), 3);
}
