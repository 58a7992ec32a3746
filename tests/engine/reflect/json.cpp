/*
 * Checks how JSON text becomes structs and how structs become text again, led by the field lists
 * that REFLECT declares. FromJson makes a new value and Overwrite changes only what the text names
 * in an existing one; their complaints gather in the JsonSource passed in, so a source used twice
 * keeps the earlier ones. ParseJson throws on bad text, while TryParseJson returns a discarded
 * value. The later tests cover hostile sizes and depths, folders that stand for lists of assets,
 * and single fields set from remote texts.
 */
#include "engine/reflect/json.h"

#include "engine/animation/curve.h"
#include "engine/assets/asset.h"
#include "engine/log.h"
#include "engine/math/color.h"

namespace {
// Shield follows Magnet and so is 201; Ward is a second name for the same value. Hence four values
// for five names, and NameOf answers with the name declared first.
ENUM(Booster, Bomb = 100, Magnet = 200, Shield, Ward = Shield, Spring = 400)
ENUM_FLAGS(Ad, None = 0, Video = 1, Full = 2, Banner = 4, Big = Video | Full)
struct Inner {
  int a = 1, b = 2;
  REFLECT(Inner, a, (b, .min = 0, .max = 5))
};
struct Base {
  std::string id = "x";
  REFLECT(Base, id)
};
struct Middle : Base {};  // no line of its own
struct Record : Middle {
  bool flag = false;
  std::uint8_t small = 0;
  float tenth = 0.1f;
  double big = 1e300;
  Booster booster = Booster::Magnet;
  Ad ads = Ad::None;
  Inner inner;
  std::vector<Inner> list;
  std::map<Booster, int> counts;
  std::optional<Inner> maybe;
  std::string mode = "easy";
  std::vector<std::vector<int>> grid;

 private:
  // Private, yet read and written like the others, because REFLECT stands inside the class.
  int hidden = 5;
  REFLECT(Record, flag, small, tenth, big, booster, ads, inner, list, counts, maybe,
          (mode, .remote = "mode", .oneOf = {"easy", "hard"}), grid, hidden)
};
struct Tuned {
  float speed = 1;
  struct Deep {
    int lots = 3;
    REFLECT(Deep, (lots, .remote = "lots", .oneOf = {1, 3, 5}))
  } deep;
  Color color;
  REFLECT(Tuned, (speed, .remote = "speed", .min = 0, .max = 10), deep, color)
};

// Stands for any kind of asset; one of the files is broken.
struct Page {};
struct Book {
  std::vector<Asset<Page>> pages;
  REFLECT(Book, pages)
};
}  // namespace
// Stands outside the unnamed namespace, because a template may only be specialised in a scope that
// encloses its own.
template <>
struct AssetLoader<Page> {
  static std::shared_ptr<Page> Load(const std::string& path) {
    if (path.ends_with(".txt")) throw std::runtime_error(path + " is broken");
    return std::make_shared<Page>();
  }
};

TEST(Enum, NamesAndValues) {
  EXPECT_EQ(NameOf(Booster::Ward), "Shield");
  EXPECT_EQ(ValueOf<Booster>("Ward"), Booster::Shield);
  EXPECT_EQ(ValueOf<Booster>("Nope"), std::nullopt);
  EXPECT_EQ(ValuesOf<Booster>().size(), 4u);
  // 1 | 4 has no name of its own and is spelled out by its parts, whereas 3 is found whole as Big.
  EXPECT_EQ(NameOf(Ad::Video | Ad::Banner), "Video|Banner");
  EXPECT_EQ(NameOf(Ad::Big), "Big");
  EXPECT_TRUE(Has(Ad::Big, Ad::Full));
}

