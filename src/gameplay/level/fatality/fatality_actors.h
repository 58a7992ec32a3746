#pragma once
#include "engine/animation/skeleton_animation.h"

// The shark that leaps out of the snow and bites.
class Shark : public Component {
 public:
  REFLECT(Shark, sharkAnimationName, jumpEventName, jumpEffectTransform, biteEventName, biteEffectTransform,
          goOutEventName)
  void OnEnable() override;

 private:
  void OnAnimationEvent(const std::string& event);
  std::string sharkAnimationName, jumpEventName, biteEventName, goOutEventName;
  Ref<Node> jumpEffectTransform, biteEffectTransform;
};

// A penguin that drops in and dances.
class TwerkPenguin : public Component {
 public:
  REFLECT(TwerkPenguin, appearAnimationName, danceAnimationName, landingEventName, isCollisionEffectNeeded,
          jumpEffectTransform)
  void OnEnable() override;

 protected:
  virtual void OnAppeared();
  virtual void OnAnimationEvent(const std::string& event);
  SkeletonAnimation& Body() const { return *Get<SkeletonAnimation>(); }
  std::string landingEventName;

 private:
  std::string appearAnimationName, danceAnimationName;
  bool isCollisionEffectNeeded = true;
  Ref<Node> jumpEffectTransform;
};

// One that slides in through the snow.
class NinjaPenguin : public TwerkPenguin {
 public:
  REFLECT(NinjaPenguin, isTurningNeeded, isTrailEffectNeeded, trailTransform, trailDestroyTime)

 private:
  void OnAppeared() override;
  void OnAnimationEvent(const std::string& event) override;
  void EndTrail();

  bool isTurningNeeded = false, isTrailEffectNeeded = false;
  Ref<Node> trailTransform;
  float trailDestroyTime = 0;  // 0: when it has come to rest
  Ref<class ParticleSystemHandler> trail_;
};
