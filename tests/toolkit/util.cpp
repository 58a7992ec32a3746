/*
 * Checks small services around the game: loosely typed JSON, time, bundle names, picture loading,
 * template identity, reachability, notifications and analytics. Tests that need a world or the log
 * share a fixture whose listener gathers error texts in errors_, so a test can demand an exact
 * message or silence. Platform services are replaced through their callbacks, which write into
 * local variables that the test compares. Work that ends elsewhere is awaited by polling with a
 * limit.
 */
#include "core/util/date_time.h"
#include "engine/reflect/json.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "tests/support/fake_desktop.h"
#include "toolkit/analytics/analytics.h"
#include "toolkit/assets/texture_helper.h"
#include "toolkit/platform/bundle_prefix.h"
#include "toolkit/platform/device_language.h"
#include "toolkit/platform/internet_reachability_manager.h"
#include "toolkit/platform/notification_service.h"
#include "toolkit/platform/reachability.h"
#include "toolkit/platform/system_time.h"
#include "toolkit/platform/thread_dispatcher.h"
#include "toolkit/scene/nested_template.h"
#include "toolkit/serialization/loose_values.h"
#include "toolkit/serialization/serializable_pairs.h"
#include "toolkit/util/unix_time.h"

namespace {
class UtilTest : public testing::Test {
 protected:
  // The flag is static and is not set back, so it stays on for later tests in the same process.
  UtilTest() { BuildInfo::IsDebugBuild = true; }
  std::string errors_;
  // Declared after errors_, so the listener is gone before the string it writes to. Texts are
  // joined without a separator.
  LogListener log_{[this](LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) errors_ += text;
  }};
  Services services_;
  World world_{services_};
};

TEST_F(UtilTest, ADictionaryReadsPairsAndTheLastOfAKeyCounts) {
  JsonSource source{"prices"};
  // A pair may be an array of two or an object with pairKey and pairValue.
  const auto prices = FromJson<SerializablePairs<std::string, int>>(
      R"({"pairData": [["fish", 1], {"pairKey": "egg", "pairValue": 2}, ["fish", 3]]})", source);
  source.ThrowProblems();
  // Duplicates stay in the list: three pairs, but two distinct keys. Lookups go to the last pair
  // of a key, so fish gives 3 at index 2, and the duplicate is logged as an error without failing
  // the read.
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
  // Extract does not turn text into a number, so "7.5" asked for as an int gives the default 1.
  // ExtractNumber below does parse it, and falls back to 0 for other text and for null.
  EXPECT_EQ(Extract(data, "text", 1), 1);
  EXPECT_EQ(Extract(data, "gems", 2), 2);
  EXPECT_EQ(Extract(data, "text", std::string()), "7.5");
  // An enum is read from the name of its value, and "utc" finds Utc in spite of the different
  // case.
  EXPECT_EQ(Extract(data, "kind", DateTimeKind::Local), DateTimeKind::Utc);
  EXPECT_EQ(Extract(data, "text", DateTimeKind::Local), DateTimeKind::Local);
  EXPECT_EQ(ExtractNumber(data, "coins"), 5);
  EXPECT_EQ(ExtractNumber(data, "text"), 7.5);
  EXPECT_EQ(ExtractNumber(data, "kind"), 0);
  EXPECT_EQ(ExtractNumber(data, "none"), 0);
}

TEST(Platform, KnowsItsMainThreadAndItsAge) {
  EXPECT_TRUE(ThreadDispatcher::IsMainThread());
  // The temporary jthread joins at the end of this statement, so its check has finished before the
  // test goes on.
  std::jthread([] { EXPECT_FALSE(ThreadDispatcher::IsMainThread()); });
  EXPECT_GE(SystemTime::TimeSinceLaunch(), 0);
}

TEST(DeviceLanguage, HasAShortNameOrItsWholeOne) {
  // The way there and back must hold for each language, which also proves that no two share a
  // short form.
  for (const DeviceLanguage language : ValuesOf<DeviceLanguage>()) EXPECT_EQ(ToLanguage(ToSmall(language)), language);
  // Spanish has a code of its own, while Polish falls back to its whole name in lower case.
  EXPECT_EQ(ToSmall(DeviceLanguage::Spanish) + ToSmall(DeviceLanguage::Polish), "ES-EUpolish");
  EXPECT_EQ(ToLanguage("penguin"), DeviceLanguage::Unknown);
}

