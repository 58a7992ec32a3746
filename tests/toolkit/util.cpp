#include "core/util/date_time.h"
#include "engine/reflect/json.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "toolkit/assets/texture_helper.h"
#include "toolkit/platform/bundle_prefix.h"
#include "toolkit/platform/internet_reachability_manager.h"
#include "toolkit/platform/system_time.h"
#include "toolkit/platform/thread_dispatcher.h"
#include "toolkit/scene/nested_template.h"
#include "toolkit/serialization/loose_values.h"
#include "toolkit/serialization/serializable_pairs.h"

namespace {
class UtilTest : public testing::Test {
 protected:
  UtilTest() { BuildInfo::IsDebugBuild = true; }
  std::string errors_;
  LogListener log_{[this](LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) errors_ += text;
  }};
  Services services_;
  World world_{services_};
};

TEST_F(UtilTest, ADictionaryReadsPairsAndTheLastOfAKeyCounts) {
  JsonSource source{"prices"};
  const auto prices = FromJson<SerializablePairs<std::string, int>>(
      R"({"pairData": [["fish", 1], {"pairKey": "egg", "pairValue": 2}, ["fish", 3]]})", source);
  source.ThrowProblems();
  EXPECT_EQ(prices.Count(), 3u);
  ASSERT_TRUE(prices.TryGetValue("fish"));
  EXPECT_EQ(*prices.TryGetValue("fish"), 3);
  EXPECT_FALSE(prices.TryGetValue("ice"));
  EXPECT_EQ(prices.TryGetIndexOfKey("fish"), 2u);
  EXPECT_FALSE(prices.TryGetIndexOfKey("ice"));
  EXPECT_EQ(std::ranges::distance(prices.Keys()), 2);
  EXPECT_EQ(errors_, "Duplicate keys in serializable dicitonary");
}

TEST_F(UtilTest, LooseValuesFitOrGiveTheDefault) {
  const nlohmann::ordered_json data{{"coins", 5}, {"text", "7.5"}, {"kind", "utc"}, {"none", nullptr}};
  EXPECT_EQ(Extract(data, "coins", 1), 5);
  EXPECT_EQ(Extract(data, "text", 1), 1);
  EXPECT_EQ(Extract(data, "gems", 2), 2);
  EXPECT_EQ(Extract(data, "text", std::string()), "7.5");
  EXPECT_EQ(Extract(data, "kind", DateTimeKind::Local), DateTimeKind::Utc);
  EXPECT_EQ(Extract(data, "text", DateTimeKind::Local), DateTimeKind::Local);
  EXPECT_EQ(ExtractNumber(data, "coins"), 5);
  EXPECT_EQ(ExtractNumber(data, "text"), 7.5);
  EXPECT_EQ(ExtractNumber(data, "kind"), 0);
  EXPECT_EQ(ExtractNumber(data, "none"), 0);
}

TEST(Platform, KnowsItsMainThreadAndItsAge) {
  EXPECT_TRUE(ThreadDispatcher::IsMainThread());
  std::jthread([] { EXPECT_FALSE(ThreadDispatcher::IsMainThread()); });
  EXPECT_GE(SystemTime::TimeSinceLaunch(), 0);
}

TEST(BundlePrefix, SplitsAtTheSecondDot) {
  const BundlePrefix game("org.maker.snow.game");
  EXPECT_EQ(game.BundleCompanyID(), "org.maker");
  EXPECT_EQ(game.BundleAppID(), "snow.game");
  EXPECT_EQ(game.PrefixBundleID(), "org.maker.snow.game.");
  EXPECT_EQ(game.PrefixLeaderboardID(), "org.maker.snow.game.gc.lb.");
  EXPECT_EQ(game.PrefixAchievementID(), "org.maker.snow.game.gc.ach.");
  for (const char* tooShort : {"", "game", "maker.game"}) {
    const BundlePrefix none(tooShort);
    EXPECT_EQ(none.BundleID() + none.BundleCompanyID() + none.BundleAppID() + none.PrefixLeaderboardID(), "");
  }
}

TEST_F(UtilTest, APictureIsReadFromTheDisk) {
  const auto folder = Files::MakeTemporaryFolder();
  Pixels(3, 2).SavePng(folder / "photo.png");
  Files::WriteAtomically(folder / "text.png", "no picture");
  const auto load = [&](const char* name) {
    auto task = TextureHelper::Load(folder / name);
    for (int i = 0; i < 1000 && !task.Done(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      world_.Step();
    }
    return task.Result();
  };
  const auto photo = load("photo.png");
  ASSERT_TRUE(photo);
  EXPECT_EQ(photo->Size(), Vec2(3, 2));
  EXPECT_EQ(errors_, "");
  for (const char* wrong : {"text.png", "missing.png"}) {
    errors_.clear();
    EXPECT_FALSE(load(wrong));
    EXPECT_TRUE(errors_.starts_with("File <" + (folder / wrong).string() + "> load error :: ")) << errors_;
  }
  std::filesystem::remove_all(folder);
}

TEST_F(UtilTest, CopiesOfATemplateShareItsIdentity) {
  const Template part("part", R"({"name": "part", "components": [{"type": "NestedTemplate"}]})");
  auto& first = *world_.Instantiate(part).Get<NestedTemplate>();
  const auto& second = *world_.Instantiate(part).Get<NestedTemplate>();
  EXPECT_EQ(first.templateGuid.size(), 36u);
  EXPECT_EQ(first.templateGuid, second.templateGuid);
  first.GenerateNewGUID();
  EXPECT_NE(first.templateGuid, second.templateGuid);
}

TEST_F(UtilTest, ReachabilityIsToldAtOnceAndWhenItChanges) {
  bool isOnline = true;
  NetworkReachabilityHandler::Instance().isReachable = [&] { return isOnline; };
  std::vector<NetworkReachability> told;
  const auto heard = KxInternetReachabilityManager::OnInternetReachabilityChanged.Subscribe(
      [&](auto status) { told.push_back(status); });
  world_.Root().AddChild("watch").Add<KxInternetReachabilityManager>();
  using enum NetworkReachability;
  EXPECT_EQ(told, std::vector{ReachableViaLocalAreaNetwork});
  isOnline = false;
  for (int i = 0; i < 179; ++i) world_.Step();
  EXPECT_EQ(told.size(), 1u);
  for (int i = 0; i < 400; ++i) world_.Step();
  EXPECT_EQ(told, (std::vector{ReachableViaLocalAreaNetwork, NotReachable}));
  NetworkReachabilityHandler::Instance().isReachable = Network::IsReachable;
}
}  // namespace
