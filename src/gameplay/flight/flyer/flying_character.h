#pragma once
#include "gameplay/flight/collidables/collidable_object.h"
#include "gameplay/flight/flyer/flying_character_ability.h"
#include "gameplay/flight/flyer/flying_character_animation_cache.h"

class ObstacleGeneral;

// A swim below the ice, from the entry hole to the exit.
struct Swim {
  float xVelocity = 0;
  Vec2 finishVelocity;
  float duration = 1;
  Curve curve;  // 0: at full depth, 1: at the surface
  float depth = 0;
  bool canScale = false;
  ScalingType scalingType = ScalingType::None;
};

// A roll down an ice hill as a snowball.
struct Roll {
  float xVelocity = 0;
  Vec2 finishVelocity;
  LayerMask raycastMask = kAllLayers;
  float fallingHeight = 0;
  float maxFallingVelocity = 0;
  bool isFallingImmediately = false;
};

// The batted penguin. It flies toward negative x by its own rules and sweeps its capsule along each
// step's way; whatever it hits decides how it bounces and may call its commands meanwhile.
class FlyingCharacter : public Component {
 public:
  // A listener may relaunch the penguin from within: the state is told last.
  static inline Event<FlyingCharacter&, FlyingCharacterState> OnFlyingCharacterStateChanged;
  static inline Event<FlyingCharacter&> OnRollingFallingFinished;
  static inline Event<CollidableType, CollisionReactionType> OnCollide;  // each performed hit
  static inline Event<> DiveStarted, OnWhackFinished, OnCrapStart;
  REFLECT(FlyingCharacter)

  // ---- for the level ----
  void InitFlyingCharacter(bool isCharacterFlipped);
  void UpdateFlyingCharacter(float deltaTime);
  void Jump(Vec2 finishPosition);
  bool TryKick(Vec2 kickVelocity);
  float CalculateYPositionInMomentOfFallingDown(float time) const;  // the jump's height so many seconds from now
  void Relaunch(Vec2 velocity);                                     // after a finish: the bomb's second flight
  bool Revive(Vec2 velocity);
  void StartAbility();
  void StopAbility();
  void StopCommonAbility();  // the tap was released
  bool IsFartAvailable() const;
  void Fart();
  void WhackAMole(bool isImmediately, int count);
  void ReturnFlyingCharacter();
  void PlayUpgradeJoyAnimation();
  void UseBomb();
  void DeleteEgg();
  void EnableColliders(bool isEnabled);

  // ---- for what it hits ----
  // True when it was killed or caught. An active shield is spent instead. The pose is the death's by then.
  bool TryKillCharacter(ObstacleType killerType, Vec2 collisionPoint);
  void StartSwimming(const Swim& swim);
  void StartRolling(const Roll& roll);
  void StartDeathFalling(Vec2 startVelocity, float gravityAcceleration, FlyingCharacterDeathType deathType);
  void StartDeathFlagFalling(float downFlagMarioYPosition, float duration, Node& parent);
  void SetCharacterPositionAndFinishHim(Vec2 finishPosition);
  void UseSpring();

  // ---- what others read ----
  FlyingCharacterState CurrentFlyingCharacterState() const;
  FlyingCharacterDeathType DeathType() const;
  bool CanRevived() const;
  Vec2 FlyingVelocity() const;
  float TargetMaxXVelocity() const;  // never positive
  float Angle() const;
  bool IsFlipped() const;
  bool IsFlyingCharacterFiery() const;
  const std::vector<Vec2>& PredictedCharacterPositions() const;  // the way to the next landing, each 0.1 s
  const std::vector<float>& GroundCollisionXPositions() const;   // of this match
  IFlyingCharacterAbility* FlyingCharacterAbility() const;
  bool IsFlyingCharacterWithRizadoZivevAbilityHitObstacle(const ObstacleGeneral& obstacle) const;
  FlyingCharacterSkinType CurrentFlyingCharacterSkinType() const;
  bool IsMainAnimationAvailable() const;
  std::string CurrentAnimationName() const;
  std::string SpecialDeadAnimationName() const;
  std::string SkinAnimationName() const;
};
