/*
 * Declares the obstacles a flyer can crash into, stick to or bounce off. Each class overrides
 * CollidePreBegin to react to a contact, and those that affect the flight also override
 * RecalculateFlyingVelocity. The small info structs tie a collider to its own clips and values, so
 * one obstacle can answer differently depending on the part that was hit. Flags kept from the hit
 * then decide whether the flyer may be scaled afterwards. Members with a trailing underscore are
 * left out of the REFLECT lists: they hold the state of a running obstacle, while the listed ones
 * are its settings.
 */
#pragma once
#include "engine/render/sprite_renderer.h"
#include "gameplay/flight/collidables/animated_obstacle.h"

// What stops the flyer, unless it burns.

ENUM(FirTreeCollisionType, None = 0, Bottom = 1, Middle = 2, Top = 3, TopTouch = 4)

// What happens at one of a fir's colliders.
struct FirTreeCollisionInfo {
  // None is the default, so an entry whose type was not set differs from one for a real part of
  // the tree.
  FirTreeCollisionType collisionType = FirTreeCollisionType::None;
  Ref<Collider> collider;
  std::string collisionAnimationName, collisionEventName;  // at the event the penguin falls out of the tree
  Vec2 fallingStartVelocity;
  float fallingGravityAcceleration = -3500;
  std::string effectKey;
  REFLECT(FirTreeCollisionInfo, collisionType, collider, collisionAnimationName, collisionEventName,
          fallingStartVelocity, fallingGravityAcceleration, effectKey)
};

class FirTreeObstacle : public ObstacleGeneral {
 public:
  REFLECT(FirTreeObstacle, firTreeAnimation, idleAnimationName, availableCollisionInfos,
          destructionEffectParentTransform)
  bool IsNextCollideAvailable() const override { return isNextCollideAvailable || isTopTouchTriggered_; }
  bool CanFlyingCharacterScaleAfterCollision() const override;
  void OnEnable() override;
  void Init(Vec2 position, float maxRightBoundXPosition) override;
  void CollidePreBegin(const CustomCollision2D& currentCollision) override;
  void CollidePostBegin(const CustomCollision2D& currentCollision) override;
  // The velocity goes back unchanged and the second argument is ignored, so the fir itself adds no
  // bounce.
  Bounce RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2) override { return {currentVelocity}; }

 private:
  void FirTreeAnimation_Event(const std::string& name);
  Ref<SkeletonAnimation> firTreeAnimation;
  std::string idleAnimationName;
  // Each entry has its own collider, clip, event and fall values, which lets the parts of one tree
  // react differently.
  std::vector<FirTreeCollisionInfo> availableCollisionInfos;
  Ref<Node> destructionEffectParentTransform;

  // FirTreeAnimation_Event is given just a name, so whatever it needs to know about the hit has to
  // be kept in fields until the event comes.
  FirTreeCollisionType collisionType_ = FirTreeCollisionType::None;
  Ref<FlyingCharacter> flyer_;
  // isTopTouchTriggered_ is ORed into IsNextCollideAvailable: while it is true, further collisions
  // are accepted even if the inherited flag says no. It must be cleared before reuse, or the next
  // flight would inherit that permission.
  bool isTopTouchTriggered_ = false, isFiery_ = false;
};

// One part of the moose: the collider and the clips for hitting it, with separate names for the
// naked variant and for a fiery flyer.
struct MooseCollisionInfo {
  Ref<Collider> collider;
  std::string collisionAnimationName, collisionNakedAnimationName;
  std::string fieryCharacterCollisionReactionAnimationName, fieryCharacterCollisionReactionIdleAnimationName;
  REFLECT(MooseCollisionInfo, collider, collisionAnimationName, collisionNakedAnimationName,
          fieryCharacterCollisionReactionAnimationName, fieryCharacterCollisionReactionIdleAnimationName)
};

