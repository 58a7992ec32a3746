/*
 * Pins down the edge cases of the number helpers, of results with and without a value, and of
 * Base64 in both directions.
 */
#include "core/util/base64.h"
#include "core/util/numbers.h"
#include "core/util/operation_result.h"

#include <sstream>
#include <unordered_set>

using namespace std::string_literals;

TEST(Numbers, ClampAsksTheLowerBoundFirst) {
  EXPECT_EQ(Clamp(5, 0, 3), 3);
  EXPECT_EQ(Clamp(-1, 0, 3), 0);
  // With the bounds the wrong way round, 2 is below 5 and becomes 5; 7 passes that check and then
  // falls to the upper bound 1.
  EXPECT_EQ(Clamp(2, 5, 1), 5);
  EXPECT_EQ(Clamp(7, 5, 1), 1);
}

TEST(Numbers, CutGoesTowardsZeroAtAnySize) {
  EXPECT_FLOAT_EQ(Cut(3.789f, 2), 3.78f);
  EXPECT_FLOAT_EQ(Cut(-3.789f, 1), -3.7f);
  EXPECT_FLOAT_EQ(Cut(1234.5f, -2), 1200);
  EXPECT_FLOAT_EQ(Cut(3e9f, 2), 3e9f);
  // Shifted by three digits, 3e38 would leave the range of a float; it has to come back as it was.
  EXPECT_FLOAT_EQ(Cut(3e38f, 3), 3e38f);
  EXPECT_EQ(Cut(5, -50), 0);
  EXPECT_TRUE(IsOdd(-3) && IsEven(0) && IsEven(-2));
}

TEST(OperationResult, SaysWhatItIs) {
  EXPECT_EQ(OperationResult<int>{5}.ToString(), "OperationResult { IsSuccess = True, Message = , Result = 5 }");
  EXPECT_EQ(OperationResult<>::Failure("x").ToString(), "IsSuccess: False, Message: x");
  EXPECT_TRUE(OperationResult<>::Failure("x").IsFailure());
  EXPECT_EQ(OperationResult<>::Success(), OperationResult<>());
  EXPECT_NE(OperationResult<int>{5}, (OperationResult<int>{5, false, ""}));
  EXPECT_EQ((std::unordered_set<OperationResult<int>>{{5}, {5}, {6}}.size()), 2u);
}

TEST(Base64, ReadsWhatItWritesAndNothingElse) {
  const std::pair<std::string, std::string> kCases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}, {"\xFF\x00\xFE"s, "/wD+"}};
  for (const auto& [bytes, text] : kCases) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_EQ(FromBase64(text), bytes);
  }
  for (const char* wrong : {"Zg", "Zg=", "Z===", "Zg=a", "Zm9v\n", "Zm-v"})
    EXPECT_ANY_THROW(FromBase64(wrong)) << wrong;

  std::ostringstream out;
  Base64Writer writer(out);
  writer.Write("fo");
  // Flush pads the two bytes but keeps the group open: the next byte turns Zm8= into Zm9v in
  // place.
  writer.Flush();
  EXPECT_EQ(out.str(), "Zm8=");
  writer.Write("o");
  EXPECT_EQ(out.str(), "Zm9v");
}
