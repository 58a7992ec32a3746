#pragma once
#include "engine/animation/skeleton_animation.h"

// The base of the batter's and the flyer's animation tables.
class CharacterAnimationCache : public Component {
 public:
  REFLECT(CharacterAnimationCache, characterAnimation)
  // Nothing else is played before that.
  bool IsMainAnimationAvailable() const { return isMainAnimationAvailable; }

 protected:
  Ref<SkeletonAnimation> characterAnimation;
  bool isMainAnimationAvailable = true;
};
