/*
 * Checks small services around the platform: device id, hashes, network state, memory warnings,
 * focus and pause, local notifications, promo pages and store settings. What would come from
 * outside is replaced where a test needs control of it: the network query and the clock are
 * functions that can be set, and application events are raised by hand. Several services keep
 * their state in CustomPrefs.
 */
#include "core/logging/build_info.h"
#include "core/platform/advertising_identifier_service.h"
#include "core/platform/build_version.h"
#include "core/platform/device_info.h"
#include "core/platform/intent_service.h"
#include "core/platform/local_notification_manager.h"
#include "core/platform/memory_warning_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "core/platform/promo_fetch_manager.h"
#include "core/platform/target_settings.h"
#include "core/prefs/custom_prefs.h"
#include "core/util/hash_utilities.h"
#include "engine/platform/app_events.h"
#include "engine/scene/services.h"
#include "engine/time/clock.h"

TEST(DeviceInfo, IsTheSameAfterAReset) {
  std::string first, second;
  DeviceInfo::RequestDeviceId([&](const std::string& id) { first = id; });
  // The callback has already run when RequestDeviceId returns.
  EXPECT_EQ(first.size(), 40u);
  EXPECT_EQ(first.find_first_not_of("0123456789abcdef"), std::string::npos);
  EXPECT_EQ(CustomPrefs::GetString("deviceIdKey"), first);
  // Once the stored id is deleted, the same one can only come from something that outlasts the
  // preferences, so a computer without this file can't promise it.
  if (!std::filesystem::exists("/etc/machine-id")) GTEST_SKIP() << "this computer has no identity";
  CustomPrefs::DeleteAll();
  DeviceInfo::RequestDeviceId([&](const std::string& id) { second = id; });
  EXPECT_EQ(first, second);
}

TEST(DeviceInfo, AsksLater) {
  std::string id;
  DeviceInfo::RequestDeviceId([&](const std::string& given) { id = given; });
  EXPECT_EQ(DeviceInfo::RequestDeviceIdAsync().Result(), id);
  EXPECT_FALSE(DeviceInfo::OperationSystemVersion().empty());
  AdvertisingIdentifierService advertising;
  EXPECT_EQ(advertising.GetAdvertisingIdentifierAsync(true).Result(),
            AdvertisingIdentifierService::DefaultAdvertisingId);
}

TEST(HashUtilities, MatchKnownDigests) {
  EXPECT_EQ(HashUtilities::Md5Hash("", ""), "d41d8cd98f00b204e9800998ecf8427e");
  // The two texts are joined before hashing: this is the digest of "abc".
  EXPECT_EQ(HashUtilities::Sha1Hash("ab", "c"), "a9993e364706816aba3e25717850c26c9cd0d89d");
  // Takes the text first and the key second, and answers in Base64, where the two above answer in
  // hexadecimal digits.
  EXPECT_EQ(HashUtilities::SHA256HMAC("The quick brown fox jumps over the lazy dog", "key"),
            "97yD9DBThCSxMpjmqm+xQ+9NWaFJRhdZl0edvC0aPNg=");
}

TEST(NetworkReachabilityHandler, TellsOfChanges) {
  Services services;
  World world(services);
  auto& handler = NetworkReachabilityHandler::Instance();
  bool isOnline = true;
  handler.isReachable = [&] { return isOnline; };
  // Makes the handler know the online state before anybody listens, so that the first thing told
  // is a real change.
  handler.NetworkStatus();
  std::vector<NetworkReachability> told;
  const auto listening =
      handler.NetworkReachabilityStatusChanged.Subscribe([&](NetworkReachability now) { told.push_back(now); });
  isOnline = false;
  // Asking for the status notices the change at once and tells the listeners too.
  EXPECT_EQ(handler.NetworkStatus(), NetworkReachability::NotReachable);
  EXPECT_EQ(told.size(), 1u);
  // 70 steps are a little over a second, enough for the handler's own check to come round. An
  // unchanged state isn't told again.
  for (int i = 0; i < 70; ++i) world.Step();
  EXPECT_EQ(told.size(), 1u);
  isOnline = true;
  for (int i = 0; i < 70; ++i) world.Step();
  // Nobody asked for the status this time; the regular check found the change.
  EXPECT_EQ(told, (std::vector{NetworkReachability::NotReachable, NetworkReachability::ReachableViaLocalAreaNetwork}));
  handler.StopChecking();
  isOnline = false;
  for (int i = 0; i < 70; ++i) world.Step();
  EXPECT_EQ(told.size(), 2u);
  // The function set above refers to a local variable, and the handler is reached through a static
  // call, so the function must not stay behind.
  handler.isReachable = Network::IsReachable;
}

