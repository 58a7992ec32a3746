#pragma once
#include "engine/animation/skeleton_animation.h"

// The egg that the flyer lays after its flight: drops to the road and looks about there.
class EggCharacter : public Component {
 public:
  REFLECT(EggCharacter, eggAnimation, idleAnimationsNames, initAnimationsNames, gravityAcceleration, defaultXSpeed)
  void Init(bool isFlipped);
  void UpdateEggCharacter(float deltaTime);
  void OnEnable() override;

 private:
  static constexpr float TIME_BEFORE_LANDING = 0.35f;
  Ref<SkeletonAnimation> eggAnimation;
  std::vector<std::string> idleAnimationsNames, initAnimationsNames;
  float gravityAcceleration = -3000;
  float defaultXSpeed = 300;
  std::string currentInitAnimationName_;
  Vec2 flyingVelocity_;
  bool isNeedMoving_ = false;
};
