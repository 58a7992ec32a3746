#pragma once
#include <deque>

#include "core/types/collidable_types.h"
#include "engine/scene/object.h"

class FlyingCharacter;
class ObstacleGeneral;
struct RoadStep;

// Tells the player what a dive can do with an obstacle, when the penguin could dive at it: in the dive's own
// lesson at the kinds it needs, and later once for each kind that is taught alone.
class RoadLessons {
 public:
  REFLECT(RoadLessons, neededRizadoZivevAbilityTutorialObstaclesType)
  void Init();  // for a new match
  void Placed(ObstacleGeneral& obstacle);
  void Update(const FlyingCharacter& flyer, const RoadStep& road);
  void FlyerCollided(CollidableType type);
  void DiveStarted();

 private:
  void Show(const ObstacleGeneral& obstacle);
  std::vector<ObstacleType> neededRizadoZivevAbilityTutorialObstaclesType;

  std::deque<Ref<ObstacleGeneral>> needed_;  // still ahead
  std::size_t count_ = 0;                    // of those that were met after their lesson
  bool canDetect_ = true;
  std::deque<Ref<ObstacleGeneral>> taughtAlone_;
  bool isMiniHelpActive_ = false;
};