TEST(Platform, SmallQuestions) {
  int warnings = 0;
  // Kept in a variable because it has to be recognised when it is unregistered.
  const Method<> count([&] { ++warnings; });
  KxMemoryWarningManager::RegisterMemoryWarning(count);
  // A different callback matches nothing and leaves count registered.
  KxMemoryWarningManager::UnregisterMemoryWarning([] {});
  KxMemoryWarningManager::MemoryWarningCallback();
  KxMemoryWarningManager::UnregisterMemoryWarning(count);
  KxMemoryWarningManager::MemoryWarningCallback();
  EXPECT_EQ(warnings, 1);

  // A missing value gives an empty text, not an error.
  EXPECT_EQ(BuildInfo::GetInfoByKey(BuildInfo::BuildNumberKey), "");
}

TEST(IntentService, TellsOfFocusAndPause) {
  Services services;
  World world(services);
  world.Root().AddChild("intents").Add<IntentService>();
  std::string told;
  const auto focus = IntentService::OnFocusChanged.Subscribe([&](bool on) { told += on ? "focus " : "blur "; });
  const auto pause = IntentService::OnPauseChanged.Subscribe([&](bool on) { told += on ? "pause " : "resume "; });
  const auto both =
      IntentService::OnApplicationEnteredBackground.Subscribe([&](bool on) { told += on ? "out " : "in "; });
  // Losing focus and being paused each count as entering the background, and the way back
  // likewise. So each of the four events is told twice, and "out" comes two times in a row.
  AppEvents::focusChanged.Raise(false);
  AppEvents::pauseChanged.Raise(true);
  AppEvents::pauseChanged.Raise(false);
  AppEvents::focusChanged.Raise(true);
  EXPECT_EQ(told, "blur out pause out resume in focus in ");
}

namespace {
class NotificationsTest : public testing::Test {
 protected:
  // Everything here must be in place before InitializeService: a bus address that leads nowhere
  // keeps the tests from showing notifications on the desktop, and a clock fixed at noon with no
  // offset from UTC makes the dates below come out the same everywhere.
  NotificationsTest() {
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nonexistent", 1);
    Clock::Main().utcOffset = [](Clock::Calendar) { return std::chrono::seconds(0); };
    Clock::Main().utcNow = [] {
      return Clock::Calendar(std::chrono::sys_days(std::chrono::year(2026) / 6 / 1) + std::chrono::hours(12));
    };
    manager_.InitializeService();
  }
  // The last argument is the number of days on which the notification shows.
  bool Register(const std::string& id, const std::string& date, int days = 1) {
    return manager_.RegisterLocalNotification({.notificationId = id,
                                               .notificationTitle = "Penguin",
                                               .notificationText = "The bear is waiting",
                                               .fireDate = DateTime::FromText(date),
                                               .notificationShowCount = days});
  }
  Services services_;
  World world_{services_};
  LocalNotificationManager manager_;
};
}  // namespace

TEST_F(NotificationsTest, ComeByDayAndNeverTwoWithinAnHour) {
  EXPECT_TRUE(Register("ten", "2026-06-02T10:00:00"));
  // Only 30 minutes after the one at ten.
  EXPECT_FALSE(Register("half past", "2026-06-02T10:30:00"));
  EXPECT_TRUE(Register("night", "2026-06-01T22:30:00"));  // moves to 10:30 of the next day, then to 11:30
  // Half an hour after "night", which ended up at 11:30. At 12:30 the distance is exactly one
  // hour, and that is enough.
  EXPECT_FALSE(Register("noon", "2026-06-02T12:00:00"));
  EXPECT_TRUE(Register("half past noon", "2026-06-02T12:30:00"));
  EXPECT_FALSE(Register("half past noon", "2026-06-05T12:30:00")) << "the id is taken";
  // An hour before the fixed noon.
  EXPECT_FALSE(Register("past", "2026-06-01T11:00:00"));
  EXPECT_FALSE(Register("far", "2028-06-01T11:00:00"));
  EXPECT_FALSE(Register("never", "2026-06-09T11:00:00", 0));

  manager_.UnregisterLocalNotification("ten");
  EXPECT_TRUE(Register("early", "2026-06-02T07:15:00", 7));  // 10:15
  // "early" shows on seven days, the last of them at 10:15 on this very day, 45 minutes before.
  // Taking it back frees all its days.
  EXPECT_FALSE(Register("a week later", "2026-06-08T11:00:00"));
  manager_.UnregisterLocalNotification("early");
  EXPECT_TRUE(Register("a week later", "2026-06-08T11:00:00"));
}