TEST(UnixTime, CountsTheSecondsOfOneMomentWhereverTheClockStands) {
  // DateTime counts from the first day of year 1, which lies 719'162 days before the Unix epoch.
  // The other 20'812 days of 86'400 s make the timestamp 1'798'156'800.
  const DateTime christmas(std::chrono::days(719'162 + 20'812), DateTimeKind::Utc);
  EXPECT_EQ(GetTimestamp(christmas), 20'812 * 86'400.);
  // Turning the moment into local time changes how it is written, not which moment it is, so the
  // timestamp stays equal. ToDateTime gives the local form.
  EXPECT_EQ(GetTimestamp(christmas.ToLocal()), 20'812 * 86'400.);
  EXPECT_EQ(ToDateTime(20'812 * 86'400.), christmas.ToLocal());
  // The clock is read twice, so the two may differ slightly.
  EXPECT_NEAR(CurrentTime(), GetTimestamp(DateTime::Now()), 1);
}

TEST(BundlePrefix, SplitsAtTheSecondDot) {
  const BundlePrefix game("org.maker.snow.game");
  // Only the second dot divides: the company keeps the first one, and later dots belong to the
  // app. The prefixes end in a dot so that an id can follow directly.
  EXPECT_EQ(game.BundleCompanyID(), "org.maker");
  EXPECT_EQ(game.BundleAppID(), "snow.game");
  EXPECT_EQ(game.PrefixBundleID(), "org.maker.snow.game.");
  EXPECT_EQ(game.PrefixLeaderboardID(), "org.maker.snow.game.gc.lb.");
  EXPECT_EQ(game.PrefixAchievementID(), "org.maker.snow.game.gc.ach.");
  // With fewer than two dots nothing is kept, not even the id that was given. Joining the four
  // texts checks that each is empty.
  for (const char* tooShort : {"", "game", "maker.game"}) {
    const BundlePrefix none(tooShort);
    EXPECT_EQ(none.BundleID() + none.BundleCompanyID() + none.BundleAppID() + none.PrefixLeaderboardID(), "");
  }
}

TEST_F(UtilTest, APictureIsReadFromTheDisk) {
  const auto folder = Files::MakeTemporaryFolder();
  Pixels(3, 2).SavePng(folder / "photo.png");
  Files::WriteAtomically(folder / "text.png", "no picture");
  // Loading goes on in the background, so the world is stepped between short sleeps until the task
  // is done, for at most 1000 rounds.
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
    // Errors pile up in one string, and the check below looks at its beginning, so the previous
    // message has to go first.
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
  // The usual text form of a GUID: 32 hex digits and four hyphens.
  EXPECT_EQ(first.templateGuid.size(), 36u);
  EXPECT_EQ(first.templateGuid, second.templateGuid);
  // Gives a new identity to this copy alone; the other keeps the one from the template.
  first.GenerateNewGUID();
  EXPECT_NE(first.templateGuid, second.templateGuid);
}

