/*
 * Plays the whole game against a replaced clock, network check, browser and desktop, and checks
 * which offers and reminders come up, when, and what they pay. The replacements go in before Open
 * starts the game. Two kinds of time run apart: time_ moves the wall clock by hand, while StepFor
 * lets the game itself run on. Most tests raise the event that brings an offer, give the popup a
 * second to appear, then press its buttons and read the gems or the next popup.
 */
#include <fstream>

#include "core/gui/gui_popup_manager.h"
#include "core/platform/intent_service.h"
#include "core/platform/local_notification_manager.h"
#include "core/platform/network_reachability_handler.h"
#include "core/platform/promo_fetch_manager.h"
#include "core/platform/store_page.h"
#include "economy/record/statistics_manager.h"
#include "engine/platform/app_events.h"
#include "services/analytics/common_events.h"
#include "services/remote_config/remote_config_service.h"
#include "tests/support/fake_desktop.h"
#include "tests/support/whole_game.h"
#include "ui/menu/menu_screen.h"
#include "ui/notifications/notification_manager.h"
#include "ui/offers/invite_manager.h"
#include "ui/offers/rate_me_manager.h"

namespace {
using enum GUIPopupType;

class OffersTest : public WholeGame {
 protected:
  OffersTest() {
    CustomPrefs::SetInt("matches_count", 9);
    CustomPrefs::SetInt("matches_finished", 9);
    // No offset and a fixed date, so that days and hours come out the same on every machine.
    Clock::Main().utcOffset = [](Clock::Calendar) { return std::chrono::seconds(0); };
    // Reads time_ at each call, so a test moves the clock just by changing that field.
    Clock::Main().utcNow = [this] {
      return Clock::Calendar(std::chrono::sys_days(std::chrono::year(2026) / 6 / 1)) + time_;
    };
    NetworkReachabilityHandler::Instance().isReachable = [] { return true; };
    StorePage::Instance().storePageLink = "https://example.com/store";
    std::filesystem::create_directories(folder_);
    // The folder goes to the front of PATH, so a search for xdg-open finds the script here before
    // any real one.
    setenv("PATH", (folder_.string() + ":" + std::getenv("PATH")).c_str(), 1);
    SetBrowser("exit 0");
  }
  ~OffersTest() override { std::filesystem::remove_all(folder_); }
  // Replaces the browser with a shell script whose exit status is the answer the game gets. The
  // stream is a temporary and closes at the end of its statement, so the script is complete before
  // it is made executable.
  void SetBrowser(const std::string& does) {
    std::ofstream(folder_ / "xdg-open") << "#!/bin/sh\n" << does << "\n";
    std::filesystem::permissions(folder_ / "xdg-open", std::filesystem::perms::owner_all);
  }

  // What the player is asked after a match that ended so.
  GUIPopupType AskedAfter(FlyingCharacterDeathType death) {
    // Stored before the event is raised, because what the player is asked depends on it.
    StatisticsManager::Instance()->LastFlyingCharacterDeathType = static_cast<int>(death);
    Level::OnFinishedMatchLeft.Raise();
    StepFor(1);
    return OpenPopup();
  }
  static GUIPopupType OpenPopup() {
    const auto popup = GUIPopupManager::Instance()->GetLastOpenPopup();
    // None stands for no popup at all, so tests can compare both cases in the same way.
    return popup ? popup->popupType : None;
  }
  // Presses a button of the popup opened last, so one has to be open. The second afterwards lets
  // it close or the next one come.
  void Press(const char* path) {
    GUIPopupManager::Instance()->GetLastOpenPopup()->GetNode().Find(path)->Get<Button>()->OnClick();
    StepFor(1);
  }
  static float Gems() { return StatisticsManager::Instance()->Gems(); }

