#pragma once
#include "core/gui/tweener.h"
#include "engine/animation/sequence.h"
#include "engine/animation/skeleton_animation.h"
#include "engine/render/particle_emitter.h"
#include "engine/ui/button.h"

// The merchant: passes the time while nobody trades, answers a tap, and hands over what was traded.
class ExchangeCharacter : public Component {
 public:
  REFLECT(ExchangeCharacter, characterSpine, dropGemsSpine, button, bubble, restAnimation, greetingAnimation,
          idleAnimations, exchangeAnimations, particleSystems)
  void Greet();                                                      // somebody new
  void EnableExchangeAnimation(const std::string& targetAnimation);  // the latest one counts
  const std::vector<Ref<ParticleEmitter>>& ParticleSystems() const { return particleSystems; }

  void OnEnable() override;

 private:
  static constexpr int BaseCooldownTimer = 7, ClickCooldownTimer = 5;  // seconds
  Task<> EnableRandomAnimationTask();
  void EnableRandomIdleAnimation();
  void PlayOnce(const std::string& animation);
  void CharacterButtonClick();

  Ref<SkeletonAnimation> characterSpine, dropGemsSpine;
  Ref<Button> button;
  Ref<Tweener> bubble;  // what he says
  std::string restAnimation, greetingAnimation;
  std::vector<std::string> idleAnimations, exchangeAnimations;
  std::vector<Ref<ParticleEmitter>> particleSystems;  // one for each exchange

  Sequence exchange_;
  int cooldownTimer_ = 0, clickCooldownTimer_ = 0;
};