// A bouncy back, legs to stumble over, and a rear to stick in.
class MooseObstacle : public ObstacleGeneral {
 public:
  REFLECT(MooseObstacle, mooseAnimation, guestAnimation, idleAnimation, rightBoardResultAnimationName,
          leftBoardResultAnimationName, backCollisionInfo, assCollisionInfo, minMooseAssCollisionTransform,
          maxMooseAssCollisionTransform, legsCollisionInfo, fallingStartVelocity, fallingGravityAcceleration)
  bool CanFlyingCharacterScaleAfterCollision() const override {
    // All three must hold. A fiery flyer, or a hit that was not on the legs, gives false even when
    // the inherited setting allows scaling.
    return canScaleCharacterAfterCollision && !isFiery_ && isLegCollision_;
  }
  void Init(Vec2 position, float maxRightBoundXPosition) override;
  void CollidePreBegin(const CustomCollision2D& currentCollision) override;
  Bounce RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2 additionalVelocity) override;

 protected:
  void Level_OnBoardEndFalling(const LandedBoard& board) override;

 private:
  void Play(const std::string& clip, const std::string& thenLooped);
  void HitLegs(const CustomCollision2D& currentCollision, FlyingCharacter& flyer);
  void HitRear(const CustomCollision2D& currentCollision, FlyingCharacter& flyer);
  Ref<SkeletonAnimation> mooseAnimation, guestAnimation;  // the guest: who sticks in the rear
  std::string idleAnimation, rightBoardResultAnimationName, leftBoardResultAnimationName;
  MooseCollisionInfo backCollisionInfo, assCollisionInfo, legsCollisionInfo;
  Ref<Node> minMooseAssCollisionTransform, maxMooseAssCollisionTransform;
  // Under constant acceleration these defaults give a short hop back: 500 / 3500 is about 0.14 s
  // of rise, some 36 units high, while x moves by -500 per second.
  Vec2 fallingStartVelocity{-500, 500};
  float fallingGravityAcceleration = -3500;
  // isLegCollision_ starts false, so scaling is refused until a hit on the legs is recorded.
  bool isFiery_ = false, isNegativeCollide_ = true, isLegCollision_ = false;
};

// A snow figure with a springy hat; its body catches the flyer.
class IceArcherObstacle : public ObstacleGeneral {
 public:
  REFLECT(IceArcherObstacle, upCollider, obstacleAnimation, idleAnimationName, topCollisionAnimationName,
          resultAnimationName, leftBoardResultAnimationName, rightBoardResultAnimationName, effectParentTransform)
  bool CanFlyingCharacterScaleAfterCollision() const override {
    // isNegativeCollide_ starts false here, unlike in the moose, so before any hit the answer is
    // simply the inherited setting.
    return canScaleCharacterAfterCollision && !isNegativeCollide_;
  }
  void Init(Vec2 position, float maxRightBoundXPosition) override;
  void CollidePreBegin(const CustomCollision2D& currentCollision) override;
  Bounce RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2 additionalVelocity) override;

 protected:
  void Level_OnBoardEndFalling(const LandedBoard& board) override;

 private:
  static constexpr float MOVE_TO_ARCHER_RESULT_TIME = 0.1f;
  void HitBody(FlyingCharacter& flyer);
  Ref<Collider> upCollider;
  Ref<SkeletonAnimation> obstacleAnimation;
  std::string idleAnimationName, topCollisionAnimationName, resultAnimationName;
  std::string leftBoardResultAnimationName, rightBoardResultAnimationName;
  Ref<Node> effectParentTransform;
  bool isFiery_ = false, isNegativeCollide_ = false;
};

// The flyer slides down its pole and that is the end.
class FlagMarioObstacle : public AnimatedObstacle {
 public:
  REFLECT(FlagMarioObstacle, downFlagTransform, upFlagTransform, flyingCharacterSlipDuration)
  void CollidePreBegin(const CustomCollision2D& currentCollision) override;

 protected:
  // The empty body keeps the inherited reaction to a finished clip from running.
  void ObstacleAnimation_State_Complete(const Clip&) override {}  // it stays down

 private:
  Ref<Node> downFlagTransform, upFlagTransform;
  float flyingCharacterSlipDuration = 0.7f;  // from the very top
  // Kept apart from the configured duration, so that the time for one slide can differ without
  // overwriting the setting.
  float currentFlyingCharacterSlipDuration_ = 0;
};

// The line on a stone where penguins stick.
struct StoneSlope {
  // At() takes a height, such as the y of a contact, and gives the point to use on this line. The
  // ice hill shares this struct and passes the result to its kill, so the body is placed on the
  // line and not at the raw contact.
  Ref<Node> minStoneCollisionTransform, maxStoneCollisionTransform;
  REFLECT(StoneSlope, minStoneCollisionTransform, maxStoneCollisionTransform)
  Vec2 At(float height) const;
};

class StoneObstacle : public ObstacleGeneral {
 public:
  REFLECT(StoneObstacle, stoneSprite, initialSprite, collidedSprite, slope)
  void CollidePreBegin(const CustomCollision2D& currentCollision) override;
  // As with the fir, the stone hands the velocity back untouched.
  Bounce RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2) override { return {currentVelocity}; }
  void PreRemove() override;

 private:
  Ref<SpriteRenderer> stoneSprite;
  Asset<Texture> initialSprite, collidedSprite;
  StoneSlope slope;
};
