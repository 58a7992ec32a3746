#pragma once
#include "core/types/collidable_types.h"
#include "economy/record/vibration_manager.h"
#include "engine/animation/curve.h"

// How the penguin flies. Units and seconds; gravities pull down and are negative.
struct FlightTuning {
  // the jump before the bat; curves are the way over the time
  float jumpUpDuration = 0.5f, jumpUpOffset = 700, jumpDownDuration = 1;
  Curve jumpUpCurve, jumpDownCurve;
  // free flight
  float gravityAccelerationUpMoving = -3000, gravityAccelerationDownMoving = -3500;
  float minYVelocityForSpecialAnimation = 1000;
  float maxXVelocity = 2500;  // until an upgrade says so
  float maxVelocityDecreaseTime = 1;
  // from the kick to the first hit; below that height a fast fall loses speed
  float gravityCosmosAccelerationUpMoving = -3000, gravityCosmosAccelerationDownMoving = -3500;
  float heightToStartDragging = 5000, xVelocityDraggingForCoefficient = 1.2f;
  float fieryFlyingCharacterMinSpeed = -4500;               // at or below this x velocity it burns
  std::vector<CollidableType> interruptedAbilityObstacles;  // those that do not stop a dash
  // the end
  float minStickAngle = 75;  // a steeper bounce off the ground sticks
  float stickShakeDuration = 0.3f, stickShakeRadius = 20;
  float xVelocityForDeath = 600;  // a slower one on the ground slides to its end
  HapticType deathSlidingVibration = HapticType::MediumImpact;
  float deathSlidingDuration = 1;
  Curve deathSlidingCurve;
  Vec2 deathSlidingOffset{-500, 0}, deathSlidingFartOffset{-200, 0};
  int deathSlidingFartMaxCount = 3;
  float deathSwimmingDuration = 1;
  Curve deathSwimmingCurve;
  Vec2 deathSwimmingOffset{0, -100};
  float xOffsetBeforeDescentFromFlagMario = 300;

  REFLECT(FlightTuning, (jumpUpDuration, .min = 0.01), jumpUpOffset, (jumpDownDuration, .min = 0.01), jumpUpCurve,
          jumpDownCurve, (gravityAccelerationUpMoving, .max = -1), (gravityAccelerationDownMoving, .max = -1),
          minYVelocityForSpecialAnimation, (maxXVelocity, .min = 0), (maxVelocityDecreaseTime, .min = 0),
          (gravityCosmosAccelerationUpMoving, .max = -1), (gravityCosmosAccelerationDownMoving, .max = -1),
          (heightToStartDragging, .min = 0), xVelocityDraggingForCoefficient, fieryFlyingCharacterMinSpeed,
          interruptedAbilityObstacles, (minStickAngle, .min = 45, .max = 90), stickShakeDuration, stickShakeRadius,
          (xVelocityForDeath, .min = 0), deathSlidingVibration, (deathSlidingDuration, .min = 0.01), deathSlidingCurve,
          deathSlidingOffset, deathSlidingFartOffset, deathSlidingFartMaxCount, (deathSwimmingDuration, .min = 0.01),
          deathSwimmingCurve, deathSwimmingOffset, xOffsetBeforeDescentFromFlagMario)
};