TEST(Json, ReadsAndWritesEveryKind) {
  JsonSource source{.file = "r.json"};
  auto record = FromJson<Record>(
      R"({"id":"q","small":9,"booster":"Ward","ads":"Video|Banner","inner":{"b":4},"list":[{"a":3},[7,1]],
          "counts":{"Bomb":2},"maybe":{"a":8},"mode":"hard","grid":[[1],[2,3]]})",
      source);
  EXPECT_TRUE(source.problems.empty());
  // The base's id comes first. Enums are written as numbers but may be read by name, so "Ward"
  // returns as 201 and "Video|Banner" as 5; map keys stay names. The list [7,1] filled Inner by
  // position, and fields that the text left out kept their defaults. The float is written as 0.1,
  // without the digits it would gain as a double.
  EXPECT_EQ(ToJson(record),
            R"({"id":"q","flag":false,"small":9,"tenth":0.1,"big":1e+300,"booster":201,"ads":5,"inner":{"a":1,"b":4},)"
            R"("list":[{"a":3,"b":2},{"a":7,"b":1}],"counts":{"Bomb":2},"maybe":{"a":8,"b":2},"mode":"hard",)"
            R"("grid":[[1],[2,3]],"hidden":5})");
  // Only inner.a changes inside inner, so b keeps its 4. A null empties the optional, and a list
  // is replaced as a whole, not merged.
  Overwrite(record, R"({"inner":{"a":6},"maybe":null,"list":[]})", source);
  EXPECT_TRUE(record.inner.a == 6 && record.inner.b == 4 && !record.maybe && record.list.empty() && record.id == "q");
  EXPECT_TRUE(source.problems.empty());
}

TEST(Json, ABadValueKeepsTheOldOneAndIsTold) {
  // Each text holds one mistake and must give exactly one problem, with the path to the spot:
  // list[1].a is field a of the second element. The number 18446744073709551615 is 2^64 - 1, which
  // would turn into -1 in a signed 64-bit integer, so it must be compared and quoted as unsigned.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"inner":{"b":9}})", "r.json: inner.b: 9 is out of range"},
      {R"({"inner":{"c":0}})", "r.json: inner: Inner has no field \"c\"; it has: a b"},
      {R"({"small":300})", "r.json: small: expected a smaller number, found 300"},
      {R"({"small":18446744073709551615})", "r.json: small: expected a smaller number, found 18446744073709551615"},
      {R"({"booster":"Bom"})", "r.json: booster: expected a name of Booster, found \"Bom\""},
      {R"({"list":[{"a":1},{"a":"x"}]})", "r.json: list[1].a: expected a whole number, found \"x\""},
      {R"({"mode":"odd"})", "r.json: mode: expected one of the allowed texts, found \"odd\""},
      {R"({"counts":{"Zip":1}})", "r.json: counts.Zip: not a key of this map"},
      {R"({"big":"1"})", "r.json: big: expected a number, found \"1\""},
  };
  for (const auto& [text, problem] : cases) {
    JsonSource source{.file = "r.json"};
    const auto record = FromJson<Record>(text, source);
    EXPECT_EQ(source.problems, std::vector<std::string>{problem});
    EXPECT_TRUE(record.inner.b == 2 && record.small == 0 && record.mode == "easy" && record.big == 1e300);
  }
  // Without strict, a field that the struct does not have is passed over in silence, and the rest
  // is still read.
  JsonSource stored{.file = "stored", .strict = false};
  EXPECT_EQ(FromJson<Inner>(R"({"a":5,"gone":1})", stored).a, 5);
  EXPECT_TRUE(stored.problems.empty());
}

