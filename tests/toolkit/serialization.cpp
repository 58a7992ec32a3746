/*
 * Takes stored data through JSON and back and checks what survives. Damaged or outdated input,
 * such as lists of unequal length, values of the wrong type and names that no longer exist, is
 * expected to be skipped without spoiling the rest. Misuse from code, such as adding a key twice,
 * throws instead.
 */
#include "toolkit/serialization/required_ab_data.h"
#include "toolkit/serialization/serializable_dictionary.h"
#include "toolkit/serialization/serialize_utility.h"
#include "toolkit/serialization/serialized_value.h"

namespace {
using Prices = SerializableDictionary<std::string, int>;
// Problems are gathered in the source while reading; throwing them here keeps a test from going on
// with a half-read dictionary.
Prices Read(const std::string& json) {
  JsonSource source{.file = "prices"};
  auto prices = FromJson<Prices>(json, source);
  source.ThrowProblems();
  return prices;
}
std::string Shown(const Prices& prices) {
  std::string text;
  for (const auto& [key, value] : prices) text += fmt::format("{}{} ", key, value);
  return text;
}

struct Base {
  int height = 1;
  REFLECT(Base, (height, .remote = "height"))
};
struct Hill : Base {
  float steepness = 0.5f;
  std::string name = "hill";
  // Only steepness and the inherited height are marked, so that the name can show what the filter
  // leaves out.
  REFLECT(Hill, (steepness, .remote = "steepness"), name)
};
struct AbHill : Hill, RequiredAbData {
  REFLECT(AbHill)
};
bool IsRemote(const Marks& marks) { return marks.remote; }
}  // namespace

TEST(SerializableDictionary, IsMadeFromItsLists) {
  // For a repeated key the later value wins. Of unequal lists only the complete pairs count,
  // whichever list is longer.
  EXPECT_EQ(Shown(Read(R"({"keysList": ["a", "b", "a"], "valuesList": [1, 2, 3]})")), "a3 b2 ");
  EXPECT_EQ(Shown(Read(R"({"keysList": ["a", "b", "c"], "valuesList": [1]})")), "a1 ");
  EXPECT_EQ(Shown(Read(R"({"keysList": ["a"], "valuesList": [1, 2]})")), "a1 ");
}
TEST(SerializableDictionary, ChangesAreNotStored) {
  auto prices = Read(R"({"keysList": ["a"], "valuesList": [1]})");
  EXPECT_EQ(prices.At("x", 7), 7);
  EXPECT_FALSE(prices.ContainsKey("x"));
  EXPECT_THROW(prices.At("x"), std::out_of_range);
  EXPECT_THROW(prices.Add("a", 9), std::invalid_argument);
  prices.Add("b", 2);
  prices.Set("a", 5);
  EXPECT_TRUE(prices.ContainsValue(5) && prices.Remove("b") && !prices.Remove("b"));
  EXPECT_EQ(Shown(prices), "a5 ");
  // The stored lists are written as they were read: "a" is 5 in memory and 1 in the JSON.
  EXPECT_EQ(Shown(Read(ToJson(prices))), "a1 ");
}

TEST(SerializedValue, KeepsItsType) {
  SerializedValue value(5, "count");
  EXPECT_EQ(value.parameterType, SerializedType::Integer);
  // The type is fixed by the first value, so a string is ignored without an error and 5 remains.
  value.SetValue(std::string("six"));
  EXPECT_EQ(value.Value(), SerializedValue::Any(5));
  value.SetValue(6);
  EXPECT_EQ(value.Value(), SerializedValue::Any(6));
  EXPECT_EQ(SerializedValue(Vec3{1, 2, 3}, "place").Value(), SerializedValue::Any(Vec3{1, 2, 3}));
  EXPECT_EQ(SerializedValue().Value(), SerializedValue::Any());
  EXPECT_THROW(SerializedValue({}, "nothing"), std::invalid_argument);
}

TEST(JSONSerializedValue, IsWholeAgainWhenItsHolderIsRead) {
  JSONSerializedValue value;
  value.SetValue(Hill{{3}, 0.25f, "slope"});
  JsonSource source{.file = "stored"};
  const auto again = FromJson<JSONSerializedValue>(ToJson(value), source);
  ASSERT_TRUE(again.Value<Hill>());
  EXPECT_EQ(again.Value<Hill>()->height, 3);
  EXPECT_EQ(again.Value<Hill>()->name, "slope");
  // The type must match exactly: a stored Hill isn't handed out as its base.
  EXPECT_FALSE(again.Value<Base>());
  const auto empty = FromJson<JSONSerializedValue>(R"({"json": "", "type": "Hill"})", source);
  EXPECT_FALSE(empty.Value<Hill>());
  EXPECT_EQ(empty.type, "Hill");
  EXPECT_FALSE(FromJson<JSONSerializedValue>(R"({"json": "{}", "type": "Gone"})", source).Value<Hill>());
}

TEST(SerializeUtility, CarriesDifferencesOver) {
  // Height and name differ, and steepness is equal. Of the two differences only the height passes
  // the filter.
  Hill first, second{{4}, 0.5f, "other"};
  const auto differences = SerializeUtility::DiffFields(first, second, IsRemote);
  ASSERT_EQ(differences.size(), 1u) << "the name isn't marked";
  EXPECT_EQ(differences[0].field, "height");
  differences[0].ApplyValue(first);
  EXPECT_EQ(first.height, 4);
  EXPECT_TRUE(SerializeUtility::DiffFields(first, second, IsRemote).empty());
  // A value of the wrong type and an unknown field both leave the object as it was.
  SerializedField{"height", "\"high\""}.ApplyValue(first);
  SerializedField{"depth", "1"}.ApplyValue(first);
  EXPECT_EQ(first.height, 4);
}

TEST(RequiredAbData, IsListedByName) {
  RequiredAbDataStorage storage;
  EXPECT_TRUE(storage.GetAllTestDataTypes().empty());
  storage.AddTestData<AbHill>();
  storage.AddTestData<AbHill>();
  storage.requiredAbDataClasses.push_back("Gone");
  // The second AddTestData adds nothing. A name without a type still yields an entry, a null
  // pointer, so callers must check for it.
  EXPECT_EQ(storage.GetAllTestDataTypes(), (std::vector<const Type*>{&TypeOf<AbHill>(), nullptr}));
  storage.RemoveTestData<AbHill>();
  EXPECT_EQ(storage.requiredAbDataClasses, std::vector<std::string>{"Gone"});
}
