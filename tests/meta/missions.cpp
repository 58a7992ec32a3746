/*
 * Plays the daily missions through restarts, nights and tuning, on a clock that the tests set by
 * hand. The fixture binds the services and counts enough matches; StartGame then builds a fresh
 * world around the economy template and returns its manager. What has to survive a restart lives
 * in CustomPrefs and in services_, while the world is replaced, so a test must fetch the manager
 * anew after each start. Steps don't move the clock: a test changes now_ first and then steps or
 * restarts for the game to act on it.
 */
#include "app/bindings/main_installer.h"
#include "app/bindings/services_installer.h"
#include "core/game_events.h"
#include "economy/record/statistics_manager.h"
#include "engine/math/random.h"
#include "engine/scene/services.h"
#include "engine/scene/template.h"
#include "engine/time/clock.h"
#include "meta/missions/missions_manager.h"
#include "services/remote_config/remote_config_service.h"

namespace {
using std::chrono::hours, std::chrono::minutes, std::chrono::sys_days;
// The next midnight also ends the year, so 20:00 plus five hours leads to the first day of 2027.
constexpr auto kNewYearsEve = sys_days(std::chrono::year{2026} / 12 / 31);

// The game's economy for a player with enough matches, at a time of the test's choice.
class MissionsTest : public testing::Test {
 protected:
  // The seed makes the draws repeatable, and the zero offset makes local midnight the one of now_.
  // Three matches are the least with which missions are given out.
  MissionsTest() {
    Random::Seed(3);
    Clock::Main().utcNow = [this] { return now_; };
    Clock::Main().utcOffset = [](Clock::Calendar) { return std::chrono::seconds(0); };
    MainInstaller::InstallBindings(services_);
    ServicesInstaller::InstallBindings(services_);
    CustomPrefs::SetInt("matches_finished", 3);
  }
  MissionsManager& StartGame() {
    world_.reset();
    world_.emplace(services_);
    world_->Instantiate(*Asset<Template>("templates/managers/economy.json"));
    StepFor(2);
    return *MissionsManager::Instance();
  }
  void StepFor(int seconds) {
    for (int i = 0; i < seconds * 60; ++i) world_->Step();
  }
  static std::vector<MissionType> Types(const MissionsManager::Missions& missions) {
    std::vector<MissionType> types;
    for (const auto& mission : missions) types.push_back(mission->Type());
    return types;
  }
  // The missions have to be reached first, because claiming an unreached one pays nothing.
  static void ClaimAll(MissionsManager& missions) {
    missions.DebugMissionReached();
    for (const auto& mission : missions.CurrentMissions()) mission->Claim();
  }
  static float Coins() { return StatisticsManager::Instance()->Coins(); }

