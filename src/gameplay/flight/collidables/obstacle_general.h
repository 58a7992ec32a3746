#pragma once
#include "gameplay/flight/collidables/collidable_object.h"

// What the road generator places ahead of the flyer.
class ObstacleGeneral : public CollidableObject {
 public:
  REFLECT(ObstacleGeneral, positiveColliderYPosition, leftColliderBorderOffset, rightColliderBorderOffset)
  float PositiveColliderYPosition() const { return positiveColliderYPosition; }
  float LeftColliderXPosition() const { return GetNode().WorldPosition().x - leftColliderBorderOffset; }
  float RightColliderXPosition() const { return GetNode().WorldPosition().x + rightColliderBorderOffset; }
  virtual bool CanTutorialCollide() const { return true; }

 protected:
  float positiveColliderYPosition = 0;
  float leftColliderBorderOffset = 0, rightColliderBorderOffset = 0;
};
