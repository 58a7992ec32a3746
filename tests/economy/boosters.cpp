/*
 * Follows boosters from unlocking through owning, arming and use to their loss at the end of a
 * flight. The tests raise level events themselves instead of running a level, then read the
 * inventory's state and, in told_, the actions it announced. Counts live in the preferences, while
 * thresholds and prices come from configuration, and bad values are tried in both. One test
 * watches the data folder to count writes to disk, and the last one checks the shop's prices on
 * their own.
 */
#include <sys/inotify.h>
#include <unistd.h>

#include <cstring>

#include "core/game_events.h"
#include "core/prefs/custom_prefs.h"
#include "economy/boosters/boosters_inventory.h"
#include "economy/record/statistics_manager.h"
#include "engine/platform/files.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "services/remote_config/remote_config_service.h"

namespace {
using enum BoosterType;
using enum BoosterState;

class BoostersTest : public testing::Test {
 protected:
  BoostersTest() {
    services_.Bind<RemoteConfigService>();
    // Three finished matches are the common ground of these tests; with two, the bomb would stay
    // locked.
    StatisticsManager::Instance()->MatchesFinished = 3;
    heard_ = BoostersInventory::BoosterActionHappened.Subscribe(
        [this](BoosterType type, BoosterAction action, const std::string& place, const auto*) {
          told_ += fmt::format("{} {} {}; ", NameOf(type), NameOf(action), place);
        });
  }
  BoostersInventory& Boosters() { return *BoostersInventory::Instance(); }
  void StartAnew() {  // the program ended and begins again
    BoostersInventory::Instance()->GetNode().Destroy();
    // The step lets the destroyed node go before a new inventory takes its place.
    world_.Step();
    boosters_ = &world_.Root().AddChild("boosters").Add<BoostersInventory>();
  }
  void Own(BoosterType type, int count) {
    while (count-- > 0) Boosters().AddBooster(type);
  }
  static void Enter(LevelState state) { LevelEvents::OnLevelStateChanged.Raise(state, {}); }
  // Hands over the log and empties it, so a check sees just what happened since the one before.
  std::string Told() { return std::exchange(told_, ""); }

  Services services_;

