#include "gameplay/boards/leaderboard_view.h"

#include "engine/time/waits.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/level.h"

template struct Registered<LeaderboardView>;

void LeaderboardView::Initialize(Vec2 finishPosition) {
  openTime_ = DateTime::Now();
  Start(Appear(finishPosition));
}
Task<> LeaderboardView::Appear(Vec2 finishPosition) {
  loadingAnimation->GetNode().SetActive(true);
  co_await Fall(finishPosition, "appear_global");
  // The list may begin with a question to the player: not before this board and the score's stand still.
  co_await Next(OnBoardAppear);
  co_await Next(Level::OnBoardEndFalling);
  co_await Delay(0.5);
  if (co_await leaderboardContainer->TryCreateLeaderboardView()) loadingAnimation->GetNode().SetActive(false);
}

void LeaderboardView::OnDisable() {
  const auto game = GameManager::InstanceIfExist();
  if (game && openTime_) game->SendLeaderboardEvent(static_cast<int>(SecondsOf(DateTime::Now() - *openTime_)));
}
