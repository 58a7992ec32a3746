/*
 * Colours a league's emblem by progress: SetProgress sets the state at once, and TryOpen animates
 * it with an effect when progress leaves 0.
 */
#include "gameplay/boards/bigboard_cup_view.h"

#include "core/effects/particle_system_manager.h"
#include "core/keys/particle_system_keys.h"
#include "engine/time/waits.h"

template struct Registered<BigboardCupView>;

void BigboardCupView::SetProgress(float progress) const {
  if (!leagueCupSpriteTweenColor) return;
  if (progress > 0)
    leagueCupSpriteTweenColor->SetEndStateImmediately();
  else
    leagueCupSpriteTweenColor->SetBeginStateImmediately();
}

Task<> BigboardCupView::TryOpen(float fromFillProgress, float toFillProgress) {
  // The same test as in TryOpenCheckpoint, so emblem and circle open on the same step.
  if (fromFillProgress > 0 || toFillProgress <= 0) co_return;
  co_await Delay(timeBeforeCupShow);
  if (leagueCupSpriteTweenColor) {
    leagueCupSpriteTweenColor->duration = fadingOutDuration;
    leagueCupSpriteTweenColor->SetBeginStateImmediately();
    leagueCupSpriteTweenColor->SetEndState();
  }
  // Outside the check above: the effect plays even without a colour tween.
  ParticleSystemManager::Instance()->PlaySystemOnce(ParticleSystemKeys::BOARD_UNLOCK_CUP, fxTransform.Get());
}
