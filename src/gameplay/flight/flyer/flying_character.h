#pragma once
#include "economy/bats/bit_service.h"
#include "engine/scene/template.h"
#include "gameplay/flight/flyer/collision_sweep.h"
#include "gameplay/flight/flyer/flight_motion.h"
#include "gameplay/flight/flyer/flight_tuning.h"
#include "gameplay/flight/flyer/flying_character_ability.h"
#include "gameplay/flight/flyer/flying_character_animation_cache.h"
#include "gameplay/flight/flyer/flying_character_visuals.h"
#include "gameplay/flight/flyer/kill.h"
#include "gameplay/flight/flyer/scale_character_helper.h"
#include "gameplay/flight/flyer/special_motions.h"
#include "gameplay/flight/match.h"

class EggCharacter;
class ObstacleGeneral;

// The batted penguin. It flies toward negative x by its own rules and sweeps its capsule along each
// step's way; whatever it hits decides how it bounces and may call its commands meanwhile. Only what is
// drawn and the capsule turn with the flight; the node itself stays upright, its position at the feet.
class FlyingCharacter : public Component {
 public:
  // Told last, when the pose is complete: a listener may relaunch the penguin from within.
  static inline Event<FlyingCharacter&, FlyingCharacterState> OnFlyingCharacterStateChanged;
  static inline Event<FlyingCharacter&> OnRollingFallingFinished;
  static inline Event<CollidableType, CollisionReactionType> OnCollide;  // each performed hit
  static inline Event<> DiveStarted, OnWhacked, OnWhackFinished, OnCrapStart;
  static inline Event<> OnWipeStart;  // marks in the snow turn red; the penguin never raises it itself
  REFLECT(FlyingCharacter, tuning, animations, characterCollider, eggTemplate, eggInitTransform,
          flyingCharactersSkinsInfos)

  // ---- for the level ----
  void InitFlyingCharacter(bool isCharacterFlipped);
  void UpdateFlyingCharacter(float deltaTime);
  void Jump(Vec2 finishPosition);
  bool TryKick(Vec2 kickVelocity, bool isIdeal = false, Lesson lesson = Lesson::None);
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
  void PlayUpgradeJoyAnimation() { Visuals().PlayUpgradeJoy(); }
  void UseBomb() { Visuals().UseBomb(); }
  void DeleteEgg();
  void EnableColliders(bool isEnabled);

  // ---- for what it hits ----
  // True when it was killed or caught; an active shield is spent instead. It is in its final pose by
  // then, or gone: nothing more needs to be hidden.
  bool TryKillCharacter(const Kill& kill, Vec2 collisionPoint);
  void StartSwimming(const Swim& swim);
  void StartRolling(const Roll& roll);
  void LeaveSnowball();
  void StartDeathFalling(Vec2 startVelocity, float gravityAcceleration, FlyingCharacterDeathType deathType);
  void StartDeathFlagFalling(float downFlagMarioYPosition, float duration, Node& parent);
  void SetCharacterPositionAndFinishHim(Vec2 finishPosition);
  void UseSpring() { Visuals().UseSpring(); }

  // ---- what others read ----
  FlyingCharacterState CurrentFlyingCharacterState() const { return state_; }
  FlyingCharacterDeathType DeathType() const { return deathType_; }
  bool CanRevived() const;
  Vec2 FlyingVelocity() const { return body_.velocity; }
  float TargetMaxXVelocity() const { return speedCap_.target; }  // never positive
  float Angle() const { return angle_; }
  bool IsKicked() const { return isKicked_; }  // in this throw
  bool IsFlipped() const { return animations->Body().isMirrored; }
  bool IsFlyingCharacterFiery() const { return isFiery_; }
  bool WasFieryAtLastCollide() const;
  const std::vector<Vec2>& PredictedCharacterPositions() const { return predictedPositions_; }  // to the next landing
  const std::vector<float>& GroundCollisionXPositions() const { return groundCollisionXPositions_; }  // of this match
  IFlyingCharacterAbility* CurrentAbility() const { return ability_.Get(); }
  bool IsFlyingCharacterWithRizadoZivevAbilityHitObstacle(const ObstacleGeneral& obstacle, const RoadStep& road) const;
  FlyingCharacterSkinType CurrentFlyingCharacterSkinType() const { return skinType_; }
  bool IsMainAnimationAvailable() const { return animations->IsMainAnimationAvailable(); }
  std::string CurrentAnimationName() const { return animations->CurrentAnimationName(); }
  std::string SpecialDeadAnimationName() const;  // a pose to be found in later
  std::string SkinAnimationName() const { return animations->Body().Player().Skin(); }
  FlyingCharacterAnimationCache& Animations() const { return *animations; }

  void Construct(Services& services) override;
  void OnCreate() override;
  void OnEnable() override;

 private:
  static constexpr float MAX_OBSTACLE_HEIGHT = 300;  // above an obstacle: from there a dash can hit it
  static constexpr float MIN_DELAY_BETWEEN_GROUND_COLLISION = 0.15f;
  using AnimationType = FlyingCharacterAnimationType;
  using Step = void (FlyingCharacter::*)(float deltaTime);

  struct SkinInfo {
    FlyingCharacterSkinType skinType = FlyingCharacterSkinType::None;
    std::string skinName;
    REFLECT(SkinInfo, skinType, skinName)
  };