  Clock::Calendar now_ = kNewYearsEve + hours(20);
  Services services_;
  // Optional so that StartGame can end one world before building the next; declared after
  // services_, which has to outlive it.
  std::optional<World> world_;
};

TEST_F(MissionsTest, TheyBeginWithTheThirdMatchAndKeepToTheLimitsOfADay) {
  CustomPrefs::SetInt("matches_finished", 2);
  auto& missions = StartGame();
  EXPECT_TRUE(missions.CurrentMissions().empty());
  EXPECT_FALSE(missions.IsNewMissionsNotificationNeeded());
  StatisticsManager::Instance()->MatchesFinished += 1;
  for (int day = 0; day < 50; ++day) {
    const auto before = Types(missions.CurrentMissions());
    missions.GenerateNewMissions();
    std::map<MissionDifficultyType, int> counts;
    for (const auto& mission : missions.CurrentMissions()) {
      ++counts[mission->DifficultyType()];
      EXPECT_EQ(std::ranges::count(before, mission->Type()), 0);
      EXPECT_GT(mission->NeededValue(), 0);
      EXPECT_EQ(mission->MissionDescription().find('%'), std::string::npos) << mission->MissionDescription();
    }
    EXPECT_EQ(missions.CurrentMissions().size(), 4u);
    // The limits add up to five for four missions, so 2 + 2 + 0 and 2 + 1 + 1 are both allowed.
    EXPECT_LE(counts[MissionDifficultyType::Easy], 2);
    EXPECT_LE(counts[MissionDifficultyType::Normal], 2);
    EXPECT_LE(counts[MissionDifficultyType::Hard], 1);
  }
  EXPECT_TRUE(missions.IsNewMissionsNotificationNeeded());
}

TEST_F(MissionsTest, ARewardIsPaidOnceAndTheBonusAfterAllOfThem) {
  auto& missions = StartGame();
  auto& mission = dynamic_cast<MissionQuantitative&>(*missions.CurrentMissions()[0]);
  mission.Claim();
  EXPECT_EQ(Coins(), 0);
  mission.AddRawProgress(mission.NeededValue() - 0.4f);  // counts as reached: it's less than half a unit away
  EXPECT_TRUE(mission.IsReached());
  mission.Claim();
  mission.Claim();
  EXPECT_EQ(Coins(), mission.RewardValue());
  // Other missions are still open, so the bonus has to be withheld.
  missions.ClaimBonusReward();
  EXPECT_EQ(Coins(), mission.RewardValue());

  ClaimAll(missions);
  const float coins = Coins();
  for (int i = 0; i < 2; ++i) missions.ClaimBonusReward();
  EXPECT_GT(missions.CurrentMainRewardValue, 0);
  EXPECT_EQ(Coins(), coins + static_cast<float>(missions.CurrentMainRewardValue));
}

// A program that is killed at that moment pays neither twice nor never.
TEST_F(MissionsTest, ARewardIsStoredWithItsClaim) {
  auto& missions = StartGame();
  missions.DebugMissionReached();
  const auto& mission = *missions.CurrentMissions()[0];
  const auto stored = "mission_progress_state_" + NameOf(mission.Type());
  // Counted because the check sits in the listener: without a payment it would never run, and the
  // test would pass without having checked anything.
  int payments = 0;
  const auto listener = StatisticsManager::OnCoinsChanged.Subscribe([&](float, bool) {
    ++payments;
    EXPECT_EQ(CustomPrefs::GetInt(stored), static_cast<int>(MissionProgressType::Claimed));
  });
  missions.CurrentMissions()[0]->Claim();
  EXPECT_EQ(payments, 1);
}

TEST_F(MissionsTest, AnAnimalCountsForItsOwnHunt) {
  auto& missions = StartGame();
  for (const auto& [hunt, prey] :
       {std::pair{MissionType::SealHunt, std::set{CollidableType::Seal, CollidableType::SealMoron}},
        std::pair{MissionType::WalrusesHunt,
                  std::set{CollidableType::WalrusFrida, CollidableType::WalrusCarl, CollidableType::WalrusCrazy}},
        std::pair{MissionType::PenguinHunt, std::set{CollidableType::DeathCharacter}},
        std::pair{MissionType::Snowmania, std::set{CollidableType::IceHill}}}) {
    // Draws new sets until this hunt is among them; the assertion stops the test before a null
    // mission is used.
    for (int day = 0; day < 100 && !missions.GetActiveMission(hunt); ++day) missions.GenerateNewMissions();
    auto* mission = missions.GetActiveMission(hunt);
    ASSERT_TRUE(mission) << NameOf(hunt);
    for (const auto hit : ValuesOf<CollidableType>()) {
      mission->MarkActive();  // from zero
      missions.CheckMissionsCollide(hit);
      // Progress is a share of the needed value: one hit of five is 0.2, and 0.2 * 5 gives back
      // the 1. The tolerance absorbs float rounding.
      EXPECT_NEAR(mission->Progress() * mission->NeededValue(), prey.contains(hit) ? 1 : 0, 1e-3)
          << NameOf(hit) << " for " << NameOf(hunt);
    }
  }
}

TEST_F(MissionsTest, ProgressOutlivesARestartButNotTheNight) {
  auto* missions = &StartGame();
  const auto today = Types(missions->CurrentMissions());
  missions->CurrentMissions()[0]->SetRawProgress(missions->CurrentMissions()[0]->NeededValue() / 2);
  GameEvents::OnGameUnload.Raise();
  missions = &StartGame();
  EXPECT_EQ(Types(missions->CurrentMissions()), today);
  EXPECT_FLOAT_EQ(missions->CurrentMissions()[0]->MaxProgress(), 0.5f);

  // From 20:00 to 01:00 the next day. The running game keeps its unclaimed set; only the restart
  // below draws another, without any of today's types.
  now_ += hours(5);
  StepFor(2);
  EXPECT_EQ(Types(missions->CurrentMissions()), today) << "nothing is taken from somebody who still plays";
  missions = &StartGame();
  const auto tomorrow = Types(missions->CurrentMissions());
  for (const auto type : today) EXPECT_EQ(std::ranges::count(tomorrow, type), 0);

  now_ += hours(24);  // the first set may come again: from zero
  // Twenty draws give the types of the first set a chance to return; the half progress stored for
  // one of them must not return with it.
  for (int i = 0; i < 20; ++i) missions->GenerateNewMissions();
  missions = &StartGame();
  for (const auto& mission : missions->CurrentMissions()) EXPECT_EQ(mission->MaxProgress(), 0);
}

TEST_F(MissionsTest, AClockThatWasAheadKeepsNoMissions) {
  now_ += hours(24 * 300);
  auto* missions = &StartGame();
  const auto drawn = Types(missions->CurrentMissions());
  now_ -= hours(24 * 300);
  missions = &StartGame();
  EXPECT_EQ(Types(missions->CurrentMissions()), drawn);
  // One day after the corrected date, the clock is still 299 days behind the moment of the draw.
  // The set has to go all the same, or it could stay for those 299 days.
  now_ += hours(24);
  missions = &StartGame();
  for (const auto type : Types(missions->CurrentMissions())) EXPECT_EQ(std::ranges::count(drawn, type), 0);
}

TEST_F(MissionsTest, MidnightBringsNewOnesWhenAllIsClaimed) {
  auto& missions = StartGame();
  const auto today = Types(missions.CurrentMissions());
  ClaimAll(missions);
  EXPECT_EQ(missions.Generator().MissionsGenerationNextDate() - missions.CurrentTimerTime(), hours(4));
  now_ += hours(4) + minutes(5);
  StepFor(2);
  // Midnight and the claimed rewards aren't enough: the unclaimed bonus holds the old set back.
  // Once it is claimed, the next steps bring a new one, with the bonus open again.
  EXPECT_EQ(Types(missions.CurrentMissions()), today);
  missions.ClaimBonusReward();
  StepFor(2);
  EXPECT_NE(Types(missions.CurrentMissions()), today);
  EXPECT_FALSE(missions.IsBonusRewardWasClaimed);
}

TEST_F(MissionsTest, AreTunedFromOutside) {
  services_.Get<RemoteConfigService>().UpdateValues(
      {{"DailyMissionsConfig", R"({"MaxActiveMissionsCount": 9, "MissionsBonusRewardMultiplier": 0,
        "DifficultySettings": [{"DifficultyType": 1, "Weight": 1, "MultiplierReward": 100, "MaxMissions": 1},
                               {"DifficultyType": 2, "Weight": 0, "MaxMissions": 1}]})"},
       {"ZbdMissionRewardDivider", "100"}});
  auto& missions = StartGame();
  EXPECT_EQ(missions.CurrentMissions().size(), 3u);  // the shorter set stays for the day
  const auto today = Types(missions.CurrentMissions());
  for (const auto& mission : missions.CurrentMissions())
    if (mission->DifficultyType() == MissionDifficultyType::Easy) {
      EXPECT_GT(mission->RewardValue(), 10'000);
      // nearbyint rounds halves to the even number by default: 12250 / 100 = 122.5 gives 122, and
      // 12350 / 100 = 123.5 gives 124.
      EXPECT_EQ(mission->BitcoinReward(), static_cast<int>(std::nearbyint(mission->RewardValue() / 100)));
    }
  EXPECT_EQ(Types(StartGame().CurrentMissions()), today);
}

TEST_F(MissionsTest, ValuesFromOutsideThatWouldTakeCoinsAreRefused) {
  services_.Get<RemoteConfigService>().UpdateValues(
      {{"DailyMissionsConfig", R"({"MaxActiveMissionsCount": 2, "MissionsBonusRewardMultiplier": -1,
        "DifficultySettings": [{"DifficultyType": 1, "Weight": -1, "MultiplierReward": -5, "MaxMissions": 1}]})"}});
  auto& missions = StartGame();
  // The config is refused as a whole: even its plain limit of two missions isn't taken over, and
  // four are drawn.
  EXPECT_EQ(missions.CurrentMissions().size(), 4u);
  EXPECT_GT(missions.CurrentMainRewardValue, 0);
  for (const auto& mission : missions.CurrentMissions()) EXPECT_GT(mission->RewardValue(), 0);
}
}  // namespace
