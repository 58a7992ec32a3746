#pragma once
#include "engine/reflect/type.h"

class BeatingCharacter;
class FlyingCharacter;

// After a miss the bear drives the penguin into the snow: with one blow, or with several. The player taps
// for each; who doesn't tap sees it happen anyway.
class Whacking {
 public:
  REFLECT(Whacking, oneWhackChance, whacksCount, delayBeforeAutomaticWhack)

  void Begin(BeatingCharacter& bear);
  void Update(float deltaTime, BeatingCharacter& bear);
  void Whack(BeatingCharacter& bear);  // unless the last blow still goes on
  void BatHits(FlyingCharacter& penguin);
  void BlowEnds(BeatingCharacter& bear);
  bool IsPenguinGone() const { return count_ > 0 && (isOneWhack_ || count_ == whacksCount); }

 private:
  float oneWhackChance = 0.8f;
  int whacksCount = 5;
  float delayBeforeAutomaticWhack = 1;

  bool isOneWhack_ = false, isArmed_ = false;
  int count_ = 0;
  float time_ = 0;  // since the last blow
};
