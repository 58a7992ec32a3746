#pragma once
#include "gameplay/flight/flyer/flying_character_types.h"

// What an obstacle does to the flyer that it stops. By default it only ends a slide.
struct Kill {
  enum Effect {
    Spares,
    Stops,  // it ends right where it is, as it would have
    Kills   // as told below
  };
  Effect whileFlying = Spares, whileSliding = Stops, whileFalling = Spares;
  FlyingCharacterDeathType deathType = FlyingCharacterDeathType::None;  // None: as it would have ended
  bool isStuck = false;    // it shows the pose of one that sticks in something hard
  bool hidesBody = false;  // the obstacle shows it from now on
  bool isCaught = false;   // it only loses its speed: the obstacle goes on with it
};
