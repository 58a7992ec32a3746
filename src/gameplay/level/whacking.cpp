/*
 * Alternates between aiming and striking: a tap or the timer lets one blow through while isArmed_
 * is set, and BlowEnds arms the next until the penguin is gone.
 */
#include "gameplay/level/whacking.h"

#include "engine/math/random.h"
#include "gameplay/flight/flyer/flying_character.h"
#include "gameplay/level/batter/beating_character.h"

void Whacking::Begin(BeatingCharacter& bear) {
  count_ = 0;
  time_ = 0;
  isOneWhack_ = Random::Unit() <= oneWhackChance;
  isArmed_ = true;
  bear.WhackAMoleAim(true);
}

void Whacking::Update(float deltaTime, BeatingCharacter& bear) {
  time_ += deltaTime;
  if (time_ < delayBeforeAutomaticWhack) return;
  time_ = 0;
  Whack(bear);
}

void Whacking::Whack(BeatingCharacter& bear) {
  if (std::exchange(isArmed_, false)) bear.WhackAMole(count_ == 0);
}

void Whacking::BatHits(FlyingCharacter& penguin) {
  constexpr int kSticksOut = 2, kIsGone = 3;  // the penguin's poses, and it ends the scene with the last one
  ++count_;
  // With five whacks the poses run 1, 2, 2, 2, 3; a single whack gives 3 at once.
  penguin.WhackAMole(isOneWhack_, IsPenguinGone() ? kIsGone : std::min(count_, kSticksOut));
}

void Whacking::BlowEnds(BeatingCharacter& bear) {
  if (IsPenguinGone()) return bear.WhackToIdle();
  // The timer also ran during the blow, so the full delay starts again here.
  time_ = 0;
  isArmed_ = true;
  bear.WhackAMoleAim(false);
}
