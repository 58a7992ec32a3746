#pragma once
#include "core/prefs/stored.h"
#include "core/singletons/singleton_component.h"

// One step of the ladder of distances. Its key is also that of the flag "was ever reached".
struct League {
  std::string leagueKey;
  int leagueIndex = 0;  // from 0 up, without gaps
  std::string leagueName;
  float distanceForReach = 0;
  float leagueGemsReward = 0;
  bool isUpgradableLeague = false;
  REFLECT(League, leagueKey, leagueIndex, leagueName, distanceForReach, leagueGemsReward, isUpgradableLeague)
};

// The ladder. Until its last step was reached the leagues are "fake": each flight is shown on the league map
// instead of the online ranking.
class LeagueManager : public SingletonComponent<LeagueManager> {
 public:
  REFLECT(LeagueManager, leagues, beforePlayers, afterPlayers, bestDistanceOffset,
          (LeagueDistancesConfigJson, .remote = "LeagueDistances"))

  const std::vector<League>& Leagues() const { return leagues; }
  std::vector<const League*> UpgradableLeagues() const;
  const League* CurrentLeague() const { return currentLeague_; }  // of the distance that was checked last
  const League* NextLeague() const;
  const League* GetLeague(const std::string& leagueKey) const;
  const League* GetLeague(int index) const;
  const League* GetLeague(float distance) const;  // the one it belongs to
  void CheckDistance(float distance);             // also marks what it reached
  bool IsFakeLeague() const;
  float MaxDistance() const;  // the goal in a match

  float BestUserDistance() const;
  void SetBestUserDistance(float distance) { bestUserDistance_ = distance; }
  // The gems of new leagues are stored with the record that earned them, and paid when the league map shows them. When
  // the game ends before, the next start pays.
  void OweGems(float gems) { owedGems_ += gems; }
  void PayGems(float gems);

  int BeforePlayers() const { return beforePlayers; }  // shown in the ranking above the player
  int AfterPlayers() const { return afterPlayers; }

  void Construct(Services& services) override;

 protected:
  void RegisterInstance() override;

 private:
  std::vector<League> leagues;  // by rising distance
  int beforePlayers = 4, afterPlayers = 3;
  int bestDistanceOffset = 500;
  std::string LeagueDistancesConfigJson;

  const class ICheatsService* cheats_ = nullptr;
  const League *currentLeague_ = nullptr, *nextLeague_ = nullptr, *lastLeague_ = nullptr;
  float bestUserDistance_ = 0;
  Stored<float> owedGems_{"owed_league_gems"};
};
