/*
 * Declares the link between what the penguin does in the game and its skeleton's clips. Calls go
 * in by animation type; clip starts, ends, completions and named events come back out as static
 * events that others can hear without knowing this object. The flyer's state and the last special
 * idle are kept here because they steer the next idle draw.
 */
#pragma once
#include "gameplay/flight/flyer/character_animation_cache.h"
#include "gameplay/flight/flyer/flying_character_types.h"

class FlyingCharacter;

// Plays the penguin's clips by what they mean, picks idles and ways to fly by chance, and turns the
// clips' events into the game's.
class FlyingCharacterAnimationCache : public CharacterAnimationCache {
 public:
  struct FlyingCharacterAnimationInfo {
    FlyingCharacterAnimationType animationType = FlyingCharacterAnimationType::None;
    // Relative: weights 1 and 3 give shares of a quarter and three quarters of the draw.
    float weight = 1;
    REFLECT(FlyingCharacterAnimationInfo, animationType, weight)
  };
  using AnimationInfos = std::vector<FlyingCharacterAnimationInfo>;
  REFLECT(FlyingCharacterAnimationCache, idleAnimationsInfos, excludedResultAnimationsTypes, startIdleAnimationsCounter,
          endIdleAnimationsCounter, (resultAnimationsChance, .min = 0, .max = 1),
          (flyAssAnimationsChance, .min = 0, .max = 1))

  static inline Event<bool> OnSexyAnimationStateChanged, OnFlyStarAnimationStateChanged;
  static inline Event<> OnSkeletonAnimationEnd, OnWhackAnimationEnd, OnCrapStarted, OnFarted, OnFatalitySharkJump,
      OnEggReady, OnRainbowStarted, OnRainbowEnded, OnFlagMarionEnterEnded, OnHeartsStart, OnTearsStart,
      OnDescentFromFlagEnded;
  static inline Event<FlyingCharacterAnimationType> OnSynchronizedAnimationStart;  // the batter joins in

  void SetAnimation(FlyingCharacterAnimationType type, bool isLooped);
  // Goes in after what is already queued, which lets a pose be followed by its resting loop.
  void AddAnimation(FlyingCharacterAnimationType type, bool isLooped, float delay = 0);
  // Without isAllAnimationsAvailable, FlyStar is left out and no switch to the rear clips happens.
  void PlayRandomFlyAnimation(bool isAnimationAdded, bool isAllAnimationsAvailable);
  FlyingCharacterAnimationType CurrentAnimation() const;
  std::string CurrentAnimationName() const;
  std::vector<std::string> SpecialDeadAnimations() const;  // the poses a penguin may rest in for good
  bool IsFartAnimationAvailable() const;
  // None: no special idle this time.
  FlyingCharacterAnimationType CalculateNextAnimation(const AnimationInfos& infos,
                                                      FlyingCharacterAnimationType excludedAnimationType);

  // For what has no type here: the skin, the mirroring, the node to hide.
  SkeletonAnimation& Body() const { return *characterAnimation; }

  void OnCreate() override;
  void OnEnable() override;

 private:
  void AnimationCompleted(FlyingCharacterAnimationType type);
  void RaiseEvent(const std::string& name) const;
  void PlaySpecialIdle();
  void PlayIdle();
  void FlyerStateChanged(FlyingCharacterState state);

  ClipsByType<FlyingCharacterAnimationType> animations_;
  // Event name in the skeleton, then its meaning; filled in OnCreate.
  std::vector<std::pair<std::string, FlyingCharacterAnimationEventType>> animationEvents_;

  AnimationInfos idleAnimationsInfos;
  std::vector<FlyingCharacterAnimationType> excludedResultAnimationsTypes;  // special idles only for the start
  // The start value returns at BeforeJumpDown, the end value comes in at Finish.
  int startIdleAnimationsCounter = 3, endIdleAnimationsCounter = 3;         // idle loops before a special one
  float resultAnimationsChance = 0.2f, flyAssAnimationsChance = 0.15f;

  int idleAnimationsCounter_ = 3, currentIdleAnimationCounter_ = 0;
  FlyingCharacterAnimationType lastSpecialIdleAnimationType_ = FlyingCharacterAnimationType::None;
  // Raised at the best score line, lowered by the special idle that uses it up.
  bool canShowHappyAnimation_ = false;
  FlyingCharacterState currentFlyingCharacterState_ = FlyingCharacterState::None;
};
