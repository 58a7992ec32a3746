/*
 * Works out which league a distance reaches, which one comes next and what counts as the maximum
 * distance. Once the instance is registered, each OnGamePreLoad runs CheckDistance on the player's
 * record, which sets the current and the next league, and then pays the gems still owed. The
 * league pointers kept and handed out lead into leagues, so its elements must stay in place.
 */
#include "meta/leagues/league_manager.h"

#include "core/game_events.h"
#include "core/util/outside_distances.h"
#include "debug/cheats_service.h"
#include "economy/record/statistics_manager.h"
#include "engine/scene/services.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<LeagueManager>;

namespace {
constexpr auto kFirstLeague = "bronze_1_key";
}  // namespace

void LeagueManager::Construct(Services& services) {
  cheats_ = services.Find<ICheatsService>();
  if (auto* remote = services.Find<RemoteConfigService>()) remote->Bind(*this);
}

void LeagueManager::RegisterInstance() {
  SingletonComponent::RegisterInstance();
  const auto last = std::ranges::max_element(leagues, {}, &League::distanceForReach);
  if (last != leagues.end()) lastLeague_ = &*last;
  ReplaceDistances("LeagueDistances", LeagueDistancesConfigJson, leagues, &League::distanceForReach);
  Listen(GameEvents::OnGamePreLoad, [this] {
    CheckDistance(StatisticsManager::Instance()->MaxDistance);
    PayGems(owedGems_);
  });
}

void LeagueManager::PayGems(float gems) {
  // Written this way round, the test turns away NaN as well as zero and less.
  if (!(gems > 0)) return;
  owedGems_ = std::max(0.f, owedGems_ - gems);  // first: whoever hears of the payment may write the preferences
  StatisticsManager::Instance()->AddGems(gems, "attach_to_league", "gameplay_reward");
}

const League* LeagueManager::GetLeague(const std::string& leagueKey) const {
  const auto found = std::ranges::find(leagues, leagueKey, &League::leagueKey);
  return found == leagues.end() ? nullptr : &*found;
}
// The argument's type picks the overload: GetLeague(2) looks for leagueIndex 2, GetLeague(2.f) for
// the league reached at distance 2.
const League* LeagueManager::GetLeague(int index) const {
  const auto found = std::ranges::find(leagues, index, &League::leagueIndex);
  return found == leagues.end() ? nullptr : &*found;
}
// Needs no order in leagues: with 0, 250 and 100 as distances, 180 finds the one at 100. Below all
// of them the result is null.
const League* LeagueManager::GetLeague(float distance) const {
  const League* reached = nullptr;
  for (const League& league : leagues)
    if (distance >= league.distanceForReach && (!reached || league.distanceForReach > reached->distanceForReach))
      reached = &league;
  return reached;
}
std::vector<const League*> LeagueManager::UpgradableLeagues() const {
  std::vector<const League*> upgradable;
  for (const League& league : leagues)
    if (league.isUpgradableLeague) upgradable.push_back(&league);
  return upgradable;
}
const League* LeagueManager::NextLeague() const { return nextLeague_ ? nextLeague_ : GetLeague(kFirstLeague); }

void LeagueManager::CheckDistance(float distance) {
  const auto statistics = StatisticsManager::Instance();
  currentLeague_ = nullptr;
  for (const League& league : leagues) {
    if (distance < league.distanceForReach) continue;
    if (currentLeague_ && league.distanceForReach <= currentLeague_->distanceForReach) continue;  // out of order
    currentLeague_ = &league;
    if (!statistics->GetIsLeagueReach(league.leagueKey)) statistics->SetIsLeagueReach(league.leagueKey, true);
  }
  // Goes by leagueIndex, not by place in the list. While no league is reached it looks for index
  // 0; where no index fits it is null, and NextLeague falls back on kFirstLeague.
  nextLeague_ = GetLeague(currentLeague_ ? currentLeague_->leagueIndex + 1 : 0);
}

// True while the last league is still to be reached and the Leaderboard cheat is off; without a
// cheats service the cheat counts as off.
bool LeagueManager::IsFakeLeague() const {
  if (!lastLeague_ || StatisticsManager::Instance()->GetIsLeagueReach(lastLeague_->leagueKey)) return false;
  return !cheats_ || !cheats_->IsEnabled(CheatType::Leaderboard);
}

float LeagueManager::BestUserDistance() const {
  const float best = StatisticsManager::Instance()->MaxDistance;
  // With bestUserDistance_ at 500 and an offset of 50, a record of 400 gives 500, and a record of
  // 620 gives 670.
  return bestUserDistance_ < best ? best + static_cast<float>(bestDistanceOffset) : bestUserDistance_;
}
float LeagueManager::MaxDistance() const {
  const League* next = IsFakeLeague() ? NextLeague() : nullptr;
  return next ? next->distanceForReach : BestUserDistance();
}
