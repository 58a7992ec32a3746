/*
 * Moves swims, rolls and death falls on by one time step and returns the new position or the way.
 */
#include "gameplay/flight/flyer/special_motions.h"

Vec2 Swim::Advance(Vec2 position, float deltaTime) {
  time += deltaTime;
  const float surfacing = curve.IsEmpty() ? Part() : curve(Part());
  return {position.x + xVelocity * deltaTime, (surfacing - 1) * depth};
}

Vec2 Roll::Advance(float height, float deltaTime, float gravity) {
  Vec2 way{xVelocity * deltaTime, 0};
  if (HasLanded(height)) return way;
  const float gain = gravity * deltaTime;
  // Half the gain gives the mean velocity of the step; with 10 left to fall, a drop of 15 is cut
  // to 10.
  way.y = std::max(fallingHeight - height, (fallingVelocity + gain / 2) * deltaTime);
  fallingVelocity += gain;
  return way;
}

Vec2 DeathFall::Advance(float deltaTime) {
  const float gain = gravity * deltaTime;
  const Vec2 way = (velocity + Vec2{0, gain / 2}) * deltaTime;
  velocity.y += gain;
  return way;
}
