#include "gameplay/posters/game_over_billboard_updater.h"

#include "gameplay/game_manager.h"
#include "gameplay/level/levels_manager.h"
#include "gameplay/posters/billboards.h"
#include "services/analytics/remote_config_service.h"

template struct Registered<GameOverBillboardUpdater>;

void GameOverBillboardUpdater::PostLoad() {
  remote_->Bind(*this);
  if (GadsmeFinishLevel < 1) return;
  Listen(Level::OnBoardShowed, [this](BoardType board) { Start(Create(board)); });
  Listen(GameManager::OnGameRestart, [this] {
    Cancel();
    for (auto* billboard : std::exchange(billboards_, {})) placements_->Release(*billboard);
  });
  Start(Fill<GameOverBillboardPlacement>(IsPosterLevelReached(GadsmeFinishLevel), 2));
}

// In the middle of the free strips beside the board, as the camera will rest; where there is none, beyond it.
Vec2 GameOverBillboardUpdater::Places(BoardType board, float flyerX) const {
  const auto camera = CameraController::Instance();
  const float centre = camera->RestingCentre(flyerX), half = camera->RestingWidth() / 2;
  const float boardHalf = (board == BoardType::Score ? mapWidth : rankingWidth) / 2;
  const float strip = half - boardHalf;
  if (strip < billboardWidth) {
    const float beyond = board == BoardType::Score ? 1400 : 1100;
    return {flyerX - beyond, flyerX + beyond};
  }
  return {centre - half + strip / 2, centre + half - strip / 2};
}

Task<> GameOverBillboardUpdater::Create(BoardType board) {
  constexpr int kCount = 2;
  const auto level = LevelsManager::Instance()->CurrentLevel();
  if (!IsPosterLevelReached(GadsmeFinishLevel) || !level || !billboards_.empty() || level->Distance() <= 0) co_return;
  const Vec2 places = Places(board, level->CurrentFlyingCharacterPosition().x);
  if (!co_await placements_->TryGetPlacements<GameOverBillboardPlacement>(kCount, billboards_, Renew(), true))
    co_return;

  constexpr float kDuration = 0.25f, kNearerThanFade = 45;
  constexpr Vec2 kAbove{0, 2000};
  const auto drop = [&](int index, float x, float delay) {
    auto& billboard = dynamic_cast<GameOverBillboardPlacement&>(*billboards_[static_cast<std::size_t>(index)]);
    Place(billboard, {x, 0}, kNearerThanFade);
    billboard.PlayAnimation(Vec2{x, 0} + kAbove, {x, 0}, delay, kDuration);
  };
  drop(0, places.x, 0.5f);
  drop(1, places.y, 0.75f);
}