TEST_F(UtilTest, ReachabilityIsToldAtOnceAndWhenItChanges) {
  bool isOnline = true;
  // The handler is shared by the whole process and this lambda refers to a local variable, so the
  // real check has to be put back at the end.
  NetworkReachabilityHandler::Instance().isReachable = [&] { return isOnline; };
  std::vector<NetworkReachability> told;
  const auto heard = KxInternetReachabilityManager::OnInternetReachabilityChanged.Subscribe(
      [&](auto status) { told.push_back(status); });
  // Subscribed before this line, the listener hears the first status as soon as the component is
  // added.
  world_.Root().AddChild("watch").Add<KxInternetReachabilityManager>();
  std::vector<NetworkStatus> simulated;
  // Created after that first report, so it gets only the later change.
  const Reachability reachability([&](NetworkStatus status) { simulated.push_back(status); });
  using enum NetworkReachability;
  EXPECT_EQ(told, std::vector{ReachableViaLocalAreaNetwork});
  isOnline = false;
  // Just under 3 s at 60 steps a second: the connection is gone, but the next check has not come
  // yet.
  for (int i = 0; i < 179; ++i) world_.Step();
  EXPECT_EQ(told.size(), 1u);
  // Long enough for several checks, yet the status is told once, because it changed once.
  for (int i = 0; i < 400; ++i) world_.Step();
  EXPECT_EQ(told, (std::vector{ReachableViaLocalAreaNetwork, NotReachable}));
  EXPECT_EQ(simulated, std::vector{NetworkStatus::NotReachable});
  isOnline = true;
  // Asks the handler directly, without waiting for a step. The two enums name the same state
  // differently: local area network there, WiFi here.
  EXPECT_EQ(Reachability::GetNetworkStatus(), NetworkStatus::ReachableViaWiFi);
  NetworkReachabilityHandler::Instance().isReachable = Network::IsReachable;
}

TEST_F(UtilTest, MessagesStandOnTheDesktopUntilTheyAreRemoved) {
  if (!FakeDesktop::CanRun()) GTEST_SKIP() << "needs dbus-daemon";
  FakeDesktop desktop;
  // The calls are recorded outside this thread, so the log is polled for up to 2000 rounds of 1
  // ms. If the end never comes, the whole log is printed.
  const auto waitFor = [&](const std::string& end) {
    for (int i = 0; i < 2000 && !desktop.Calls().ends_with(end); ++i)
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_TRUE(desktop.Calls().ends_with(end)) << desktop.Calls();
  };
  NotificationService::PushNotification({"fish", "Fish", "is ready", DateTime::Now()});
  waitFor(" Fish/is ready;");
  const auto shown = desktop.Calls();
  NotificationService::RemoveNotification("egg");
  NotificationService::RemoveNotification("fish");
  // The id of the shown message stands between the first character and the first space. An id of 7
  // would make the awaited call "-7;".
  waitFor("-" + shown.substr(1, shown.find(' ') - 1) + ";");
}

// Stands in for the game manager and adds coins to the parameters that go along with events.
struct Player : StaticBehaviour<IGameManager> {
  REFLECT(Player)
  StaticType Place() const override { return StaticType::GameManager; }
  void GetGlobalParameters(nlohmann::ordered_json& data) const override { data["coins"] = 5; }
};
// Both services write into one string, so it shows the order of events as well as their content.
// The start event gets the global coins; the end event is sent with false and goes without them.
// The ad event reaches the service listed in adAnalitycs, where true becomes the text "true", null
// becomes empty text and the price stays a number.
TEST_F(UtilTest, AnEventReachesTheServicesThatAreListedForIt) {
  Node& scene = world_.Root().AddChild("scene");
  scene.Add<Player>();
  std::string sent;
  scene.Add<AppMetricaAPI>([&](auto& service) {
    service.reportEvent = [&](const std::string& name, const std::string& json) { sent += name + json; };
    service.sendEventsBuffer = [&] { sent += "!"; };
  });
  scene.Add<FirebaseAPI>([&](auto& service) {
    service.logEvent = [&](const std::string& name, const AnalyticsData& data) { sent += name + data.dump(); };
  });
  auto& analytics = scene.Add<Analytics>([](auto& all) { all.adAnalitycs = {StaticType::AnalyticsFirebase}; });
  world_.Step();
  analytics.SendEvent("start", {{"place", "road"}});
  analytics.SendEventTo(StaticType::AnalyticsAppMetrica, "end", false, {{"score", 7}});
  analytics.SendADS("video", {{"price", 0.5}, {"seen", true}, {"by", nullptr}});
  // Leaves the "!" at the end of the string, through sendEventsBuffer.
  analytics.SendBuffer();
  EXPECT_EQ(sent, R"(start{"place":"road","coins":5}end{"score":7}ad_impression{"price":0.5,"seen":"true","by":""}!)");
  EXPECT_EQ(errors_, "");
}
}  // namespace
