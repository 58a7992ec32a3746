#pragma once
#include <memory>

#include "engine/scene/template.h"

class Level;
struct SchedulerTask;

// The boards that fall onto the road after a throw. They stand until the next run.
class ResultBoards {
 public:
  REFLECT(ResultBoards, (bigboardMapTemplate, .optional = true), (smallBoardTemplate, .optional = true),
          (bestScoreBoardTemplate, .optional = true), (leaderboardTemplate, .optional = true))

  void ShowLeagueMap(Level& level);  // while the best distance is still that of earlier throws
  void ShowRanking(Level& level);    // where there is one; with the new best distance already in the record
  void ShowScore(Level& level, bool isRecordBroken);
  void Clear();

 private:
  Node& Create(Level& level, const Template& from);
  Asset<Template> bigboardMapTemplate, smallBoardTemplate, bestScoreBoardTemplate, leaderboardTemplate;
  std::vector<Ref<Node>> boards_;
  std::shared_ptr<SchedulerTask> coming_;
};
