#pragma once
#include "core/util/date_time.h"
#include "gameplay/boards/falling_board.h"
#include "gameplay/boards/leaderboard_container.h"

// The world ranking: a big board that falls in behind a finished throw once the last league was reached.
class LeaderboardView : public FallingBoard {
 public:
  static inline Event<> OnBoardAppear;  // it has landed
  REFLECT(LeaderboardView, loadingAnimation, leaderboardContainer)

  void Initialize(Vec2 finishPosition);
  void OnDisable() override;

 protected:
  void Landed() override { OnBoardAppear.Raise(); }

 private:
  Task<> Appear(Vec2 finishPosition);
  Ref<SkeletonAnimation> loadingAnimation;  // until there is a list
  Ref<LeaderboardContainer> leaderboardContainer;
  std::optional<DateTime> openTime_;
};
