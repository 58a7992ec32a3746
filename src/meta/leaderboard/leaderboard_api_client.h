#pragma once
#include "core/singletons/settings_singleton.h"
#include "engine/time/task.h"

// Where the world ranking is. Without an address there is none, and nothing is asked.
struct LeaderboardSettings : SettingsSingleton<LeaderboardSettings> {
  std::string ProductionServerURL, DevelopmentServerURL;  // scheme and host
  std::string ApplicationToken;
  REFLECT(LeaderboardSettings, ProductionServerURL, DevelopmentServerURL, ApplicationToken)

  const std::string& ServerUrl() const;
  bool HasServer() const { return !ServerUrl().empty(); }
};

struct ScoreRequestInfo {
  float Score = 0;
  std::string CountryCode;
  REFLECT(ScoreRequestInfo, Score, CountryCode)
};

// One row of the ranking.
struct LeaderboardInfo {
  std::string userId, nickname;
  ScoreRequestInfo value;
  std::string countryCode;
  int playerPlace = 0;
  REFLECT(LeaderboardInfo, userId, nickname, value, countryCode, playerPlace)
};

struct GetLeaderboardPosition {
  int position = 0;
  std::string date;
};

// Talks to the world ranking. It keeps the player's own entry: the id in it was given out by the service and makes
// him one and the same player at every start. Each request answers nothing when it fails.
class LeaderboardApiClient {
 public:
  Task<std::optional<LeaderboardInfo>> ReportWinsLeaderboardScoreRequest(std::string name, float score);
  Task<std::optional<GetLeaderboardPosition>> PositionInWorldLeaderboardRequest(std::string userId);
  Task<std::optional<std::vector<LeaderboardInfo>>> GetLeaderboardRequest(int limit, int from);

  const LeaderboardInfo& UserLeaderboardInfo();
  void SetUserLeaderboardInfo(const LeaderboardInfo& user);  // only a valid one is taken
  static bool CheckUser(const LeaderboardInfo& user) { return !user.userId.empty(); }

 private:
  std::optional<LeaderboardInfo> user_;
};