  World world_{services_};
  Ref<BoostersInventory> boosters_;
  std::string told_;
  // Declared last and so destroyed first, while told_, to which its handler appends, still exists.
  Subscription heard_;
};

TEST_F(BoostersTest, UnlockByPlay) {
  for (const auto& [type, needed] : std::map<BoosterType, int>{{Magnet, 300}, {Spring, 20}, {Shield, 5}}) {
    // One short of the threshold changes nothing: at 299 the magnet is still locked, and one more
    // makes it free.
    Boosters().TrackBoosterUnlockProgress(type, needed - 1);
    EXPECT_EQ(Boosters().GetBoosterState(type), Locked);
    Boosters().TrackBoosterUnlockProgress(type, 1);
    EXPECT_EQ(Boosters().GetBoosterState(type), Free);
    EXPECT_EQ(Told(), NameOf(type) + " Unlock level; ");
  }
  // The bomb wants it all in one flight, and from players who know boosters.
  for (const float distance : {4999.f, 0.f, 4999.f}) LevelEvents::OnDistanceChanged.Raise(distance);
  // The best single flight is kept, not the sum, which would be 9998 and enough for the bomb.
  EXPECT_EQ(CustomPrefs::GetInt("BoostersLevelDistance"), 4999);
  // 6000 is far enough, but two finished matches are too few, so the same distance has to unlock
  // nothing until there are three.
  StatisticsManager::Instance()->MatchesFinished = 2;
  LevelEvents::OnDistanceChanged.Raise(6000);
  EXPECT_EQ(Boosters().GetBoosterState(Bomb), Locked);
  StatisticsManager::Instance()->MatchesFinished = 3;
  LevelEvents::OnDistanceChanged.Raise(6000);
  EXPECT_EQ(Boosters().GetBoosterState(Bomb), Free);
  EXPECT_EQ(Told(), "Bomb Unlock level; ");
}

TEST_F(BoostersTest, ABadThresholdUnlocksNothing) {
  // Taken literally, a threshold of 0 would be met before the first move, and 0 usages would wear
  // the spring out at its first bounce.
  services_.Get<RemoteConfigService>().UpdateValues(
      {{"BoostersCrashCount", "0"}, {"BoostersBounceCount", "x"}, {"BoostersSpringUsages", "0"}});
  EXPECT_FALSE(Boosters().IsAnyBoosterUnlocked());
  Own(Spring, 1);
  Boosters().ActivateBooster(Spring);
  EXPECT_TRUE(Boosters().TryUseBooster(Spring, false));
  EXPECT_EQ(Boosters().GetBoosterState(Spring), Active);
}

TEST_F(BoostersTest, AreThereFromAMatchOn) {
  EXPECT_TRUE(Boosters().IsBoostersAvailable());
  // Three matches are finished: 4 asks for more, 0 for none. -1 is not an even lower threshold but
  // turns the boosters off.
  for (const auto& [level, isAvailable] : std::map<std::string, bool>{{"4", false}, {"0", true}, {"-1", false}}) {
    services_.Get<RemoteConfigService>().UpdateValues({{"BoostersLevel", level}});
    EXPECT_EQ(Boosters().IsBoostersAvailable(), isAvailable) << level;
  }
}

TEST_F(BoostersTest, ActAndAreUsedUp) {
  for (const BoosterType type : Boosters().GetBoosterTypes()) {
    Own(type, 2);
    // Owning a booster is not enough; it has to be activated before it can be used.
    EXPECT_FALSE(Boosters().TryUseBooster(type, true));
    Boosters().ActivateBooster(type);
  }
  Told();
  Enter(LevelState::Flying);
  // Taking off already counts as use for Magnet and Spring, but not for Bomb and Shield.
  EXPECT_EQ(Told(), "Magnet Use level; Spring Use level; ");
  EXPECT_TRUE(Boosters().TryUseBooster(Shield, true));
  EXPECT_EQ(Told(), "Shield Deactivate level; Shield Use level; ");
  // A second shield is owned but not armed, so it can't step in and its state is Available.
  EXPECT_FALSE(Boosters().TryUseBooster(Shield, true));
  EXPECT_EQ(Boosters().GetBoosterState(Shield), Available);
  int bounces = 0;
  while (Boosters().TryUseBooster(Spring, false)) ++bounces;
  // The third bounce wears the spring out. That is the only thing told below, because flying on
  // after Revived uses nothing anew.
  EXPECT_EQ(bounces, 3);
  Enter(LevelState::Revived);
  Enter(LevelState::Flying);  // the same flight goes on
  EXPECT_EQ(Told(), "Spring Deactivate level; ");

  // Shield and Spring are spent by now, so only Bomb and Magnet are lost here. Of two each, one is
  // left of all four.
  Boosters().LoseActiveBoosters();
  EXPECT_EQ(Told(), "Bomb Deactivate level_finish; Magnet Deactivate level_finish; ");
  for (const BoosterType type : Boosters().GetBoosterTypes()) EXPECT_EQ(Boosters().GetBoosterCount(type), 1);
  // The list still names the boosters already spent or lost; it is cleared on the way to the menu,
  // together with the usage counts.
  EXPECT_EQ(Boosters().ActivatedBoosters().size(), 4u);
  EXPECT_EQ(Boosters().GetBoosterUsage(Magnet), 1);
  Enter(LevelState::MainMenu);
  EXPECT_TRUE(Boosters().ActivatedBoosters().empty());
  EXPECT_EQ(Boosters().GetBoosterUsage(Magnet), 0);
}

TEST_F(BoostersTest, CanBeTakenOffAndOutliveTheGame) {
  Own(Bomb, 1);
  Boosters().ActivateBooster(Bomb);
  Boosters().DeactivateBooster(Bomb);
  EXPECT_TRUE(Boosters().ActivatedBoosters().empty());
  Boosters().ActivateBooster(Bomb);
  // Activating twice must not list the bomb twice.
  Boosters().ActivateBooster(Bomb);
  EXPECT_EQ(Boosters().ActivatedBoosters(), std::vector{Bomb});
  StartAnew();
  // Arming does not survive a restart: the bomb is back among the available ones and has not been
  // lost.
  EXPECT_EQ(boosters_->GetBoosterState(Bomb), Available);
  EXPECT_EQ(boosters_->GetBoosterCount(Bomb), 1);
}

TEST_F(BoostersTest, AreBoughtWithWhatThereIs) {
  const auto record = StatisticsManager::Instance();
  // One coin short of the shield's 400, and the refused purchase must take nothing. The 8 gems are
  // exactly the bomb's price.
  record->AddCoins(399, "", "");
  record->AddGems(8, "", "");
  EXPECT_FALSE(Boosters().TryBuyBooster(Shield));
  EXPECT_EQ(record->Coins(), 399);
  record->AddCoins(1, "", "");
  EXPECT_TRUE(Boosters().TryBuyBooster(Shield));
  EXPECT_TRUE(Boosters().TryBuyBooster(Bomb));
  EXPECT_EQ(record->Coins() + record->Gems(), 0);
  EXPECT_EQ(Boosters().GetBoosterCount(Shield) + Boosters().GetBoosterCount(Bomb), 2);
}

// A kill between two writes would leave one that counts and can't be armed.
TEST_F(BoostersTest, AreStoredWithOneWrite) {
  CustomPrefs::SetInt("Boosters_Shield.Count", -2);
  EXPECT_EQ(Boosters().GetBoosterCount(Shield), 0);
  // Writes out the change made above, which could otherwise be counted as one of the writes
  // watched for.
  CustomPrefs::Save();
  // Non-blocking, so that read returns at once if nothing was written instead of hanging the test.
  const int watch = inotify_init1(IN_NONBLOCK);
  inotify_add_watch(watch, Files::DataFolder().c_str(), IN_MOVED_TO);
  Boosters().AddBooster(Shield);
  std::array<char, 4096> events;
  const auto size = read(watch, events.data(), events.size());
  close(watch);
  inotify_event first{};
  ASSERT_GE(size, static_cast<ssize_t>(sizeof first));
  std::memcpy(&first, events.data(), sizeof first);
  // An event takes up its header plus len bytes of name. Anything beyond that is a second file
  // moved into the folder.
  EXPECT_EQ(size, static_cast<ssize_t>(sizeof first + first.len)) << "more than one";
  EXPECT_EQ(Boosters().GetBoosterCount(Shield), 1);
}

TEST(BoostersShopTest, ABadPriceKeepsTheUsualOne) {
  const auto prices = [](const char* configs) {
    const BoostersShop shop(configs);
    std::string text;
    for (const auto type : {Bomb, Magnet, Shield, Spring}) {
      const auto& price = shop.GetBoosterPrice(type);
      text += fmt::format("{}{} ", price.Value, price.Currency == CurrencyType::Gems ? "g" : "c");
    }
    return text;
  };
  EXPECT_EQ(prices(""), "8g 100c 400c 300c ");
  EXPECT_EQ(prices("[1,"), "8g 100c 400c 300c ");
  // Only the bomb's entry counts, with its currency given as a number. A price of 0, a type listed
  // twice and the currency None leave the usual prices; of the two entries for 300 neither wins.
  EXPECT_EQ(prices(R"([{"type": "Bomb", "currency": 1, "value": 50}, {"type": 200, "currency": "Gems", "value": 0},
      {"type": 300, "currency": "Coins", "value": 1}, {"type": 300, "currency": "Coins", "value": 2},
      {"type": 400, "currency": "None", "value": 9}])"),
            "50c 100c 400c 300c ");
}
}  // namespace