  // ---- states (flying_character.cpp) ----
  void SetState(FlyingCharacterState state);
  Step Enter(FlyingCharacterState state);  // the state's own actions; what it does each step
  Step EnterDeathSliding();
  void Finish(FlyingCharacterDeathType deathType);
  bool IsIn(std::initializer_list<FlyingCharacterState> states) const;
  void InitSpeedCap();
  void TakeOffAgain(Vec2 velocity);
  void RestoreBody();  // whatever the last death did to it
  Task<> EnableInteractionsDelayed(float delay);
  void SetSkin(FlyingCharacterSkinType skinType);
  // Asks later whether the way that began here still counts: a hit may end a flight and begin the next.
  auto ThisFlight() const {
    return [this, flight = flight_] { return flight == flight_; };
  }
  FlyingCharacterVisuals& Visuals() const { return *visuals_; }

  // ---- commands (flying_character_commands.cpp) ----
  void LayEgg();
  void StartDescent(Vec2 endPosition, float duration, std::function<void()> atEnd);

  // ---- motion (flying_character_motion.cpp) ----
  void UpdateFlyingState(float deltaTime);
  void UpdateSpaceLaunchState(float deltaTime);
  void UpdateJumpState(float deltaTime);
  void UpdateAbilityRizadoZivev(float deltaTime);
  void UpdateSwimmingState(float deltaTime);
  void UpdateRollingState(float deltaTime);
  void UpdateDeathSlidingState(float deltaTime);
  void UpdateDeathSwimmingState(float deltaTime);
  void UpdateDeathFallingState(float deltaTime);
  void UpdateDeathFlagFallingState(float deltaTime);
  // Sweeps the way and goes it, unless a hit changed the state meanwhile.
  void SweepAndMove(Vec2 offset, LayerMask layers = kDefaultRaycastLayerMask);
  Vec2 Sweep(Vec2 offset, LayerMask layers = kDefaultRaycastLayerMask);
  void MoveBy(Vec2 offset) { GetNode().SetWorldPosition(GetNode().WorldPosition() + offset); }
  float Gravity(float yVelocity) const;
  void DragLaunch();
  void StartJumpStage(bool isDownStage, Vec2 finishPosition);
  void FinishSwimming();
  void TurnAlong(Vec2 velocity);
  void SetAngle(float degrees);
  void CheckHeight();
  void PredictFlyingPositions();

  // ---- hits (flying_character_collisions.cpp) ----
  CollisionSweep::Answer Collide(const CustomCollision2D& collision);
  void React(const CollidableObject& collidable, const Bounce& bounce);
  void StickInGround();
  void Rebound(const CollidableObject& collidable, const Bounce& bounce);
  void StopDashAt(const CollidableObject& collidable);
  bool Die(Vec2 position, FlyingCharacterDeathType deathType);
  void UpdateFiery();
  bool IsGentle() const { return lesson_ == Lesson::Hit || lesson_ == Lesson::IdealHit; }

  static inline const LayerMask kDefaultRaycastLayerMask =
      ~(kFlyingCharacterLayer.Mask() | kFirstSingleCollisionLayer.Mask());

  FlightTuning tuning;
  Ref<FlyingCharacterAnimationCache> animations;
  Ref<CapsuleCollider> characterCollider;
  Asset<Template> eggTemplate;
  Ref<Node> eggInitTransform;
  std::vector<SkinInfo> flyingCharactersSkinsInfos;

  IBitService* bitService_ = nullptr;
  Ref<FlyingCharacterVisuals> visuals_;
  Ref<ScaleCharacterHelper> scaler_;
  Ref<FlyingCharacterRizadoZivevAbility> ability_;
  Ref<EggCharacter> currentEgg_;
  Ref<Node> home_;  // its parent, while it hangs on a flag
  FlyingCharacterSkinType skinType_ = FlyingCharacterSkinType::None;

  FlyingCharacterState state_ = FlyingCharacterState::None;
  Step step_ = nullptr;
  FlyingCharacterDeathType deathType_ = FlyingCharacterDeathType::None;
  int flight_ = 0;  // counts them; see ThisFlight
  bool isKicked_ = false;
  Lesson lesson_ = Lesson::None;

  FlyingBody body_;
  SpeedCap speedCap_;
  float angle_ = 0;
  float maxXVelocityToDrag_ = 0, startDraggingVelocity_ = 0;
  float lastCollideXVelocity_ = 0;
  bool isFiery_ = false;
  std::vector<Vec2> predictedPositions_;
  bool isNeedRecalculatePredictions_ = true;

  CurvedWay way_;  // of a jump, a death slide or swim
  Vec2 jumpDownFinishPosition_;
  int fartsCount_ = 0;
  FlagDescent descent_;

  bool isAbilityAvailable_ = false;
  Vec2 dashVelocity_;        // its own, on top of the flight's
  Vec2 velocityBeforeDash_;  // upward; given back at the next hit

  Swim swim_;
  Roll roll_;
  DeathFall deathFall_;

  CollisionSweep sweep_;
  bool raycastEnabled_ = true;
  float timeBeforeNextGroundCollision_ = -1;
  std::vector<float> groundCollisionXPositions_;
};