TEST_F(NotificationsTest, AreRememberedAcrossTheBackgroundAndTheSwitchAcrossStarts) {
  EXPECT_TRUE(Register("ten", "2026-06-02T10:00:00"));
  // Going out, coming back and going out again must neither lose nor release the times already
  // taken.
  for (const bool isEntered : {true, false, true}) IntentService::OnApplicationEnteredBackground.Raise(isEntered);
  EXPECT_FALSE(Register("half past", "2026-06-02T10:30:00"));

  manager_.SetNotificationsEnabled(false);
  // A second manager finds the switch off while the first still lives, so the setting is stored
  // when it changes and not at the end.
  LocalNotificationManager next;
  next.InitializeService();
  EXPECT_FALSE(next.AreNotificationsEnabled());
}

TEST(PromoFetchManager, OffersEachPageBeforeAnyComesAgain) {
  using enum KxPromoPlacementType;
  PromoFetchUnits::Instance().promoUnits = {{.promoURL = "https://example.com/a"},
                                            {.promoURL = "https://example.com/other", .placement = ElementOpen},
                                            {.promoURL = "https://example.com/b"}};
  // Reads the address before the visit, because the visit decides which unit is active next. The
  // part after the last slash is returned; without a slash, rfind gives npos, which plus 1 is 0,
  // so an empty address stays empty.
  const auto offer = [](KxPromoVisitType visit, KxPromoPlacementType placement = PeriodicalShow) {
    const std::string url = KxPromoFetchManager::PromoFetcherActiveUnit(placement).promoURL;
    KxPromoFetchManager::VisitActiveUnit(visit);
    return url.substr(url.rfind('/') + 1);
  };
  using enum KxPromoVisitType;
  EXPECT_EQ(offer(Opened, ElementOpen), "other");
  EXPECT_EQ(offer(Opened), "a");
  EXPECT_EQ(offer(Skipped), "b");
  // Skipping doesn't count as a visit, so b is offered again. Once it is opened both pages have
  // been seen, and the round starts over with a.
  EXPECT_EQ(offer(Opened), "b");
  EXPECT_EQ(offer(Opened), "a");
  EXPECT_EQ(KxPromoFetchManager::GetPlacementType("element_open"), ElementOpen);
  // Unknown names fall back to PeriodicalShow.
  EXPECT_EQ(KxPromoFetchManager::GetPlacementType("elsewhere"), PeriodicalShow);
  // Visits are stored under the address of the page, and a new round clears only those of its own
  // placement.
  EXPECT_TRUE(CustomPrefs::GetBool("https://example.com/other")) << "the other placement keeps its visits";
  PromoFetchUnits::Instance().promoUnits.clear();
  EXPECT_EQ(offer(Opened), "");
  // With no units there is nothing to visit, and no entry with an empty key may be written.
  EXPECT_FALSE(CustomPrefs::HasKey(""));
}

TEST(TargetSettings, OfEachStore) {
  const TargetSettings settings{.androidSettings = {.applicationName = "Ice"}, .huaweiSettings = {.versionName = "3"}};
  // Without an argument the general Android settings are taken.
  EXPECT_EQ(settings.Settings().applicationName, "Ice");
  EXPECT_EQ(settings.Settings(AndroidTarget::Huawei).versionName, "3");
  // A store without settings here is an error; it doesn't fall back to the general ones.
  EXPECT_THROW(settings.Settings(AndroidTarget::Samsung), std::logic_error);
  // Fails when the version is changed in only one of the two places.
  EXPECT_EQ(TargetSettings::VersionName(), kBuildVersion) << "TargetSettings.json";
}