  // The process id keeps test runs at the same time out of each other's folder.
  std::filesystem::path folder_ = std::filesystem::temp_directory_path() / ("offers-" + std::to_string(getpid()));
  // Counted from midnight of 1 June 2026, so the tests start at noon.
  std::chrono::seconds time_ = std::chrono::hours(12);
};

TEST_F(OffersTest, TheMenuOffersWhatThereIsInTurn) {
  Open();
  using enum MenuScreenProposalType;
  const auto offers = ProposalManager::Instance();
  EXPECT_EQ(offers->MenuProposalType(), DailyGift);
  // Showing an offer passes the turn to the other one. Once the gift is claimed, only the chest is
  // left and follows itself.
  for (const auto next : {FreeChest, DailyGift, FreeChest}) {
    MenuScreen::OnProposalShow.Raise(offers->MenuProposalType());
    EXPECT_EQ(offers->MenuProposalType(), next);
  }
  DailyGiftScreenEvents::OnGiftClaimed.Raise();
  for (int i = 0; i < 3; ++i) {
    MenuScreen::OnProposalShow.Raise(FreeChest);
    EXPECT_EQ(offers->MenuProposalType(), FreeChest);
  }
}

// The game's own time stands still in a minimised window, and the clock may have been ahead.
TEST_F(OffersTest, TheFreeChestComesBackByTheClock) {
  const auto chestIn = [] { return SecondsOf(ProposalManager::Instance()->NextFreeChestDate() - DateTime::Now()); };
  // A date 30 days ahead, as left by a clock that was wrong. It may not hold the chest back for a
  // month: the wait is cut to the full 900 seconds.
  CustomPrefs::SetDateTime("last_free_chest_time", DateTime::Now() + std::chrono::days(30));
  Open();
  const auto offers = ProposalManager::Instance();
  EXPECT_EQ(chestIn(), 900);
  int left = 0;
  const auto counting = ProposalManager::OnFreeChestTimerTimeChange.Subscribe([&](int seconds) { left = seconds; });
  time_ += std::chrono::seconds(600);
  // On the return to the game the countdown has to be taken from the clock again: 900 - 600 = 300
  // seconds, and 1.5 seconds of play bring it to about 299.
  GameManager::OnGameSuspend.Raise(false, false, {});
  StepFor(1.5);
  EXPECT_NEAR(left, 299, 1);
  time_ += std::chrono::seconds(300);
  GameManager::OnGameSuspend.Raise(false, false, {});
  EXPECT_TRUE(offers->IsFreeChestAvailable());
}

TEST_F(OffersTest, AsksForARatingAndThenForAFriend) {
  Open();
  EXPECT_EQ(AskedAfter(FlyingCharacterDeathType::StoneStick), None);
  EXPECT_EQ(AskedAfter(FlyingCharacterDeathType::Slide), RateUs);
  int stars = -1;
  const auto rated = CommonEvents::OnRateUs.Subscribe([&](const std::string&, int given) { stars = given; });
  Press("panel/rate");  // no star yet
  EXPECT_EQ(OpenPopup(), RateUs);
  Press("panel/star 2");
  // A second star replaces the first, so the rating sent is 4.
  Press("panel/star 4");
  Press("panel/rate");
  EXPECT_EQ(stars, 4);
  EXPECT_EQ(AskedAfter(FlyingCharacterDeathType::Slide), Invite);
  Press("panel/close");
  EXPECT_EQ(AskedAfter(FlyingCharacterDeathType::Slide), None);
  // The invitation was closed a moment ago and stays away for now, but 73 hours later it may come
  // again.
  time_ += std::chrono::hours(73);
  EXPECT_EQ(AskedAfter(FlyingCharacterDeathType::Eaten), Invite) << "for a rating once in a session";
}

TEST_F(OffersTest, WhoCameToTheStoreIsNotAskedAgain) {
  Open();
  const auto askAgain = [&] {
    const auto rating = RateMeManager::Instance();
    // Lifts the limits of the session, so that the answer rests on what was remembered about the
    // store and on the link.
    rating->IsRateUsShownInSession = false;
    StatisticsManager::Instance()->SessionMatchesFinished = 5;
    return rating->IsRateMeAvailable();
  };
  const auto giveFiveStars = [&] {
    GUIPopupManager::Instance()->ShowPopup(RateUs, "test");
    StepFor(1);
    Press("panel/star 5");
    Press("panel/rate");
    EXPECT_EQ(OpenPopup(), None);
  };
  const std::string path = std::getenv("PATH");
  // With no xdg-open to be found the store page can't open, so five stars alone may not count as a
  // visit. The real path is put back before the second try.
  setenv("PATH", "/nonexistent", 1);
  giveFiveStars();
  EXPECT_TRUE(askAgain()) << "there is no browser";
  setenv("PATH", path.c_str(), 1);
  giveFiveStars();
  EXPECT_FALSE(askAgain());
  // A new version of the game is a reason to ask again.
  GameEvents::OnApplicationVersionChanged.Raise();
  EXPECT_TRUE(askAgain());
  StorePage::Instance().storePageLink = "";
  EXPECT_FALSE(askAgain());
  EXPECT_FALSE(InviteManager::Instance()->IsInviteAvailable());
}

TEST_F(OffersTest, AnInvitationThatWasSentPays) {
  if (!FakeDesktop::CanRun()) GTEST_SKIP() << "needs dbus-daemon";
  // No bus answers at this address, so the first invitation can't be sent: it pays nothing and its
  // popup stays open.
  setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nonexistent", 1);
  Open();
  const auto send = [&] {
    GUIPopupManager::Instance()->ShowPopup(Invite, "test", {.isDuplicationAllowed = true});
    StepFor(1);
    Press("panel/send");
    // The answer comes from another process, which stepping the world doesn't hurry. The loop
    // sleeps for half a second in all and steps in between, so the game can take the answer up.
    for (int i = 0; i < 100; ++i) {  // in real time
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      world_.Step();
    }
  };
  send();
  EXPECT_EQ(Gems(), 0);
  EXPECT_EQ(OpenPopup(), Invite);
  Press("panel/close");
  const FakeDesktop desktop;
  send();
  EXPECT_EQ(Gems(), 5);
  EXPECT_EQ(InviteManager::Instance()->InvitesCount, 1);
  StepFor(1);
  EXPECT_EQ(OpenPopup(), None);
}

TEST_F(OffersTest, AStartMayBringAPopupThatHarmsNobody) {
  PromoFetchUnits::Instance().promoUnits = {{.promoURL = "https://example.com/page"}};
  Open();
  const auto launch = [&](const std::string& type) {
    services_.Get<RemoteConfigService>().UpdateValues(
        {{"LaunchPopupConfig", R"({"type": ")" + type + R"(", "maxDailyShow": 1, "sessionInterval": 1})"}});
    GameManager::OnGameSuspend.Raise(false, true, {});
    StepFor(1);
    return OpenPopup();
  };
  // Popups that a remote setting may not open, and at the end a name that is no popup at all.
  for (const char* refused : {"MoneyFlying", "GameChest", "BitsChoosingPopup", "BoosterAcquire", "Pause", "None", "x"})
    EXPECT_EQ(launch(refused), None) << refused;
  EXPECT_EQ(launch("Like"), Like);
  Press("panel/open");
  // Opening the page pays nothing yet. The gems come with the return to the game, and the focus
  // raised twice still has to pay only once.
  EXPECT_EQ(Gems(), 0);
  for (int i = 0; i < 2; ++i) IntentService::OnFocusChanged.Raise(true);  // back from the page
  StepFor(1);
  EXPECT_EQ(Gems(), 5);
  EXPECT_EQ(OpenPopup(), None);
  PromoFetchUnits::Instance().promoUnits.clear();
  EXPECT_EQ(launch("Like"), None);
}

// The daily reminder stands at 10 o'clock, and another one within the hour is refused.
TEST_F(OffersTest, RemindsOfTheNextGiftWheneverTheLastWasTaken) {
  CustomPrefs::SetBool("is_registered_for_notifications", true);
  Open();
  // Finds out by trying: a registration refused under this id means that the id is taken. A probe
  // that was accepted is removed again, so the question changes nothing, and its date 200 days
  // ahead keeps clear of other reminders.
  const auto isPlanned = [&](const char* id) {
    auto& reminders = services_.Get<LocalNotificationManager>();
    const bool isFree = reminders.RegisterLocalNotification({.notificationId = id,
                                                             .notificationTitle = "",
                                                             .notificationText = "",
                                                             .fireDate = DateTime::Now() + std::chrono::days(200)});
    if (isFree) reminders.UnregisterLocalNotification(id);
    return !isFree;
  };
  for (const auto hour : {0, 7, 10, 12, 23}) {
    // The number serves as day and as hour: 7 gives 8 June, 7:40. Each round so falls on a day of
    // its own, before, within or after the hour of the reminder.
    time_ = std::chrono::days(hour) + std::chrono::hours(hour) + std::chrono::minutes(40);
    GameManager::OnGameSuspend.Raise(false, false, {});
    DailyGiftScreenEvents::OnGiftClaimed.Raise();
    EXPECT_TRUE(isPlanned("2")) << hour;
  }
  GameManager::OnGameSuspend.Raise(true, false, {});
  EXPECT_FALSE(isPlanned("4")) << "a full purse pays nobody whose game still runs";
}

TEST_F(OffersTest, RemindsWhoHasGone) {
  if (!FakeDesktop::CanRun()) GTEST_SKIP() << "needs dbus-daemon";
  FakeDesktop desktop;
  const auto toldWhileAway = [&] {
    AppEvents::focusChanged.Raise(false);
    // Slept in real time, since stepping the world would mean that the game still runs.
    std::this_thread::sleep_for(std::chrono::milliseconds(1500));  // the game itself stands still
    AppEvents::focusChanged.Raise(true);
    return desktop.Calls();
  };
  services_.Get<LocalNotificationManager>().InitializeService();
  // 890 of the 900 seconds have passed. With the 9 added below one second is left, which the 1.5
  // seconds away are enough to cover.
  CustomPrefs::SetDateTime("last_free_chest_time", DateTime::Now() - std::chrono::seconds(890));
  Open();
  time_ += std::chrono::seconds(9);
  EXPECT_EQ(toldWhileAway(), "") << "nobody was asked";
  DailyGiftScreenEvents::OnGiftClaimed.Raise();
  StepFor(1);
  // The same absence twice, first with reminders off and then on, so that the switch alone makes
  // the difference.
  NotificationManager::Instance()->DisableNotifications();
  EXPECT_EQ(toldWhileAway(), "");
  NotificationManager::Instance()->EnableNotifications();
  EXPECT_TRUE(toldWhileAway().starts_with("+41 The chest is back/"));
}
}  // namespace
