#include "gameplay/boards/leaderboard_view.h"

#include "engine/time/waits.h"
#include "gameplay/game_manager.h"

template struct Registered<LeaderboardView>;

void LeaderboardView::Initialize(Vec2 finishPosition) {
  openTime_ = DateTime::Now();
  Start(Appear(finishPosition));
}
Task<> LeaderboardView::Appear(Vec2 finishPosition) {
  loadingAnimation->GetNode().SetActive(true);
  co_await Fall(finishPosition, "appear_global");
  co_await Next(OnBoardAppear);  // the list may begin with a question to the player
  if (co_await leaderboardContainer->TryCreateLeaderboardView()) loadingAnimation->GetNode().SetActive(false);
}

void LeaderboardView::OnDisable() {
  const auto game = GameManager::InstanceIfExist();
  if (game && openTime_) game->SendLeaderboardEvent(static_cast<int>(SecondsOf(DateTime::Now() - *openTime_)));
}
