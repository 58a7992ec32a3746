/*
 * Lets a small board fall in and, once the fall has been awaited, calls the Appeared hook, which
 * the best-score kind overrides to start its shine.
 */
#include "gameplay/boards/score_board_view.h"

#include "core/effects/particle_system_manager.h"
#include "core/keys/particle_system_keys.h"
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
  // Neither the parent node nor the effect is a must: without them the board still lands, just
  // without the shine.
  if (!shineEffectParentTransform) return;
  const auto shine = ParticleSystemManager::Instance()->CreateSystem(ParticleSystemKeys::RESULT_SCREEN_BOARD_RED, true,
                                                                     shineEffectParentTransform.Get());
  if (shine) shine->Play();
}
