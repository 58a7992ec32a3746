/*
 * Declares a chest that is driven by the events of its own animation. OnOpenEnd is static and
 * carries no value, so its listeners hear of any chest and aren't told which one opened.
 */
#pragma once
#include "core/effects/particle_system_handler.h"
#include "economy/record/vibration_manager.h"
#include "engine/animation/skeleton_animation.h"

// A chest that falls in, jumps once for attention, and waits.
class GUIChest : public Component {
 public:
  static constexpr auto ANIMATION_OPEN = "open", ANIMATION_APPEAR = "appear", ANIMATION_JUMP = "jump";
  REFLECT(GUIChest, chestAnimation, chestAnimationPosition, effectIdleTransform, effectOpenTransform,
          jumpAnimationDelay, jumpEndVibrationType)
  static inline Event<> OnOpenEnd;
  void OnEnable() override;

 private:
  void ChestAnimation_OnEvent(const std::string& event);
  void LandFromJump();

  Ref<SkeletonAnimation> chestAnimation;
  Vec2 chestAnimationPosition;
  Ref<Node> effectIdleTransform, effectOpenTransform;
  // Counted from the end of the appear clip.
  float jumpAnimationDelay = 1;
  HapticType jumpEndVibrationType = HapticType::LightImpact;
  // Empty until the first landing.
  Ref<ParticleSystemHandler> jumpEffect_;
};
