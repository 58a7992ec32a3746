#pragma once
#include <vector>

#include "engine/math/vec2.h"
#include "engine/scene/object.h"

class DeadCharacter;
class FlyingCharacter;
class Level;
class ObstacleGeneral;

// A penguin that stayed on the road. Stored.
struct DeadFlyingCharacter {
  float xPosition = 0;  // minus its distance
  std::string animationName, skinName;
  REFLECT(DeadFlyingCharacter, xPosition, animationName, skinName)
  bool operator==(const DeadFlyingCharacter&) const = default;
};

// The penguins of earlier matches: they lie where they fell until a later one knocks them away.
class DeadCharacters {
 public:
  REFLECT(DeadCharacters, minDeadFlyingCharacterDistance, deadFlyingCharactersCount)

  void Init(Level& level, Vec2 relativeSpeed);  // for a new run
  void Remember(const FlyingCharacter& penguin);
  void PlaceNear(float distance);
  void Update(Vec2 offset, float leftEdge, float rightEdge);
  void KnockedAway(const DeadCharacter& character);
  void GiveWayTo(const ObstacleGeneral& obstacle) const;
  void Clear();  // the nodes; what is remembered stays
  void DeleteFlyingCharacters();

 private:
  static constexpr float MAX_DISTANCE_BETWEEN_DEAD_CHARACTER_AND_CAMERA = 1000;
  static std::vector<DeadFlyingCharacter> Load();
  static void Save(const std::vector<DeadFlyingCharacter>& characters);

  float minDeadFlyingCharacterDistance = 1000;
  int deadFlyingCharactersCount = 5;

  struct Lying {
    Ref<DeadCharacter> character;
    DeadFlyingCharacter record;
    bool isKnockedAway = false;
  };
  Level* level_ = nullptr;
  Vec2 relativeSpeed_;
  std::vector<DeadFlyingCharacter> coming_;
  std::vector<Lying> lying_;
};
