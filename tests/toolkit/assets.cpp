/*
 * Checks the helpers for paths, tables, splash sizes and loading against small inputs with known
 * answers. Most are plain calls; only the asset queue needs a world, because loading reports back
 * on a later step.
 */
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "toolkit/assets/asset_queue.h"
#include "toolkit/assets/splash_size.h"
#include "toolkit/assets/texture_manager.h"
#include "toolkit/files/csv_reader.h"
#include "toolkit/files/path_utils.h"

TEST(PathUtils, TakeApartAndPutTogether) {
  // Only the last extension is taken off, so "a.b.c" gives "a.b". A path with nothing before or
  // after the dot, or without a dot, gives an empty text and not the path itself.
  const std::pair<std::string_view, std::string_view> cases[] = {{"a/b.txt", "a/b"}, {"a/b", ""},      {"b.", ""},
                                                                 {".b", ""},         {"a.b.c", "a.b"}, {"", ""}};
  for (const auto& [path, expected] : cases) EXPECT_EQ(PathUtils::RemovePathExtension(path), expected) << path;
  EXPECT_EQ(PathUtils::RemoveLastPathComponent("a/b/c.txt"), "a/b");
  EXPECT_EQ(PathUtils::AppendWwwJarPrefix(PathUtils::AppendWwwFilePrefix("a")), "jar:file://a");
  EXPECT_EQ(PathUtils::AppendWwwFilePrefix("file://a"), "file://a");
  // Both kinds of separator become one slash, repeated ones are merged, and those at either end
  // are dropped.
  EXPECT_EQ(PathUtils::ValidatePathSeparators("\\a//b\\c/"), "a/b/c");
  EXPECT_EQ(PathUtils::ShellString("a b"), "\"a b\"");
  EXPECT_EQ(PathUtils::ShellString("$(x)\""), "\"\\$(x)\\\"\"");
}
TEST(PathUtils, FindsAssets) {
  using enum PathUtils::PathPatternType;
  const std::string settings = PathUtils::GetStreamingAssetsFile("settings/TargetSettings", "json");
  // The pattern may begin with a separator and use a star for part of a folder's name; the full
  // path comes back.
  EXPECT_EQ(PathUtils::FindPathByPattern("\\set*/TargetSettings.json", File), settings);
  EXPECT_EQ(PathUtils::FindPathByPattern("texts", Directory), PathUtils::GetStreamingAssetsFile("texts"));
  EXPECT_EQ(PathUtils::FindPathByPattern("art/TargetSettings.json", File), "");
}

TEST(CSVReader, FieldsAndRows) {
  using Fields = std::vector<std::string>;
  // A quote may open in the middle of a field: b, the quoted comma and c join into "b,c". The last
  // comma opens one more field, which is empty.
  EXPECT_EQ(CSVReader::SplitCsvLine("a,b\",\"c,"), (Fields{"a", "b,c", ""}));
  const std::string json = R"({"a":1,"b":"x"})";
  EXPECT_EQ(CSVReader::SplitCsvLine("key," + CSVReader::GetJsonStringWithCsvFormat(json)), (Fields{"key", json}));
  // The grid is indexed by column first: grid[0] holds a from the first row and d from the next,
  // as the comment row is left out. Short rows are filled with blanks, and there is one spare
  // column and row, hence 4 columns for 3 fields.
  const auto grid = CSVReader::SplitCsvGrid("a,b,c\n[@comment] x,y\nd");
  ASSERT_EQ(grid.size(), 4u);
  EXPECT_EQ(grid[0], (Fields{"a", "d", ""}));
  EXPECT_EQ(grid[2], (Fields{"c", "", ""}));
}

TEST(AssetQueue, GivesTheFirstWhenItIsLoaded) {
  Services services;
  World world(services);
  AssetQueue queue;
  const auto coin = std::make_shared<AssetLink<Texture>>("art/coin.svg");
  queue.Enqueue(coin);
  queue.Enqueue(std::make_shared<AssetLink<Texture>>());
  // The first entry is not loaded yet, so null is returned and the entry stays in the queue.
  EXPECT_EQ(queue.Dequeue(), nullptr);
  bool isTold = false;
  coin->LoadAsync([&] { isTold = true; });
  EXPECT_FALSE(isTold);
  world.Step();
  EXPECT_TRUE(isTold);
  EXPECT_EQ(queue.Dequeue(), coin);
  EXPECT_EQ(coin->Name(), "coin");
  EXPECT_EQ(queue.Count(), 1u);
  // The entry left over has no path and never becomes ready.
  EXPECT_FALSE(queue.IsReady());
}

TEST(SplashSize, CoversOrFits) {
  const Vec2 picture{2688, 1242}, screen{1080, 2340};
  // Cover takes the larger of the two scales, 2340 / 1242 or about 1.884, and 2688 times that is
  // about 5064. Fit takes the smaller, 1080 / 2688, which brings the width to 1080. Inside leaves
  // a picture that already fits as it is.
  EXPECT_NEAR(CalculateSplashSize(SplashType::Cover, picture, screen).x, 5064, 1);
  EXPECT_NEAR(CalculateSplashSize(SplashType::Fit, picture, screen).x, 1080, 0.1);
  EXPECT_EQ(CalculateSplashSize(SplashType::Inside, {100, 50}, screen), (Vec2{100, 50}));
  EXPECT_THROW(CalculateSplashSize(SplashType{7}, picture, screen), std::invalid_argument);
}

TEST(TextureManager, LoadsWhatIsThere) {
  EXPECT_TRUE(TextureManager::LoadTexture("art/coin.svg"));
  // A missing file and a file that is no picture both give an empty result, without an exception.
  EXPECT_FALSE(TextureManager::LoadTexture("art/none.svg"));
  EXPECT_FALSE(TextureManager::LoadTexture("texts/en.json"));
}
