#include "gameplay/boards/score_board_view.h"

#include "core/effects/particle_system_manager.h"
#include "gameplay/boards/board_distance.h"

template struct Registered<ScoreBoardView>;
template struct Registered<BestScoreBoardView>;

void ScoreBoardView::Initialize(Vec2 finishPosition, float distance) {
  if (distanceLabel) distanceLabel->SetText(BoardDistanceText(distance));
  Start(Appear(finishPosition));
}
Task<> ScoreBoardView::Appear(Vec2 finishPosition) {
  co_await Fall(finishPosition, "appear");
  Appeared();
}

void BestScoreBoardView::Appeared() {
  if (!shineEffectParentTransform) return;
  const auto shine = ParticleSystemManager::Instance()->CreateSystem(
      "FxResultScreenBoardRed", true, {}, 0, shineEffectParentTransform.Get(), TransformMode::Local);
  if (shine) shine->Play();
}