TEST(Json, NothingIsNestedSoDeeplyThatItEndsTheGame) {
  const auto nested = [](std::size_t levels) { return std::string(levels, '[') + std::string(levels, ']'); };
  EXPECT_TRUE(TryParseJson(nested(100)).is_array());
  // The limit is 100 levels and an object counts as one, so 100 lists inside "a" are already too
  // many. The quote within a comment must not pass for the start of a string that hides the
  // brackets. The length 3 keeps the zero byte, at which a plain literal would end. Unfinished and
  // empty texts fail the same way.
  for (const std::string& text :
       {nested(101), nested(300'000), "/* \" */" + nested(300'000), std::string("//\0", 3) + nested(300'000),
        R"({"a": )" + nested(100) + "}", std::string("[1"), std::string()}) {
    EXPECT_TRUE(TryParseJson<nlohmann::ordered_json>(text).is_discarded());
    EXPECT_THROW(ParseJson(text), std::runtime_error);
    JsonSource source{.file = "deep"};
    EXPECT_TRUE(FromJson<std::vector<int>>(text, source).empty());
    EXPECT_EQ(source.problems.size(), 1u);
  }
  std::string wide = "[{}";
  // Only depth is limited, not length: one element before the loop and 300,000 from it, none
  // nested deeper than two levels.
  for (int i = 0; i < 300'000; ++i) wide += ",{}";
  EXPECT_EQ(TryParseJson(wide + "]").size(), 300'001u);
}

TEST(Json, ANumberThatIsTooLargeIsNotQuotedWhole) {
  try {
    ParseJson(std::string(100'000, '9'));
    FAIL() << "it was taken";
  } catch (const std::exception& e) {
    EXPECT_LT(std::string_view(e.what()).size(), 1000u);
  }
}

TEST(Json, WhatIsWrongWithATextFromOutsideIsToldInOneLine) {
  JsonSource source{.file = "remote", .strict = false};
  // In a raw string the escapes reach the parser as written, and it is the parser that turns them
  // into control characters. This text gives two problems, a list that is an object and an unknown
  // key; the unclosed string below gives the third.
  FromJson<Record>(R"({"list": {"\u001b[2J\n": 1}, "counts": {"a\nb)" + std::string(100'000, 'x') + R"(": 1}})",
                   source);
  FromJson<Record>("\"" + std::string(100'000, 'x'), source);
  EXPECT_EQ(source.problems.size(), 3u);
  for (const auto& problem : source.problems) {
    EXPECT_LT(problem.size(), 400u);
    // Where char is signed, the bytes of letters beyond ASCII are negative; the first test lets
    // them pass.
    EXPECT_TRUE(std::ranges::none_of(problem, [](char c) { return c >= 0 && c < ' '; })) << problem;
  }
  EXPECT_EQ(Printable("\"\u00e9\"\n\x7f"), "\"\u00e9\"\\n\\x7f");
}

TEST(Json, AStructOfOneListIsWrittenAsThatList) {
  JsonSource source{.file = "c.json"};
  // The keys are given without a field name, each one as a list by position: the second has the
  // value 3 at 1, which is what curve(1) returns.
  const auto curve = FromJson<Curve>("[[0, 1, 0, 2], [1, 3, 2, 0]]", source);
  ASSERT_EQ(curve.keys.size(), 2u);
  EXPECT_TRUE(source.problems.empty() && curve(1) == 3);
  EXPECT_EQ(FromJson<Curve>(ToJson(curve), source).keys.size(), 2u);
}

TEST(Json, AFolderStandsForAllItsAssets) {
  JsonSource source{"book"};
  const auto book = FromJson<Book>(R"({"pages": "fonts"})", source);
  EXPECT_GT(book.pages.size(), 3u);
  EXPECT_EQ(book.pages[0].Path(), "fonts/Comfortaa-Bold.ttf");
  ASSERT_EQ(source.problems.size(), 1u) << "a broken file is told";
  EXPECT_NE(source.problems[0].find("fonts/LICENSES.txt is broken"), std::string::npos);
  FromJson<Book>(R"({"pages": "nowhere"})", source);
  EXPECT_EQ(source.problems.size(), 2u);
}

TEST(Json, RemoteValuesReachMarkedFields) {
  JsonSource source{.file = "remote", .strict = false};
  Tuned tuned;
  const auto apply = [&](std::map<std::string, std::string> values) {
    // Reaches into nested structs, which is how lots is found. The call to at() throws for a
    // marked field without a value, so apply needs both names each time.
    EachRemoteField(&tuned, TypeOf<Tuned>(),
                    [&](const RemoteField& field) { ReadRemote(values.at(field.marks.remote), field, source); });
  };
  apply({{"speed", "4"}, {"lots", "5"}});
  EXPECT_TRUE(tuned.speed == 4 && tuned.deep.lots == 5 && source.problems.empty());
  // 40 lies beyond the maximum of 10 and 4 is not among 1, 3 and 5: both fields keep their values,
  // with one problem each.
  apply({{"speed", "40"}, {"lots", "4"}});
  EXPECT_TRUE(tuned.speed == 4 && tuned.deep.lots == 5 && source.problems.size() == 2);
  Overwrite(tuned, R"({"color": "#FF000080"})", source);
  EXPECT_EQ(tuned.color.Hex(), "#FF000080");
  EXPECT_THROW(Color::FromText("#12345"), std::invalid_argument);
}
