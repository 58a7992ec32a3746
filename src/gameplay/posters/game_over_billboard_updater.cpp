/*
 * Drops billboards beside the result board. A shown board starts Create, which requests one or two
 * placements, has PlaceAll put them at their final places and then starts their falls from above.
 * PlaceAll runs again when the resolution changes. A restart cancels the request and gives the
 * placements back.
 */
#include "gameplay/posters/game_over_billboard_updater.h"

#include "gameplay/boards/falling_board.h"
#include "gameplay/game_manager.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/posters/billboards.h"
#include "meta/leaderboard/leaderboard_api_client.h"
#include "services/remote_config/remote_config_service.h"

template struct Registered<GameOverBillboardUpdater>;

void GameOverBillboardUpdater::PostLoad() {
  remote_->Bind(*this);
  if (GadsmeFinishLevel < 1) return;
  Listen(Level::OnBoardShowed, [this](BoardType board) { Start(Create(board)); });
  Listen(GameManager::OnGameRestart, [this] {
    Cancel();
    // The exchange leaves the list empty, which Create requires before it serves the next result.
    for (auto* billboard : std::exchange(billboards_, {})) placements_->Release(*billboard);
  });
  Listen(CameraController::ResolutionChanged, &GameOverBillboardUpdater::PlaceAll);
  Start(Fill<GameOverBillboardPlacement>(IsPosterLevelReached(GadsmeFinishLevel), 2));
}

Task<> GameOverBillboardUpdater::Create(BoardType board) {
  const auto level = LevelsManager::Instance()->CurrentLevel();
  // Billboards already standing stay as they are when another board is shown before the restart.
  if (!IsPosterLevelReached(GadsmeFinishLevel) || !level || !billboards_.empty() || level->Distance() <= 0) co_return;
  boardWidth_ = board == BoardType::Score ? mapWidth : rankingWidth;
  const bool isScoreAtTheRight = board == BoardType::Leaderboard && LeaderboardSettings::Instance().HasServer();
  // A single billboard takes the left strip, as PlaceAll fills from the left.
  count_ = isScoreAtTheRight ? 1 : 2;
  if (!co_await placements_->TryGetPlacements<GameOverBillboardPlacement>(count_, billboards_, Renew(), true))
    co_return;
  PlaceAll();

  constexpr float kDuration = 0.25f;
  constexpr Vec2 kAbove{0, 2000};
  for (float delay = 0.5f; auto* placement : billboards_) {
    auto& billboard = dynamic_cast<GameOverBillboardPlacement&>(*placement);
    // PlaceAll has just set the final place, which is read here as the end of the fall; the first
    // drops after 0.5 s, the second after 0.75 s.
    const Vec2 place = billboard.GetNode().Position();
    billboard.PlayAnimation(place + kAbove, place, delay, kDuration);
    delay += 0.25f;
  }
}

// In the middle of the free strips beside the board, as the camera will rest.
void GameOverBillboardUpdater::PlaceAll() {
  // A change of resolution may come before the billboards are there.
  if (std::ssize(billboards_) < count_) return;
  const auto camera = CameraController::Instance();
  // The middle of a strip lies between half the board and half the view: a view of 2480 and a
  // board of 1520 at scale 1 leave 760 to 1240, so the middle is 1000.
  const float scale = FallingBoard::ScaleForWindow(), fromCentre = (camera->RestingWidth() + boardWidth_ * scale) / 4;
  const Vec2 penguin = LevelsManager::Instance()->CurrentLevel()->CurrentFlyingCharacterPosition();
  constexpr float kNearerThanFade = 45;
  for (float x = camera->RestingCentre(penguin.x) - fromCentre; auto* placement : billboards_) {
    auto& billboard = dynamic_cast<GameOverBillboardPlacement&>(*placement);
    billboard.SetScale(scale);
    Place(billboard, {x, 0}, kNearerThanFade);
    x += 2 * fromCentre;
  }
}
