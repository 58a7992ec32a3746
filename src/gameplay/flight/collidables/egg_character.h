#pragma once
#include "engine/scene/component.h"

// The egg that the flyer lays after its flight.
class EggCharacter : public Component {
 public:
  REFLECT(EggCharacter)
  void Init(bool /*isFlipped*/) {}
  void UpdateEggCharacter(float /*deltaTime*/) {}
};
