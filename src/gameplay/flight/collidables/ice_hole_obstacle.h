#pragma once
#include "gameplay/flight/collidables/obstacle_general.h"

// Swallows the flyer, lets it swim below the ice and throws it out again, or has it eaten by piranhas.
class IceHoleObstacle : public ObstacleGeneral {
 public:
  static inline Event<> OnFlyingCharacterReached, OnFlyingCharacterKilled;
  REFLECT(IceHoleObstacle)
};
