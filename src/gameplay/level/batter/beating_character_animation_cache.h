/*
 * Declares the bear's animation types and the component that plays them. Callers ask for a type
 * and the component finds the clip, follows it with the next one and reports swings, shots and joy
 * through its events. The enum's numbers are more than labels: the dances are matched to the
 * flyer's by a fixed distance.
 */
#pragma once
#include "core/types/level_types.h"
#include "economy/bats/bit_service.h"
#include "gameplay/flight/flyer/character_animation_cache.h"
#include "gameplay/flight/flyer/flying_character_types.h"

class ParticleSystemHandler;

// What the bear may be doing; its skeleton's file says which clip shows it.
ENUM(BeatingCharacterAnimationType, None = 0, Idle = 1, IdleAss = 2, IdleBat = 3, IdleBrumwald = 4, IdleIcecream = 5,
     IdleRobot = 6, IdleDisco = 7, IdleKalinka = 8, StrikeStart = 11, StrikeLower = 12, StrikeMedium = 13,
     StrikeUpper = 14, StrikeMiss = 15, StrikeIdle = 16, StrikeFailed = 17, StrikeEnd = 18, BitShot = 31,
     BitBackIdle = 32, BitAim = 33, BitFirstShot = 34, CrapReaction = 41, Joy = 51, UpgradeJoy = 61, DanceHype = 62,
     DanceBestMates = 63, DanceTesmiro = 64, DanceOrangeJuice = 65, DanceFresh = 66, DanceQuarlen = 67, IdlePoop = 68,
     Run = 81)

// The bear's clips by meaning: what follows what, its idle jokes, the events of its swings.
class BeatingCharacterAnimationCache : public CharacterAnimationCache {
 public:
  using AnimationType = BeatingCharacterAnimationType;
  REFLECT(BeatingCharacterAnimationCache, poopEffectParentTransform, idleAnimationsCounter, _defaultSkinName)

  Event<> OnBeat, OnShot, OnWhack, OnWhackIdle, OnJoy, OnStrike;

  // Replaces what is playing; ignored if the type has no clip or the main animation is
  // unavailable.
  void SetAnimation(AnimationType type, bool isLooped);
  // Queues the clip after the current ones, so call it after SetAnimation.
  void AddAnimation(AnimationType type, bool isLooped, float delay = 0);
  AnimationType CurrentAnimation() const;
  // Stays in force for later clips until set again.
  void SetTimeScale(float scale) { characterAnimation->Player().timeScale = scale; }
  void SetDefaultSkin() { SetSkin(_defaultSkinName); }
  void SetCurrentSkin();  // the bat's

  void PlaySlidingEffect();
  void StopSlidingEffect();
  // The poop and sliding effects; both can be replayed afterwards.
  void StopAllEffects();

  void Construct(Services& services) override;
  void OnCreate() override;
  void OnEnable() override;
  // The bat's skin goes on here, after Construct has looked for the service.
  void OnStart() override { SetCurrentSkin(); }

 private:
  void AnimationCompleted(AnimationType type);
  void AnimationEvent(const std::string& name);
  void PlaySpecialIdle();
  void Level_OnLevelStateChanged(LevelState state, Vec2 position);
  void Flyer_OnSynchronizedAnimationStart(FlyingCharacterAnimationType type);

  Ref<Node> poopEffectParentTransform;
  int idleAnimationsCounter = 3;  // plain idles before a joke
  std::string _defaultSkinName;

  IBitService* bitService_ = nullptr;
  // Filled from the skeleton in OnCreate; empty before that.
  ClipsByType<AnimationType> animations_;
  int currentIdleAnimationCounter_ = 0;
  // None matches no joke, so the first draw is free.
  AnimationType lastSpecialIdleAnimationType_ = AnimationType::None;
  // Turned off when a flight begins, so that jokes stay silent behind it.
  bool isIdleAnimationsSoundsAvailable_ = true;
  Ref<ParticleSystemHandler> poopSitEffect_, slidingEffect_;
};
