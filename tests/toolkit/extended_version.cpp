/*
 * Checks the order of version texts, which goes by their numbers and then by the text itself, and
 * the messages for texts that are refused.
 */
#include "toolkit/util/extended_version.h"

TEST(ExtendedVersion, ComparesNumbersFirstThenTheText) {
  // 9 comes before 10 as a number, though not as text. 1.01 and 1.1 have equal numbers, so the
  // characters decide: 0 comes before 1.
  const std::pair<const char*, const char*> ascending[] = {{"1.9.9", "2"},    {"1.2", "1.2.0"}, {"1.01", "1.1"},
                                                           {"1.010", "1.10"}, {"1", "1.0"},     {"9", "10"}};
  for (const auto& [less, more] : ascending) {
    EXPECT_LT(ExtendedVersion(less), ExtendedVersion(more)) << less;
    EXPECT_NE(ExtendedVersion(less), ExtendedVersion(more)) << less;
  }
  EXPECT_EQ(ExtendedVersion("1.2.3"), ExtendedVersion({1, 2, 3}));
  // The text is kept as it was given, with its blank.
  EXPECT_EQ(ExtendedVersion(" 1.2").ToString(), " 1.2");
}

TEST(ExtendedVersion, RefusesWhatIsNoVersion) {
  // 99999999999 consists of digits but does not fit into a 32-bit integer.
  const std::pair<const char*, const char*> cases[] = {{"", "Empty version string is not allowed!"},
                                                       {"  ", "Empty version string is not allowed!"},
                                                       {"1.a", "Can't parse version a!"},
                                                       {"1..2", "Can't parse version !"},
                                                       {"1.99999999999", "Can't parse version 99999999999!"},
                                                       {"1.-2", "Negative version numbers like -2 are not allowed!"}};
  for (const auto& [text, message] : cases) {
    try {
      const ExtendedVersion version(text);
      // Without this failure a text that is accepted would pass unnoticed.
      ADD_FAILURE() << text;
    } catch (const std::invalid_argument& e) {
      EXPECT_STREQ(e.what(), message);
    }
  }
}
