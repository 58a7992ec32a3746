#pragma once
#include "core/gui/gui_control.h"
#include "engine/animation/skeleton_animation.h"
#include "engine/scene/template.h"
#include "gameplay/flight/collidables/obstacle_general.h"

class IBitService;
struct SchedulerTask;

// Swims to and fro below the ice, or rushes at the penguin and follows it.
class Piranha : public Component {
 public:
  REFLECT(Piranha, piranhaAnimation, swimmingAnimations, killingSlowAnimation, killingFastAnimation, minSize, maxSize,
          minSwimmingDuration, maxSwimmingDuration)
  Event<> OnPiranhaReached, OnPiranhaKilled;  // it is there; each step that it stays there

  void SwimAbout(Vec2 from, Vec2 to);  // in the hole's space
  void Rush(const Ref<Node>& target, Vec2 offset, float movementTime);
  void UpdatePiranha(float deltaTime);
  void OnCreate() override;
  void OnEnable() override;

 private:
  Vec2 End() const;
  void Face(Vec2 way) const;
  Ref<SkeletonAnimation> piranhaAnimation;
  std::vector<std::string> swimmingAnimations;
  std::string killingSlowAnimation, killingFastAnimation;
  float minSize = 0.5f, maxSize = 1;
  float minSwimmingDuration = 1, maxSwimmingDuration = 2.5f;

  float size_ = 1;
  Vec2 from_, to_;  // in the parent's space; `to_` around the target while there is one
  Ref<Node> target_;
  bool isRushing_ = false;
  bool hasReached_ = false;  // since it last swam about
  float time_ = 0, duration_ = 1;
  Ref<ParticleSystemHandler> trail_;  // goes back to its pool with the hole
};

// Swallows the flyer, lets it swim below the ice and throws it out again, or has it eaten by piranhas.
class IceHoleObstacle : public ObstacleGeneral {
 public:
  static inline Event<> OnFlyingCharacterReached, OnFlyingCharacterKilled;  // who is eaten: begins, is over
  static inline Event<Vec2, Vec2> OnIceHoleEntered;                         // its right and left border
  REFLECT(IceHoleObstacle, enterIceHoleCollider, exitIceHole, idleWaterEffectParentTransform, iceHoleInTransform,
          iceHoleOutTransform, cover, minSwimmingXVelocity, swimmingCurves, swimmingDepth, enterShakeDuration,
          enterShakeRadius, exitShakeDuration, exitShakeRadius, piranhaTemplate, borderKillingXVelocity,
          bottomLeftSwimmingTransform, topRightSwimmingTransform, fakeKillingTransform, killingDurationRange,
          eatingPiranhasCount, swimmingPiranhasCount, eatingPiranhasRadius, finishEatingDelay, eatingPiranhasRange,
          swimmingPiranhasReachDuration)

  void Construct(Services& services) override;
  void OnEnable() override;
  void Init(Vec2 position, float maxRightBoundXPosition) override;
  void UpdateObstacle(const RoadStep& step) override;
  void CollidePostBegin(const CustomCollision2D& currentCollision) override;
  Bounce RecalculateFlyingVelocity(Vec2 currentVelocity, Vec2) override { return {currentVelocity}; }
  void PreRemove() override;

 private:
  void Populate(std::vector<Ref<Piranha>>& group, int count);
  Piranha& CreatePiranha();
  void Swallow(FlyingCharacter& flyer);
  void Exit();
  void SwimAway();
  void Piranha_OnReached();
  void Piranha_OnKilled();
  Vec2 NearTarget() const;

  Ref<Collider> enterIceHoleCollider;
  Ref<Node> exitIceHole;  // hidden until the flyer breaks through
  Ref<Node> idleWaterEffectParentTransform, iceHoleInTransform, iceHoleOutTransform;
  Ref<GUIControl> cover;  // the snow over the sea; gone while somebody swims
  float minSwimmingXVelocity = 1000;
  std::vector<Curve> swimmingCurves;
  float swimmingDepth = 600;
  float enterShakeDuration = 0.2f, enterShakeRadius = 15, exitShakeDuration = 0.2f, exitShakeRadius = 20;
  Asset<Template> piranhaTemplate;
  float borderKillingXVelocity = 1000;  // who is not faster is eaten
  Ref<Node> bottomLeftSwimmingTransform, topRightSwimmingTransform;
  Ref<Node> fakeKillingTransform;  // where they rush when nobody is eaten
  float killingDurationRange = 0.9f, eatingPiranhasRange = 0.1f;
  int eatingPiranhasCount = 3, swimmingPiranhasCount = 3;
  float eatingPiranhasRadius = 150;
  float finishEatingDelay = 0.5f, swimmingPiranhasReachDuration = 0.5f;

  const IBitService* bats_ = nullptr;
  std::vector<Ref<Piranha>> eating_, swimming_;
  Ref<FlyingCharacter> flyer_;
  bool isSwimming_ = false, isEaten_ = false;
  int reached_ = 0, killed_ = 0;
  Ref<ParticleSystemHandler> foam_;
  std::shared_ptr<SchedulerTask> endOfMeal_;
};
